import { initializeProcess, setLanguageDirection } from './application'
import { asyncFunction } from './remote'

const closeWindow = asyncFunction('close')

/** The window is gone before it could be answered. */
export function close(): void {
  closeWindow().catch(() => {})
}

export const find = <T extends HTMLElement>(id: string) => document.getElementById(id) as T

/** Starts the page of a small window, which Escape closes. */
export function startDialogPage(): void {
  initializeProcess()
  setLanguageDirection()
  window.addEventListener('keydown', ({ key }) => {
    if (key === 'Escape') close()
  })
}

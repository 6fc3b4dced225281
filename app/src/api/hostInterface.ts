import { globals } from '../utility/globals'
import { log } from '../utility/log'

export function isSupportedApi(version: number): boolean {
  return version === 2 || version === 3 || version === 4
}

/** @returns the endpoint that a host program talks to; nothing, for this program can't be driven by a host yet */
export function initializeEditorManager(_ipcResourceName: string): object | undefined {
  log.error(`Failed to initialize EditorManager - API version ${globals.apiVersion}.`)
  return undefined
}

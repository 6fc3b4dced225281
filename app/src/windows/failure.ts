import type { ShellWindow } from '../runtime/shellWindow'
import { globals } from '../utility/globals'
import { log } from '../utility/log'
import { showErrorBox } from './dialog'

const failed = new WeakSet<ShellWindow>()

/** Ends a window whose page can't go on, after telling the user why. The other windows stay. */
export async function failWindow(window: ShellWindow, title: string, detail: string): Promise<void> {
  if (failed.has(window)) return
  failed.add(window)
  log.error(`${title} ${detail}`)
  if (globals.uiEnabled) await showErrorBox(title, detail, window).catch(log.error)
  if (!window.isDestroyed()) await window.destroy()
}

export function hasFailed(window: ShellWindow): boolean {
  return failed.has(window)
}

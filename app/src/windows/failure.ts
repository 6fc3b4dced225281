import type { ShellWindow } from '../runtime/shellWindow'
import { config } from '../utility/config'
import { readConfigFile } from '../utility/configFile'
import { globals } from '../utility/globals'
import { i18n } from '../utility/i18n'
import { log } from '../utility/log'
import { installedDefaultsPath } from '../utility/paths'
import { showErrorBox, showMessageBox } from './dialog'
import { getSession, getWindowReferences } from './window'

const failed = new WeakSet<ShellWindow>()

/** Shows an error that nobody caught, in the main process or in the page of a window. */
export async function showUnhandledError(title: string, stack: string, window?: ShellWindow): Promise<void> {
  if (!globals.uiEnabled) return
  const buttons = [i18n('OK'), i18n('Copy Error')]
  const options = { type: 'error', buttons, cancelId: 0, title, message: title, detail: stack } as const
  const { response } = await showMessageBox(options, window)
  if (response === 1) await getSession().clipboard.writeText(`${title}\n${stack}`)
}

/** Names the file from which the editor has refused a record. */
export async function reportRefusedSetting(window: ShellWindow, key: string, detail: string): Promise<void> {
  const { path } = config.user
  const file = key in readConfigFile(path) ? path : installedDefaultsPath
  log.error(`The editor refuses a setting in ${file}: ${detail}`)
  const text = i18n('A setting is not valid. The defaults are in force and the file stays as it is.')
  if (globals.uiEnabled) await showErrorBox(i18n('Settings'), `${text}\n\n${file}\n${detail}`, window)
}

/** The copies of damaged settings files that the user has heard of. */
const told = new Set<string>()

let isTellingUnwritten = false

/** Says that a change is in force, but in no file. One user's change may be several settings. */
async function reportUnwrittenChange(): Promise<void> {
  const { unwrittenChange } = config
  if (unwrittenChange === undefined || isTellingUnwritten) return
  isTellingUnwritten = true
  const advice = i18n(
    'They last until you close the program. Make room on the disk, or ask your administrator whether you may write to this folder. Then change them again.',
  )
  // The window of the options closes after the change.
  const window = getWindowReferences()[0]
  await showErrorBox(
    i18n('Your settings have not been saved.'),
    `${unwrittenChange}\n\n${advice}`,
    window,
  ).finally(() => {
    isTellingUnwritten = false
  })
}

/**
 * After the start and each change in a window: says that the defaults are in force, and where the user's own
 * settings may still be found.
 */
export async function reportDamagedSettings(window: ShellWindow): Promise<void> {
  if (!globals.uiEnabled) return
  reportUnwrittenChange().catch(log.error)
  const copies = config.damagedCopies.filter((path) => !told.has(path))
  for (const path of copies) told.add(path)
  if (copies.length === 0) return
  const text = i18n(
    'Your settings were damaged, and the defaults are in force. What could not be read is kept in:',
  )
  await showErrorBox(i18n('Settings'), `${text}\n${copies.join('\n')}`, window)
}

/** Ends a window whose page can't go on, after telling the user why. The other windows stay. */
export async function failWindow(window: ShellWindow, title: string, detail: string): Promise<void> {
  if (failed.has(window)) return
  failed.add(window)
  log.error(`${title} ${detail}`)
  const parent = window.isDestroyed() ? undefined : window
  if (globals.uiEnabled) await showErrorBox(title, detail, parent).catch(log.error)
  if (!window.isDestroyed()) await window.destroy()
}

export function hasFailed(window: ShellWindow): boolean {
  return failed.has(window)
}

import { withoutReports } from '../page/exceptionHandlers'
import { log } from '../page/log'
import { asyncFunction } from '../page/remote'
import { USER_CONFIG_DEFAULTS } from '../utility/configDefaults'
import type { Editor } from './editorApi'

/** The editor's properties, by the keys under which the settings file has them. */
const PROPERTIES = {
  userSettings: 'userSettings',
  preferences: 'preferences',
  gisConfiguration: 'gisConfiguration',
  autoDraw: 'autoDrawConfiguration',
}

export type SettingsKey = keyof typeof PROPERTIES

const reportRefusedSetting = asyncFunction('reportRefusedSetting')

/** Gives the editor a record of the settings file. In place of one that it refuses it gets the defaults. */
export function applySettings(editor: Pick<Editor, 'set'>, key: SettingsKey, record: unknown): void {
  const refusalOf = (value: unknown) => {
    try {
      withoutReports(() => editor.set(PROPERTIES[key], value))
      return undefined
    } catch (error) {
      return (((error as Error).cause ?? error) as Error).message
    }
  }
  const reason = refusalOf(record)
  if (reason === undefined) return
  const defaults = structuredClone(USER_CONFIG_DEFAULTS[key]) ?? {}
  refusalOf(defaults)
  // The other records hold the keys of map services, which no message may show.
  const entries = key === 'userSettings' ? Object.entries(record as Record<string, unknown>) : []
  const culprits = entries.filter(([name, value]) => refusalOf({ [name]: value }) !== undefined)
  refusalOf(defaults)
  const lines = culprits.map(([name, value]) => `"${name}": ${JSON.stringify(value)}`)
  reportRefusedSetting(key, [...(lines.length > 0 ? lines : [`"${key}"`]), reason].join('\n')).catch(
    log.error,
  )
}

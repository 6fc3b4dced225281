import { dirname, join } from 'node:path'
import { USER_CONFIG_DEFAULTS, USER_CONFIG_PRIOR_VERSIONS, WINDOW_CONFIG_DEFAULTS } from './configDefaults'
import * as configFile from './configFile'
import { appVersion } from './constants'
import { log } from './log'
import { getAppDataPath, getUserDataPath, installedDefaultsPath } from './paths'
import { HeldStore, Store } from './store'

let stores: Record<'app' | 'user' | 'window', Store> | undefined
const unusable: string[] = []

function getStore(name: 'app' | 'user' | 'window'): Store {
  if (!stores) throw new Error('The config module has not been initialized.')
  return stores[name]
}

export const config = {
  initialize,
  get app() {
    return getStore('app')
  },
  get user() {
    return getStore('user')
  },
  get window() {
    return getStore('window')
  },
  /** The copies of the files that were damaged: their settings are not in force. */
  get damagedCopies(): readonly string[] {
    return [...configFile.damagedFiles.values()]
  },
  /** Why the user's last change is in force, but in no file. */
  get unwrittenChange(): string | undefined {
    return getStore('user').problem
  },
  /** The files that could not be read and were left alone: their settings are not in force. */
  get unusableFiles(): readonly string[] {
    return unusable
  },
}

/** Window state has moved to a file of its own. */
export function upgradeUserConfigContents(version: string, contents: configFile.ConfigContents): void {
  const [major = 0, minor = 0] = version.split('.').map(Number)
  if (major < 8 || (major === 8 && minor < 2)) delete contents['windows']
}

/** Brings the settings files to this version and opens them. */
function initialize(): void {
  if (stores) throw new Error('The config module can only be initialized once.')
  configFile.initialize(log)
  const userFolder = getUserDataPath()
  const priorPaths = USER_CONFIG_PRIOR_VERSIONS.map((name) => join(dirname(userFolder), name, 'config.json'))
  const installed = configFile.readConfigFile(installedDefaultsPath)
  stores = {
    app: openStore('app', join(getAppDataPath(), 'config.json'), {}),
    user: openStore(
      'user',
      join(userFolder, 'config.json'),
      { ...USER_CONFIG_DEFAULTS, ...installed },
      priorPaths,
      upgradeUserConfigContents,
    ),
    window: openStore('window', join(userFolder, 'window-config.json'), WINDOW_CONFIG_DEFAULTS),
  }
}

/** A file that can't be written now doesn't keep anybody from drawing. */
function openStore(
  name: string,
  path: string,
  defaults: configFile.ConfigContents,
  priorPaths: string[] = [],
  upgradeContents?: typeof upgradeUserConfigContents,
): Store {
  const open = () => configFile.migrateAndUpgradeConfigFile(path, appVersion, priorPaths, upgradeContents)
  const opened = open()
  if (opened.problem === undefined) {
    log.debug(`The ${name} config file ${path} is ready.`)
    return new Store(path, defaults)
  }
  log.error(`${opened.problem} Changes of these settings last until the program ends.`)
  if (opened.isUnusable) unusable.push(path)
  return new HeldStore(path, defaults, opened, open)
}

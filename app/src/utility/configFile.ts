import { existsSync, mkdirSync, readFileSync } from 'node:fs'
import { dirname, sep } from 'node:path'
import { getUserDataPath } from './paths'
import { replaceFile } from './replaceFile'

export type ConfigContents = Record<string, unknown>

interface Log {
  error(message: unknown): void
  info(message: unknown): void
}

/** How a file was found: one that can't be read or parsed still holds its owner's settings. */
export type ConfigState = 'missing' | 'unreadable' | 'invalid' | 'valid'

let log: Log | undefined

export function initialize(newLog: Log): void {
  if (log) throw new Error('The configFile module can only be initialized once.')
  log = newLog
}

function getLog(): Log {
  if (!log) throw new Error('The configFile module has not been initialized.')
  return log
}

/** The file's settings; none for a file that is missing, unreadable, empty or invalid. */
export function readConfigFile(filePath: string): ConfigContents {
  return inspectConfigFile(filePath).contents
}

export function inspectConfigFile(filePath: string): { state: ConfigState; contents: ConfigContents } {
  let text: string
  try {
    text = readFileSync(filePath, 'utf8')
  } catch (error) {
    getLog().info(`Unable to read the configuration file ${filePath}. ${messageOf(error)}.`)
    const missing = (error as NodeJS.ErrnoException).code === 'ENOENT'
    return { state: missing ? 'missing' : 'unreadable', contents: {} }
  }
  if (text.trim() === '') {
    getLog().info(`The configuration file ${filePath} is empty.`)
    return { state: 'valid', contents: {} }
  }
  try {
    return { state: 'valid', contents: parseContents(text) }
  } catch (error) {
    getLog().error(`The contents of configuration file ${filePath} are invalid. ${messageOf(error)}.`)
    return { state: 'invalid', contents: {} }
  }
}

/** A failure quotes nothing of the text, which may hold the keys of map services. */
export function parseContents(text: string): ConfigContents {
  let value: unknown
  try {
    value = JSON.parse(text.replace(/^\uFEFF/, '')) ?? {}
  } catch (error) {
    throw new Error(messageOf(error).replace(/, \.*".*/s, ''))
  }
  if (typeof value !== 'object' || Array.isArray(value)) throw new Error('It holds no settings')
  return value as ConfigContents
}

/** Whoever reads the file meanwhile finds the old or the new contents, never a part of them. */
export function writeConfigFile(filePath: string, contents: ConfigContents): void {
  getLog()
  try {
    mkdirSync(dirname(filePath), { recursive: true })
    replaceConfigFile(filePath, `${JSON.stringify(contents, null, 2)}\n`)
  } catch (error) {
    throw new Error(`Unable to write the configuration file ${filePath}. ${messageOf(error)}.`)
  }
}

/** A user's own settings hold the keys of map services: nobody else may read them. */
function replaceConfigFile(filePath: string, text: string | Buffer): void {
  replaceFile(filePath, text, { mode: filePath.startsWith(getUserDataPath() + sep) ? 0o600 : undefined })
}

/** Copies of damaged files made in this run, by the file's path. */
export const damagedFiles = new Map<string, string>()

/**
 * The copy of an upgraded file replaces the one before. That of a damaged file may hold all that its owner has
 * set: it stays for good.
 * @returns the path of the copy; nothing when it could not be made
 */
export function backupConfigFile(filePath: string, isDamaged = false): string | undefined {
  const backupPath = isDamaged ? freeName(`${filePath}.damaged`) : `${filePath}.backup`
  try {
    replaceConfigFile(backupPath, readFileSync(filePath))
    if (isDamaged) damagedFiles.set(filePath, backupPath)
    return backupPath
  } catch (error) {
    getLog().error(`Unable to save the configuration file ${filePath}. ${messageOf(error)}.`)
    return undefined
  }
}

function freeName(path: string, number = 1): string {
  const name = number === 1 ? path : `${path}-${number}`
  return existsSync(name) ? freeName(path, number + 1) : name
}

/** @returns whether one of the files of earlier installations exists */
export function copyPriorConfigFileVersion(priorVersionPaths: string[], filePath: string): boolean {
  const priorPath = priorVersionPaths.find((path) => existsSync(path))
  if (priorPath === undefined) return false
  getLog().info(`Copying the configuration file ${priorPath} to ${filePath}.`)
  try {
    mkdirSync(dirname(filePath), { recursive: true })
    replaceConfigFile(filePath, readFileSync(priorPath))
  } catch (error) {
    getLog().error(`Unable to copy the configuration file ${priorPath}. ${messageOf(error)}.`)
  }
  return true
}

const VERSION = /^\d+\.\d+\.\d+$/

export function getVersion(contents: ConfigContents): string {
  const { version } = contents
  return typeof version === 'string' && VERSION.test(version) ? version : '0.0.0'
}

export function setVersion(contents: ConfigContents, version: string): void {
  if (!VERSION.test(version)) throw new Error(`"${version}" is not a valid configuration file version`)
  contents['version'] = version
}

/**
 * Makes sure that the file exists and carries the version.
 * @returns false when the file has to stay as it is because its settings could not be read or saved elsewhere
 */
export function migrateAndUpgradeConfigFile(
  filePath: string,
  version: string,
  priorVersionPaths: string[],
  upgradeContents?: (version: string, contents: ConfigContents) => void,
): boolean {
  let { state, contents } = inspectConfigFile(filePath)
  if (state === 'missing') {
    getLog().info(`The configuration file ${filePath} does not exist.`)
    if (copyPriorConfigFileVersion(priorVersionPaths, filePath))
      ({ state, contents } = inspectConfigFile(filePath))
  }
  if (state === 'unreadable') return false
  if (state === 'missing') {
    getLog().info(`Initializing the configuration file ${filePath}.`)
    setVersion(contents, version)
    writeConfigFile(filePath, contents)
    return true
  }
  const oldVersion = getVersion(contents)
  if (oldVersion === version) return true
  getLog().info(`Upgrading the configuration file ${filePath} to version ${version}.`)
  const backupPath = backupConfigFile(filePath, state === 'invalid')
  if (backupPath === undefined) return false
  getLog().info(`Saving a backup copy of the the configuration file ${filePath} to ${backupPath}.`)
  if (upgradeContents) {
    getLog().info(`Upgrading the contents of configuration file ${filePath}.`)
    upgradeContents(oldVersion, contents)
  }
  setVersion(contents, version)
  writeConfigFile(filePath, contents)
  return true
}

export function messageOf(error: unknown): string {
  return error instanceof Error ? error.message : `${error}`
}

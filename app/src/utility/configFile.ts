import { accessSync, constants, existsSync, mkdirSync, readFileSync, statSync } from 'node:fs'
import { dirname, sep } from 'node:path'
import { getUserDataPath, PRIVATE_FOLDER } from './paths'
import { replaceFile, respectProtection } from './replaceFile'

export type ConfigContents = Record<string, unknown>

interface Log {
  error(message: unknown): void
  info(message: unknown): void
}

/** How a file was found: one that can't be read or parsed still holds its owner's settings. */
export type ConfigState = 'missing' | 'unreadable' | 'invalid' | 'valid'

/** A settings file as this run finds it. */
export interface OpenedConfig {
  /** What is in force, whether or not the file could take it. */
  contents: ConfigContents
  /** Why the file can't be written. */
  problem?: string
  /** The file has to stay as it is: its settings could not be read or saved elsewhere. */
  isUnusable?: boolean
}

let log: Log | undefined

export function initialize(newLog: Log): void {
  if (log) throw new Error('The configFile module can only be initialized once.')
  log = newLog
}

function getLog(): Log {
  if (!log) throw new Error('The configFile module has not been initialized.')
  return log
}

/** Tries again what the log has told already. */
export function quietly<T>(work: () => T): T {
  const loud = log
  log = { error() {}, info() {} }
  try {
    return work()
  } finally {
    log = loud
  }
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
  const problem = tryToWrite(filePath, contents)
  if (problem !== undefined) throw new Error(problem)
}

/** @returns what keeps it from being written */
function tryToWrite(filePath: string, contents: ConfigContents): string | undefined {
  return problemOf(filePath, () => replaceConfigFile(filePath, `${JSON.stringify(contents, null, 2)}\n`))
}

function problemOf(filePath: string, write: () => void): string | undefined {
  try {
    write()
    return undefined
  } catch (error) {
    return `Unable to write the configuration file ${filePath}. ${messageOf(error)}.`
  }
}

/** A user's own settings hold the keys of map services: nobody else may read them. */
function replaceConfigFile(filePath: string, text: string | Buffer): void {
  mkdirSync(dirname(filePath), { recursive: true, mode: PRIVATE_FOLDER })
  checkWritable(filePath)
  replaceFile(filePath, text, { mode: filePath.startsWith(getUserDataPath() + sep) ? 0o600 : undefined })
}

/** Whoever may write in the folder could replace a file that he may not write: its owner has protected it. */
function checkWritable(filePath: string): void {
  accessSync(dirname(filePath), constants.W_OK)
  if (!existsSync(filePath)) return
  accessSync(filePath, constants.W_OK)
  respectProtection(filePath, statSync(filePath))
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

/** @returns the file that has the settings of an earlier installation now; nothing when there are none */
function copyPriorConfigFileVersion(priorVersionPaths: string[], filePath: string): string | undefined {
  const priorPath = priorVersionPaths.find((path) => existsSync(path))
  if (priorPath === undefined) return undefined
  getLog().info(`Copying the configuration file ${priorPath} to ${filePath}.`)
  try {
    replaceConfigFile(filePath, readFileSync(priorPath))
    return filePath
  } catch (error) {
    getLog().error(`Unable to copy the configuration file ${priorPath}. ${messageOf(error)}.`)
    return priorPath
  }
}

const VERSION = /^\d+\.\d+\.\d+$/

export function getVersion(contents: ConfigContents): string {
  const { version } = contents
  return typeof version === 'string' && VERSION.test(version) ? version : '0.0.0'
}

function setVersion(contents: ConfigContents, version: string): void {
  if (!VERSION.test(version)) throw new Error(`"${version}" is not a valid configuration file version`)
  contents['version'] = version
}

/** Makes sure that the file exists and carries the version, as far as the disk allows it. */
export function migrateAndUpgradeConfigFile(
  filePath: string,
  version: string,
  priorVersionPaths: string[],
  upgradeContents?: (version: string, contents: ConfigContents) => void,
): OpenedConfig {
  let { state, contents } = inspectConfigFile(filePath)
  if (state === 'missing') {
    getLog().info(`The configuration file ${filePath} does not exist.`)
    const copy = copyPriorConfigFileVersion(priorVersionPaths, filePath)
    if (copy !== undefined) ({ state, contents } = inspectConfigFile(copy))
  }
  if (state === 'missing') {
    getLog().info(`Initializing the configuration file ${filePath}.`)
    setVersion(contents, version)
    return { contents, problem: tryToWrite(filePath, contents) }
  }
  const unusable = {
    contents: {},
    problem: `The configuration file ${filePath} could not be read and was left as it is.`,
    isUnusable: true,
  }
  if (state === 'unreadable') return unusable
  const oldVersion = getVersion(contents)
  if (oldVersion === version) return { contents, problem: problemOf(filePath, () => checkWritable(filePath)) }
  getLog().info(`Upgrading the configuration file ${filePath} to version ${version}.`)
  const backupPath = backupConfigFile(filePath, state === 'invalid')
  if (backupPath === undefined && state === 'invalid') return unusable
  if (backupPath !== undefined)
    getLog().info(`Saving a backup copy of the the configuration file ${filePath} to ${backupPath}.`)
  if (upgradeContents) {
    getLog().info(`Upgrading the contents of configuration file ${filePath}.`)
    upgradeContents(oldVersion, contents)
  }
  setVersion(contents, version)
  return { contents, problem: tryToWrite(filePath, contents) }
}

export function messageOf(error: unknown): string {
  return error instanceof Error ? error.message : `${error}`
}

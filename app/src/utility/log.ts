import { appendFileSync, mkdirSync, renameSync, statSync } from 'node:fs'
import { join } from 'node:path'
import { constants } from './constants'
import { getUserDataPath, PRIVATE_FOLDER } from './paths'
import { stackOf } from './stack'

/** Each level includes those before it. */
export const logLevels = ['error', 'info', 'debug'] as const
export type LogLevel = (typeof logLevels)[number]

const FILE_NAME = 'VovuvoVadeva.log'

let level: LogLevel = 'debug'
let maxSize = 100 * constants.ONE_MB
let fileName: string | undefined

let hasConsole = true

// The terminal was closed, or a host doesn't read what we write. To log that would fail again, for ever.
for (const stream of [process.stdout, process.stderr]) {
  stream.on('error', () => {
    hasConsole = false
  })
}

export const log = {
  error: (message: unknown) => write('error', message),
  info: (message: unknown) => write('info', message),
  debug: (message: unknown) => write('debug', message),
}

/** For what is tried again and again, perhaps for a night: tells only what it hasn't just told. */
export function onlyNews(tell: (message: unknown) => void): (message: unknown) => void {
  let last = ''
  return (message) => {
    if (`${message}` !== last) tell(message)
    last = `${message}`
  }
}

/** A text that is no level gives "info". */
export function setLogLevel(logLevel: unknown): void {
  level = logLevels.find((known) => known === logLevel) ?? 'info'
}

export function setMaxLogSize(sizeInMB: number): void {
  maxSize = Math.max(1, Math.round(sizeInMB)) * constants.ONE_MB
}

export function getLogFileName(): string {
  fileName ??= join(makeLogFolder(), FILE_NAME)
  return fileName
}

function makeLogFolder(): string {
  const folder = join(getUserDataPath(), 'logs')
  try {
    mkdirSync(folder, { recursive: true, mode: PRIVATE_FOLDER })
    return folder
  } catch {
    return getUserDataPath()
  }
}

function write(lineLevel: LogLevel, message: unknown): void {
  if (logLevels.indexOf(lineLevel) > logLevels.indexOf(level)) return
  const line = `[${process.pid}] ${new Date().toISOString()} ${lineLevel.padEnd(5)} ${stackOf(message)}`
  try {
    if (hasConsole) console.log(line)
  } catch {
    hasConsole = false
  }
  try {
    startNewFileWhenFull()
    // Opened for each line, so that two running programs can share the file.
    appendFileSync(getLogFileName(), `${line}\n`)
  } catch {
    // A full or read-only disk must not stop the program; the console has the line.
  }
}

function startNewFileWhenFull(): void {
  const size = statSync(getLogFileName(), { throwIfNoEntry: false })?.size ?? 0
  if (size > maxSize) renameSync(getLogFileName(), getLogFileName().replace(/\.log$/, '.old.log'))
}

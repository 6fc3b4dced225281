import { copyFileSync, readFileSync } from 'node:fs'
import { isSupportedApi } from './api/hostInterface'
import { messageOf, parseContents } from './utility/configFile'
import { exitCodes } from './utility/constants'
import { exit } from './utility/exit'
import { globals } from './utility/globals'
import { log } from './utility/log'
import { installedDefaultsPath } from './utility/paths'
import { replaceFile } from './utility/replaceFile'

export interface CommandLine {
  /** Root name of the pipes on which a host program drives the application. */
  ipcResourceName?: string
  openDeveloperTools: boolean
}

/** Applies the switches in their order; what is no switch is ignored. */
export function readCommandLine(args: string[]): CommandLine {
  const found: CommandLine = { openDeveloperTools: false }
  args.forEach((arg, index) => {
    if (arg.startsWith('--API=')) setApiVersion(arg.slice('--API='.length))
    else if (arg.startsWith('--IPC=')) found.ipcResourceName = startRemotely(arg.slice('--IPC='.length))
    else if (arg === '--devtools') {
      found.openDeveloperTools = true
      log.info('Development tools enabled in windows.')
    } else if (arg.startsWith('--installcustomconfig')) {
      installCustomConfig(args.slice(index + 1))
      exit(exitCodes.success)
    }
  })
  return found
}

function setApiVersion(text: string): void {
  const version = Number.parseInt(text, 10)
  if (Number.isNaN(version)) {
    log.error('Command line argument API must be a positive integer.')
    exit(exitCodes.invalidCommandLineArguments)
  }
  if (!isSupportedApi(version)) {
    log.error(`API version ${version} is not supported.`)
    exit(exitCodes.apiVersionUnsupported)
  }
  globals.apiVersion = version
  log.info(`API Version ${version}`)
}

function startRemotely(name: string): string {
  if (name === '') {
    log.error('Command line argument IPC must have a value.')
    exit(exitCodes.invalidCommandLineArguments)
  }
  log.info(`Started remotely with IPC resource ${name}.`)
  globals.apiMode = true
  return name
}

/** Puts a file in the place of the installed user defaults, which are kept beside it. */
function installCustomConfig(args: string[]): void {
  const prefix = '--customconfigfile='
  const path = args.findLast((arg) => arg.startsWith(prefix) && arg.length > prefix.length)
  if (path === undefined) {
    const hint = 'Check the command line parameter "--customconfigfile" for proper spelling.'
    log.error(`Custom configuration file name is empty.  ${hint}`)
    return
  }
  const source = path.slice(prefix.length)
  try {
    const text = readFileSync(source, 'utf8')
    parseContents(text)
    copyFileSync(installedDefaultsPath, installedDefaultsPath.replace(/json$/, 'bak.json'))
    replaceFile(installedDefaultsPath, text)
    console.log('Custom configuration file copied')
  } catch (error) {
    log.error(`Error copying custom configuration file: ${source}. ${messageOf(error)}.`)
  }
}

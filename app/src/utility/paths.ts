import { spawnSync } from 'node:child_process'
import { readFileSync } from 'node:fs'
import { homedir } from 'node:os'
import { basename, dirname, join } from 'node:path'
import { fileURLToPath } from 'node:url'
import { appName } from './constants'

const { env, platform } = process

/** The folder "app", which holds everything that the program's pages may load. */
export const appFolder = findAppFolder(dirname(fileURLToPath(import.meta.url)))

/** It is installed as `resources/app` in the install folder; otherwise the project is that folder. */
const isInstalled = basename(dirname(appFolder)) === 'resources'
/** `npm start` runs the project as a release; started directly, it is a development build. */
export const isRelease = isInstalled || env['KAVRI_RELEASE'] === '1'
export const appPath = isInstalled ? dirname(dirname(appFolder)) : dirname(appFolder)

function findAppFolder(folder: string): string {
  return basename(folder) === 'app' || folder === dirname(folder) ? folder : findAppFolder(dirname(folder))
}

/** What the installation sets for users who have no settings yet. */
export const installedDefaultsPath = join(
  isInstalled ? appPath : join(appFolder, 'resources'),
  'user-config-default.json',
)

/** Of folders like ~/.config, which the program may be the first to need. */
export const PRIVATE_FOLDER = 0o700

/** The machine-wide data folder. Only Windows has one that every user may write to. */
export function getAppDataPath(): string {
  if (platform === 'win32') return join(env['ProgramData'] || 'C:/ProgramData', appName)
  return join(env['XDG_DATA_HOME'] || join(homedir(), '.local/share'), appName)
}

export function getUserDataPath(): string {
  return join(userDataHome(), appName)
}

function userDataHome(): string {
  if (platform === 'win32') return env['APPDATA'] || join(homedir(), 'AppData/Roaming')
  if (platform === 'darwin') return join(homedir(), 'Library/Application Support')
  return env['XDG_CONFIG_HOME'] || join(homedir(), '.config')
}

let documentsPath: string | undefined

export function getDocumentsPath(): string {
  documentsPath ??= findOwnFolder('Personal', 'DOCUMENTS') ?? join(homedir(), 'Documents')
  return documentsPath
}

export const getDesktopPath = () => findOwnFolder('Desktop', 'DESKTOP') ?? join(homedir(), 'Desktop')

/** What Windows knows of the user's folders. */
let shellFolders: string | undefined

function findShellFolder(name: 'Personal' | 'Desktop'): string | undefined {
  shellFolders ??= readShellFolders()
  return new RegExp(`^\\s*${name}\\s+REG_SZ\\s+(.+?)\\s*$`, 'm').exec(shellFolders)?.[1]
}

function readShellFolders(): string {
  const key = 'HKCU\\Software\\Microsoft\\Windows\\CurrentVersion\\Explorer\\Shell Folders'
  // It writes in the console's code page, which has to be UTF-8 first.
  const query = `chcp 65001 >nul & reg query "${key}"`
  return spawnSync(query, { shell: true, windowsHide: true, encoding: 'utf8' }).stdout ?? ''
}

/** Users and their employers move these folders; the system knows where to. */
function findOwnFolder(onWindows: 'Personal' | 'Desktop', elsewhere: string): string | undefined {
  if (platform === 'win32') return findShellFolder(onWindows)
  try {
    const folders = readFileSync(join(dirname(getUserDataPath()), 'user-dirs.dirs'), 'utf8')
    const [, path] = new RegExp(`^XDG_${elsewhere}_DIR="(.+)"`, 'm').exec(folders) ?? []
    return path?.replace('$HOME', homedir())
  } catch {
    return undefined
  }
}

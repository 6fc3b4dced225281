import { posix, win32 } from 'node:path'
import { i18n } from '../utility/i18n'
import type { Problem } from '../utility/remoteFunctions'

/** Signs that Windows takes in no name, and on its sticks no other system either. */
const RARE_SIGNS = /["*:<>?\\|\p{Cc}]/gu
/** With any ending. */
const DEVICES = /^(aux|con|conin\$|conout\$|nul|prn|(com|lpt)[\d¹²³]) *(\.|$)/i
const LONGEST_NAME = 255
/** Windows' own programs, and the browser, open no longer ones. */
const LONGEST_PATH = 259

const isWindows = (platform: string) => platform === 'win32'
const pathsOf = (platform: string) => (isWindows(platform) ? win32 : posix)

export function refuseSigns(name: string): Problem | undefined {
  const signs = [...new Set(name.match(RARE_SIGNS))].map((sign) => `"${sign}"`)
  return signs.length > 0
    ? { problem: i18n('On this disk a name cannot contain %s.', signs.join(', ')) }
    : undefined
}

/** Windows calls some of these names a missing folder. Others give files that only Node can open. */
function refuseName(name: string): Problem | undefined {
  if (DEVICES.test(name))
    return { problem: i18n('Windows keeps the name "%s" for itself. Enter another one.', name) }
  if (name.length > LONGEST_NAME) return { problem: i18n('This name is too long.') }
  return refuseSigns(name)
}

/** @param path for Windows */
const refuseLength = (path: string) =>
  path.length > LONGEST_PATH ? { problem: i18n('With all its folders this name is too long.') } : undefined

const askForShare = () => ({
  problem: i18n('Enter a shared folder, too, as in "%s".', '\\\\server\\folder'),
})

const chooseFolder = () => ({ problem: i18n('Choose a folder first.') })

/**
 * Where a file is to lie.
 * @param folder that is shown; none where drives are listed
 * @param name as typed, also with folders
 * @param endings in small letters
 */
export function findPath(
  folder: string,
  name: string,
  endings: string[],
  platform: string = process.platform,
): string | Problem {
  const { isAbsolute, resolve } = pathsOf(platform)
  const separator = isWindows(platform) ? /[\\/]/ : '/'
  const last = name.split(separator).at(-1)!.toLowerCase()
  if (['', '.', '..', ...endings].includes(last)) return { problem: i18n('Enter a name for the file.') }
  if (!folder && !isAbsolute(name)) return chooseFolder()
  // A server has only shared folders.
  if (isWindows(platform) && /^[\\/]{2}[^\\/]+([\\/][^\\/]+)?$/.test(name)) return askForShare()
  const whole = endings.some((ending) => last.endsWith(ending)) ? name : name + endings[0]
  const path = resolve(folder, whole)
  if (!isWindows(platform)) return path
  const names = whole.replace(/^\w:(?=[\\/])/, '').split(separator)
  return names.map(refuseName).find(Boolean) ?? refuseLength(path) ?? path
}

/** Whether both are one file: other systems than Linux find a name in any case. */
export function isSame(path: string, other: string, platform: string = process.platform): boolean {
  return platform === 'linux' ? path === other : path.toLowerCase() === other.toLowerCase()
}

/** Where a new folder is to lie. */
export function findNewFolder(
  folder: string,
  name: string,
  platform: string = process.platform,
): string | Problem {
  if (!folder) return chooseFolder()
  if (name.includes('/')) return { problem: i18n('The name of a folder cannot contain "/".') }
  const { join } = pathsOf(platform)
  if (!isWindows(platform)) return join(folder, name)
  // The Explorer opens no folder whose name ends in a dot or a blank.
  const kept = name.replace(/[. ]+$/, '')
  const path = join(folder, kept)
  return refuseName(kept) ?? refuseLength(path) ?? path
}

/** The folder that is meant by a path as typed. */
export function findFolder(path: string, platform: string = process.platform): string | Problem {
  const { isAbsolute, resolve } = pathsOf(platform)
  if (isWindows(platform)) {
    // Without the stroke it is where the program runs.
    if (/^\w:$/.test(path)) return `${path}\\`
    if (/^[\\/]{2}[^\\/]+[\\/]?$/.test(path)) return askForShare()
  }
  return isAbsolute(path) ? resolve(path) : chooseFolder()
}

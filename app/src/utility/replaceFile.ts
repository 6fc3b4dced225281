import { randomUUID } from 'node:crypto'
import {
  closeSync,
  constants,
  existsSync,
  fchmodSync,
  fchownSync,
  fsyncSync,
  linkSync,
  lstatSync,
  openSync,
  readdirSync,
  realpathSync,
  renameSync,
  rmSync,
  type Stats,
  statSync,
  writeFileSync,
} from 'node:fs'
import { writeFile } from 'node:fs/promises'
import { dirname, join } from 'node:path'
import { setTimeout as wait } from 'node:timers/promises'

const WRITABLE = 0o222

/** Milliseconds for which a file that somebody holds is tried again: whoever can't wait stands still meanwhile. */
const PATIENCE = { standing: 300, waiting: 5000 }
const PAUSE = 20
/** What the system says when a file that is held can't be replaced or removed. */
const HELD = ['EPERM', 'EACCES', 'EBUSY']
/** Opens a file only if nobody else has it open. Node hands it to Windows without naming it. */
const EXCLUSIVE = 0x10000000
/** Milliseconds after which what is still being written is given up: its program was killed. */
const LONGEST_WRITING = 24 * 60 * 60 * 1000

interface Replacing {
  /** Permissions that the file has to have, whatever the old ones were. */
  mode?: number
  /** Wait until the contents are on the disk. That is the default. */
  flush?: boolean
  /** Is asked when only the old file's place is still to be taken. */
  mayReplace?: () => boolean
  /** There is no old file. Another one that comes meanwhile stays, and the error's code is EEXIST. */
  isNew?: boolean
  /** Names the file that is written first. */
  id?: string
}

/**
 * Writes a file for the user or a host. A device or a pipe stays what it is, and gets the content; a
 * write-protected file is left alone.
 */
export async function writeOutput(
  filePath: string,
  content: string | Buffer,
  options?: Replacing,
): Promise<void> {
  const old = statSync(filePath, { throwIfNoEntry: false })
  if (old && !old.isFile()) return writeFile(filePath, content)
  if (old) respectProtection(filePath, old)
  const tryToWrite = () => closeSync(openSync(filePath, 'r+'))
  if (old) for (const pause of repeat(tryToWrite, PATIENCE.waiting, ['EBUSY'])) await wait(pause)
  await replaceWhenFree(filePath, content, options).catch((error: NodeJS.ErrnoException) => {
    const { syscall, code = '' } = error
    if (process.platform === 'win32' && old && syscall === 'rename' && HELD.includes(code))
      error.code = isOpen(filePath) ? 'EBUSY' : 'EPERM'
    throw error
  })
}

/** Windows gives the same reason where the user may write a file, but not remove it. */
function isOpen(filePath: string): boolean {
  try {
    closeSync(openSync(filePath, constants.O_RDWR | EXCLUSIVE))
    return false
  } catch (error) {
    return (error as NodeJS.ErrnoException).code === 'EBUSY'
  }
}

/** Where the file lies. Of the folders above it a user may have no right even to see them, as on home shares. */
export const followLink = (filePath: string) =>
  lstatSync(filePath, { throwIfNoEntry: false })?.isSymbolicLink() ? realpathSync(filePath) : filePath

/** The name of the file itself may be as long as names can be. */
const temporaryFor = (target: string, id: string) => join(dirname(target), `~draw-${id}.tmp`)
const TEMPORARY = /^~draw-.+\.tmp$/

/** Removes what killed programs have left in a folder. */
export function removeLeftovers(folder: string): void {
  for (const name of readdirSync(folder).filter((name) => TEMPORARY.test(name))) {
    const path = join(folder, name)
    const { mtimeMs = Date.now() } = statSync(path, { throwIfNoEntry: false }) ?? {}
    if (Date.now() - mtimeMs > LONGEST_WRITING) rmSync(path, { force: true })
  }
}

/** Removes what an interrupted `writeOutput` has left. */
export function removeTemporary(filePath: string, id: string): Promise<void> {
  return removeFile(temporaryFor(existsSync(filePath) ? followLink(filePath) : filePath, id))
}

export async function removeFile(filePath: string): Promise<void> {
  for (const pause of repeat(() => rmSync(filePath, { force: true }), PATIENCE.waiting)) await wait(pause)
}

/**
 * Writes a file beside the old one and then puts it in its place, with the old one's owner and permissions.
 * Whoever reads it meanwhile finds the old or the new contents, never a part of them.
 */
export function replaceFile(filePath: string, content: string | Buffer, options?: Replacing): void {
  for (const pause of replacing(filePath, content, PATIENCE.standing, options))
    Atomics.wait(new Int32Array(new SharedArrayBuffer(4)), 0, 0, pause)
}

/** The same for those who can wait until nobody has the old file open any more. */
export async function replaceWhenFree(
  filePath: string,
  content: string | Buffer,
  options?: Replacing,
): Promise<void> {
  for (const pause of replacing(filePath, content, PATIENCE.waiting, options)) await wait(pause)
}

/** Yields the milliseconds to wait before it goes on. */
function* replacing(
  filePath: string,
  content: string | Buffer,
  patience: number,
  { mode, flush = true, mayReplace = () => true, isNew = false, id = randomUUID() }: Replacing = {},
): Generator<number, void> {
  const old = statSync(filePath, { throwIfNoEntry: false })
  const target = old ? followLink(filePath) : filePath
  const temporary = temporaryFor(target, id)
  // Only a new file: a link of that name could lead to any other one.
  const file = openSync(temporary, 'wx', mode)
  try {
    try {
      if (old) takeOver(file, old, mode ?? old.mode)
      writeFileSync(file, content)
      if (flush) fsyncSync(file)
    } finally {
      closeSync(file)
    }
    yield* repeat(() => {
      if (mayReplace() && !(isNew && takeFreePlace(temporary, target))) renameSync(temporary, target)
    }, patience)
  } finally {
    try {
      yield* repeat(() => rmSync(temporary, { force: true }), patience)
    } catch {
      // Who may write here, but remove nothing, has his file all the same.
    }
  }
}

/**
 * Windows neither replaces nor removes a file that anybody has open, if only for a blink: a virus scanner, the
 * search index, a synchronised folder.
 */
function* repeat(work: () => void, patience: number, codes = HELD): Generator<number, void> {
  for (const end = Date.now() + patience; ; yield PAUSE) {
    try {
      work()
      return
    } catch (error) {
      const { code = '' } = error as NodeJS.ErrnoException
      if (process.platform !== 'win32' || !codes.includes(code) || Date.now() > end) throw error
    }
  }
}

/** @returns false where the disk can't do that */
function takeFreePlace(file: string, target: string): boolean {
  try {
    linkSync(file, target)
    return true
  } catch (error) {
    if ((error as NodeJS.ErrnoException).code === 'EEXIST') throw error
    return false
  }
}

function takeOver(file: number, { uid, gid }: Stats, mode: number): void {
  for (const owner of [uid, -1]) {
    try {
      fchownSync(file, owner, gid)
      break
    } catch {
      // Only an administrator may give files away, and only to their own groups may others.
    }
  }
  try {
    fchmodSync(file, mode & 0o7777)
  } catch (error) {
    // Some network folders know no permissions, and in others all files belong to whoever has mounted them.
    if (!['ENOTSUP', 'ENOSYS', 'EPERM'].includes((error as NodeJS.ErrnoException).code ?? '')) throw error
  }
}

/** An administrator may write everything, and in a shared folder a colleague's file could be replaced. */
export function respectProtection(filePath: string, { mode }: Stats): void {
  if (mode & WRITABLE) return
  throw Object.assign(new Error(`EACCES: the file is write-protected, '${filePath}'`), { code: 'EACCES' })
}

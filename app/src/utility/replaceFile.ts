import { randomUUID } from 'node:crypto'
import {
  closeSync,
  existsSync,
  fchmodSync,
  fchownSync,
  fsyncSync,
  linkSync,
  openSync,
  realpathSync,
  renameSync,
  rmSync,
  type Stats,
  statSync,
  writeFileSync,
} from 'node:fs'
import { writeFile } from 'node:fs/promises'
import { dirname, join } from 'node:path'

const WRITABLE = 0o222

interface Replacing {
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
  // An administrator may write everything, and in a shared folder a colleague's file could be replaced.
  if (old && !(old.mode & WRITABLE)) throw refusal(filePath)
  if (old) closeSync(openSync(filePath, 'r+'))
  replaceFile(filePath, content, options)
}

/** The name of the file itself may be as long as names can be. */
const temporaryFor = (target: string, id: string) => join(dirname(target), `${id}.tmp`)

/** Removes what an interrupted `writeOutput` has left. */
export function removeTemporary(filePath: string, id: string): void {
  rmSync(temporaryFor(existsSync(filePath) ? realpathSync(filePath) : filePath, id), { force: true })
}

/**
 * Writes a file beside the old one and then puts it in its place, with the old one's owner and permissions.
 * Whoever reads it meanwhile finds the old or the new contents, never a part of them.
 * @param mode permissions that the file has to have, whatever the old ones were
 * @param flush wait until the contents are on the disk
 */
export function replaceFile(
  filePath: string,
  content: string | Buffer,
  {
    mode,
    flush = true,
    mayReplace = () => true,
    isNew = false,
    id = randomUUID(),
  }: { mode?: number; flush?: boolean } & Replacing = {},
): void {
  const old = statSync(filePath, { throwIfNoEntry: false })
  const target = old ? realpathSync(filePath) : filePath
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
    if (mayReplace() && !(isNew && takeFreePlace(temporary, target))) renameSync(temporary, target)
    rmSync(temporary, { force: true })
  } catch (error) {
    rmSync(temporary, { force: true })
    throw error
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

function refusal(filePath: string): Error {
  return Object.assign(new Error(`EACCES: the file is write-protected, '${filePath}'`), { code: 'EACCES' })
}

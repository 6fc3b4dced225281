import { basename, dirname } from 'node:path'
import { messageOf } from '../utility/configFile'
import { i18n } from '../utility/i18n'
import { refuseSigns } from './fileNames'

const noAccess = (path: string) => i18n('You have no access to "%s", or it is write-protected.', path)
const taken = (path: string) => i18n('There is already a folder or file "%s".', path)
const inUse = (path: string) =>
  i18n('"%s" is open in another program. Close it there, then save again.', path)
const gone = (path: string) =>
  i18n('"%s" is no longer there. Its drive may be disconnected. Save again to write it anew.', path)
const silent = (path: string) => i18n('"%s" does not answer yet. Wait, or choose another folder.', path)
const noRoom = () => i18n('There is no room left on this disk.')

const TEXTS: Record<string, (path: string) => string> = {
  EACCES: noAccess,
  EPERM: noAccess,
  EROFS: noAccess,
  EBUSY: inUse,
  EEXIST: taken,
  GONE: gone,
  EISDIR: taken,
  ENOSPC: noRoom,
  EDQUOT: noRoom,
  ETIMEDOUT: silent,
  // So Windows says that a server can't be reached, or that a drive is empty.
  UNKNOWN: silent,
  ENAMETOOLONG: () => i18n('This name is too long.'),
}

/**
 * Why the user can't have what he wants of the disk.
 * @param path of a folder to look into, or of what was to be made
 * @param isNew it was to be made
 */
export function describeProblem(error: unknown, path: string, isNew: boolean): string {
  const { code = '', path: missing = path } = error as NodeJS.ErrnoException
  if (code === 'ENOENT' || code === 'ENOTDIR')
    return i18n('There is no folder "%s".', isNew ? dirname(missing) : path)
  // Without a rare sign something else is wrong.
  const refusal = code === 'EINVAL' ? refuseSigns(basename(path)) : undefined
  return refusal?.problem ?? TEXTS[code]?.(path) ?? messageOf(error)
}

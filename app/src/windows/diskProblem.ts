import { basename, dirname } from 'node:path'
import { messageOf } from '../utility/configFile'
import { i18n } from '../utility/i18n'

const noAccess = (path: string) => i18n('You have no access to "%s", or it is write-protected.', path)
const taken = (path: string) => i18n('There is already a folder or file "%s".', path)
const gone = (path: string) =>
  i18n('"%s" is no longer there. Its drive may be disconnected. Save again to write it anew.', path)
const noRoom = () => i18n('There is no room left on this disk.')

const TEXTS: Record<string, (path: string) => string> = {
  EACCES: noAccess,
  EPERM: noAccess,
  EROFS: noAccess,
  EEXIST: taken,
  GONE: gone,
  EISDIR: taken,
  ENOSPC: noRoom,
  EDQUOT: noRoom,
  ETIMEDOUT: (path) => i18n('"%s" does not answer yet. Wait, or choose another folder.', path),
  ENAMETOOLONG: () => i18n('This name is too long.'),
}

/** Signs that the file systems of sticks and of other systems take in no name. */
const RARE_SIGNS = /["*:<>?\\|]/g

/**
 * Why the user can't have what he wants of the disk.
 * @param path of a folder to look into, or of what was to be made
 * @param isNew it was to be made
 */
export function describeProblem(error: unknown, path: string, isNew: boolean): string {
  const { code = '', path: missing = path } = error as NodeJS.ErrnoException
  if (code === 'ENOENT' || code === 'ENOTDIR')
    return i18n('There is no folder "%s".', isNew ? dirname(missing) : path)
  const signs = new Set(basename(path).match(RARE_SIGNS))
  // Without any of them something else is wrong.
  if (code === 'EINVAL' && signs.size > 0)
    return i18n('On this disk a name cannot contain %s.', [...signs].map((sign) => `"${sign}"`).join(', '))
  return TEXTS[code]?.(path) ?? messageOf(error)
}

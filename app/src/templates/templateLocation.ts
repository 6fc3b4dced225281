import { dirname, join, sep } from 'node:path'
import { messageOf } from '../utility/configFile'
import { appName, constants } from '../utility/constants'
import { onDisk } from '../utility/disk'
import { type DiskTasks, diskTasks } from '../utility/diskTasks'
import { globals } from '../utility/globals'
import { log } from '../utility/log'
import { appPath, getDocumentsPath, getUserDataPath } from '../utility/paths'
import { endAfter } from '../utility/promise'

/** A share that is gone may take a minute to say so. */
const MS_FOR_AN_ANSWER = 5 * constants.ONE_SECOND
/** Gives up what is done with a share that has gone meanwhile. */
export const withinLimit = () => endAfter(60 * constants.ONE_SECOND)

/** Holds one folder of templates for each locale. */
export const builtInRoot = join(appPath, constants.TEMPLATE_FOLDER_NAME, constants.ZUV_TEMPLATE_FOLDER_NAME)

export const isBuiltIn = (path?: string) => `${path}${sep}`.startsWith(builtInRoot + sep)

type Looking = 'isFolder' | 'listTemplates' | 'readTemplate' | 'readTemplates'

/** Reads what belongs to templates. Only the program's own are known to lie on a disk that answers. */
export async function look<N extends Looking>(
  name: N,
  place: Parameters<DiskTasks[N]>[0],
  signal = withinLimit(),
): Promise<Awaited<ReturnType<DiskTasks[N]>>> {
  if (!isBuiltIn([place].flat()[0])) return onDisk(signal, name, ...([place] as Parameters<DiskTasks[N]>))
  return await (diskTasks[name] as (place: unknown) => ReturnType<DiskTasks[N]>)(place)
}

/** @returns why the path is no folder; nothing when it is one */
export async function checkTemplateLocation(path: string): Promise<string | undefined> {
  try {
    const found = await look('isFolder', path, AbortSignal.timeout(MS_FOR_AN_ANSWER))
    return found ? undefined : `${path} is not a directory.`
  } catch (error) {
    if (['ENOENT', 'ENOTDIR'].includes(`${(error as NodeJS.ErrnoException).code}`))
      return `Directory ${path} does not exist.`
    return `Error accessing directory ${path}: ${messageOf(error)}.`
  }
}

const isFolder = async (path: string) => (await checkTemplateLocation(path)) === undefined

/** Creates the folder when it is missing. */
export async function getDefaultTemplateLocation(): Promise<string> {
  const path = join(await getTemplatesBasePath(), appName, constants.TEMPLATE_FOLDER_NAME)
  await onDisk(AbortSignal.timeout(MS_FOR_AN_ANSWER), 'provideFolder', path)
  log.debug(`The default template location is ${path}.`)
  return path
}

async function getTemplatesBasePath(): Promise<string> {
  if (await isFolder(getDocumentsPath())) return getDocumentsPath()
  log.info("Unable to get the user's Documents folder, falling back to AppData as the template location.")
  return dirname(getUserDataPath())
}

export async function getBuiltInTemplateLocation(): Promise<string> {
  const own = join(builtInRoot, globals.locale)
  if (await isFolder(own)) return own
  log.info(`Built-in templates for ${globals.locale} are not available.`)
  const english = join(builtInRoot, constants.DEFAULT_LOCALE)
  if (await isFolder(english)) return english
  throw new Error('Built-in templates are not available.')
}

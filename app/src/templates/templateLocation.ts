import { mkdir, stat } from 'node:fs/promises'
import { dirname, join } from 'node:path'
import { messageOf } from '../utility/configFile'
import { appName, constants } from '../utility/constants'
import { globals } from '../utility/globals'
import { log } from '../utility/log'
import { appPath, getDocumentsPath, getUserDataPath } from '../utility/paths'
import { timeout } from '../utility/promise'

/** A share that is gone may take a minute to say so. */
const MS_FOR_AN_ANSWER = 5 * constants.ONE_SECOND

/** Holds one folder of templates for each locale. */
export const builtInRoot = join(appPath, constants.TEMPLATE_FOLDER_NAME, constants.ZUV_TEMPLATE_FOLDER_NAME)

/** @returns why the path is no folder; nothing when it is one */
export async function checkTemplateLocation(path: string): Promise<string | undefined> {
  try {
    const found = await timeout(stat(path), MS_FOR_AN_ANSWER, 'It does not answer')
    return found.isDirectory() ? undefined : `${path} is not a directory.`
  } catch (error) {
    if (['ENOENT', 'ENOTDIR'].includes(`${(error as NodeJS.ErrnoException).code}`))
      return `Directory ${path} does not exist.`
    return `Error accessing directory ${path}: ${messageOf(error)}.`
  }
}

export const isFolder = async (path: string) => (await checkTemplateLocation(path)) === undefined

/** Creates the folder when it is missing. */
export async function getDefaultTemplateLocation(): Promise<string> {
  const path = join(await getTemplatesBasePath(), appName, constants.TEMPLATE_FOLDER_NAME)
  await mkdir(path, { recursive: true })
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

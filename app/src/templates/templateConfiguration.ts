import { resolve } from 'node:path'
import { config } from '../utility/config'
import { messageOf } from '../utility/configFile'
import { globals, type TemplateSettings } from '../utility/globals'
import { log } from '../utility/log'
import { Queue } from '../utility/promise'
import {
  checkTemplateLocation,
  getBuiltInTemplateLocation,
  getDefaultTemplateLocation,
} from './templateLocation'
import * as templateScannerWindow from './templateScannerWindow'

/** The choice of the template folder, as the user's settings keep it. */
export interface TemplatesConfig {
  custom?: boolean
  /** Without one, custom templates lie in the user's documents. */
  location?: string | null
  enableManagement?: boolean
  /** A folder that is away is no failure: the templates that the database holds stay in use. */
  successWhenLocationUnavailable?: boolean
}

interface Choice {
  stored: TemplatesConfig
  inForce: TemplateSettings
  /** Absent while it is away. */
  folder?: string
}

/** One configuration is applied at a time, so that two scanners never run at once. */
const changes = new Queue()

/** Resolves when the folder that was last asked for has had its first scan, or can't have it. */
export const whenApplied = () => changes.add(async () => {})

/**
 * Puts the stored choice into force; a failure is only logged.
 * Resolves as soon as `globals.templates` stands, before the first scan.
 */
export function initialize(): Promise<void> {
  globals.templates = { custom: false }
  const chosen = changes.add(async () => {
    const read = (name: string, otherwise: unknown) => config.user.get(`templates.${name}`) ?? otherwise
    const custom = read('custom', false)
    const choice = await choose(
      custom,
      custom && read('location', null),
      read('enableManagement', false),
      read('successWhenLocationUnavailable', true),
    )
    globals.templates = choice.inForce
    return choice
  })
  changes
    .add(async () => follow(await chosen))
    .catch((error) => log.error(`Unable to apply the initial template configuration: ${messageOf(error)}`))
  return chosen.then(
    () => {},
    () => {},
  )
}

/** Stores a choice and puts it into force. Exactly one of the callbacks ends it. */
export function setTemplateConfiguration(
  custom: unknown,
  location: unknown,
  enableManagement: unknown,
  successWhenLocationUnavailable: unknown,
  onSuccess: () => void,
  onError: (error: Error) => void,
): void {
  changes
    .add(async () => {
      await templateScannerWindow.close()
      const choice = await choose(custom, location, enableManagement, successWhenLocationUnavailable)
      config.user.set('templates', choice.stored)
      globals.templates = choice.inForce
      await follow(choice)
    })
    .then(() => onSuccess(), onError)
}

/** Ends the scanning; fails when that takes too long. */
export const dispose = (): Promise<void> => changes.add(templateScannerWindow.close)

async function follow({ folder }: Choice): Promise<void> {
  if (folder === undefined) return
  log.info(`Using templates in ${folder}.`)
  await templateScannerWindow.create(folder)
}

async function choose(
  custom: unknown,
  location: unknown,
  manage: unknown,
  mayBeAway: unknown,
): Promise<Choice> {
  if (!custom) {
    if (location) log.error('Template location is ignored when using built-in templates.')
    if (manage) log.error('Template management cannot be enabled when using built-in templates.')
    const folder = await getBuiltInTemplateLocation().catch(unableToGet('built-in'))
    return { stored: { custom: false }, inForce: { custom: false }, folder }
  }
  const stored = { custom: true, enableManagement: !!manage }
  if ((location ?? '') === '') {
    const folder = await getDefaultTemplateLocation().catch(unableToGet('default'))
    return { stored, inForce: { ...stored, location: folder }, folder }
  }
  if (typeof location !== 'string') throw new Error('Template location invalid.')
  return chooseFolder(resolve(location), !!manage, !!mayBeAway)
}

async function chooseFolder(
  location: string,
  enableManagement: boolean,
  mayBeAway: boolean,
): Promise<Choice> {
  const inForce = { custom: true, location, enableManagement }
  const stored = { ...inForce, successWhenLocationUnavailable: mayBeAway }
  const problem = await checkTemplateLocation(location)
  if (problem === undefined) {
    log.debug(`Template location ${location} valid.`)
    return { stored, inForce, folder: location }
  }
  const message = `Template location ${location} unavailable: ${problem}`
  log.error(message)
  if (!mayBeAway) throw new Error(message)
  return { stored, inForce: { custom: true, enableManagement: false } }
}

const unableToGet = (kind: string) => (error: unknown) => {
  throw new Error(`Unable to get the ${kind} template location: ${messageOf(error)}`)
}

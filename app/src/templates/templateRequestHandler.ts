/*
 * Turns a request's address, method and body into a call on the template database, and the result
 * or error into a reply. The path and method pick a handler from a table. Reads go straight to the
 * database, while saving and deleting run as a `database.change` and so take turns with the scans.
 * Those two deal with the shared file first and the database after it, so that a failure on the
 * share leaves the entry as it was.
 */
import { randomUUID } from 'node:crypto'
import { dirname } from 'node:path'
import type { Routes } from '../runtime/routes'
import { messageOf } from '../utility/configFile'
import { onDisk } from '../utility/disk'
import { globals } from '../utility/globals'
import { log } from '../utility/log'
import * as httpErrors from './httpErrors'
import type { TemplateDatabase } from './TemplateDatabase'
import { whenApplied } from './templateConfiguration'
import { openTemplateDatabase } from './templateDatabaseManager'
import { idOf, type Source } from './templateFile'
import { checkTemplateLocation, isBuiltIn, look, withinLimit } from './templateLocation'
import { areSameTemplates, parseTemplateRecord, type TemplateRecord } from './templateRecord'

const CONTENT_TYPE_JSON = 'application/json'
const CONTENT_TYPE_TEXT = 'text/plain'

export interface ServiceReply {
  status: number
  type: string
  body: string
}

/** The address of a request, whose path is taken piece by piece. */
class Route {
  private readonly url: URL
  private readonly elements: string[]

  /**
   * Splitting comes before decoding, so a `%2F` within a name doesn't cut it in two.
   * `service:/templates/group/en/My%20Group` gives 'templates', 'group', 'en' and 'My Group';
   * empty and blank pieces are dropped.
   */
  constructor(address: string) {
    this.url = new URL(address)
    const pieces = this.url.pathname.split('/')
    this.elements = pieces.map((piece) => decodeURIComponent(piece).trim()).filter(Boolean)
  }

  getNextElement(): string {
    const element = this.elements.shift()
    if (element === undefined) throw httpErrors.badRequest()
    return element
  }

  getLastElement(): string {
    const element = this.getNextElement()
    this.checkEnd()
    return element
  }

  isEnd(): boolean {
    return this.elements.length === 0
  }

  checkEnd(): void {
    if (!this.isEnd()) throw httpErrors.badRequest()
  }

  getSearchParam(name: string): string | undefined {
    return this.url.searchParams.get(name) ?? undefined
  }
}

/** A text is answered as it is, any other result as JSON, and none with "Not Found". */
type Handler = (route: Route, database: TemplateDatabase, body: string) => unknown

const ACTIONS: Record<string, Record<string, Handler>> = {
  groups: {
    GET(route, database) {
      route.checkEnd()
      return database.getTemplateGroups()
    },
  },
  group: {
    // A missing element stands for the default group, whose name is empty, because the route drops
    // empty pieces.
    GET: (route, database) =>
      database.findTemplates(route.isEnd() ? '' : route.getLastElement(), route.getSearchParam('s')),
  },
  allgroups: {
    GET(route, database) {
      route.checkEnd()
      return database.findAllTemplates(route.getSearchParam('s'))
    },
  },
  location: {
    GET(route, database) {
      route.checkEnd()
      const distance = Number(route.getSearchParam('distance') ?? 0)
      const [latitude, longitude] = [degreesOf(route, 'latitude', 90), degreesOf(route, 'longitude', 180)]
      if (Number.isNaN(distance)) throw httpErrors.badRequest('Invalid distance.')
      return database.findTemplatesByLocation(latitude, longitude, distance)
    },
  },
  template: {
    GET: (route, database) => database.getTemplateSvg(route.getLastElement()),
    POST: save,
    DELETE: remove,
  },
}

/** Answers what pages send to the address "service:". */
export function setSession(routes: Routes): void {
  // `/service/templates/allgroups/en?s=pump` becomes `service:/templates/allgroups/en?s=pump`.
  routes.add('service', ({ url, method, body }) =>
    handleServiceRequest(`service:${url.pathname.slice('/service'.length)}${url.search}`, method, `${body}`),
  )
}

export async function handleServiceRequest(
  address: string,
  method: string,
  body = '',
): Promise<ServiceReply> {
  try {
    const result = await processRequest(new Route(address), method.toUpperCase(), body)
    // An unknown diagram is undefined and gives 404; the `false` of a deletion that found nothing
    // is a result and goes out as JSON with 200.
    if (result === undefined) throw httpErrors.notFound()
    const status = httpErrors.status.SUCCESS
    if (typeof result === 'string') return { status, type: CONTENT_TYPE_TEXT, body: result }
    return { status, type: CONTENT_TYPE_JSON, body: JSON.stringify(result) }
  } catch (error) {
    const { status } = error instanceof httpErrors.HttpError ? error : httpErrors.internalServerError()
    log.error(`Error processing template request ${address}: ${status} - ${messageOf(error)}`)
    return { status, type: CONTENT_TYPE_TEXT, body: messageOf(error) }
  }
}

async function processRequest(route: Route, method: string, body: string): Promise<unknown> {
  // The elements are taken from left to right, and the locale must be there though it isn't used:
  // the handlers get only what follows it.
  const [type, action, _locale] = [route.getNextElement(), route.getNextElement(), route.getNextElement()]
  if (type !== 'templates' || !Object.hasOwn(ACTIONS, action)) throw httpErrors.badRequest()
  const handler = ACTIONS[action]![method]
  if (!handler) throw httpErrors.methodNotAllowed()
  await whenApplied()
  if (method !== 'GET') await checkFolderAnswers()
  return handler(route, openTemplateDatabase(), body)
}

/** On a share that hangs, a change would wait for the scan before it, and then for itself. */
async function checkFolderAnswers(): Promise<void> {
  const { location } = globals.templates ?? {}
  const problem = location && (await checkTemplateLocation(location))
  if (problem) throw httpErrors.internalServerError(problem)
}

function degreesOf(route: Route, name: string, limit: number): number {
  // `Number('')` is 0, which would pass for the equator, so a missing or blank value is made NaN.
  const degrees = Number(route.getSearchParam(name)?.trim() || Number.NaN)
  // The negated comparison catches NaN as well: for a limit of 90, -90 passes while 90.5 and NaN
  // are refused.
  if (!(Math.abs(degrees) <= limit)) throw httpErrors.badRequest(`Invalid ${name}.`)
  return degrees
}

function save(route: Route, database: TemplateDatabase, body: string): Promise<string> {
  route.checkEnd()
  const withFile = !!route.getSearchParam('file')
  const change = parseTemplateRecord(body)
  if (!change) throw httpErrors.badRequest()
  const { previous, ...record } = change
  const folder = globals.templates?.location
  if (!folder) throw httpErrors.internalServerError()
  checkMayChange(folder)
  return database.change(async () => {
    // Looked up inside the change, since a scan or another request may have removed the template
    // while this one waited.
    const known = record.templateId ? database.getTemplate(record.templateId) : undefined
    if (record.templateId && !known) throw httpErrors.conflict()
    let source = known?.source
    if (withFile && source) {
      checkMayChange(dirname(source.path))
      // The new stamp goes into the database with the record, so the next scan doesn't take this
      // save for a change.
      source = await update(record, source.path, previous)
    } else if (withFile)
      source = await onDisk(withinLimit(), 'createTemplate', record, folder, known?.summary.templateId)
    // A new file's id has to come from its name, as the scanner derives it that way too; another
    // id would make a second entry for the same file.
    const id = record.templateId || (source ? idOf(source.path) : randomUUID())
    await database.putTemplate(id, record, source)
    return id
  })
}

async function update(record: TemplateRecord, path: string, previous?: TemplateRecord): Promise<Source> {
  const check = async () => {
    if (previous && !(await checkIsStill(previous, path))) throw httpErrors.conflict()
  }
  await check()
  // If the write failed because a colleague changed or removed the file after the first check, the
  // second one answers with 412 or 409; otherwise the first error is passed on.
  return onDisk(withinLimit(), 'updateTemplate', record, path, previous).catch(async (error) => {
    await check()
    throw error
  })
}

/**
 * The folder is shared, and the database lags behind it.
 * @returns nothing for a template that is gone
 */
async function checkIsStill(previous: TemplateRecord, path: string): Promise<TemplateRecord | undefined> {
  const present = await look('readTemplate', path)
  if (present && !areSameTemplates(present, previous))
    throw httpErrors.preconditionFailed('This template has been changed meanwhile.')
  return present
}

/** @param body the template as its user sees it */
function remove(route: Route, database: TemplateDatabase, body: string): Promise<boolean> {
  const id = route.getLastElement()
  // A body without a valid template leaves `previous` undefined, and the file is then removed
  // without a comparison.
  const previous = parseTemplateRecord(body)
  return database.change(async () => {
    const known = database.getTemplate(id)
    if (!known) return false
    checkMayChange(known.source ? dirname(known.source.path) : globals.templates?.location)
    if (known.source && previous) await checkIsStill(previous, known.source.path)
    // The file goes first: if that fails, the entry stays. With the entry dropped first, the next
    // scan would bring the template back.
    if (known.source) await onDisk(withinLimit(), 'removeTemplate', known.source.path)
    return database.deleteTemplate(id)
  })
}

/** Only the folder in force may be changed, and never that of the built-in templates. */
function checkMayChange(folder: string | undefined): void {
  const { enableManagement, location } = globals.templates ?? {}
  // Entries from a folder used before can remain while the new one can't be listed; their folder
  // differs from `location`, so changing them is refused.
  if (!enableManagement || folder !== location || isBuiltIn(folder)) throw httpErrors.forbidden()
}

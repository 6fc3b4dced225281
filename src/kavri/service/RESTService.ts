/*
 * Builds addresses and bodies for two servers and sends them through the helpers that add the
 * session token. The public methods compose an address and hand it to get or post; both end in
 * answer, which reports a failure and rejects with the error that handleError returns. Where the
 * servers are is known from initialize until reset, and outside that span the requests throw
 * before anything is sent.
 */
import { kavri } from '../kavri'
import { Measurement } from '../utility/Measurement'
import { isNonEmptyString } from '../utility/Utility'
import {
  getWithSessionToken,
  handleError,
  postWithSessionToken,
  type RequestOptions,
} from '../utility/UtilityXhr'

/** Where the requests go; asked anew each time. */
export interface ServiceAddresses {
  getServiceId(): string
  getTemplateServiceUrl(): string
}

/** Failures that are logged without a message to the user: all of them, or those with these statuses. */
type LogOnly = boolean | readonly number[]

/**
 * Extra milliseconds for each character of a body.
 */
const DEFAULT_EXTEND_FACTOR = 0.001
const headers = { 'Content-Type': 'text/plain' }

let addresses: ServiceAddresses | undefined

function service(): string {
  return connected().getServiceId()
}

function templates(path: string, locale: string | undefined): string {
  // A missing or empty locale becomes en-US; others go out as given, without a change of case.
  const language = encodeURIComponent(isNonEmptyString(locale) ? locale : 'en-US')
  return `${connected().getTemplateServiceUrl()}/${path}/${language}`
}

function connected(): ServiceAddresses {
  // The public methods aren't async, so this reaches their caller as a direct throw and not as a
  // rejected promise.
  if (!addresses) throw new Error('REST Service not initialized')
  return addresses
}

async function answer(request: Promise<string>, logOnly: LogOnly): Promise<string> {
  try {
    // The await is needed: returning the bare promise would let its rejection slip past the catch.
    return await request
  } catch (error) {
    throw handleError(error, true, logOnly)
  }
}

function get(url: string, logOnly: LogOnly = false): Promise<string> {
  return answer(getWithSessionToken(url, { headers }), logOnly)
}

/** Long bodies get more time. */
function post(url: string, record: object, logOnly: LogOnly = false): Promise<string> {
  const data = JSON.stringify(record)
  const { requestTimeout = 30000, requestTimeoutExtendFactor } = kavri.config
  // A body of 50,000 characters gets 30000 + 50 ms with the defaults. A factor of 0 counts as not
  // set and gives the default one.
  const timeout =
    requestTimeout + Math.ceil(data.length * (requestTimeoutExtendFactor || DEFAULT_EXTEND_FACTOR))
  const options: RequestOptions<'text'> = { headers, data, timeout }
  return answer(postWithSessionToken(url, options), logOnly)
}

function search(text: string | undefined): string {
  // 'a&b' becomes '?s=a%26b'; without the encoding the server would see a second parameter. An
  // empty text adds nothing.
  return isNonEmptyString(text) ? `?s=${encodeURIComponent(text)}` : ''
}

/** Asks the editor's web service and the template store. Answers are texts, read by whoever asks. */
export const RESTService = {
  initialize(facade: ServiceAddresses): void {
    if (addresses) throw new Error('REST Service already initialized')
    addresses = facade
  },

  reset(): void {
    // Called for its throw when there is nothing to reset.
    connected()
    addresses = undefined
  },

  getServiceInformation(): Promise<string> {
    // Failures of this request are logged without telling the user. The acronym stands after the
    // spread, so it replaces the one in the answer.
    return get(`${service()}/info`, true).then((text) =>
      JSON.stringify({ ...JSON.parse(text), productAcronym: 'Sarvelle' }),
    )
  },

  convertLegacyDiagram(data: unknown): Promise<string> {
    return post(`${service()}/convert`, { data }, true)
  },

  /** The diagram's unit of measure goes with it. */
  rasterizeDiagram(data: string, options: object): Promise<string> {
    // The diagram and its unit stand after the options and win over fields of the same name.
    return post(`${service()}/rasterize`, { ...options, data, uom: Measurement.currentUom })
  },

  getTemplateGroups(locale?: string): Promise<string> {
    return get(templates('groups', locale))
  },

  findTemplates(group: string, text?: string, locale?: string): Promise<string> {
    // The group is encoded, so a slash in its name doesn't split the path. A 404 is just logged;
    // other failures are reported to the user as well.
    return get(`${templates('group', locale)}/${encodeURIComponent(group)}${search(text)}`, [404])
  },

  findAllTemplates(text?: string, locale?: string): Promise<string> {
    return get(templates('allgroups', locale) + search(text))
  },

  findTemplatesByLocation(
    latitude: number,
    longitude: number,
    distance: number,
    locale?: string,
  ): Promise<string> {
    // Object.entries keeps the order in which the names are written here, so the query has a fixed
    // order.
    const query = Object.entries({ latitude, longitude, distance }).map(
      ([name, value]) => `${name}=${encodeURIComponent(value)}`,
    )
    return get(`${templates('location', locale)}?${query.join('&')}`)
  },

  /** The id goes into the address as it is: it may hold a path. */
  getTemplate(templateId: string, locale?: string): Promise<string> {
    return get(`${templates('template', locale)}/${templateId}`, [404])
  },
}

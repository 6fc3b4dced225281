/*
 * Sends web requests with `fetch` and gives the answer as text, JSON or a blob. The exported
 * request functions all lead to `request`, after adding their headers on the way; what fails there
 * while sending or reading becomes a `RequestError` that names the address and the reason. Nothing
 * is reported by itself: the caller passes the error to `handleError`, which puts words for the
 * user in its message and publishes it.
 */
import { kavri } from '../kavri'
import { findText, format, nls } from '../nls'
import { Topic } from '../tenum'
import { publish } from '../topic'
import { features } from './Compatibility'
import './config'
import { isNonEmptyString } from './Utility'
import { sessionTokenFor } from './Utility/sessionToken'

export interface Answers {
  text: string
  json: unknown
  blob: Blob
}

export interface RequestOptions<As extends keyof Answers = keyof Answers> {
  /** Milliseconds; that of the configuration when absent. */
  timeout?: number
  /** A header without a value isn't sent. */
  headers?: Record<string, string | null>
  handleAs?: As
  /**
   * `fetch` refuses a body with GET, which ends as a `RequestError` without a response.
   */
  data?: BodyInit
  /** Gives the request up before its time has run out. */
  signal?: AbortSignal
}

/** Without a response, the server wasn't reached or took too long. */
export class RequestError extends Error {
  override name = 'RequestError'
  /**
   * Set by `handleError`; 0 stands for no response.
   */
  errorNumber?: number

  constructor(
    message: string,
    readonly response?: { status: number; statusText?: string; data?: string },
  ) {
    super(message)
  }
}

export function get<As extends keyof Answers = 'text'>(
  url: string,
  options: RequestOptions<As> = {},
): Promise<Answers[As]> {
  return request('GET', url, options)
}

export function getWithSessionToken<As extends keyof Answers = 'text'>(
  url: string,
  options: RequestOptions<As> = {},
): Promise<Answers[As]> {
  return get(url, withSessionToken(url, options))
}

export function post<As extends keyof Answers = 'text'>(
  url: string,
  options: RequestOptions<As> = {},
): Promise<Answers[As]> {
  // The caller's headers come last, so they can replace this one, or drop it with null. The
  // spelling must be the same, as object keys differ by case.
  const headers = { 'X-Requested-With': 'XMLHttpRequest', ...options.headers }
  return request('POST', url, { ...options, headers })
}

export function postWithSessionToken<As extends keyof Answers = 'text'>(
  url: string,
  options: RequestOptions<As> = {},
): Promise<Answers[As]> {
  return post(url, withSessionToken(url, options))
}

/** For services that wrap their answer in a function call. It is read, never run. */
export async function getJsonP(url: string, ask: (url: string) => Promise<string> = get): Promise<unknown> {
  const text = await ask(`${url}${url.includes('?') ? '&' : '?'}jsonp=callback`)
  // No bracket, brace or quote may precede the first parenthesis, so plain JSON like {"a":"f(1)"}
  // doesn't match and is read whole. The greedy middle part reaches to the last parenthesis, which
  // keeps a ")" inside a string.
  const [, argument = text] = /^[^([{"]*\((.*)\)\s*;?\s*$/s.exec(text) ?? []
  return readJson(argument, url)
}

/** Reports a failure, in words that the user can act on when it is one of a request. */
export function handleError<Failure>(
  error: Failure,
  isWebService = false,
  silent: boolean | readonly number[] = false,
): Failure {
  if (error instanceof RequestError) {
    const status = error.response?.status ?? 0
    // Kept before the message is overwritten. Handling the same error twice would publish the
    // user's text as the detail.
    const detail = error.message
    error.message = describe(status, error.response?.data, isWebService)
    error.errorNumber = status
    const isSilent = typeof silent === 'boolean' ? silent : silent.includes(status)
    publish(Topic.exceptionOccurred, error, status, error.message, detail, isSilent)
  } else {
    // Without a status a list can't match, so only `true` silences these.
    publish(Topic.exceptionOccurred, error, undefined, undefined, undefined, silent === true)
  }
  return error
}

/**
 * Other statuses get the general text, even if `findText` knew one for them.
 */
const DESCRIBED = [0, 200, 401, 407, 500, 503]

function describe(status: number, answer: string | undefined, isWebService: boolean): string {
  const text = format(nls.errorMessages.httpErrorDefault, { httpStatus: status })
  if (features.cef && status > 0) return text
  if (status === 400 && isNonEmptyString(answer)) return answer
  // For example 'ws_httpError503' for a web service and 'httpError503' otherwise; a text that
  // isn't found gives way to the general one.
  const key = `${isWebService ? 'ws_' : ''}httpError${status}`
  return (DESCRIBED.includes(status) && findText(nls.errorMessages, key)) || text
}

function withSessionToken<As extends keyof Answers>(
  url: string,
  options: RequestOptions<As>,
): RequestOptions<As> {
  const token = sessionTokenFor(url)
  // Placed last, the token replaces an `Authorization` of the caller, whose own options stay
  // unchanged.
  return token ? { ...options, headers: { ...options.headers, Authorization: `Bearer ${token}` } } : options
}

async function request<As extends keyof Answers>(
  method: string,
  url: string,
  options: RequestOptions<As>,
): Promise<Answers[As]> {
  // The configuration is read at each call. A timeout of 0 doesn't mean unlimited: it aborts
  // almost at once.
  const { timeout = kavri.config.requestTimeout ?? 30000, headers = {}, handleAs, data } = options
  const sent = Object.entries(headers).filter((header): header is [string, string] => header[1] !== null)
  // Whichever signal comes first ends the request, also while the body is being read. `flat`
  // removes the empty array that stands for an absent signal.
  const signal = AbortSignal.any([AbortSignal.timeout(timeout), options.signal ?? []].flat())
  try {
    const response = await fetch(url, { method, headers: sent, body: data, signal })
    if (!response.ok) throw new RequestError(failure(url, response.status), await statusAndBody(response))
    if (handleAs === 'blob') return (await response.blob()) as Answers[As]
    const text = await response.text()
    return (handleAs === 'json' ? readJson(text, url) : text) as Answers[As]
  } catch (error) {
    // Already complete with its response; wrapping it again would lose the status.
    if (error instanceof RequestError) throw error
    const { name, message } = error as Error
    throw new RequestError(failure(url, name === 'TimeoutError' ? nls.errorMessages.httpError0 : message))
  }
}

async function statusAndBody(response: Response) {
  return { status: response.status, statusText: response.statusText, data: await response.text() }
}

function readJson(text: string, url: string): unknown {
  try {
    return JSON.parse(text)
  } catch {
    // The fixed status has `describe` look for the text of 200 instead of the one for no response.
    throw new RequestError(failure(url, 'The answer is no JSON'), { status: 200, data: text })
  }
}

/** Without the query: it can hold keys and tokens, and failures are logged. */
function failure(url: string, reason: string | number): string {
  return `${url.split('?')[0]}: ${reason}`
}

/*
 * Checks the request functions against a real HTTP server on this machine instead of a replaced
 * `fetch`. The server keeps the latest request in `received` and answers from the table `answers`,
 * while a subscription collects in `reports` what `handleError` publishes. The hooks start the
 * server once; around each test they subscribe anew and afterwards clear reports and
 * configuration.
 */
import { createServer, type IncomingHttpHeaders } from 'node:http'
import type { AddressInfo } from 'node:net'
import { afterAll, afterEach, beforeAll, beforeEach, expect, test } from 'vitest'
import { kavri } from '../kavri'
import { Topic } from '../tenum'
import { releaseAll, subscribe } from '../topic'
import * as UtilityXhr from './UtilityXhr'

let received: { method?: string; headers: IncomingHttpHeaders; body: string }
/**
 * Looked up by path and query together, so '/wrapped' answers only if `getJsonP` has added its
 * parameter with '&'. A path that isn't listed, such as '/silence', gets no response at all.
 */
const answers: Record<string, [status: number, body: string]> = {
  '/text': [200, 'ok'],
  '/json': [200, '{"a":1}'],
  '/wrapped?q=1&jsonp=callback': [200, 'callback({"a":[1,")"]});\n'],
  '/bad': [400, 'Wrong locale'],
  '/missing?key=secret': [404, ''],
  '/busy': [503, ''],
}
const server = createServer(async (request, response) => {
  let body = ''
  for await (const part of request) body += part
  received = { method: request.method, headers: request.headers, body }
  const answer = answers[request.url!]
  if (answer) response.writeHead(answer[0]).end(answer[1])
})
let host: string
const reports: unknown[][] = []

beforeAll(async () => {
  // Port 0 has the system choose a free one, which `address()` can tell only once the server
  // listens.
  await new Promise<void>((listening) => server.listen(0, '127.0.0.1', listening))
  host = `http://127.0.0.1:${(server.address() as AddressInfo).port}`
})
afterAll(() => {
  server.closeAllConnections()
  server.close()
})
beforeEach(() => {
  kavri.baseUrl = 'https://editor.example/'
  subscribe(Topic.exceptionOccurred, (...report) => reports.push(report))
})
afterEach(() => {
  releaseAll()
  // Emptied in place, since the subscriber pushes into this same array.
  reports.length = 0
  kavri.config = {}
})

test('answers come as text, as JSON, and out of a function call that never runs', async () => {
  expect(await UtilityXhr.get(`${host}/text`)).toBe('ok')
  expect(await UtilityXhr.get(`${host}/json`, { handleAs: 'json' })).toEqual({ a: 1 })
  expect(await UtilityXhr.getJsonP(`${host}/wrapped?q=1`)).toEqual({ a: [1, ')'] })
})

test('the session token goes to the service only', async () => {
  kavri.config = { sessionToken: 'secret' }
  await UtilityXhr.postWithSessionToken(`${host}/text`, { data: 'body', headers: { Accept: null } })
  expect(received).toMatchObject({ method: 'POST', body: 'body' })
  expect(received.headers).toMatchObject({ 'x-requested-with': 'XMLHttpRequest' })
  expect(received.headers.authorization).toBeUndefined()
  // Until here no service address was configured, and the same host got no token; now it does.
  kavri.config.serviceUrl = host
  await UtilityXhr.getWithSessionToken(`${host}/text`, { headers: { 'Content-Type': 'text/plain' } })
  expect(received.headers).toMatchObject({ authorization: 'Bearer secret', 'content-type': 'text/plain' })
})

const GENERIC = 'HTTP error 404 occurred while processing your last action.'

// Path, `isWebService` and `silent`, then the expected status, text and silence. The list [503]
// silences '/busy' but not the 400 of '/bad'.
test.each([
  ['/missing?key=secret', true, false, [404, GENERIC, false]],
  ['/bad', true, [503], [400, 'Wrong locale', false]],
  [
    '/busy',
    true,
    [503],
    [503, 'The diagram service is busy. It may work to retry again in a few moments.', true],
  ],
  ['/busy', false, true, [503, 'HTTP error 503 occurred while processing your last action.', true]],
  ['/silence', false, false, [0, expect.stringMatching(/^No response from the server/), false]],
] as const)(
  '%s fails with words for the user',
  async (path, isWebService, silent, [status, summary, isSilent]) => {
    // Cuts short the wait for an answer that never comes; the default would be 30 seconds.
    const timeout = path === '/silence' ? 200 : undefined
    const error = await UtilityXhr.get(host + path, { timeout }).catch((reason): Error => reason)
    expect(UtilityXhr.handleError(error, isWebService, silent)).toBe(error)
    expect(error).toMatchObject({ message: summary, errorNumber: status })
    expect(reports).toEqual([[error, status, summary, expect.stringContaining(host), isSilent]])
    expect(String(reports[0][3])).not.toContain('secret')
  },
)

test('an answer that is no JSON, and errors of another kind', async () => {
  const error = await UtilityXhr.get(`${host}/text`, { handleAs: 'json' }).catch((reason): Error => reason)
  expect(UtilityXhr.handleError(error as Error).message).toBe(
    'An error occurred processing your last action.',
  )
  const other = new Error('other')
  UtilityXhr.handleError(other, true, [500])
  // The list [500] doesn't silence this error, as it has no status to compare.
  expect(reports[1]).toEqual([other, undefined, undefined, undefined, false])
})

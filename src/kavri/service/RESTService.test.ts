/*
 * Checks the addresses, bodies, time limits and error reports of RESTService while a stub stands
 * in for fetch. The stub records each request and hands out the queued answers in order, so a test
 * fills the queue before it calls the service and reads the requests afterwards. The service
 * refuses a second initialize, which is why it is set up before and reset after each test.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { kavri } from '../kavri'
import { Topic } from '../tenum'
import { releaseAll, subscribe } from '../topic'
import { RESTService } from './RESTService'

const requests: [url: string, options: RequestInit][] = []
const answers: Response[] = []

beforeEach(() => {
  // Emptied in place, because the stub works on these same arrays.
  requests.length = answers.length = 0
  kavri.baseUrl = 'https://page.example/'
  // A new object for each test, so the factor that one test sets doesn't reach the next.
  kavri.config = { requestTimeout: 30000 }
  vi.stubGlobal('fetch', async (url: string, options: RequestInit) => {
    requests.push([url, options])
    // The default is made anew at each call, since the body of a response can be read just once.
    return answers.shift() ?? new Response('answer')
  })
  RESTService.initialize({
    getServiceId: () => 'https://editor.example',
    // Differs from the service's address, so a request sent to the wrong one shows up.
    getTemplateServiceUrl: () => 'service:/templates',
  })
})

afterEach(() => {
  RESTService.reset()
  // Drops the subscription to reported errors that a test leaves behind.
  releaseAll()
  vi.unstubAllGlobals()
})

// The rows cover the fallback to en-US for an empty locale, an empty group that still leaves its
// slash, and the slash in an id that stays while the one in a group becomes %2F.
test.each([
  ['/groups/en-US', () => RESTService.getTemplateGroups('')],
  ['/group/it-it/A%2FB%20%26%20C', () => RESTService.findTemplates('A/B & C', '', 'it-it')],
  ['/group/en-us/?s=a%26b', () => RESTService.findTemplates('', 'a&b', 'en-us')],
  ['/allgroups/en-us?s=left%20turn', () => RESTService.findAllTemplates('left turn', 'en-us')],
  [
    '/location/en-us?latitude=39.1&longitude=-94.5&distance=200',
    () => RESTService.findTemplatesByLocation(39.1, -94.5, 200, 'en-us'),
  ],
  ['/template/en-us/group/7.svg', () => RESTService.getTemplate('group/7.svg', 'en-us')],
])('templates are asked for at %s', async (path, ask) => {
  expect(await ask()).toBe('answer')
  expect(requests[0]![0]).toBe(`service:/templates${path}`)
})

test('the service tells about itself, but not who makes the product', async () => {
  // The acronym in the answer must give way to the service's own.
  answers.push(new Response('{"productVersion":"25.0","productAcronym":"X"}'))
  const information = JSON.parse(await RESTService.getServiceInformation())
  expect(information).toEqual({ productVersion: '25.0', productAcronym: 'Sarvelle' })
  expect(requests[0]![0]).toBe('https://editor.example/info')
})

test('a diagram to be drawn goes with its unit; long ones get more time', async () => {
  const timeout = vi.spyOn(AbortSignal, 'timeout')
  // With the 43 characters around it the body has 2,000,043; times 0.001, rounded up, that adds
  // 2001 ms to the 30000.
  const diagram = 'x'.repeat(2_000_000)
  // The data and uom given here must lose against the diagram and its unit.
  await RESTService.rasterizeDiagram(diagram, { width: 5, data: 'other', uom: 'other' })
  const [url, { method, body }] = requests[0]!
  expect([url, method]).toEqual(['https://editor.example/rasterize', 'POST'])
  expect(JSON.parse(body as string)).toEqual({ width: 5, data: diagram, uom: 'feetAndInches' })
  expect(timeout).toHaveBeenLastCalledWith(30000 + Math.ceil((body as string).length * 0.001))
  kavri.config.requestTimeoutExtendFactor = 0.01
  await RESTService.convertLegacyDiagram('y')
  // The body has 12 characters: 12 × 0.01 is 0.12, rounded up to 1 ms.
  expect(timeout).toHaveBeenLastCalledWith(30001)
})

// The last column says whether the failure is just logged. A 404 is for getTemplate but not for
// getTemplateGroups, a 503 isn't for getTemplate, and convertLegacyDiagram logs whatever the
// status.
test.each([
  ['getTemplateGroups', 404, 'HTTP error 404 occurred while processing your last action.', false],
  ['getTemplate', 404, 'HTTP error 404 occurred while processing your last action.', true],
  ['getTemplate', 503, 'The diagram service is busy.', false],
  ['convertLegacyDiagram', 400, 'no such format', true],
] as const)('%s answers %i', async (operation, status, message, isLogOnly) => {
  const reports: unknown[][] = []
  // The error itself is split off, so index 0 of a report is the status, 1 the message and 3 the
  // mark for logging only.
  subscribe(Topic.exceptionOccurred, (_error, ...report) => void reports.push(report))
  answers.push(new Response('no such format', { status }))
  await expect(RESTService[operation]('a')).rejects.toMatchObject({ errorNumber: status })
  expect(reports[0]![0]).toBe(status)
  expect(reports[0]![1]).toContain(message)
  expect(reports[0]![3]).toBe(isLogOnly)
})

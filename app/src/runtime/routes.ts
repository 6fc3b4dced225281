import type { Protocol } from 'devtools-protocol'
import { isForOutside, OutsideRoute } from './outside'
import type { Session } from './session'
import type { ShellWindow } from './shellWindow'

/** The address under which pages find the program. No network ever sees it: the main process answers. */
export const ORIGIN = 'https://lintrova-draw.invalid'

/** What a document may load and run: only what the program gives it. Web services are asked by way of a route. */
const CONTENT_SECURITY_POLICY = [
  "default-src 'none'",
  "script-src 'self'",
  'worker-src blob:',
  "style-src 'self' 'unsafe-inline'",
  "img-src 'self' data: blob:",
  "font-src 'self' data:",
  "connect-src 'self' data: blob:",
  "frame-src 'self'",
  "object-src 'self'",
  "base-uri 'none'",
  "form-action 'none'",
].join('; ')

export interface PageRequest {
  method: string
  url: URL
  body: Buffer
  /** The window whose page asks; absent for frames inside a page. */
  window?: ShellWindow
}

export interface PageResponse {
  status?: number
  type?: string
  body?: string | Buffer
}

export type Route = (request: PageRequest) => PageResponse | Promise<PageResponse>

export interface RoutesOptions {
  /** The program's name and version, as in "Name/1.2". */
  product: string
  /** The window with this main frame. */
  findWindow(frameId: string): Promise<ShellWindow | undefined>
  /** Hears of each request that failed. */
  onFailure(message: string): void
}

/** Answers the requests that pages send to the program, by the first part of their path. */
export class Routes {
  private readonly routes = new Map<string, Route>()
  private readonly outside: OutsideRoute

  constructor(
    private readonly session: Session,
    private readonly options: RoutesOptions,
  ) {
    this.outside = new OutsideRoute(session, ORIGIN, options.product)
    session.on('Fetch.requestPaused', (paused) => {
      // A page that is closed meanwhile needs no answer.
      this.intercept(paused).catch(() => {})
    })
  }

  async enable(): Promise<void> {
    const patterns: Protocol.Fetch.RequestPattern[] = [
      { urlPattern: `${ORIGIN}/*` },
      { urlPattern: 'http*', resourceType: 'Document' },
      { urlPattern: 'file:*' },
    ]
    await Promise.all([this.session.send('Fetch.enable', { patterns }), this.outside.enable()])
  }

  /** @param name first part of the path, as in "app" for "/app/dist/about.js" */
  add(name: string, route: Route): void {
    this.routes.set(name, route)
  }

  private async intercept(paused: Protocol.Fetch.RequestPausedEvent): Promise<void> {
    const { requestId, request, responseStatusCode, responseErrorReason } = paused
    if (responseStatusCode !== undefined || responseErrorReason) return this.outside.passAnswer(paused)
    const url = new URL(request.url)
    if (url.origin !== ORIGIN) {
      await this.session.send('Fetch.failRequest', { requestId, errorReason: 'Aborted' })
      return
    }
    try {
      await this.answer(paused, url)
    } catch (error) {
      const body = error instanceof Error ? error.message : `${error}`
      await this.respond(requestId, { status: 500, type: 'text/plain', body })
      this.options.onFailure(`The request for ${url.pathname} failed. ${body}`)
    }
  }

  private async answer(paused: Protocol.Fetch.RequestPausedEvent, url: URL): Promise<void> {
    const { requestId, request, frameId } = paused
    const window = await this.options.findWindow(frameId)
    if (isForOutside(url)) {
      const isSent = window !== undefined && (await this.outside.send(paused))
      return isSent ? undefined : this.respond(requestId, { status: 403 })
    }
    const route = this.routes.get(url.pathname.split('/')[1]!)
    const response = await route?.({ method: request.method, url, body: bodyOf(request), window })
    await this.respond(requestId, response ?? { status: 404 })
  }

  private async respond(requestId: string, { status = 200, type, body = '' }: PageResponse): Promise<void> {
    await this.session.send('Fetch.fulfillRequest', {
      requestId,
      responseCode: status,
      responseHeaders: headersOf(type),
      body: Buffer.from(body as string).toString('base64'),
    })
  }
}

function bodyOf({ postDataEntries = [] }: Protocol.Network.Request): Buffer {
  return Buffer.concat(postDataEntries.map(({ bytes = '' }) => Buffer.from(bytes, 'base64')))
}

/** The policy goes with everything: a drawing or an XML file can be shown as a document too. */
function headersOf(type: string | undefined): Protocol.Fetch.HeaderEntry[] {
  const headers = [
    { name: 'x-content-type-options', value: 'nosniff' },
    { name: 'cache-control', value: 'no-store' },
    { name: 'content-security-policy', value: CONTENT_SECURITY_POLICY },
  ]
  return type ? [...headers, { name: 'content-type', value: type }] : headers
}

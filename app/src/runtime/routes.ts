import type { Protocol } from 'devtools-protocol'
import type { Session } from './session'
import type { ShellWindow } from './shellWindow'

/** The address under which pages find the program. No network ever sees it: the main process answers. */
export const ORIGIN = 'https://lintrova-draw.invalid'

/** What a page may load and run: scripts only from the program itself, pictures and data also from the web. */
const CONTENT_SECURITY_POLICY = [
  "default-src 'none'",
  "script-src 'self'",
  "style-src 'self' 'unsafe-inline'",
  "img-src 'self' data: blob: https: http:",
  "font-src 'self' data:",
  "connect-src 'self' data: blob: https: http:",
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

/** Answers the requests that pages send to the program, by the first part of their path. */
export class Routes {
  private readonly routes = new Map<string, Route>()

  /**
   * @param findWindow the window with this main frame; a document may be the first that is heard of one
   */
  constructor(
    private readonly session: Session,
    private readonly findWindow: (frameId: string, documentUrl?: string) => Promise<ShellWindow | undefined>,
  ) {
    session.on('Fetch.requestPaused', (paused) => {
      // A page that is closed meanwhile needs no answer.
      this.intercept(paused).catch(() => {})
    })
  }

  async enable(): Promise<void> {
    await this.session.send('Fetch.enable', {
      patterns: [
        { urlPattern: `${ORIGIN}/*` },
        { urlPattern: 'http*', resourceType: 'Document' },
        { urlPattern: 'file:*' },
      ],
    })
  }

  /** @param name first part of the path, as in "app" for "/app/dist/about.js" */
  add(name: string, route: Route): void {
    this.routes.set(name, route)
  }

  private async answer(request: PageRequest): Promise<Required<PageResponse>> {
    const route = this.routes.get(request.url.pathname.split('/')[1]!)
    return { status: 200, type: '', body: '', ...(route ? await tryRoute(route, request) : { status: 404 }) }
  }

  private async intercept(paused: Protocol.Fetch.RequestPausedEvent): Promise<void> {
    const { requestId, request, frameId, resourceType } = paused
    const url = new URL(request.url)
    if (url.origin !== ORIGIN) {
      await this.session.send('Fetch.failRequest', { requestId, errorReason: 'Aborted' })
      return
    }
    const window = await this.findWindow(frameId, resourceType === 'Document' ? request.url : undefined)
    const response = await this.answer({ method: request.method, url, body: bodyOf(request), window })
    await this.session.send('Fetch.fulfillRequest', {
      requestId,
      responseCode: response.status,
      responseHeaders: headersOf(response.type),
      body: Buffer.from(response.body as string).toString('base64'),
    })
  }
}

async function tryRoute(route: Route, request: PageRequest): Promise<PageResponse> {
  try {
    return await route(request)
  } catch (error) {
    return { status: 500, type: 'text/plain', body: error instanceof Error ? error.message : `${error}` }
  }
}

function bodyOf({ postDataEntries = [] }: Protocol.Network.Request): Buffer {
  return Buffer.concat(postDataEntries.map(({ bytes = '' }) => Buffer.from(bytes, 'base64')))
}

function headersOf(type: string): Protocol.Fetch.HeaderEntry[] {
  const headers = [
    { name: 'x-content-type-options', value: 'nosniff' },
    { name: 'cache-control', value: 'no-store' },
  ]
  if (type) headers.push({ name: 'content-type', value: type })
  if (type.startsWith('text/html'))
    headers.push({ name: 'content-security-policy', value: CONTENT_SECURITY_POLICY })
  return headers
}

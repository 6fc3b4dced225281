/**
 * Web services that only the browser reaches: it knows the office's proxy script, its sign-on and its certificates.
 * A frame of another origin asks them, so that they learn nothing of the editor's own address.
 */

import { makeResponse, passedType, SENT_HEADERS } from './outside'

/** Type of the program's answer when it could not reach a service. No service's own answer has it. */
export const UNREACHED = 'text/x-unreached'

const HOST = 'outside.localhost'

/** What the page sends to the frame, with a port for the answer, on which it also gives the question up. */
interface Question {
  address: string
  options: RequestInit
}

type Answer = { status: number; type: string; body: ArrayBuffer } | undefined

/** Runs in the frame: it must stand by itself. */
function answerQuestions(): void {
  window.addEventListener('message', async ({ source, data, ports: [port] }: MessageEvent<Question>) => {
    if (source !== parent) return
    const end = new AbortController()
    port!.onmessage = () => end.abort()
    try {
      const answer = await fetch(data.address, { ...data.options, credentials: 'omit', signal: end.signal })
      const body = await answer.arrayBuffer()
      port!.postMessage({ status: answer.status, type: answer.headers.get('content-type') ?? '', body }, [
        body,
      ])
    } catch {
      port!.postMessage(undefined)
    }
  })
}

/** Anybody may read it: nothing in it is secret. Only the program's pages may have it as a frame, and ask by it. */
export const outsideFrame = {
  host: HOST,
  headers: (port: number) => ({
    'content-type': 'text/html',
    'content-security-policy': `default-src 'none'; script-src 'unsafe-inline'; connect-src http: https:; frame-ancestors http://*.localhost:${port}`,
  }),
  body: `<!doctype html><title>Services</title><script>(${answerQuestions})()</script>`,
}

let frame: Promise<Window> | undefined

function openFrame(): Promise<Window> {
  const element = document.createElement('iframe')
  element.hidden = true
  element.sandbox.value = 'allow-scripts allow-same-origin'
  element.src = `http://${HOST}:${location.port}/`
  document.documentElement.append(element)
  return new Promise((resolve, reject) => {
    // Once the program has answered, nobody else had its port.
    element.onload = () => fetch('/window/proof').then(() => resolve(element.contentWindow!), reject)
  })
}

/** Fails as `fetch` does. */
async function fetchByFrame(address: string, options?: RequestInit): Promise<Response> {
  frame ??= openFrame()
  const target = await frame
  const request = new Request(address, options)
  const { method, signal } = request
  const headers = [...request.headers].filter(([name]) => SENT_HEADERS.includes(name))
  const body = method === 'GET' ? undefined : await request.arrayBuffer()
  signal.throwIfAborted()
  const { port1, port2 } = new MessageChannel()
  const answer = await new Promise<Answer>((resolve, reject) => {
    port1.onmessage = ({ data }) => resolve(data)
    signal.addEventListener('abort', () => {
      // Else the browser soon has no connection left for this service.
      port1.postMessage('')
      reject(signal.reason)
    })
    target.postMessage({ address, options: { method, headers, body } }, `http://${HOST}:${location.port}`, [
      port2,
    ])
  })
  port1.close()
  if (!answer) throw new TypeError('The service was not reached.')
  return makeResponse(answer.status, passedType(answer.type), answer.body)
}

/** Services that the program doesn't reach, and the browser does. */
const ownWay = new Set<string>()

/** Asks by way of the program, and where that reaches nobody by the browser itself. */
export async function fetchSomehow(
  address: string,
  options: RequestInit | undefined,
  byProgram: () => Promise<Response>,
): Promise<Response> {
  const { origin } = new URL(address)
  if (!ownWay.has(origin)) {
    const answer = await byProgram()
    if (answer.headers.get('content-type') !== UNREACHED) return answer
  }
  // Networks change: what fails is tried anew.
  ownWay.delete(origin)
  const answer = await fetchByFrame(address, options)
  ownWay.add(origin)
  return answer
}

import { execFile } from 'node:child_process'
import { existsSync, readFileSync } from 'node:fs'
import * as tls from 'node:tls'
import { promisify } from 'node:util'
import type { Dispatcher } from 'undici'

/** Milliseconds in which a service or the proxy must be reached. Where a firewall swallows requests, nobody answers. */
const REACH_TIMEOUT = 4000

const { env, platform } = process

/** Where Linux keeps the certificates that its administrator trusts. */
const BUNDLES = ['/etc/ssl/certs/ca-certificates.crt', '/etc/pki/tls/certs/ca-bundle.crt']

/** An office's proxy looks into what it passes on, and signs it by a certificate of its own. */
function findCertificates(): string[] {
  // Only newer versions of Node can ask the system.
  const { getCACertificates } = tls as { getCACertificates?: (kind: string) => string[] }
  const system =
    getCACertificates?.('system') ?? BUNDLES.filter(existsSync).map((path) => readFileSync(path, 'latin1'))
  return [...tls.rootCertificates, ...system]
}

const INTERNET_SETTINGS = 'HKCU\\Software\\Microsoft\\Windows\\CurrentVersion\\Internet Settings'

/** Such as "10.0.0.1:8080" or "http=10.0.0.1:80;https=10.0.0.1:8080". */
export function readProxy(registry: string): string | undefined {
  const value = (name: string) =>
    new RegExp(`^ {4}${name} {4}REG_\\w+ {4}(.+?)\\s*$`, 'm').exec(registry)?.[1]
  const server = value('ProxyServer') ?? ''
  const [, address = server] = /(?:^|;)https=([^;]+)/.exec(server) ?? []
  return value('ProxyEnable') === '0x1' && /^[\w.-]+:\d+$/.test(address) ? `http://${address}` : undefined
}

async function askRegistry(): Promise<string | undefined> {
  if (platform !== 'win32') return undefined
  const options = { windowsHide: true, timeout: REACH_TIMEOUT }
  return promisify(execFile)('reg', ['query', INTERNET_SETTINGS], options).then(
    ({ stdout }) => readProxy(stdout),
    () => undefined,
  )
}

/** As a browser does, but errors are tried again. Maps ask for the same pictures at each move. */
function keepAnswers({ cacheStores, interceptors }: typeof import('undici')) {
  // Its types leave that out.
  const open = () =>
    new cacheStores.MemoryCacheStore() as InstanceType<typeof cacheStores.MemoryCacheStore> & {
      isFull(): boolean
    }
  let kept = open()
  return interceptors.cache({
    type: 'private',
    store: {
      get: (key) => kept.get(key),
      createWriteStream(key, answer) {
        if (answer.statusCode >= 400) return undefined
        // By itself it forgets nothing.
        if (kept.isFull()) kept = open()
        return kept.createWriteStream(key, answer)
      },
      delete: (key) => kept.delete(key),
    },
  })
}

async function makeNetwork(): Promise<Dispatcher> {
  const [undici, own] = await Promise.all([import('undici'), askRegistry()])
  const trust = { ca: findCertificates(), timeout: REACH_TIMEOUT }
  // What is set for this program comes before what is set for all.
  const find = (name: string) => env[name.toLowerCase()] || env[name]
  const agent = new undici.EnvHttpProxyAgent({
    httpProxy: find('HTTP_PROXY') || own,
    httpsProxy: find('HTTPS_PROXY') || own,
    noProxy: find('NO_PROXY') || 'localhost,127.0.0.1',
    connect: trust,
    requestTls: trust,
    proxyTls: trust,
  })
  return agent.compose(keepAnswers(undici))
}

let network: Promise<Dispatcher> | undefined

/** Asks a web service by the system's proxy, and trusts whom the system trusts. */
export async function fetchBySystem(address: string, options: RequestInit): Promise<Response> {
  const { fetch } = await import('undici')
  network ??= makeNetwork()
  const dispatcher = await network
  return (await fetch(address, { ...options, dispatcher } as object)) as unknown as Response
}

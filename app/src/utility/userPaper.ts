import { execFile } from 'node:child_process'
import { existsSync, readFileSync } from 'node:fs'
import { request } from 'node:http'
import { homedir } from 'node:os'
import { join } from 'node:path'
import { buffer } from 'node:stream/consumers'
import { promisify } from 'node:util'
import type { PaperSize, UserPaper } from './remoteFunctions'

const { env, platform } = process

/** Milliseconds after which a printer's paper is of no use any more: the user may look at the proposal. */
const PATIENCE = 1000

/** The paper of the default printer, where the system tells, and the country of the user. */
export async function findUserPaper(): Promise<UserPaper> {
  // Without a printer, or while its server is away, the country tells.
  const size = await (platform === 'win32' ? askRegistry() : askCups()).catch(() => undefined)
  return { locale: findLocale(), size }
}

/** Paper goes by the country, whatever the language. */
function findLocale(): string {
  const [, language, country] = /^([a-z]+)_([A-Z]{2})/.exec(env['LC_ALL'] || env['LC_PAPER'] || '') ?? []
  return country ? `${language}-${country}` : Intl.DateTimeFormat().resolvedOptions().locale
}

const inches = (width: number, height: number): PaperSize => ({ width, height })
const millimetres = (width: number, height: number) => inches(width / 25.4, height / 25.4)

/** By the names that printers have for them. */
const PAPERS: Readonly<Record<string, PaperSize>> = {
  Letter: inches(8.5, 11),
  Legal: inches(8.5, 14),
  Tabloid: inches(11, 17),
  A3: millimetres(297, 420),
  A4: millimetres(210, 297),
  A5: millimetres(148, 210),
}

// Linux and macOS: the print server, CUPS, is asked by the Internet Printing Protocol.

const SOCKETS = ['/run/cups/cups.sock', '/var/run/cups/cups.sock', '/private/var/run/cupsd']
const GET_DEFAULT = 0x4001
const GET_PRINTER = 0x000b

async function askCups(): Promise<PaperSize | undefined> {
  const choices = readSettings('lpoptions')
  const chosen = env['LPDEST'] || env['PRINTER'] || /^Default\s+([^\s/]+)/im.exec(choices)?.[1]
  const answer = await sendToCups(chosen ? GET_PRINTER : GET_DEFAULT, chosen)
  const printer = readAttribute(answer, 'printer-name')
  // Lines such as "Default Office PageSize=A4"
  const own = choices.split('\n').find((line) => line.split(/[\s/]+/)[1] === printer)
  const [, paper = ''] = /\bPageSize=(\w+)/.exec(own ?? '') ?? []
  return PAPERS[paper] ?? readPaperName(readAttribute(answer, 'media-default'))
}

/** The user's own settings come first. */
function readSettings(name: string): string {
  const files = [join(homedir(), '.cups', name), join('/etc/cups', name)]
  return files.map((file) => (existsSync(file) ? readFileSync(file, 'utf8') : '')).join('\n')
}

function sendToCups(operation: number, printer?: string): Promise<Buffer> {
  const [, configured] = /^\s*ServerName\s+(\S+)/im.exec(readSettings('client.conf')) ?? []
  const server = env['CUPS_SERVER'] || configured || SOCKETS.find(existsSync) || 'localhost'
  const socketPath = server.startsWith('/') ? server : undefined
  const address = new URL(`http://${socketPath ? 'localhost' : server}`)
  address.port ||= '631'
  const uri = printer && `ipp://localhost/printers/${encodeURIComponent(printer)}`
  const body = Buffer.concat([
    Buffer.from([1, 1, operation >> 8, operation & 0xff, 0, 0, 0, 1, 1]),
    attribute(0x47, 'attributes-charset', 'utf-8'),
    attribute(0x48, 'attributes-natural-language', 'en'),
    ...(uri ? [attribute(0x45, 'printer-uri', uri)] : []),
    attribute(0x44, 'requested-attributes', 'printer-name'),
    attribute(0x44, '', 'media-default'),
    Buffer.from([3]),
  ])
  return new Promise((resolve, reject) => {
    const headers = { 'Content-Type': 'application/ipp' }
    const signal = AbortSignal.timeout(PATIENCE)
    request(address, { method: 'POST', socketPath, headers, signal }, (response) =>
      buffer(response).then(resolve, reject),
    )
      .on('error', reject)
      .end(body)
  })
}

function attribute(type: number, name: string, value: string): Buffer {
  const sized = (text: string) => [text.length >> 8, text.length & 0xff, ...Buffer.from(text)]
  return Buffer.from([type, ...sized(name), ...sized(value)])
}

function readAttribute(answer: Buffer, name: string): string {
  const start = answer.indexOf(name)
  if (start < 0) return ''
  const value = start + name.length + 2
  return answer.toString('utf8', value, value + answer.readUInt16BE(value - 2))
}

/** Such as "iso_a4_210x297mm". */
function readPaperName(name: string): PaperSize | undefined {
  const [, width, height, unit] = /_([\d.]+)x([\d.]+)(in|mm)$/.exec(name) ?? []
  const toInches = (length = '') => Number(length) / (unit === 'mm' ? 25.4 : 1)
  return unit ? { width: toInches(width), height: toInches(height) } : undefined
}

// Windows: a printer's settings lie in the registry. PowerShell may be forbidden.

const DEFAULT_PRINTER = ['HKCU\\Software\\Microsoft\\Windows NT\\CurrentVersion\\Windows', '/v', 'Device']
const OWN_SETTINGS = ['HKCU\\Printers', '/s']
const COMMON_SETTINGS = [
  'HKLM\\SYSTEM\\CurrentControlSet\\Control\\Print\\Printers',
  '/s',
  '/v',
  'Default DevMode',
]

async function askRegistry(): Promise<PaperSize | undefined> {
  // Names are only compared: whatever the console's code page does to them, it does to all.
  const options = { windowsHide: true, timeout: PATIENCE, maxBuffer: 2 ** 26, encoding: 'latin1' } as const
  const query = (key: string[]) =>
    promisify(execFile)('reg', ['query', ...key], options).then(
      ({ stdout }) => stdout,
      // A key may be missing.
      () => '',
    )
  const answers = await Promise.all([DEFAULT_PRINTER, OWN_SETTINGS, COMMON_SETTINGS].map(query))
  return readRegistry(answers.join('\n'))
}

/** By the numbers that Windows gives them. */
const WINDOWS_PAPERS: Readonly<Record<number, string>> = {
  1: 'Letter',
  3: 'Tabloid',
  4: 'Tabloid',
  5: 'Legal',
  8: 'A3',
  9: 'A4',
  11: 'A5',
}

/** Where the number of the paper lies in a printer's settings. */
const PAPER_OFFSET = 78

/** The user's own settings for his default printer stand before those that all have. */
export function readRegistry(text: string): PaperSize | undefined {
  const [, printer] = /^ {4}Device {4}REG_SZ {4}(.+?),/m.exec(text) ?? []
  let key: string | undefined
  for (const line of text.split(/\r?\n/)) {
    if (line.startsWith('HKEY')) [, key] = /\\Print\\Printers\\(.+)/.exec(line) ?? []
    const [, name, value = ''] = /^ {4}(.+) {4}REG_BINARY {4}(\w+)$/.exec(line) ?? []
    const settings = Buffer.from(value, 'hex')
    if (!name || (key ?? name) !== printer || settings.length < PAPER_OFFSET + 2) continue
    return PAPERS[WINDOWS_PAPERS[settings.readUInt16LE(PAPER_OFFSET)] ?? '']
  }
  return undefined
}

// A server for the examples of web pages: it has the built editor and keeps records until it ends.
//   npm run build
//   node examples/server.mjs
import { readdir, readFile } from 'node:fs/promises'
import { createServer } from 'node:http'
import { extname } from 'node:path'
import { text } from 'node:stream/consumers'
import { fileURLToPath } from 'node:url'

const PORT = 8080
/** @type {Record<string, string>} */
const TYPES = { '.html': 'text/html', '.js': 'text/javascript', '.css': 'text/css', '.svg': 'image/svg+xml' }
const examples = new URL('./', import.meta.url)
const editor = new URL('../app/resources/editor/dist/', import.meta.url)
const builtIn = new URL('../templates/LintrovaDraw/en-US/', import.meta.url)

/** @type {Map<string, { text: string, version: number }>} */
const records = new Map([
  ['/records/1', { text: await readFile(new URL('collision.svg', examples), 'utf8'), version: 1 }],
])

/**
 * The version keeps two people from replacing each other's diagram unawares.
 * @param {import('node:http').IncomingMessage} request @param {import('node:http').ServerResponse} response
 */
export async function answerRecord(request, response) {
  const { url: address = '' } = request
  const record = records.get(address) ?? { text: '', version: 0 }
  const isStored = request.method === 'PUT'
  if (isStored) {
    const diagram = await text(request)
    if (request.headers['if-match'] !== `"${record.version}"`) return response.writeHead(412).end()
    records.set(address, { text: diagram, version: ++record.version })
  }
  response.setHeader('ETag', `"${record.version}"`).end(isStored ? '' : record.text)
}

/** @type {{ templateId: string, groupName: string, name: string, templateSvg: string }[]} */
const templates = await Promise.all(
  (await readdir(builtIn)).map(async (name) => JSON.parse(await readFile(new URL(name, builtIn), 'utf8'))),
)

/** All are in English, whichever language is asked for. @param {string} address */
function findTemplates(address) {
  const { pathname, searchParams } = new URL(address, 'http://localhost')
  const [kind, _locale, wanted] = pathname.split('/').slice(3).map(decodeURIComponent)
  if (kind === 'groups') return [...new Set(templates.map(({ groupName }) => groupName))].sort()
  if (kind === 'template') return templates.find(({ templateId }) => templateId === wanted)?.templateSvg
  const words = (searchParams.get('s') ?? '').toLowerCase().split(' ')
  return templates
    .filter(({ groupName }) => kind === 'allgroups' || groupName === wanted)
    .map(({ templateSvg: _, ...summary }) => summary)
    .filter((summary) => words.every((word) => Object.values(summary).join(' ').toLowerCase().includes(word)))
}

/** @param {string} path */
async function readContent(path) {
  const isEditor = path.startsWith('/editor/')
  const folder = isEditor ? editor : examples
  const file = new URL(`.${isEditor ? path.slice('/editor'.length) : path}`, folder)
  // Nothing beside the two folders.
  return file.href.startsWith(folder.href) ? readFile(file).catch(() => undefined) : undefined
}

/** @param {import('node:http').IncomingMessage} request @param {import('node:http').ServerResponse} response */
export async function answer(request, response) {
  const [asked = ''] = request.url?.split('?') ?? []
  if (asked.startsWith('/records/')) return answerRecord(request, response)
  if (asked === '/service/info') return response.end('{"productVersion":"25.0"}')
  const found = asked.startsWith('/service/templates/') && findTemplates(request.url ?? '')
  if (found) return response.end(typeof found === 'string' ? found : JSON.stringify(found))
  const path = asked === '/' ? '/embed.html' : decodeURIComponent(asked)
  const content = await readContent(path)
  if (!content) return response.writeHead(404).end()
  const type = TYPES[extname(path)] ?? 'application/octet-stream'
  response.setHeader('Content-Type', `${type}; charset=utf-8`).end(content)
}

if (process.argv[1] === fileURLToPath(import.meta.url)) {
  createServer(answer).listen(PORT, '127.0.0.1')
  console.log(`The example is at http://localhost:${PORT}/`)
}

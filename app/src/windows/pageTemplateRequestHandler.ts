import { readFile, realpath } from 'node:fs/promises'
import { extname, join, sep } from 'node:path'
import type { PageRequest, PageResponse, Routes } from '../runtime/routes'
import { messageOf } from '../utility/configFile'
import { i18n } from '../utility/i18n'
import { log } from '../utility/log'
import { appFolder } from '../utility/paths'

const PAGE_TEMPLATE = '.page.html'

const MIME_TYPES: Record<string, string> = {
  '.css': 'text/css',
  '.gif': 'image/gif',
  '.html': 'text/html',
  '.jfif': 'image/jpeg',
  '.jpeg': 'image/jpeg',
  '.jpg': 'image/jpeg',
  '.js': 'text/javascript',
  '.json': 'application/json',
  '.pdf': 'application/pdf',
  '.png': 'image/png',
  '.svg': 'image/svg+xml',
  '.tif': 'image/tiff',
  '.tiff': 'image/tiff',
  '.txt': 'text/plain',
  '.webp': 'image/webp',
  '.woff2': 'font/woff2',
  '.xml': 'application/xml',
}

/** The kind of a file, which its ending tells. */
export const findType = (path: string): string | undefined => MIME_TYPES[extname(path).toLowerCase()]

/** Serves the files of the program to its pages, with the texts of page templates in the program's language. */
export function setSession(routes: Routes): void {
  routes.add('app', answer)
}

async function answer({ url }: PageRequest): Promise<PageResponse> {
  try {
    const path = await findFile(decodeURIComponent(url.pathname).replace('/app/', ''))
    const content = await readFile(path)
    if (path.endsWith(PAGE_TEMPLATE)) return { type: 'text/html', body: renderPage(content.toString()) }
    return { type: findType(path), body: content }
  } catch (error) {
    log.error(`Page template request handler: ${url.pathname}. ${messageOf(error)}`)
    return { status: 500 }
  }
}

/** Links and ".." lead nowhere outside the program's folder. */
async function findFile(name: string): Promise<string> {
  const root = await realpath(appFolder)
  const path = await realpath(join(root, name))
  if (!path.startsWith(root + sep)) throw new Error('The file does not belong to the program.')
  return path
}

const ESCAPES: Record<string, string> = { '&': '&amp;', '<': '&lt;', '>': '&gt;', '"': '&quot;' }

/** Replaces each call of `i18n` that stands in double braces. */
export function renderPage(template: string): string {
  return template.replace(/\{\{i18n\((['"])(.+?)\1\)\}\}/g, (_, _quote, english: string) =>
    i18n(english).replace(/[&<>"]/g, (character) => ESCAPES[character]!),
  )
}

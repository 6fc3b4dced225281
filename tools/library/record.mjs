// @ts-check
/**
 * Writes what the library keeps in the repository: the shapes that the editor makes for it, and the
 * drag images. Run `node tools/library/record.mjs` after changing an order or what such a shape stores.
 */
import { rmSync } from 'node:fs'
import { join } from 'node:path'
import { chromium } from 'playwright-core'
import { createServer } from 'vite'
import { findBrowser } from '../browser.mjs'
import { librarySources, loadLibrary, writeFile } from './load.mjs'

const root = join(librarySources, '../..')
const { items, dragImages, stampOf } = await loadLibrary()

for (const [name, text] of Object.entries(dragImages))
  writeFile(join(root, `src/kavri/resource/shapes/${name}.svg`), text)

const server = await createServer({ root, logLevel: 'warn', server: { hmr: false, watch: null } })
const browser = await chromium.launch({ executablePath: findBrowser() })
try {
  await server.listen()
  const page = await browser.newPage({ locale: 'en-US' })
  await page.route('**/blank', (route) =>
    route.fulfill({ contentType: 'text/html', body: '<!doctype html>' }),
  )
  await page.goto(`${server.resolvedUrls?.local[0]}blank`)
  const orders = items.flatMap(({ file, order }) => (order ? [{ file, order }] : []))
  const documents = await page.evaluate(
    async ({ module, orders }) => {
      /** @type {typeof import('./inEditor')} */
      const { record } = await import(module)
      return orders.map(({ file, order }) => record(file, order))
    },
    { module: '/tools/library/inEditor.ts', orders },
  )
  const folder = join(librarySources, 'recorded')
  rmSync(folder, { recursive: true, force: true })
  for (const [i, { file, order }] of orders.entries())
    writeFile(join(folder, `${file}.svg`), stampOf(order) + documents[i])
} finally {
  await browser.close()
  await server.close()
}

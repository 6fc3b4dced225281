// @ts-check
/**
 * Draws the built-in templates with the editor's own shapes and the symbols of the library. Run it after
 * changing src/dev/templates or the way in which shapes are stored: node tools/templates.mjs
 */
import { mkdirSync, rmSync, writeFileSync } from 'node:fs'
import { chromium } from 'playwright-core'
import { createServer } from 'vite'
import { findBrowser } from './browser.mjs'

const folder = new URL('../templates/LintrovaDraw/en-US/', import.meta.url)

const server = await createServer({ server: { port: 0, hmr: false }, logLevel: 'error' })
await server.listen()
const browser = await chromium.launch({ executablePath: findBrowser() })
try {
  const page = await browser.newPage({ locale: 'en-US' })
  await page.goto(new URL('src/dev/bench/index.html', server.resolvedUrls?.local[0]).href)
  /** @type {{ templateId: string }[]} */
  const templates = await page.evaluate("import('/src/dev/templates/draw.ts').then((m) => m.drawTemplates())")
  rmSync(folder, { recursive: true, force: true })
  mkdirSync(folder, { recursive: true })
  for (const template of templates)
    writeFileSync(new URL(`${template.templateId}.json`, folder), `${JSON.stringify(template, null, 2)}\n`)
} finally {
  await browser.close()
  await server.close()
}

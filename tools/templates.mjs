// @ts-check
/**
 * Draws the built-in templates with the editor's own shapes and the symbols of the library. Run it after
 * changing src/dev/templates, a symbol in them or the way in which shapes are stored: node tools/templates.mjs
 * Templates that somebody has saved beside them stay.
 */
import { readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { fileURLToPath } from 'node:url'
import { chromium } from 'playwright-core'
import { createServer, runnerImport } from 'vite'
import { findBrowser } from './browser.mjs'

const folder = new URL('../templates/LintrovaDraw/en-US/', import.meta.url)
const source = fileURLToPath(new URL('templateStamps.ts', import.meta.url))
/** @type {{ module: typeof import('./templateStamps') }} */
const { module } = await runnerImport(source)
const stamps = module.readStamps()
/** @param {string} file */
const isDrawn = (file) => 'drawnFrom' in JSON.parse(readFileSync(new URL(file, folder), 'utf8'))
const taken = readdirSync(folder).find((file) => file in stamps && !isDrawn(file))
if (taken) throw new Error(`Somebody has saved a template as ${taken}: give the built-in one another name.`)

const server = await createServer({ server: { port: 0, hmr: false }, logLevel: 'error' })
await server.listen()
const browser = await chromium.launch({ executablePath: findBrowser() })
try {
  const page = await browser.newPage({ locale: 'en-US' })
  await page.goto(new URL('src/dev/bench/index.html', server.resolvedUrls?.local[0]).href)
  /** @type {{ templateId: string }[]} */
  const templates = await page.evaluate("import('/src/dev/templates/draw.ts').then((m) => m.drawTemplates())")
  for (const file of readdirSync(folder)) if (isDrawn(file)) rmSync(new URL(file, folder))
  for (const template of templates) {
    const file = `${template.templateId}.json`
    const record = { ...template, drawnFrom: stamps[file] }
    writeFileSync(new URL(file, folder), `${JSON.stringify(record, null, 2)}\n`)
  }
} finally {
  await browser.close()
  await server.close()
}

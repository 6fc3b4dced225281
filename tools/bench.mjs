// @ts-check
// Measures the editor in the browser with large diagrams, beside the figures of the last `--save`.
import { existsSync, readFileSync, writeFileSync } from 'node:fs'
import { chromium } from 'playwright-core'
import { createServer } from 'vite'
import { findBrowser } from './browser.mjs'

const COUNTS = [1000, 5000, 10000]
const STREETS = [10, 25, 50, 100]
const saved = new URL('./bench.json', import.meta.url)

/** @typedef {Record<string, number>} Figures milliseconds by operation */

/** @returns {Promise<Record<string, Figures>>} by number of shapes, or of streets */
async function measureAll() {
  const server = await createServer({ server: { port: 0, hmr: false }, logLevel: 'error' })
  await server.listen()
  // Frames come as fast as they are drawn, not as a screen shows them.
  const args = ['--disable-frame-rate-limit', '--disable-gpu-vsync']
  const browser = await chromium.launch({ executablePath: findBrowser(), args })
  try {
    const page = await browser.newPage({ viewport: { width: 1280, height: 800 } })
    page.on('pageerror', (error) => console.error(error))
    await page.goto(new URL('src/dev/bench.html', server.resolvedUrls?.local[0]).href)
    await page.waitForFunction('globalThis.measure')
    /** @type {Record<string, Figures>} */
    const results = {}
    for (const count of COUNTS) results[count] = await page.evaluate(`measure(${count})`)
    for (const count of STREETS) results[`${count} streets`] = await page.evaluate(`measureStreets(${count})`)
    return results
  } finally {
    await browser.close()
    await server.close()
  }
}

const round = (/** @type {number} */ value) => Number(value.toPrecision(3))

const results = await measureAll()
const before = existsSync(saved) ? JSON.parse(readFileSync(saved, 'utf8')) : {}
for (const [count, figures] of Object.entries(results)) {
  console.log(`\n${Number(count) ? `${count} shapes` : count}: milliseconds, median`)
  const rows = Object.entries(figures).map(([name, value]) => [
    name,
    { now: round(value), saved: before[count]?.[name] },
  ])
  console.table(Object.fromEntries(rows))
}
if (process.argv.includes('--save')) {
  const rounded = Object.entries(results).map(([count, figures]) => [
    count,
    Object.fromEntries(Object.entries(figures).map(([name, value]) => [name, round(value)])),
  ])
  writeFileSync(saved, `${JSON.stringify(Object.fromEntries(rounded), null, 2)}\n`)
}

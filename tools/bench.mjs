// @ts-check
// Measures the editor with large diagrams, beside the figures of the last `--save`.
// `npm run bench -- streets` runs only the file of that name.
import { existsSync, readdirSync, readFileSync, writeFileSync } from 'node:fs'
import { parse } from 'node:path'
import { chromium } from 'playwright-core'
import { createServer } from 'vite'
import { findBrowser } from './browser.mjs'

/** Each file in these exports its measurements by title: the first are run in a page, the others in Node. */
const IN_PAGE = 'src/dev/bench/scenes'
const IN_NODE = 'app/bench'

const saved = new URL('./bench.json', import.meta.url)
const wanted = process.argv.slice(2).filter((arg) => !arg.startsWith('--'))

/** @typedef {Record<string, Record<string, number>>} Results milliseconds by title and operation */

/** @param {string} folder */
function filesIn(folder) {
  const place = new URL(`../${folder}`, import.meta.url)
  return (existsSync(place) ? readdirSync(place) : [])
    .filter((file) => wanted.length === 0 || wanted.includes(parse(file).name))
    .map((file) => `/${folder}/${file}`)
}

/** @param {{ default: Record<string, () => Promise<Record<string, number>>> }} scenes */
async function runScenes(scenes) {
  /** @type {Results} */
  const results = {}
  for (const [title, measure] of Object.entries(scenes.default)) results[title] = await measure()
  return results
}

async function measureAll() {
  const server = await createServer({ server: { port: 0, hmr: false }, logLevel: 'error' })
  await server.listen()
  // Frames come as fast as they are drawn, not as a screen shows them.
  const args = ['--disable-frame-rate-limit', '--disable-gpu-vsync']
  const browser = await chromium.launch({ executablePath: findBrowser(), args })
  try {
    /** @type {Results} */
    const results = {}
    for (const file of filesIn(IN_PAGE)) {
      const page = await browser.newPage({ viewport: { width: 1280, height: 800 } })
      page.on('pageerror', (error) => console.error(error))
      const root = server.resolvedUrls?.local[0]
      await page.goto(new URL('src/dev/bench/index.html', root).href)
      const scenes = new URL(`.${file}`, root).href
      Object.assign(results, await page.evaluate(`import('${scenes}').then(${runScenes})`))
      await page.close()
    }
    for (const file of filesIn(IN_NODE)) {
      const { default: scenes } = await server.ssrLoadModule(file)
      Object.assign(results, await runScenes({ default: scenes }))
    }
    return results
  } finally {
    await browser.close()
    await server.close()
  }
}

const results = await measureAll()
const before = existsSync(saved) ? JSON.parse(readFileSync(saved, 'utf8')) : {}
for (const [title, figures] of Object.entries(results)) {
  for (const [name, value] of Object.entries(figures)) figures[name] = Number(value.toPrecision(3))
  console.log(`\n${title}: milliseconds, median`)
  const rows = Object.entries(figures).map(([name, now]) => [name, { now, saved: before[title]?.[name] }])
  console.table(Object.fromEntries(rows))
}
if (process.argv.includes('--save')) {
  writeFileSync(saved, `${JSON.stringify({ ...before, ...results }, null, 2)}\n`)
}

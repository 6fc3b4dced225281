// @ts-check
import { execFile } from 'node:child_process'
import { cpSync, existsSync, mkdirSync, mkdtempSync, readdirSync, readFileSync, writeFileSync } from 'node:fs'
import { basename, join } from 'node:path'
import { fileURLToPath, pathToFileURL } from 'node:url'
import { promisify } from 'node:util'
import { findBrowser, findSnapFolder } from './browser.mjs'
import { contentsOf, removeFolder } from './built.mjs'

const root = fileURLToPath(new URL('..', import.meta.url))
const pages = join(root, 'app/src/documents')
const output = join(root, 'app/resources/documents/dist')
const engine = join(root, 'app/resources/editor/dist/kavri')

/** Letters that a machine may lack. */
const GUIDE_FONTS = ['@fontsource-variable/noto-sans-arabic', '@fontsource-variable/noto-sans-tc']
const LICENCES = 'Attributions.html'
const STYLE = 'document.css'
/** The letters of road signs are its outlines. */
const SIGN_FONT = '@fontsource/overpass'

/** Milliseconds without a printed guide; a browser that does nothing would hold up the start for ever. */
const LONGEST_PRINT = 120_000
/** Milliseconds after which the user reads what to do if it is of no use. */
const PATIENCE = 8000

/** The quick start guides and the licences of what the program contains. @type {import('./built.mjs').Part} */
export const documents = {
  output,
  sources: ['app/src/documents', 'tools/buildDocuments.mjs', 'package-lock.json'],
  async build(folder) {
    await printDocuments(folder).catch(({ message, cause }) => {
      if (cause) noteRefusal()
      throw new Error(`The guides could not be printed. ${cause?.message ?? message}`)
    })
    copyDocuments(folder)
  },
}

/** The pages to print into a folder, and where pages that embed the engine look for them. */
function listDocuments(folder = output) {
  const locales = join(engine, 'resource/locales')
  const guides = readdirSync(join(pages, 'quickStart')).map((page) => {
    const locale = basename(page, '.html')
    return {
      page: join('quickStart', page),
      file: join(folder, `quickStart.${locale}.pdf`),
      copies: (locale === 'en-us' ? [locale, 'zz-zz'] : [locale]).map((name) =>
        join(locales, name, 'quickStart.pdf'),
      ),
    }
  })
  const licences = 'Attributions.pdf'
  return [
    { page: LICENCES, file: join(folder, licences), copies: [join(engine, 'misc', licences)] },
    ...guides,
  ]
}

/** Names the browser that has printed nothing. The next whole build removes it. */
const refusal = join(output, 'refusal.txt')
const describeTry = () => `${findBrowser()} ${contentsOf(documents)}`

function noteRefusal() {
  mkdirSync(output, { recursive: true })
  writeFileSync(refusal, describeTry())
  // Shown as it is instead.
  writeFileSync(join(output, LICENCES), attributionsPage())
  cpSync(join(pages, STYLE), join(output, STYLE))
}

/** An office may forbid the browser to print by itself: each start would wait for it as long again. */
export const isRefused = () => existsSync(refusal) && readFileSync(refusal, 'utf8') === describeTry()

/** A new build of the engine has none. */
export const hasDocuments = () => listDocuments().every(({ copies }) => copies.every(existsSync))

/** @param {string} [folder] */
export function copyDocuments(folder) {
  for (const { file, copies } of listDocuments(folder))
    if (existsSync(file)) for (const copy of copies) cpSync(file, copy)
}

/** @param {string} made */
export async function printDocuments(made) {
  const browser = /** @type {string} */ (findBrowser())
  const place = findSnapFolder(browser) ?? join(root, 'node_modules')
  mkdirSync(place, { recursive: true, mode: 0o700 })
  const folder = mkdtempSync(join(place, 'draw-documents-'))
  const advice =
    'If it never answers, install Google Chrome, or name another browser in the KAVRI_BROWSER setting.'
  const end = new AbortController()
  const stop = () => {
    end.abort()
    removeFolder(folder)
  }
  // The program may end sooner.
  process.once('exit', stop)
  // All are printed at once: on a busy machine that takes long, also where the browser is of use.
  const limit = setTimeout(() => end.abort(new Error(`${browser} does not answer.`)), LONGEST_PRINT)
  const notice = setTimeout(() => console.log(`${browser} is slow to print the guides. ${advice}`), PATIENCE)
  try {
    cpSync(pages, folder, { recursive: true })
    for (const font of GUIDE_FONTS)
      cpSync(join(root, 'node_modules', font), join(folder, font), { recursive: true })
    const fonts = GUIDE_FONTS.map((font) => `@import "${font}/index.css";`)
    writeFileSync(join(folder, STYLE), fonts.join('') + readFileSync(join(pages, STYLE), 'utf8'))
    writeFileSync(join(folder, LICENCES), attributionsPage())
    const printing = listDocuments(made).map(async ({ page, file }) => {
      await print(browser, join(folder, page), file, end.signal)
      limit.refresh()
    })
    await Promise.all(printing)
  } finally {
    clearTimeout(notice)
    clearTimeout(limit)
    process.off('exit', stop)
    stop()
  }
}

/** @param {string} browser @param {string} page @param {string} file @param {AbortSignal} signal */
async function print(browser, page, file, signal) {
  const output = ['--no-pdf-header-footer', `--print-to-pdf=${page}.pdf`]
  const args = ['--headless', `--user-data-dir=${page}.profile`, ...output, `${pathToFileURL(page)}`]
  if (process.getuid?.() === 0) args.unshift('--no-sandbox')
  // Else this process may end at once, and another one prints.
  if (process.platform === 'win32') args.unshift('--do-not-de-elevate', '--edge-skip-compat-layer-relaunch')
  await promisify(execFile)(browser, args, { signal })
  cpSync(`${page}.pdf`, file)
}

function attributionsPage() {
  const entries = licences().map(
    ({ name, version, text }) => `<h2>${asMarkup(name)} ${version}</h2><pre>${asMarkup(text)}</pre>`,
  )
  return `<!doctype html><html lang="en"><meta charset="utf-8"><title>Open Source Licenses</title>
    <link rel="stylesheet" href="${STYLE}">
    <h1>Open Source Licenses</h1><p>This program contains the following works of others.</p>${entries.join('')}`
}

function licences() {
  /** @type {Record<string, { version: string, dev?: boolean, optional?: boolean }>} */
  const packages = JSON.parse(readFileSync(join(root, 'package-lock.json'), 'utf8')).packages
  const contained = Object.entries(packages).filter(
    ([path, { dev, optional }]) =>
      (path !== '' && !dev && !optional && !path.includes('/@types/')) ||
      [...GUIDE_FONTS, SIGN_FONT].includes(nameOf(path)),
  )
  const icons = 'node_modules/@iconify-json/lucide'
  return [
    ...contained.map(([path, { version }]) => ({
      name: nameOf(path),
      version,
      text: licenceIn(join(root, path)),
    })),
    {
      name: 'Lucide',
      version: packages[icons].version,
      text: readFileSync(join(pages, 'lucide.txt'), 'utf8'),
    },
    { name: 'Maps and map data', version: '', text: readFileSync(join(pages, 'maps.txt'), 'utf8') },
  ]
}

/** @param {string} path */
const nameOf = (path) => path.slice(path.lastIndexOf('node_modules/') + 'node_modules/'.length)

/** @param {string} folder */
function licenceIn(folder) {
  const file = readdirSync(folder).find((name) => /^licen[cs]e/i.test(name))
  if (!file) throw new Error(`${folder} has no licence text.`)
  return readFileSync(join(folder, file), 'utf8')
}

/** @param {string} text */
const asMarkup = (text) => text.replace(/&/g, '&amp;').replace(/</g, '&lt;')

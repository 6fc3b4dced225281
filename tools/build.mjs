// @ts-check
import { existsSync } from 'node:fs'
import { join, resolve } from 'node:path'
import { fileURLToPath } from 'node:url'
import { desktop } from './buildDesktop.mjs'
import { copyDocuments, documents, hasDocuments, isRefused } from './buildDocuments.mjs'
import { engine } from './buildEngine.mjs'
import { isCurrent, make, renew, share } from './built.mjs'

const root = fileURLToPath(new URL('..', import.meta.url))

/** What is built, in this order. */
const PARTS = [engine, desktop, documents]

/** Whether there is a whole program, be it of another version: these files are written last. */
export const programIsBuilt = () =>
  existsSync(join(engine.output, '_FrameDiagramEditor.html')) && existsSync(join(desktop.output, 'main.js'))

/** Whether it has all that the sources have. The guides may be missing. */
export const programIsCurrent = () => isCurrent(engine) && isCurrent(desktop)

const READ_AT_START = [
  'package.json',
  'package-lock.json',
  'app',
  'node_modules',
  'src',
  'templates',
  'tools',
]

/** Whoever could start the program before its files were updated can do so at once. */
export const shareProgram = () => share(...READ_AT_START.map((path) => resolve(root, path)))

/** Builds the parts whose sources have changed since the last time. */
export async function buildOutdated() {
  await buildProgram()
  await buildGuides()
}

export async function buildProgram() {
  for (const part of [engine, desktop]) await renew(part)
}

export async function buildGuides() {
  if (!isRefused()) await renew(documents)
  if (!hasDocuments()) copyDocuments()
  share(engine.output, documents.output)
}

if (process.argv[1] === fileURLToPath(import.meta.url)) {
  shareProgram()
  for (const part of PARTS) await make(part)
}

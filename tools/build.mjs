// @ts-check
import { existsSync } from 'node:fs'
import { join } from 'node:path'
import { fileURLToPath } from 'node:url'
import { desktop } from './buildDesktop.mjs'
import { copyDocuments, documents, hasDocuments, isRefused } from './buildDocuments.mjs'
import { engine } from './buildEngine.mjs'
import { isCurrent, make } from './built.mjs'

/** What is built, in this order. */
const PARTS = [engine, desktop, documents]

/** Whether there is a whole program, be it of another version: these files are written last. */
export const programIsBuilt = () =>
  existsSync(join(engine.output, '_FrameDiagramEditor.html')) && existsSync(join(desktop.output, 'main.js'))

/** Whether it has all that the sources have. The guides may be missing. */
export const programIsCurrent = () => isCurrent(engine) && isCurrent(desktop)

/** Builds the parts whose sources have changed since the last time. */
export async function buildOutdated() {
  await buildProgram()
  await buildGuides()
}

export async function buildProgram() {
  for (const part of [engine, desktop]) if (!isCurrent(part)) await make(part)
}

export async function buildGuides() {
  if (!isCurrent(documents) && !isRefused()) await make(documents)
  if (!hasDocuments()) copyDocuments()
}

if (process.argv[1] === fileURLToPath(import.meta.url)) for (const part of PARTS) await make(part)

// @ts-check
import { fileURLToPath } from 'node:url'
import { buildDesktop, desktopIsCurrent } from './buildDesktop.mjs'
import { buildDocuments, documentsAreCurrent } from './buildDocuments.mjs'
import { buildEngine, engineIsCurrent } from './buildEngine.mjs'

/** What is built, in this order. */
const PARTS = [
  { isCurrent: engineIsCurrent, build: buildEngine },
  { isCurrent: desktopIsCurrent, build: buildDesktop },
  { isCurrent: documentsAreCurrent, build: buildDocuments },
]

export const programIsBuilt = () => engineIsCurrent() && desktopIsCurrent()

/** Builds the parts whose sources have changed since the last time. */
export async function buildOutdated() {
  for (const { isCurrent, build } of PARTS) if (!isCurrent()) await build()
}

if (process.argv[1] === fileURLToPath(import.meta.url)) for (const { build } of PARTS) await build()

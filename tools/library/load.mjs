// @ts-check
import { mkdirSync, writeFileSync } from 'node:fs'
import { dirname, join } from 'node:path'
import { fileURLToPath } from 'node:url'

export const librarySources = fileURLToPath(new URL('.', import.meta.url))

/** Reads the library's sources anew. @returns {Promise<typeof import('./index')>} */
export async function loadLibrary() {
  const { runnerImport } = await import('vite')
  const { module } = await runnerImport(join(librarySources, 'index.ts'), { logLevel: 'warn' })
  return /** @type {typeof import('./index')} */ (module)
}

/** @param {string} file @param {string} text */
export function writeFile(file, text) {
  mkdirSync(dirname(file), { recursive: true })
  writeFileSync(file, text)
}

/** @param {string} resources The engine's folder of them. */
export async function writeLibrary(resources) {
  for (const [path, write] of (await loadLibrary()).files) writeFile(join(resources, path), write())
}

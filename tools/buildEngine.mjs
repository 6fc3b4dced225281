// @ts-check
import { cpSync, readdirSync, readFileSync, rmSync, statSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { fileURLToPath } from 'node:url'
import { librarySources, writeLibrary } from './library/load.mjs'

const source = fileURLToPath(new URL('../src', import.meta.url))
const output = fileURLToPath(new URL('../app/resources/editor/dist', import.meta.url))
const resources = join(source, 'kavri/resource')

/** Scripts that pages include or load, each complete in one file. */
const SCRIPTS = ['DiagramEditor', '_DiagramEditor', 'FrameDiagramEditor', '_FrameDiagramEditor']

/** @param {string} folder */
const newest = (folder) =>
  Math.max(
    ...readdirSync(folder, { recursive: true, encoding: 'utf8' })
      .filter((file) => !file.endsWith('.test.ts'))
      .map((file) => statSync(join(folder, file)).mtimeMs),
  )

export function engineIsCurrent() {
  const built = statSync(join(output, '_FrameDiagramEditor.html'), { throwIfNoEntry: false })?.mtimeMs ?? 0
  return built > Math.max(newest(source), newest(librarySources))
}

/**
 * Builds one script. Without a folder its text is answered instead.
 * @param {string} name @param {string} [folder] @returns {Promise<string>}
 */
export async function buildScript(name, folder) {
  const { build } = await import('vite')
  const result = await build({
    configFile: false,
    root: source,
    logLevel: 'warn',
    publicDir: false,
    build: {
      outDir: folder,
      emptyOutDir: false,
      write: folder !== undefined,
      target: 'chrome120',
      assetsInlineLimit: () => true,
      lib: {
        entry: join(source, `embedding/${name}.ts`),
        formats: ['iife'],
        name,
        fileName: () => `${name}.js`,
      },
    },
  })
  const [{ output: files }] = /** @type {import('vite').Rolldown.RolldownOutput[]} */ ([result].flat())
  return files[0].code
}

/** Builds all that a page needs of the engine into one folder, ready to be served. */
export async function buildEngine() {
  rmSync(output, { recursive: true, force: true })
  for (const name of SCRIPTS) await buildScript(name, output)
  const copied = join(output, 'kavri/resource')
  cpSync(resources, copied, { recursive: true })
  await writeLibrary(copied)
  // The language of the pseudo locale is English.
  cpSync(join(copied, 'locales/en-us'), join(copied, 'locales/zz-zz'), { recursive: true })
  // Its time tells that all is built: on Windows a copy would have that of the source.
  const page = readFileSync(join(source, 'embedding/_FrameDiagramEditor.html'))
  writeFileSync(join(output, '_FrameDiagramEditor.html'), page)
}

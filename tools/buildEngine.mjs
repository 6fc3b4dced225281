// @ts-check
import { cpSync } from 'node:fs'
import { join } from 'node:path'
import { fileURLToPath } from 'node:url'
import { writeLibrary } from './library/load.mjs'

const source = fileURLToPath(new URL('../src', import.meta.url))
const output = fileURLToPath(new URL('../app/resources/editor/dist', import.meta.url))
const resources = join(source, 'kavri/resource')

/** Scripts that pages include or load, each complete in one file. */
const SCRIPTS = ['DiagramEditor', '_DiagramEditor', 'FrameDiagramEditor', '_FrameDiagramEditor']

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
    // Also when it is built for a server, where the packages' own development versions would warn on every start.
    resolve: { conditions: ['module', 'browser', 'production'] },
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

/** All that a page needs of the engine, ready to be served. @type {import('./built.mjs').Part} */
export const engine = {
  output,
  sources: ['src/embedding', 'src/kavri', 'tools/library', 'tools/buildEngine.mjs', 'package-lock.json'],
  async build(folder) {
    for (const name of SCRIPTS) await buildScript(name, folder)
    const copied = join(folder, 'kavri/resource')
    cpSync(resources, copied, { recursive: true })
    await writeLibrary(copied)
    // The language of the pseudo locale is English.
    cpSync(join(copied, 'locales/en-us'), join(copied, 'locales/zz-zz'), { recursive: true })
    cpSync(join(source, 'embedding/_FrameDiagramEditor.html'), join(folder, '_FrameDiagramEditor.html'))
  },
}

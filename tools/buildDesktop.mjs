// @ts-check
import { readdirSync, statSync } from 'node:fs'
import { join } from 'node:path'
import { fileURLToPath } from 'node:url'

const app = fileURLToPath(new URL('../app', import.meta.url))
const output = join(app, 'dist')

/** @param {string} folder @param {RegExp} name @returns {string[]} */
function filesIn(folder, name) {
  return readdirSync(folder, { recursive: true, encoding: 'utf8' })
    .filter((file) => name.test(file))
    .map((file) => join(folder, file))
}

/** @param {string[]} files */
const newest = (files) => Math.max(0, ...files.map((file) => statSync(file).mtimeMs))

export function desktopIsCurrent() {
  const built = statSync(join(output, 'main.js'), { throwIfNoEntry: false })?.mtimeMs ?? 0
  const others = [
    '../package.json',
    '../tools/browser.mjs',
    '../tools/message.mjs',
    '../tools/buildDesktop.mjs',
  ]
  const folders = ['src', '../src/kavri/utility/Measurement', '../src/kavri/utility/parseSvg']
  const sources = folders.flatMap((folder) => filesIn(join(app, folder), /(?<!\.test)\.ts$/))
  return built > newest([...sources, ...others.map((path) => join(app, path))])
}

/** Builds the main process and the scripts of its pages into app/dist. */
export async function buildDesktop() {
  const { build } = await import('vite')
  const shared = /** @type {const} */ ({ configFile: false, root: app, logLevel: 'warn', publicDir: false })
  const pages = filesIn(join(app, 'src/windows/pages'), /^[^/\\]+(?<!\.test)\.ts$/)
  await build({
    ...shared,
    build: {
      outDir: output,
      emptyOutDir: true,
      target: 'chrome120',
      modulePreload: false,
      minify: false,
      rolldownOptions: {
        input: pages,
        output: { entryFileNames: 'pages/[name].js', chunkFileNames: 'pages/[name].js' },
      },
    },
  })
  for (const entry of ['src/diskHelper.ts', 'src/main.ts'])
    await build({
      ...shared,
      build: { outDir: output, emptyOutDir: false, ssr: join(app, entry), target: 'node20' },
    })
}

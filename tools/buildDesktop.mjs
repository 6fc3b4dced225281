// @ts-check
import { cpSync, readdirSync } from 'node:fs'
import { join } from 'node:path'
import { fileURLToPath } from 'node:url'

const app = fileURLToPath(new URL('../app', import.meta.url))
const output = join(app, 'dist')
const pages = join(app, 'src/windows/pages')

/** The main process and the scripts of its pages. @type {import('./built.mjs').Part} */
export const desktop = {
  output,
  sources: [
    'app/src',
    'src/kavri',
    'package.json',
    'package-lock.json',
    ...['browser', 'message', 'buildDesktop'].map((name) => `tools/${name}.mjs`),
  ],
  build: buildDesktop,
}

/** @param {string} folder */
async function buildDesktop(folder) {
  const { build } = await import('vite')
  const shared = /** @type {const} */ ({ configFile: false, root: app, logLevel: 'warn', publicDir: false })
  const scripts = readdirSync(pages).filter((name) => /(?<!\.test)\.ts$/.test(name))
  await build({
    ...shared,
    build: {
      outDir: folder,
      emptyOutDir: true,
      target: 'chrome120',
      modulePreload: false,
      minify: false,
      rolldownOptions: {
        input: scripts.map((name) => join(pages, name)),
        output: { entryFileNames: 'pages/[name].js', chunkFileNames: 'pages/[name].js' },
      },
    },
  })
  // Beside their scripts: those of an update that isn't built yet would not go with them.
  cpSync(pages, join(folder, 'pages'), { recursive: true, filter: (path) => !path.endsWith('.ts') })
  for (const entry of ['src/diskHelper.ts', 'src/main.ts'])
    await build({
      ...shared,
      build: { outDir: folder, emptyOutDir: false, ssr: join(app, entry), target: 'node20' },
    })
}

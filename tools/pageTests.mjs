// @ts-check
import { dirname, isAbsolute } from 'node:path'
import { build } from 'vite'

const PAGE_TEST = /\.page\.test\.ts$/

/** Style sheets stay with the server, which puts them into the page. @type {import('vite').Plugin} */
const outsideStyles = {
  name: 'outside-styles',
  enforce: 'pre',
  async resolveId(source, importer) {
    if (!source.endsWith('.css')) return null
    const found = await this.resolve(source, importer, { skipSelf: true })
    return found && { id: found.id, external: 'absolute' }
  },
}

/**
 * Serves each test file as one module with all that it imports. Every file has a page of its own,
 * and hundreds of modules for each would take far longer than the tests.
 * @returns {import('vite').Plugin}
 */
export function bundlePageTests() {
  return {
    name: 'bundle-page-tests',
    apply: 'serve',
    enforce: 'pre',
    config: () => ({ oxc: { exclude: PAGE_TEST } }),
    load: {
      filter: { id: PAGE_TEST },
      async handler(id) {
        const built = await build({
          configFile: false,
          logLevel: 'warn',
          publicDir: false,
          plugins: [outsideStyles],
          resolve: { conditions: this.environment.config.resolve.conditions },
          build: {
            write: false,
            outDir: dirname(id),
            minify: false,
            sourcemap: true,
            target: 'esnext',
            lib: { entry: id, formats: ['es'], fileName: 'test' },
            rolldownOptions: { external: /^@?vitest/, output: { codeSplitting: false } },
          },
        })
        const [{ output: files }] = /** @type {import('vite').Rolldown.RolldownOutput[]} */ ([built].flat())
        const [{ code, map, moduleIds }] = files
        for (const file of moduleIds) if (isAbsolute(file)) this.addWatchFile(file)
        return { code, map }
      },
    },
  }
}

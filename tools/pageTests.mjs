// @ts-check
import { basename, dirname, isAbsolute, resolve } from 'node:path'
import { build } from 'vite'
import { root } from './setup.mjs'

const PAGE_TEST = /\.page\.test\.ts$/
/** A module of a package, with its version. */
const PACKAGE = /\?v=\w+$/
const SHARED = '/@shared-by-tests/'
const STYLE = '\0style:'

/** @typedef {{ code: string, map: import('vite').Rolldown.SourceMap | null }} Piece */

/** @param {string} id */
const fileOf = (id) => (id.startsWith(STYLE) ? id.slice(STYLE.length, -'.js'.length) : id.split('?')[0])

/** A style sheet comes into the page when the module that imports it runs. @type {import('vite').Plugin} */
const stylesAsModules = {
  name: 'styles-as-modules',
  enforce: 'pre',
  async resolveId(source, importer) {
    if (!source.endsWith('.css')) return null
    const found = await this.resolve(source, importer, { skipSelf: true })
    return found && `${STYLE}${found.id}.js`
  },
  load(id) {
    if (!id.startsWith(STYLE)) return null
    return `import text from ${JSON.stringify(`${fileOf(id)}?inline`)}
      document.head.append(Object.assign(document.createElement('style'), { textContent: text }))`
  },
}

/** The files that a module imports, directly or not. @param {string} id @param {Map<string, readonly string[]>} imports */
function filesBehind(id, imports) {
  const found = new Set([id])
  for (const module of found) for (const imported of imports.get(module) ?? []) found.add(imported)
  return [...found].map(fileOf).filter(isAbsolute)
}

/**
 * Bundles the tests. What several of them import lies in one module, of which a page runs only what
 * its test imports, in the order of the imports.
 * @param {string[]} tests @param {string[]} conditions @param {Set<string>} read notes each file that was read
 */
async function bundle(tests, conditions, read) {
  /** What each test was made of. @type {Map<string, string[]>} */
  const files = new Map()
  const built = await build({
    configFile: false,
    root,
    logLevel: 'silent',
    publicDir: false,
    plugins: [
      stylesAsModules,
      {
        name: 'note-files',
        enforce: 'pre',
        load(id) {
          if (isAbsolute(fileOf(id))) read.add(fileOf(id))
        },
        buildEnd(error) {
          if (error) return
          const imports = new Map(
            [...this.getModuleIds()].map((id) => [id, this.getModuleInfo(id)?.importedIds ?? []]),
          )
          for (const test of tests) files.set(test, filesBehind(test, imports))
        },
      },
    ],
    resolve: { conditions },
    build: {
      write: false,
      minify: false,
      sourcemap: true,
      target: 'esnext',
      assetsInlineLimit: () => true,
      modulePreload: false,
      rolldownOptions: {
        input: tests,
        external: /^@?vitest/,
        preserveEntrySignatures: 'allow-extension',
        output: {
          strictExecutionOrder: true,
          codeSplitting: { groups: [{ name: 'shared', minShareCount: 2 }] },
          sourcemapPathTransform: (source, map) => resolve(dirname(map), source),
        },
      },
    },
  })
  const [{ output }] = /** @type {import('vite').Rolldown.RolldownOutput[]} */ ([built].flat())
  /** By a test's path, or the name of a shared module. @type {Map<string, Piece>} */
  const pieces = new Map()
  for (const file of output)
    if (file.type === 'chunk') {
      const { code, map, facadeModuleId, isEntry } = file
      pieces.set(isEntry && facadeModuleId ? facadeModuleId : basename(file.fileName), { code, map })
    }
  return { pieces, files }
}

/**
 * Serves the tests that run in pages. Every file has a page of its own, and hundreds of modules for
 * each would take far longer than the tests: all that are asked for are bundled at once, and browsers
 * keep what is shared.
 * @returns {import('vite').Plugin}
 */
export function bundlePageTests() {
  /** @type {import('vitest/node').Vitest} */
  let vitest
  /** @type {{ tests: string[], bundled: ReturnType<typeof bundle> } | undefined} */
  let all
  /** Shared modules of all bundles so far: their names change with their content. @type {Map<string, Piece>} */
  const shared = new Map()

  /** @param {string[]} tests @param {string[]} conditions @param {Set<string>} [read] */
  async function bundleTests(tests, conditions, read = new Set()) {
    const bundled = await bundle(tests, conditions, read)
    for (const [name, piece] of bundled.pieces) if (!isAbsolute(name)) shared.set(name, piece)
    return bundled
  }

  return {
    name: 'bundle-page-tests',
    apply: 'serve',
    enforce: 'pre',
    configureVitest(context) {
      vitest = context.vitest
    },
    config: () => ({ oxc: { exclude: PAGE_TEST } }),
    // Without the source map, which the server keeps for stack traces and would send along. The test
    // runner's own modules would be asked for anew by each test, lest one replaces them.
    configureServer(server) {
      server.middlewares.use(async ({ url = '' }, response, next) => {
        if (!url.startsWith(SHARED) && !PACKAGE.test(url)) return next()
        const module = await server.transformRequest(url).catch(() => next())
        if (!module) return
        response.setHeader('Content-Type', 'text/javascript')
        response.setHeader('Cache-Control', 'max-age=31536000,immutable')
        response.end(module.code)
      })
    },
    watchChange() {
      all = undefined
    },
    resolveId(source, importer) {
      const name = basename(source.split('?')[0])
      if (source.startsWith(SHARED)) return source
      return importer && shared.has(name) ? SHARED + name : null
    },
    async load(id) {
      if (id.startsWith(SHARED)) {
        const { code, map } = /** @type {Piece} */ (shared.get(basename(id.split('?')[0])))
        // The test runner leaves code alone that has this word: it would parse these megabytes once more.
        return { code: `${code}\n// wrapDynamicImport`, map }
      }
      const [test] = id.split('?')
      if (!PAGE_TEST.test(test)) return null
      const { conditions } = this.environment.config.resolve
      if (!all?.tests.includes(test)) {
        const tests = vitest.state.getFilepaths().filter((file) => PAGE_TEST.test(file))
        all = { tests, bundled: bundleTests(tests, conditions) }
      }
      /** @type {Set<string>} */
      const read = new Set()
      try {
        // One test that can't be built doesn't keep the others from running.
        const { pieces, files } = await all.bundled.catch(() => bundleTests([test], conditions, read))
        const { code, map } = /** @type {Piece} */ (pieces.get(test))
        for (const file of files.get(test) ?? []) this.addWatchFile(file)
        return { code, map }
      } catch (error) {
        for (const file of read) this.addWatchFile(file)
        return `throw new Error(${JSON.stringify(String(error))})`
      }
    },
  }
}

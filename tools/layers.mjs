// @ts-check
// Tells of imports that go up the house or into another one, and of product code that imports what is for
// tests only.
import { existsSync, readdirSync, readFileSync } from 'node:fs'
import { dirname, join, sep } from 'node:path'
import { fileURLToPath } from 'node:url'

const root = join(dirname(fileURLToPath(import.meta.url)), '..')
const engine = 'src/kavri/'
/** The desktop program shows the editor in its windows, and talks with it by messages. */
const program = 'app/src/'

/** The house from the ground up: a folder may import its own row and those before it. */
const HOUSE = [
  ['tenum', 'topic', 'nls', 'kavri', 'resource', 'version'],
  ['ui'],
  ['utility'],
  ['streets', 'walls', 'symbols', 'measuring', 'mapping'],
  ['shape', 'position'],
  ['command', 'diagram'],
  ['observer'],
  ['pane', 'widget', 'gis', 'autodraw', 'service', 'EditorState', 'Templates'],
]
/** Functions over plain data: they don't even know the engine's global object. */
const PURE = HOUSE[3]

/** The imported file, without its ending. @param {string} file @param {string} source */
function resolveImport(file, source) {
  const path = join(dirname(file), source.split('?')[0]).split(sep).join('/')
  return existsSync(join(root, path)) && !path.endsWith('.ts') ? `${path}/index` : path
}

/** The folder, or the file beside them, of the engine. @param {string} file */
const storeyOf = (file) =>
  file.startsWith(engine) ? file.slice(engine.length).split('/')[0].replace(/\.ts$/, '') : undefined

/** What higher rows consist of, and the start-up code beside the folders. @param {string} name */
const heightOf = (name) => {
  const row = HOUSE.findIndex((names) => names.includes(name))
  return row < 0 ? HOUSE.length : row
}

/**
 * What is wrong with an import, if anything.
 * @param {string} file @param {string} imported both from the root, with "/"
 */
export function judge(file, imported) {
  if (imported.endsWith('.testing')) return 'is for tests only'
  if (file.startsWith(program) && imported.startsWith('src/') && storeyOf(imported) !== 'utility')
    return 'is not for the desktop program, which takes only functions of utility from the editor'
  if (file.startsWith('src/') && imported.startsWith(program)) return 'belongs to the desktop program'
  const [from, to] = [storeyOf(file), storeyOf(imported)]
  if (!from || !to) return undefined
  if (PURE.includes(from) && to === 'kavri') return 'is not for a pure core, which takes plain data'
  if (heightOf(to) > heightOf(from)) return 'lies higher in the house: reach it at run time through kavri.ts'
  return undefined
}

const FOR_TESTS = /\.(test|testing)\.ts$|^src\/dev\/|^app\/(bench|test)\//

function findFaults() {
  return ['src', 'app/src'].flatMap((folder) =>
    readdirSync(join(root, folder), { recursive: true, encoding: 'utf8' })
      .map((name) => `${folder}/${name.split(sep).join('/')}`)
      .filter((file) => file.endsWith('.ts') && !FOR_TESTS.test(file))
      .flatMap((file) => {
        const text = readFileSync(join(root, file), 'utf8')
        const imports = text.matchAll(
          /^(?:import|export|\} from)\b[^'\n]*'(\.[^']*)'|\bimport\('(\.[^']*)'\)/gm,
        )
        return Array.from(imports, ([, fixed, late]) => fixed ?? late).flatMap((source) => {
          const fault = judge(file, resolveImport(file, source))
          return fault ? `${file}: ${source} ${fault}.` : []
        })
      }),
  )
}

if (process.argv[1] === fileURLToPath(import.meta.url)) {
  const faults = findFaults()
  for (const fault of faults) console.error(fault)
  process.exitCode = faults.length ? 1 : 0
}

/*
 * Times how the template database and its scanner deal with a folder of 1,000 generated files: a
 * first scan, a search, a scan without changes, and a scan by a new database over the same copies.
 * The whole sequence runs five times on the same source files, and the median of each figure is
 * reported in milliseconds.
 */
import { mkdirSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { monitorEventLoopDelay } from 'node:perf_hooks'
import { TemplateDatabase } from '../src/templates/TemplateDatabase'
import { TemplateScanner } from '../src/templates/TemplateScanner'
import { builtInRoot } from '../src/templates/templateLocation'

const COUNT = 1000
const RUNS = 5

/** The largest of the built-in templates, each copy with a diagram of its own. */
function fill(folder: string): void {
  const record = JSON.parse(readFileSync(join(builtInRoot, 'en-US/roundabout.json'), 'utf8'))
  mkdirSync(folder)
  for (let index = 0; index < COUNT; index++) {
    // 617 and 1000 share no factor, so the names are distinct but out of order: indexes 1, 2 and 3
    // give 617, 234 and 851. That leaves the sorting some work.
    const own = {
      name: `Junction ${(index * 617) % COUNT}`,
      templateSvg: `${record.templateSvg}<!--${index}-->`,
    }
    writeFileSync(join(folder, `${index}.json`), JSON.stringify({ ...record, ...own }))
  }
}

async function time(work: () => unknown): Promise<number> {
  const start = performance.now()
  await work()
  return performance.now() - start
}

async function measure(folder: string, copies: string): Promise<Record<string, number>> {
  const scan = async (database: TemplateDatabase) => {
    const scanner = new TemplateScanner(folder, database)
    await scanner.start()
    await scanner.stop()
  }
  const database = new TemplateDatabase(copies, 'en-US')
  const delay = monitorEventLoopDelay({ resolution: 1 })
  delay.enable()
  const first = await time(() => scan(database))
  delay.disable()
  // An incomplete scan would look fast, so it fails the benchmark instead.
  if (database.getEntries().length !== COUNT) throw new Error('The scan has missed templates.')
  // The order matters here too: the search and the second scan reuse the filled `database`, while
  // the last scan has only the `copies` folder to start from. `delay.max` is in nanoseconds, hence
  // the division.
  return {
    'first scan': first,
    'longest pause of the program meanwhile': delay.max / 1e6,
    'first search, with sorting': await time(() => JSON.stringify(database.findAllTemplates('ROTARY'))),
    'scan without changes': await time(() => scan(database)),
    'first scan after a restart': await time(() => scan(new TemplateDatabase(copies, 'en-US'))),
  }
}

export default {
  async 'Store of 1,000 templates'() {
    const root = mkdtempSync(join(tmpdir(), 'draw-bench-'))
    try {
      const runs: Record<string, number>[] = []
      fill(join(root, 'shared'))
      // Each run gets a `copies` folder of its own, or its first scan would find what the run
      // before had left.
      for (let run = 0; run < RUNS; run++)
        runs.push(await measure(join(root, 'shared'), join(root, `${run}`)))
      // `map` makes a new array, so sorting leaves `runs` alone. With five runs the index is 2,
      // the middle one; different figures may come from different runs.
      const median = (name: string) => runs.map((run) => run[name]).sort((a, b) => a - b)[RUNS >> 1]
      return Object.fromEntries(Object.keys(runs[0]).map((name) => [name, median(name)]))
    } finally {
      rmSync(root, { recursive: true })
    }
  },
}

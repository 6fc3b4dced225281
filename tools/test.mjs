// @ts-check
import { runScript, setup } from './setup.mjs'

await setup({ forTests: true })
// Several tests run what is built, side by side: none of them must be the one to build it.
const { buildOutdated } = await import('./build.mjs')
await buildOutdated()
process.exit(runScript('vitest/vitest.mjs', ['run', ...process.argv.slice(2)]))

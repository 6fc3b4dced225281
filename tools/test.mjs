// @ts-check
import { run, setup } from './setup.mjs'

setup({ forTests: true })
process.exit(run('npx', ['vitest', 'run', ...process.argv.slice(2)]))

// @ts-check
import { run, setup } from './setup.mjs'

setup()
process.exit(run('npx', ['vite']))

// @ts-check
// Loaded before the program: its browser also answers on DEBUGGING_PORT, for the tests that work its pages.
import processes from 'node:child_process'
import { syncBuiltinESMExports } from 'node:module'

const { spawn } = processes
const port = `--remote-debugging-port=${process.env['DEBUGGING_PORT']}`
/** Only a browser has one. @param {string} arg */
const isProfile = (arg) => arg.startsWith('--user-data-dir=')
Object.assign(processes, {
  /** @param {string} program @param {string[]} args @param {object} options */
  spawn: (program, args, options) => spawn(program, args.some(isProfile) ? [...args, port] : args, options),
})
syncBuiltinESMExports()

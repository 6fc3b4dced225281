// @ts-check
// Loaded before the program: its browser also answers on a port of its own choice, for the tests that work its pages.
import processes from 'node:child_process'
import { syncBuiltinESMExports } from 'node:module'

const { spawn } = processes
Object.assign(processes, {
  /** @param {string} program @param {string[]} args @param {object} options */
  spawn: (program, args, options) => {
    // Only a browser has one. It writes the port there.
    const profile = args.find((arg) => arg.startsWith('--user-data-dir='))
    if (!profile) return spawn(program, args, options)
    console.log(profile)
    return spawn(program, [...args, '--remote-debugging-port=0'], options)
  },
})
syncBuiltinESMExports()

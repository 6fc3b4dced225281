// @ts-check
import { runScript, setup } from './setup.mjs'

const { platform, env } = process
const hasDisplay =
  platform === 'win32' || platform === 'darwin' || Boolean(env.DISPLAY || env.WAYLAND_DISPLAY)

/** What these switches ask for can only the program itself answer. */
const isForProgram = process.argv.some((arg) => /^--(API=|IPC=|installcustomconfig)/.test(arg))

setup()
if (hasDisplay || isForProgram) {
  const { buildOutdated, programIsBuilt } = await import('./build.mjs')
  await buildOutdated().catch((error) => {
    // Only the guides need a browser. When it is of no use, the program tells the user.
    if (!programIsBuilt()) throw error
    console.error(`The guides could not be printed. ${error.message}`)
  })
  env.KAVRI_RELEASE ??= '1'
  // A host goes on with the process that it has started.
  const program = platform === 'win32' && !isForProgram ? './apart.mjs' : '../app/dist/main.js'
  await import(new URL(program, import.meta.url).href)
} else {
  console.log('There is no display: open the editor in a browser at the address below.')
  process.exit(runScript('vite/bin/vite.js', ['--bypass-lock']))
}

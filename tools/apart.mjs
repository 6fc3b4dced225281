// @ts-check
// Windows ends at once whatever belongs to a console that is closed: a question about an unsaved drawing can't wait.
// So there the program runs in a process without a console, which is this file.
import { spawn } from 'node:child_process'
import { fileURLToPath } from 'node:url'

const file = fileURLToPath(import.meta.url)

/** Starts the program. As long as the console is there, it shows the log, takes Ctrl+C and gets the exit code. */
export function startApart() {
  const program = spawn(process.execPath, [file, ...process.argv.slice(2)], {
    stdio: ['ignore', 'pipe', 'pipe', 'ipc'],
    detached: true,
    windowsHide: true,
  })
  program.stdout?.pipe(process.stdout)
  program.stderr?.pipe(process.stderr)
  program.on('close', (code) => process.exit(code ?? 1))
  process.on('SIGINT', () => program.send('SIGINT'))
}

if (process.argv[1] === file) {
  process.on('message', (/** @type {'SIGINT'} */ signal) => process.emit(signal))
  await import(new URL('../app/dist/main.js', import.meta.url).href)
}

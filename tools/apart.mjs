// @ts-check
// Windows ends at once whatever belongs to a console that is closed: a question about an unsaved drawing can't wait.
// So there the program runs in a second process, without a console. As long as the console is there, the first one
// shows the log in it, passes on Ctrl+C and ends with the program's exit code.
import { spawn } from 'node:child_process'
import { fileURLToPath } from 'node:url'

if (process.send) {
  process.on('message', (/** @type {NodeJS.Signals} */ signal) => {
    // Until the browser answers nobody listens, and nothing is drawn yet.
    if (!process.emit(signal)) process.exit(130)
  })
  await import(new URL('../app/dist/main.js', import.meta.url).href)
} else {
  const program = spawn(process.execPath, [fileURLToPath(import.meta.url), ...process.argv.slice(2)], {
    stdio: ['ignore', 'pipe', 'pipe', 'ipc'],
    detached: true,
    windowsHide: true,
  })
  program.stdout?.pipe(process.stdout)
  program.stderr?.pipe(process.stderr)
  program.on('close', (code) => process.exit(code ?? 1))
  process.on('SIGINT', () => program.send('SIGINT'))
}

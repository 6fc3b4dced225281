/**
 * The windows of a killed program stay, since they may show what is in no file. They would load anew from whoever has its
 * port by then: so it stays taken as long as they are there, and refuses.
 */

import { spawn } from 'node:child_process'
import type { Server, Socket } from 'node:net'

/** Lasts as long as the program, which removes the browser's profile if it isn't killed. */
const AWAIT_END = 'read end; [ -d "$2" ] && exec "$0" -e "$@"'
/** The first one that is no standard stream. */
const FIRST = 3

/** Runs by itself, with the ports as its first files. */
function refuse(): void {
  const { createServer } = process.getBuiltinModule('node:net')
  const { readlinkSync } = process.getBuiltinModule('node:fs')
  const [, profile, ...files] = process.argv
  for (const fd of files) createServer((socket) => socket.destroy()).listen({ fd: Number(fd) })
  setInterval(() => {
    try {
      // It names the browser's process.
      const [browser] = /\d+$/.exec(readlinkSync(`${profile}/SingletonLock`))!
      process.kill(Number(browser), 0)
    } catch {
      process.exit()
    }
    // The browser may still be about to start.
  }, 5000)
}

/** @returns ends that, once the browser is stopped */
export function keepPort(doors: Server[], profile: string): () => void {
  // There, no other process can have them.
  if (process.platform === 'win32') return () => {}
  const files = doors.map((door) => (door as unknown as { _handle: { fd: number } })._handle.fd)
  const names = files.map((_, index) => `${FIRST + index}`)
  const keeper = spawn('/bin/sh', ['-c', AWAIT_END, process.execPath, `(${refuse})()`, profile, ...names], {
    stdio: ['pipe', 'ignore', 'ignore', ...files],
    detached: true,
  })
  keeper.on('error', () => {})
  keeper.unref()
  const pipe = keeper.stdin as Socket
  pipe.unref()
  return () => pipe.destroy()
}

import { type ChildProcess, spawn } from 'node:child_process'
import { once } from 'node:events'
import { join } from 'node:path'
import type { DiskTasks } from './diskTasks'
import { appFolder } from './paths'

const HELPER = join(appFolder, 'dist/diskHelper.js')

interface Answer {
  result?: unknown
  message?: string
  code?: string
  path?: string
  mount?: string
}

/** Where the shares and drives have been that the user has had files on. */
const mounts = new Set<string>()

/** A helper that has nothing to do. */
let idle: ChildProcess | undefined

/**
 * Works with folders and files that the user has chosen. One on a share that hangs answers nothing, and whoever
 * asks stands still: so each task has a process of its own, which can be given up. None keeps the program alive.
 * @param signal gives the task up; what it writes doesn't get into its place any more
 */
export async function onDisk<N extends keyof DiskTasks>(
  signal: AbortSignal,
  name: N,
  ...values: Parameters<DiskTasks[N]>
): Promise<Awaited<ReturnType<DiskTasks[N]>>> {
  signal.throwIfAborted()
  const helper = idle ?? startHelper()
  idle = undefined
  const answered = new AbortController()
  const listening = { signal: AbortSignal.any([signal, answered.signal]) }
  try {
    const answer = once(helper, 'message', listening)
    const end = once(helper, 'exit', listening).then(() => [{ message: 'The helper has ended.' }])
    helper.send([[...mounts], name, ...values])
    const [{ result, message, mount, ...details }] = (await Promise.race([answer, end])) as [Answer]
    if (message !== undefined) throw Object.assign(new Error(message), details)
    if (mount) mounts.add(mount)
    return result as Awaited<ReturnType<DiskTasks[N]>>
  } catch (error) {
    throw signal.aborted ? Object.assign(new Error('It does not answer'), { code: 'ETIMEDOUT' }) : error
  } finally {
    answered.abort()
    if (signal.aborted || idle || !helper.connected) helper.kill('SIGKILL')
    else idle = helper
  }
}

function startHelper(): ChildProcess {
  const helper = spawn(process.execPath, [HELPER], {
    serialization: 'advanced',
    stdio: ['ignore', 'ignore', 'ignore', 'ipc'],
    // What interrupts the program must leave a file time to be written.
    detached: process.platform !== 'win32',
    // Each drive or link that doesn't answer holds a thread.
    env: { ...process.env, UV_THREADPOOL_SIZE: '32' },
    // Else Windows gives it a console, for the program has none.
    windowsHide: true,
  })
  helper.on('error', () => {})
  helper.on('exit', () => {
    if (idle === helper) idle = undefined
  })
  helper.unref()
  helper.channel?.unref()
  return helper
}

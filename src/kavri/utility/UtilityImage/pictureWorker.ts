/*
 * Runs the task that a message names first, with the remaining values as arguments, and posts its
 * result.
 */
import { resample } from './drawAnew'
import { unpackTiff } from './unpackTiff'

const tasks = { resample, unpackTiff }
export type Tasks = typeof tasks

addEventListener('message', ({ data: [name, ...values] }) => {
  const run: (...values: never[]) => Promise<unknown> = tasks[name as keyof Tasks]
  run(...(values as never[])).then(postMessage, reportError)
})
postMessage('ready')

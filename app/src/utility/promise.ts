/** Settles as the promise does, but fails once the milliseconds have passed. */
export function timeout<T>(promise: Promise<T>, ms = 3000, message = 'Promise timed out.'): Promise<T> {
  return new Promise((resolve, reject) => {
    const timer = setTimeout(() => reject(new Error(message)), ms)
    promise.then(resolve, reject).finally(() => clearTimeout(timer))
  })
}

/** Runs one piece of work after the other; a failure holds up none of the later ones. */
export class Queue {
  private last: Promise<unknown> = Promise.resolve()

  add<T>(work: () => Promise<T>): Promise<T> {
    const result = this.last.then(work)
    this.last = result.catch(() => {})
    return result
  }
}

/** Ends after so many milliseconds. Node forgets an AbortSignal.timeout that is only part of another signal: then it never ends. */
export function endAfter(ms: number): AbortSignal {
  const end = new AbortController()
  setTimeout(() => end.abort(), ms).unref()
  return end.signal
}

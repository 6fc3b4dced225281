/** Milliseconds. */
const PATIENCE = 60_000

/** The task may have been sound: it only took too long. */
export class GivenUp extends Error {}

/**
 * Has a new worker do one task. It says when it is there: where the page's policy forbids workers, it never
 * does, and there is no answer.
 */
export async function askWorker<Answer>(
  start: () => Worker,
  task: unknown,
  transfer: Transferable[] = [],
): Promise<Answer | undefined> {
  let worker: Worker | undefined
  try {
    worker = start()
    await answerOf(worker)
  } catch {
    worker?.terminate()
    return undefined
  }
  try {
    worker.postMessage(task, transfer)
    return (await answerOf(worker)) as Answer
  } finally {
    worker.terminate()
  }
}

function answerOf(worker: Worker): Promise<unknown> {
  return new Promise((resolve, reject) => {
    setTimeout(() => reject(new GivenUp()), PATIENCE)
    worker.onmessage = ({ data }) => resolve(data)
    worker.onerror = (event) => {
      event.preventDefault()
      reject(new Error(event.message))
    }
  })
}

import type { Tasks } from './pictureWorker'
import PictureWorker from './pictureWorker?worker&inline'

/** Milliseconds. A picture that takes longer is damaged. */
const PATIENCE = 60_000

/**
 * Large pictures take seconds: a worker does that, while the window goes on. Answers nothing where the page's
 * policy forbids workers.
 */
export async function runAside<Name extends keyof Tasks>(
  name: Name,
  ...values: Parameters<Tasks[Name]>
): Promise<Awaited<ReturnType<Tasks[Name]>> | undefined> {
  const worker = new PictureWorker()
  try {
    const isAllowed = await answerOf(worker).catch(() => false)
    if (!isAllowed) return undefined
    worker.postMessage([name, ...values])
    return (await answerOf(worker)) as Awaited<ReturnType<Tasks[Name]>>
  } finally {
    worker.terminate()
  }
}

function answerOf(worker: Worker): Promise<unknown> {
  return new Promise((resolve, reject) => {
    setTimeout(reject, PATIENCE)
    worker.onmessage = ({ data }) => resolve(data)
    worker.onerror = (event) => {
      event.preventDefault()
      reject()
    }
  })
}

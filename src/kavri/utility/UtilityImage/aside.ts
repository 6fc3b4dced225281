import { askWorker } from '../askWorker'
import type { Tasks } from './pictureWorker'
import PictureWorker from './pictureWorker?worker&inline'

/**
 * Large pictures take seconds: a worker does that, while the window goes on. Answers nothing where the page's
 * policy forbids workers.
 */
export const runAside = <Name extends keyof Tasks>(name: Name, ...values: Parameters<Tasks[Name]>) =>
  askWorker<Awaited<ReturnType<Tasks[Name]>>>(() => new PictureWorker(), [name, ...values])

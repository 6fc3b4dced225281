import { type DiskTasks, diskTasks } from './utility/diskTasks'

// A process of its own: see `utility/disk.ts`.

type Task = (...values: unknown[]) => unknown

process.on('message', async ([name, ...values]: [keyof DiskTasks, ...unknown[]]) => {
  try {
    process.send!({ result: await (diskTasks[name] as Task)(...values) })
  } catch (error) {
    const { message, code, path } = error as NodeJS.ErrnoException
    process.send!({ message, code, path })
  }
})

import { type DiskTasks, diskTasks } from './utility/diskTasks'
import { findMount, refuseUnmounted } from './utility/mounts'

// A process of its own: see `utility/disk.ts`.

type Task = (...values: unknown[]) => unknown
type Order = [mounts: string[], name: keyof DiskTasks, ...values: unknown[]]

process.on('message', async ([mounts, name, ...values]: Order) => {
  try {
    const path = values.flat().find((value) => typeof value === 'string')
    if (path) refuseUnmounted(path, mounts)
    const result = await (diskTasks[name] as Task)(...values)
    process.send!({ result, mount: path && findMount(path) })
  } catch (error) {
    const { message, code, path } = error as NodeJS.ErrnoException
    process.send!({ message, code, path })
  }
})

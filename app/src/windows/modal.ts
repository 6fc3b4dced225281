import type { ShellWindow } from '../runtime/shellWindow'

/** The modal windows over a window, the topmost last. One counts as soon as it begins to open. */
const modals = new Map<ShellWindow, Promise<ShellWindow>[]>()

/** Those that stay when their parent closes. */
const lasting = new WeakSet<Promise<ShellWindow>>()

/** Lets the parent take no input until the child is closed, or can't be opened. */
export function holdParent(parent: ShellWindow, child: Promise<ShellWindow>, outlives = false): void {
  if (outlives) lasting.add(child)
  const children = modals.get(parent) ?? watch(parent)
  const release = () => {
    children.splice(children.indexOf(child), 1)
    if (children.length > 0 || parent.isDestroyed()) return
    parent.setEnabled(true)
    parent.focus().catch(() => {})
  }
  children.push(child)
  child.then((window) => window.on('closed', release), release)
  parent.setEnabled(false)
}

/** @returns whether a modal window is open over this one, or about to be; it then gets the focus */
export function focusModal(parent: ShellWindow): boolean {
  const modal = modals.get(parent)?.at(-1)
  modal?.then((window) => window.focus()).catch(() => {})
  return modal !== undefined
}

/** Ends the modal windows over this one, as if their user had closed them. */
export const closeModals = (parent: ShellWindow) => closeAll(modals.get(parent) ?? [])

async function closeAll(children: Promise<ShellWindow>[]): Promise<void> {
  await Promise.allSettled(children.map(async (child) => (await child).destroy()))
}

function watch(parent: ShellWindow): Promise<ShellWindow>[] {
  const children: Promise<ShellWindow>[] = []
  modals.set(parent, children)
  parent.on('focus', () => focusModal(parent))
  parent.on('closed', () => {
    modals.delete(parent)
    closeAll(children.filter((child) => !lasting.has(child)))
  })
  return children
}

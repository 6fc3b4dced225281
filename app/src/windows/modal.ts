import type { ShellWindow } from '../runtime/shellWindow'

/** The modal windows over a window, the topmost last. */
const modals = new Map<ShellWindow, ShellWindow[]>()

/** Lets the parent take no input until the child is closed. */
export function holdParent(parent: ShellWindow, child: ShellWindow): void {
  const children = modals.get(parent) ?? watch(parent)
  children.push(child)
  child.on('closed', () => {
    children.splice(children.indexOf(child), 1)
    releaseParent(parent)
  })
  parent.setEnabled(false)
}

/** Lets the parent go on, unless another modal window is over it. */
export function releaseParent(parent: ShellWindow): void {
  if (modals.get(parent)?.length || parent.isDestroyed()) return
  parent.setEnabled(true)
  parent.focus().catch(() => {})
}

/** @returns whether a modal window is open over this one; it then gets the focus */
export function focusModal(parent: ShellWindow): boolean {
  const modal = modals.get(parent)?.at(-1)
  modal?.focus().catch(() => {})
  return modal !== undefined
}

/** Ends the modal windows over this one, as if their user had closed them. */
export async function closeModals(parent: ShellWindow): Promise<void> {
  await Promise.all((modals.get(parent) ?? []).map((modal) => modal.destroy()))
}

function watch(parent: ShellWindow): ShellWindow[] {
  const children: ShellWindow[] = []
  modals.set(parent, children)
  parent.on('focus', () => focusModal(parent))
  parent.on('closed', () => {
    modals.delete(parent)
    for (const child of children) child.destroy().catch(() => {})
  })
  return children
}

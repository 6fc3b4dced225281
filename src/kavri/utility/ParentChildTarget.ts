import { DropTarget } from '../ui'

const made = new Set<WeakRef<ParentChildTarget>>()

/**
 * A drop target of the drawing. Shapes renew their elements with every undo, so the list of targets
 * doesn't keep them alive.
 */
export class ParentChildTarget extends DropTarget {
  constructor(node: Element, options: { accept: readonly string[] }) {
    super(node, options.accept)
    made.add(new WeakRef(this))
  }

  /** Forgets the targets whose elements have left the page. */
  static gcDropTargets(): void {
    for (const reference of made) {
      const target = reference.deref()
      if (target?.node.isConnected) continue
      target?.destroy()
      made.delete(reference)
    }
  }
}

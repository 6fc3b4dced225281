import type { DragSource, DragState } from './DragManager'

const targets = new WeakMap<Element, DropTarget>()

/**
 * An element that takes dragged items of some types. Targets may lie inside one another, and groups
 * of the drawing are targets too: the innermost one that takes the item gets it.
 */
export class DropTarget {
  onDrop: (source: DragSource, nodes: Element[], copy: boolean) => void = () => {}
  onDraggingOver: () => void = () => {}
  onDraggingOut: () => void = () => {}
  onMouseMove: (event: PointerEvent) => void = () => {}

  constructor(
    readonly node: Element,
    readonly accept: readonly string[],
  ) {
    targets.set(node, this)
  }

  /** The target that a drag is over when the pointer is on an element. */
  static at(node: EventTarget | null, { types }: DragState): DropTarget | undefined {
    for (let element = node instanceof Element ? node : null; element; element = element.parentElement) {
      const target = targets.get(element)
      if (target?.accept.some((type) => types.includes(type))) return target
    }
    return undefined
  }

  destroy(): void {
    if (targets.get(this.node) === this) targets.delete(this.node)
  }
}

import type { Widget } from './Widget'

const byId = new Map<string, Widget>()
const byNode = new WeakMap<Element, Widget>()
let lastNumber = 0

/** Every living widget of the page, whether its element is shown or not. */
export const registry = {
  add(widget: Widget): void {
    if (byId.has(widget.id)) throw new Error(`A widget with the id "${widget.id}" exists already`)
    byId.set(widget.id, widget)
    byNode.set(widget.domNode, widget)
  },

  remove(widget: Widget): void {
    if (byId.get(widget.id) === widget) byId.delete(widget.id)
  },

  all: (): Widget[] => [...byId.values()],

  byId: (id: string): Widget | undefined => byId.get(id),

  /** All widgets that stand for one command or field, in order of creation. */
  byKey: (key: string): Widget[] => [...byId.values()].filter((widget) => widget.key === key),

  /** The innermost widget around an element, the element's own included. */
  enclosing(node: Element | null): Widget | undefined {
    for (let element = node; element; element = element.parentElement) {
      const widget = byNode.get(element)
      if (widget) return widget
    }
    return undefined
  },

  uniqueId: (prefix = 'kvr-ui'): string => `${prefix}-${++lastNumber}`,
}

import type { Widget } from './Widget'

const byId = new Map<string, Widget>()
let lastNumber = 0

/** Every living widget of the page, whether its element is shown or not. */
export const registry = {
  add(widget: Widget): void {
    if (byId.has(widget.id)) throw new Error(`A widget with the id "${widget.id}" exists already`)
    byId.set(widget.id, widget)
  },

  remove(widget: Widget): void {
    if (byId.get(widget.id) === widget) byId.delete(widget.id)
  },

  all: (): Widget[] => [...byId.values()],

  byId: (id: string): Widget | undefined => byId.get(id),

  /** All widgets that stand for one command or field, in order of creation. */
  byKey: (key: string): Widget[] => [...byId.values()].filter((widget) => widget.key === key),

  uniqueId: (prefix = 'kvr-ui'): string => `${prefix}-${++lastNumber}`,
}

import type { ShapeGetter } from '../../widget/_MixinShapeValueSelector'
import { type PageType, PropertyUI } from './PropertyUI'

const definitions = new Map<string, readonly PageType[]>()

/** Makes the pages known under the name by which shapes ask for them. One page needs no tabs. */
export function definePropertyUI(name: string, ...pages: PageType[]): void {
  definitions.set(name, pages)
}

export const NULL_UI = 'NullPropertyUI'
export const GENERIC_UI = 'GenericPropertyUI'

/** The properties under a name; those of a shape without any when nobody has defined it. */
export function createPropertyUI(name: string): PropertyUI {
  return new PropertyUI(name, definitions.get(name) ?? definitions.get(NULL_UI) ?? [])
}

/**
 * The name of the properties that a selection has in common. The first shape that decides ends the
 * search: one without properties, or one that differs from those before it.
 */
export function choosePropertyUI(getters: readonly ShapeGetter[]): string {
  let common: string | undefined
  for (const getter of getters) {
    const agent = getter()
    if (!agent) continue
    const name = agent.getPropertyUI()
    if (!name) return NULL_UI
    if (common && name !== common) return GENERIC_UI
    common = name
  }
  return common ?? NULL_UI
}

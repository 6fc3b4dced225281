import { getComponent } from '../utility/UtilitySvg'

/**
 * Puts a part that was made anew in the place of the one with that role, behind the given element. A
 * part that looks as before stays the element that it is. Answers what the next part comes behind.
 */
export function replacePart(role: string, part: SVGElement | undefined, previous: Element): Element {
  const existing = getComponent(previous.parentElement!, role)
  if (part && existing?.isEqualNode(part)) {
    if (previous.nextElementSibling !== existing) previous.after(existing)
    return existing
  }
  existing?.remove()
  if (!part) return previous
  previous.after(part)
  return part
}

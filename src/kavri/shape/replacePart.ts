import { getComponent } from '../utility/UtilitySvg'

/**
 * Puts a part that was made anew in the place of the one with that role. A part that looks as before
 * stays the element that it is. Answers the element that is there now.
 */
export function replacePart(
  host: Element,
  role: string,
  part: SVGElement | undefined,
  put: (part: SVGElement) => void,
): SVGElement | undefined {
  const existing = getComponent(host, role)
  if (part && existing?.isEqualNode(part)) return existing
  existing?.remove()
  if (part) put(part)
  return part
}

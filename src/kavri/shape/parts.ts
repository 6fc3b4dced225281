import { createSvgElement, getComponent } from '../utility/UtilitySvg'
import { writeAttributes } from './elements'

/** A child that a shape derives from its core, such as an outline or a fill. */
export interface DerivedPart {
  tag: 'g' | 'path' | 'line' | 'rect' | 'circle'
  agent?: string
  /** Those without a value are removed; others that the element has stay. */
  attributes?: Readonly<Record<string, string | number | null | undefined>>
}

/**
 * Brings the derived children of a shape up to date, by role. What is there stays and gets only the
 * attributes that changed; a role without a part loses its element. New elements follow the part that
 * is named before them, or come last. Answers the elements by role.
 */
export function reconcileParts<Role extends string>(
  host: SVGElement,
  parts: Readonly<Record<Role, DerivedPart | undefined>>,
): Partial<Record<Role, SVGElement>> {
  const result: Partial<Record<Role, SVGElement>> = {}
  let previous: SVGElement | undefined
  for (const role of Object.keys(parts) as Role[]) {
    const part = parts[role]
    const existing = getComponent(host, role)
    if (!part || existing?.localName !== part.tag) existing?.remove()
    if (!part) continue
    const element = existing?.localName === part.tag ? existing : createSvgElement(part.tag, role, part.agent)
    if (element !== existing && previous) previous.after(element)
    else if (element !== existing) host.append(element)
    writeAttributes(element, part.attributes ?? {})
    result[role] = element
    previous = element
  }
  return result
}

/**
 * The same for one part that comes as an element: `put` gives a new one its place. A part that looks as
 * before stays the element that it is. Answers the element that is there now.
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

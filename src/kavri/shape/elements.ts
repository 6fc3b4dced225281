/** A length attribute as a number; 0 when there is none. Old files write "px" behind it. */
export function readNumber(element: Element, name: string): number {
  return Number.parseFloat(element.getAttribute(name) ?? '') || 0
}

/** Sets the attributes that differ; those without a value are removed. */
export function writeAttributes(
  element: Element,
  attributes: Readonly<Record<string, string | number | null | undefined>>,
): void {
  for (const [name, value] of Object.entries(attributes)) {
    if (value === undefined || value === null) element.removeAttribute(name)
    else if (element.getAttribute(name) !== String(value)) element.setAttribute(name, String(value))
  }
}

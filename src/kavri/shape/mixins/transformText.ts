import { normalizeAngleDeg } from '../../utility/UtilityMath'

interface TransformItem {
  name: string
  values: number[]
}

/** The items of a transform attribute, in order. */
export function parseTransformItems(text: string | null): TransformItem[] {
  return Array.from((text ?? '').matchAll(/([a-zA-Z]+)\s*\(([^()]*)\)/g), ([, name, values]) => ({
    name,
    values: (values.match(/[-+.\d][-+.\deE]*/g) ?? []).map(Number.parseFloat),
  }))
}

/** Degrees of an attribute that holds nothing but one rotation; 0 for any other. */
export function parseRotation(text: string | null): number {
  const items = parseTransformItems(text)
  const angle = items.length === 1 && items[0].name === 'rotate' ? items[0].values[0] : 0
  return angle || 0
}

export function rotationText(degrees: number): string {
  return `rotate(${normalizeAngleDeg(degrees)})`
}

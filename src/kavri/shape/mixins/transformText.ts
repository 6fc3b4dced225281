import { parseTransformItems } from '../../utility/Matrix'
import { normalizeAngleDeg } from '../../utility/UtilityMath'

/** Degrees of an attribute that holds nothing but one rotation; 0 for any other. */
export function parseRotation(text: string | null): number {
  const items = parseTransformItems(text)
  const angle = items.length === 1 && items[0].name === 'rotate' ? items[0].values[0] : 0
  return angle || 0
}

export function rotationText(degrees: number): string {
  return `rotate(${normalizeAngleDeg(degrees)})`
}

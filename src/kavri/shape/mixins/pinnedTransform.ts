/*
 * Converts between the transform attribute and an angle, a pin and a move, and takes points
 * through these values or back. The first translate of the text holds pin and move together, so
 * reading subtracts the pin that the last translate gives, and writing adds it again. Points are
 * turned first and moved second; undoing runs the other way round.
 */
import { GeomPoint } from '../../utility/GeomPoint'
import { GeomSize } from '../../utility/GeomSize'
import { parseTransformItems } from '../../utility/Matrix'

/** A rotation about a pin, then a move. Without a rotation there is no pin. */
export interface TransformValues {
  angleDeg: number
  ptPin?: GeomPoint
  translate?: GeomSize
}

/** Reads "translate(pin + move) rotate(angle) translate(-pin)" or a single translate; else nothing is set. */
export function parsePinnedTransform(text: string | null): TransformValues {
  const items = parseTransformItems(text)
  const translation = (index: number) => {
    const item = items[index]
    // SVG lets translate omit its second value, which then counts as 0.
    return item?.name === 'translate' ? new GeomSize(item.values[0], item.values[1] ?? 0) : undefined
  }
  if (items.length === 1) return { angleDeg: 0, translate: translation(0) }
  if (items.length !== 3) return { angleDeg: 0 }
  const back = translation(2)
  const ptPin = back && new GeomPoint(-back.cx, -back.cy)
  const to = translation(0)
  const translate = to && new GeomSize(to.cx - (ptPin?.x ?? 0), to.cy - (ptPin?.y ?? 0))
  return { angleDeg: items[1].name === 'rotate' ? items[1].values[0] : 0, ptPin, translate }
}

/** The pin is asked for only when there is a rotation. */
export function pinnedTransformText(values: TransformValues, defaultPin: () => GeomPoint): string {
  const { cx, cy } = values.translate ?? new GeomSize()
  if (!values.angleDeg) return `translate(${cx}, ${cy})`
  const pin = values.ptPin ?? defaultPin()
  const back = `translate(${-pin.x}, ${-pin.y})`
  // SVG applies the rightmost item first. Pin (5,2), move (3,4) and 90 degrees give "translate(8,
  // 6) rotate(90) translate(-5, -2)".
  return `translate(${pin.x + cx}, ${pin.y + cy}) rotate(${values.angleDeg}) ${back}`
}

export function applyPinned({ angleDeg, ptPin, translate }: TransformValues, points: GeomPoint[]): void {
  for (const point of points) {
    // The pin is given in coordinates before the move, so the turn has to come first. An angle
    // without a pin turns nothing.
    if (angleDeg && ptPin) point.rotateDeg(angleDeg, ptPin)
    if (translate) point.offset(translate.cx, translate.cy)
  }
}

export function undoPinned({ angleDeg, ptPin, translate }: TransformValues, point: GeomPoint): GeomPoint {
  // The caller's point stays as it is, unlike in applyPinned.
  const local = point.clone()
  if (translate) local.offset(-translate.cx, -translate.cy)
  if (angleDeg && ptPin) local.rotateDeg(-angleDeg, ptPin)
  return local
}

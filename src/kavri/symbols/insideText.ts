import { Color, txtRotRule } from '../tenum'
import { GeomAlignRect } from '../utility/GeomAlignRect'
import { GeomRect } from '../utility/GeomRect'
import type { AffineMatrix } from '../utility/Matrix'
import { normalizeAngleDeg, round, toDegrees } from '../utility/UtilityMath'

/** The place of a text in the area that a symbol keeps for it; `box` places the symbol. */
export function placeInside(area: GeomRect, box: AffineMatrix, lineWidth: number, rule?: string) {
  const [left, bottom, right, top] = area.getTransformedSegmentMidPoints(box)
  const rAlign = new GeomRect(bottom.MidPoint(top)).InflateRect(
    left.distance(right) / 2 - lineWidth,
    bottom.distance(top) / 2 - lineWidth,
  )
  const clockwise = normalizeAngleDeg(round(90 - toDegrees(bottom.AngleFromHorizontal(top)), 5))
  return new GeomAlignRect({ rAlign, rotateDeg: -readable(clockwise, rule) })
}

function readable(degrees: number, rule?: string): number {
  if (rule === txtRotRule.noRotate) return 0
  const turnsOver = rule === txtRotRule.noInvert && degrees >= 90 && degrees <= 270
  return turnsOver ? normalizeAngleDeg(degrees + 180) : degrees
}

/** White, which reads well on a symbol, couldn't be seen beside it. */
export function colorOutside(color: string | undefined): string | undefined {
  return color?.toUpperCase() === Color.white ? Color.black : color
}

import { Color, txtRotRule } from '../tenum'
import { GeomAlignRect } from '../utility/GeomAlignRect'
import { GeomRect } from '../utility/GeomRect'
import type { Matrix } from '../utility/Matrix'
import { normalizeAngleDeg, round, toDegrees } from '../utility/UtilityMath'

/** The place of a text in the area that a symbol keeps for it; `box` places the symbol, `seen` also its groups. */
export function placeInside(area: GeomRect, box: Matrix, lineWidth: number, rule?: string, seen = box) {
  const [left, bottom, right, top] = area.getTransformedSegmentMidPoints(box)
  const rAlign = new GeomRect(bottom.MidPoint(top)).InflateRect(
    left.distance(right) / 2 - lineWidth,
    bottom.distance(top) / 2 - lineWidth,
  )
  const clockwise = normalizeAngleDeg(round(90 - toDegrees(bottom.AngleFromHorizontal(top)), 5))
  return new GeomAlignRect({ rAlign, rotateDeg: -readable(clockwise, seen, rule) })
}

function readable(degrees: number, seen: Matrix, rule?: string): number {
  if (rule === txtRotRule.noRotate) return 0
  // On end it is read from the right, like other texts: there, too, a 6 must not become a 9.
  const turnsOver = rule === txtRotRule.noInvert && degrees >= 90 && degrees < 270
  // Mirrored, the letters beside it look upright either way.
  const turnsBack = rule === txtRotRule.withLetters && seen.determinant < 0 && seen.d < -1e-6
  return turnsOver || turnsBack ? normalizeAngleDeg(degrees + 180) : degrees
}

/** White, which reads well on a symbol, couldn't be seen beside it. */
export function colorOutside(color: string | undefined): string | undefined {
  return color?.toUpperCase() === Color.white ? Color.black : color
}

import { strokePattern } from '../tenum'

/** Dashes and gaps in line widths. */
const PATTERNS = new Map<string | undefined, number[]>([
  [strokePattern.dashes, [8, 2]],
  [strokePattern.dots, [2, 2]],
  [strokePattern.dashDot, [8, 2, 2, 2]],
  [strokePattern.dashDotDot, [8, 2, 2, 2, 2, 2]],
])

export function dashArray(pattern: string | undefined, lineWidth: number): string {
  return (
    PATTERNS.get(pattern)
      ?.map((widths) => widths * lineWidth)
      .join() ?? 'none'
  )
}

import { getMinimumUnit, oneFoot, oneMeter, type Uom, uoms } from '../../utility/Measurement'

const MAJOR_STEPS = [10, 20, 50, 100, 200, 500, 1000, 5000]
const MIN_MAJOR_PIXELS = 25
const MID_STEP = 5

/** How finely rulers and grid are divided at a zoom. Steps are in ruler units: metres or feet. */
export interface GridScale {
  /** Inches of one ruler unit. */
  unit: number
  /** None when even the longest step is too short on the screen. */
  major: number | undefined
  mid: boolean
  minor: boolean
  /** The finest step, when it is drawn. */
  micro: number | undefined
  /** Every unit has a label, not only every major step. */
  labelsEachUnit: boolean
}

export function gridScale(unitsPerPixel: number, uom: Uom): GridScale {
  const unit = uom === uoms.meters ? oneMeter : oneFoot
  const pixelsPerInch = 1 / unitsPerPixel
  const pixelsPerUnit = pixelsPerInch * unit
  const minor = pixelsPerUnit > 15
  const micro = pixelsPerInch > 10
  return {
    unit,
    major: MAJOR_STEPS.find((step) => step * pixelsPerUnit >= MIN_MAJOR_PIXELS),
    mid: pixelsPerUnit > 5,
    minor,
    micro: micro ? microStep(uom) : undefined,
    labelsEachUnit: minor && pixelsPerInch > 5,
  }
}

function microStep(uom: Uom): number {
  if (uom === uoms.meters || uom === uoms.feetAndTenths) return 0.1
  return getMinimumUnit(uoms.feetAndInches)
}

export type GridLevel = 'major' | 'mid' | 'minor' | 'micro'

export interface GridMark {
  /** In ruler units. */
  value: number
  level: GridLevel
}

/** The marks between two places, level by level. No place has two marks of the first three levels. */
export function gridMarks(low: number, high: number, { major, mid, minor, micro }: GridScale): GridMark[] {
  if (!major) return []
  const isMultiple = (value: number, step: number) => value % step === 0
  const marks = (level: GridLevel, step: number, coarser?: number): GridMark[] =>
    multiplesBetween(low, high, step)
      .filter((value) => !coarser || !isMultiple(value, coarser))
      .map((value) => ({ value, level }))
  return [
    ...marks('major', major),
    ...(mid ? marks('mid', MID_STEP, major) : []),
    ...(minor ? marks('minor', 1, MID_STEP) : []),
    ...(micro ? marks('micro', micro) : []),
  ]
}

export function multiplesBetween(low: number, high: number, step: number): number[] {
  const first = Math.ceil(low / step)
  const count = Math.max(0, Math.floor(high / step) - first + 1)
  return Array.from({ length: count }, (_, index) => (first + index) * step)
}

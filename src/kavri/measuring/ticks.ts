import { oneMeter } from '../utility/Measurement'

type Spacing = readonly [major: number, minor: number]

const inInches = (unit: number, rows: readonly Spacing[]) =>
  rows.map(([major, minor]): Spacing => [major * unit, minor * unit])

const METRIC = inInches(oneMeter, [
  [0.05, 0.005],
  [0.1, 0.01],
  [0.5, 1 / 24],
  [1, 1 / 22],
  [1, 1 / 20],
  [1, 1 / 18],
  [1, 1 / 16],
  [1, 1 / 8],
  [5, 1 / 4],
  [10, 1 / 2],
  [10, 1],
  [30, 10],
  [305, 30],
  [700, 100],
])

const IMPERIAL: readonly Spacing[] = [
  [1, 1 / 8],
  [12, 1 / 4],
  [12, 1 / 2],
  [12, 1],
  [12, 2],
  ...inInches(12, [
    [5, 0.5],
    [10, 1],
    [10, 2],
    [50, 5],
    [100, 10],
    [1000, 100],
    [2500, 400],
  ]),
]

const MAX_TICKS = 5000
/** Inches by which a tick may miss a multiple of the major spacing. */
const TOLERANCE = 0.1

export interface Tick {
  /** Inches from the start of the tape. */
  at: number
  kind: 'major' | 'half' | 'minor'
}

function isMultiple(value: number, step: number): boolean {
  const rest = value % step
  return rest < TOLERANCE || rest > step - TOLERANCE
}

/** The finest scale whose ticks keep their distance and aren't too many. Lengths in inches. */
export function tapeTicks(length: number, leastDistance: number, isMetric: boolean): Tick[] {
  const table = isMetric ? METRIC : IMPERIAL
  // A tape that is a whole number of steps long ends with a tick, also after rounding.
  const countFor = (minor: number) => Math.floor(length / minor + 1e-6) + 1
  const fits = ([, minor]: Spacing) => minor >= leastDistance && countFor(minor) <= MAX_TICKS
  const [major, minor] = table.find(fits) ?? table.at(-1)!
  return Array.from({ length: Math.min(countFor(minor), MAX_TICKS) }, (_, index) => {
    const at = index * minor
    return { at, kind: isMultiple(at, major) ? 'major' : isMultiple(at, major / 2) ? 'half' : 'minor' }
  })
}

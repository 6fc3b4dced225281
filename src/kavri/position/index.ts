import type { ReferenceEntry, TriangulatedPoint } from '../measuring/triangulation'
import type { BreakHandle } from '../streets/breakHandles'
import type { StripeSection } from '../streets/records'
import type { ParkingStallSeparator } from '../tenum'
import type { GeomPoint } from '../utility/GeomPoint'
import type { GeomRect } from '../utility/GeomRect'
import type { CounterWidths } from '../walls/counterTop'
import type { Plan } from '../walls/Plan'
import { type _PosnBase, recordOf } from './_PosnBase'

export { _PosnBase } from './_PosnBase'

/** A transform attribute; null when the element has none. */
type Transform = { transform: string | null }

export class PosnLine extends recordOf<{ ptStart: GeomPoint; ptStop: GeomPoint }>() {}

export class PosnPath extends recordOf<{ pathData: string }>() {}

export class PosnClosedPolyArc extends PosnPath {
  declare rotation: number
  constructor(fields: { pathData: string; rotation: number }) {
    super(fields)
  }
}

export class PosnOffsetArc extends recordOf<{
  pathData: string
  offsetArcPath: string
  stopOffset: number
  transitionLengthFactor: number
  transitionPercentFromStart: number
  transitionRadius: number
  curveStartOffset: number
  transitionMidPoint: GeomPoint | undefined
}>() {}

export class PosnRect extends recordOf<
  { x: number; y: number; width: number; height: number; cornerRadius: number } & Transform
>() {}

export class PosnCircle extends recordOf<{ cx: number; cy: number; r: number } & Transform>() {}

export class PosnEllipse extends recordOf<{ cx: number; cy: number; rx: number; ry: number } & Transform>() {}

/** The leader, and the box at its end; of a table, whether that still finds its own place. */
export class PosnCallout extends recordOf<{
  core: PosnLine
  rectangle: PosnRect | undefined
  isSelfPlaced?: boolean
}>() {}

/** The lines that keep where a crosswalk lies. */
export class PosnCrosswalk extends recordOf<{
  core: PosnLine
  coreWidth: PosnLine
  coreTop: PosnLine
  coreBottom: PosnLine
}>() {}

/** A road stripe that belongs to no street: its path, its sections and the handles between them. */
export class PosnFreeStripe extends recordOf<{
  core: _PosnBase
  patterns: StripeSection[]
  handles: BreakHandle[]
}>() {}

/** The baseline of a row of parking stalls, and how they stand along it. */
export class PosnParkingStalls extends recordOf<{
  core: PosnPath
  stallWidth: number
  stallLength: number
  stallSeparator: ParkingStallSeparator
  stallRotation: number
}>() {}

/** The text's centre. */
export class PosnText extends recordOf<{ point: GeomPoint }>() {}

/** Shapes whose whole placement is one matrix. A picture adds its crop rectangle. */
export class PosnTransform extends recordOf<
  Transform & { cropMaskRect?: GeomRect; isCropInProgress?: boolean }
>() {}

export class PosnStairs extends recordOf<{ core: PosnPath; treadWidth: number; treadDepth: number }>() {}

/** The axis of a counter top, the widths along it, and its box before the transform. */
export class PosnCounterTop extends recordOf<
  { core: PosnPath; segments: readonly CounterWidths[]; rSource: GeomRect } & Transform
>() {}

/** A part of a multi-part symbol: what of its joint a drag changes, and the axis of a linear one. */
export class PosnJointedPart extends recordOf<
  Transform & { joint: Record<string, unknown>; core: _PosnBase | undefined }
>() {}

/** A multi-part symbol: its box, its parts by their keys, and what stands beside it. */
export class PosnArticulating extends recordOf<{
  core: _PosnBase
  content: ReadonlyMap<number, PosnJointedPart>
  projection: _PosnBase | undefined
  dataCallout: PosnCallout | undefined
}>() {}

/** The axis of a linear symbol, and its template itself. */
export class PosnSymbolLinear extends recordOf<{ axis: _PosnBase; source: SVGElement | undefined }>() {}

/** The axis of an X-Y measurement or a station line. */
export class PosnMarkedAxes extends recordOf<{
  core: PosnLine
  ptZero: unknown
  rotation: number
  lenZeroHead: unknown
  lenZeroTail: unknown
}>() {}

export class PosnAngleMeasurement extends recordOf<{
  core: PosnLine
  ptZero: unknown
  rotation: number
  lenBase: unknown
  lenLeg: unknown
  angle: unknown
}>() {}

export class PosnTriangulationNetwork extends recordOf<{
  referencePts: ReferenceEntry[]
  measurementPts: TriangulatedPoint[] | undefined
}>() {}

/** The walls and openings of a building, and the box around its walls before the transform. */
export class PosnStructure extends recordOf<{ plan: Plan; rSource: GeomRect | undefined } & Transform>() {}

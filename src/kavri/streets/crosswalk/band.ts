import type { GeomLine } from '../../utility/GeomLine'
import type { GeomPoint } from '../../utility/GeomPoint'
import { round } from '../../utility/UtilityMath'

/** Seen along the crosswalk from its start: top is to the left of the way. */
export interface Corners<Value> {
  topLeft: Value
  topRight: Value
  bottomLeft: Value
  bottomRight: Value
}

export type Corner = keyof Corners<unknown>

/** Where a crosswalk lies. Lengths in inches. */
export interface Band {
  /** The middle of the way that people walk. */
  line: GeomLine
  /** Between the middles of the outside stripes. */
  width: number
  /** How far the outside stripes reach from their middles. */
  reach: Corners<number>
}

export const allCorners = <Value>(value: Value): Corners<Value> => ({
  topLeft: value,
  topRight: value,
  bottomLeft: value,
  bottomRight: value,
})

export function mapCorners<From, To>(corners: Corners<From>, change: (value: From) => To): Corners<To> {
  const { topLeft, topRight, bottomLeft, bottomRight } = corners
  return {
    topLeft: change(topLeft),
    topRight: change(topRight),
    bottomLeft: change(bottomLeft),
    bottomRight: change(bottomRight),
  }
}

/** Lengths are read back from stored points: this way they stay what they were. */
export const roundLength = (length: number) => round(length, 4)

/** The point `along` the line from its middle, and `across` it to the top. */
export function pointOn({ line }: Pick<Band, 'line'>, along: number, across: number): GeomPoint {
  return line.getAlignmentAtLength(line.getLength() / 2 + along, across).ptAlign
}

/** The end of an outside stripe. */
export function stripeEnd(band: Band, corner: Corner): GeomPoint {
  const isTop = corner === 'topLeft' || corner === 'topRight'
  const isLeft = corner === 'topLeft' || corner === 'bottomLeft'
  const reach = band.reach[corner]
  return pointOn(band, isLeft ? -reach : reach, isTop ? band.width / 2 : -band.width / 2)
}

/** The corners of the band itself, at the ends of its line. */
export function bandCorners({ line, width }: Pick<Band, 'line' | 'width'>): Corners<GeomPoint> {
  const half = line.getLength() / 2
  return mapCorners(
    {
      topLeft: [-half, width],
      topRight: [half, width],
      bottomLeft: [-half, -width],
      bottomRight: [half, -width],
    },
    ([along, across]) => pointOn({ line }, along, across / 2),
  )
}

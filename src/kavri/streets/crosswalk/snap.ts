import { GeomLine } from '../../utility/GeomLine'
import type { GeomPoint } from '../../utility/GeomPoint'
import { GeomPolyArc } from '../../utility/GeomPolyArc'
import { toDegrees } from '../../utility/UtilityMath'
import { type Band, type Corners, pointOn, roundLength } from './band'

/** What a crosswalk asks of the street that it fits itself to. */
export interface CrossedStreet {
  axis: GeomPolyArc
  width: number
  borders: readonly GeomPolyArc[]
  contains(point: GeomPoint): boolean
}

export interface Fitted extends Band {
  /** Of the stripe ends. None when the crosswalk was only centred, because not all of it is on the street. */
  endAngles?: Corners<number>
}

/** Where an outside stripe meets the borders, and how its ends have to be turned to run along them. */
interface StripeFit {
  left: GeomPoint
  right: GeomPoint
  leftAngle: number
  rightAngle: number
}

/**
 * Fits the crosswalk between the borders of the street: centred, its stripes as long as the street is
 * wide there, their ends along the borders. Nothing when it doesn't cross the street.
 */
export function fitToStreet(band: Band, street: CrossedStreet, outsideWidth: number): Fitted | undefined {
  const across = band.line.clone()
  across.inflate(street.width)
  const onAxis = firstCrossing(across, street.axis)
  if (!onAxis) return undefined
  moveTo(across, onAxis)
  const half = band.width / 2
  const isOnStreet = [half, -half].every((offset) => street.contains(pointOn({ line: across }, 0, offset)))
  if (!isOnStreet) return { ...band, line: lineAround(band.line, onAxis) }

  const [a, b] = street.borders.map((border) => firstCrossing(across, border))
  if (!a || !b) return undefined
  moveTo(across, a.MidPoint(b))
  const top = fitStripe(across, half, outsideWidth, street.borders)
  const bottom = fitStripe(across, -half, outsideWidth, street.borders)
  if (!top || !bottom) return undefined
  return {
    ...bandBetween(across, band.width, top, bottom),
    endAngles: {
      topLeft: top.leftAngle,
      topRight: top.rightAngle,
      bottomLeft: bottom.leftAngle,
      bottomRight: bottom.rightAngle,
    },
  }
}

function firstCrossing(line: GeomLine, path: GeomPolyArc): GeomPoint | undefined {
  return new GeomPolyArc([line]).getIntersection(path)[0]?.pt
}

function moveTo(line: GeomLine, center: GeomPoint): void {
  const { vx, vy } = line.getMidPoint().getVector(center)
  line.offset(vx, vy)
}

function lineAround(line: GeomLine, center: GeomPoint): GeomLine {
  const moved = line.clone()
  moveTo(moved, center)
  return moved
}

function beside(line: GeomLine, offset: number): GeomLine {
  const moved = line.clone()
  moved.offsetNormal(offset)
  return moved
}

/** The stripe whose middle lies `offset` to the left of the line. */
function fitStripe(
  across: GeomLine,
  offset: number,
  width: number,
  [first, last]: readonly GeomPolyArc[],
): StripeFit | undefined {
  const stripe = beside(across, offset)
  const [a, b] = [firstCrossing(stripe, first), firstCrossing(stripe, last)]
  if (!a || !b) return undefined
  const upper = beside(stripe, width / 2)
  const lower = beside(stripe, -width / 2)
  const angleAt = (border: GeomPolyArc) =>
    endAngle(across, firstCrossing(upper, border), firstCrossing(lower, border))
  const isFirstLeft = stripe.getOffsetsToPoint(a).fromStartPercent < 0.5
  return isFirstLeft
    ? { left: a, right: b, leftAngle: angleAt(first), rightAngle: angleAt(last) }
    : { left: b, right: a, leftAngle: angleAt(last), rightAngle: angleAt(first) }
}

/** 0 where the border crosses the stripe squarely. */
function endAngle(across: GeomLine, upper?: GeomPoint, lower?: GeomPoint): number {
  if (!upper || !lower || upper.isEqual(lower)) return 0
  const down = toDegrees(upper.AngleFromHorizontal(lower)) + 90
  const turn = down - toDegrees(across.ptStart.AngleFromHorizontal(across.ptStop))
  return roundLength(turn - 360 * Math.round(turn / 360))
}

/** The line ends with the shorter stripe on each side. */
function bandBetween(across: GeomLine, width: number, top: StripeFit, bottom: StripeFit): Band {
  const reachFrom = (line: GeomLine): Corners<number> => {
    const [midTop, midBottom] = [width / 2, -width / 2].map((offset) => pointOn({ line }, 0, offset))
    return {
      topLeft: roundLength(top.left.distance(midTop)),
      topRight: roundLength(top.right.distance(midTop)),
      bottomLeft: roundLength(bottom.left.distance(midBottom)),
      bottomRight: roundLength(bottom.right.distance(midBottom)),
    }
  }
  const reach = reachFrom(across)
  const line = new GeomLine(
    pointOn({ line: across }, -Math.min(reach.topLeft, reach.bottomLeft), 0),
    pointOn({ line: across }, Math.min(reach.topRight, reach.bottomRight), 0),
  )
  return { line, width, reach: reachFrom(line) }
}

import { kavri } from '../../kavri'
import { agentOf } from '../../shape/agents'
import type { StreetShape } from '../../shape/road/common'
import type { Crosswalk } from '../../shape/road/crosswalk'
import type { CurbReturnShape } from '../../shape/road/curbReturn'
import type { StreetSurface } from '../../shape/road/streetSurface'
import { agentName, kvrAttr } from '../../tenum'
import { GeomLine } from '../../utility/GeomLine'
import { readPolyArc } from '../../utility/GeomPath'
import { GeomPoint } from '../../utility/GeomPoint'
import { findCorners } from './layouts.testing'

/** Inches between the places that are looked at, if nothing else is wanted. */
const STEP = 53
/** Inches to both sides of a line in which pavement is looked for: under it, a gap of any width counts. */
const ASIDE = [9, 3, ...Array.from({ length: 20 }, (_, i) => i / 10)]
/** Inches from the middle of a crosswalk at which lines are looked for: what is dashed has gaps. */
const BESIDE = [54, 60, 66]
/** Inches: what lies nearer to the line across an end of a street is that end. */
const AT_END = 1

/** A place on a path, and the points beside it. */
type Spot = (aside?: number, ahead?: number) => GeomPoint

function spotsOn(path: SVGPathElement, step: number): Spot[] {
  const length = path.getTotalLength()
  const spots: Spot[] = []
  for (let at = Math.min(step / 2, length / 2); at < length - 1; at += step) {
    const [a, b] = [path.getPointAtLength(at), path.getPointAtLength(at + 1)]
    const [dx, dy] = [b.x - a.x, b.y - a.y]
    // Otherwise the path jumps here, or turns a corner.
    if (Math.abs(Math.hypot(dx, dy) - 1) < 0.01)
      spots.push(
        (aside = 0, ahead = 0) => new GeomPoint(a.x + ahead * dx - aside * dy, a.y + ahead * dy + aside * dx),
      )
  }
  return spots
}

/** Whether any of the paths paints the point. */
function painter(paths: readonly SVGPathElement[], test: 'isPointInFill' | 'isPointInStroke') {
  const boxes = paths.map((path) => path.getBBox())
  return ({ x, y }: GeomPoint) =>
    boxes.some(
      (box, i) =>
        Math.abs(x - box.x - box.width / 2) < box.width / 2 + 5 &&
        Math.abs(y - box.y - box.height / 2) < box.height / 2 + 5 &&
        paths[i][test]({ x, y }),
    )
}

function linesIn(part: Element | null): SVGPathElement[] {
  return [...(part?.querySelectorAll('path') ?? [])].filter((path) => {
    const { stroke, strokeOpacity } = getComputedStyle(path)
    return stroke !== 'none' && strokeOpacity !== '0'
  })
}

function bordersOf(street: StreetShape): SVGPathElement[] {
  const stripes = street.getStripes()
  const borders = stripes.length < 2 ? [] : [stripes[0], stripes.at(-1)!]
  return borders.flatMap(({ key }) => linesIn(street.getComponentByKey(key)).slice(0, 1))
}

function endsOf(street: StreetShape): GeomLine[] {
  if (street.hasClosedShapeProfile()) return []
  const [a, b] = [true, false].map((first) => readPolyArc(street.getBorderPathData(first) ?? ''))
  if (!a.arrSegments.length) return []
  return [
    new GeomLine(a.getPointStart()!, b.getPointStart()!),
    new GeomLine(a.getPointStop()!, b.getPointStop()!),
  ]
}

/** For each corner between two streets the keys of both, and of the one that passes over the other. */
function crossings() {
  return findCorners().map((corner) => ({
    keys: corner.getConnectedStreetKeys(),
    over: corner.getStripeRecords().find(({ isOverpass }) => isOverpass)?.keyStreet,
  }))
}

/**
 * For tests: what is wrong with the picture of the streets, as the page paints their fills and strokes.
 * Every edge of the pavement has a line, except at open ends; no border lies inside the pavement, except
 * on a bridge; nothing of a street shows beneath a bridge. Places are in feet.
 */
export function paintedFaults(step = STEP): string[] {
  return kavri.diagramManager
    .findShapesByAgentName(agentName.streetSurface)
    .flatMap((surface) => faultsOn(surface, step))
}

/**
 * For tests: the crosswalks with lines of streets on both sides, as places in feet. Before a junction the lines
 * end there.
 */
export function crosswalksWithin(): string[] {
  const find = (name: string) => kavri.diagramManager.findShapesByAgentName(name)
  const isPaved = painter(
    find(agentName.streetSurface).flatMap((surface) => [...surface.querySelectorAll('path')]),
    'isPointInFill',
  )
  const isLined = painter(
    [...find(agentName.street), ...findCorners().map(({ node }) => node)].flatMap(linesIn),
    'isPointInStroke',
  )
  return find(agentName.crosswalk).flatMap((shape) => {
    const crosswalk = agentOf<Crosswalk>(shape).getCenterLine()
    const hasLine = (aside: number) => {
      for (let at = 0; at < crosswalk.getLength(); at += 2) {
        const [before, point, behind] = [-12, 0, 12].map(
          (ahead) => crosswalk.getAlignmentAtLength(at + ahead, aside).ptAlign,
        )
        if (isLined(point) && isPaved(before) && isPaved(behind)) return true
      }
      return false
    }
    const { x, y } = crosswalk.getMidPoint()
    const isWithin = [BESIDE, BESIDE.map((aside) => -aside)].every((side) => side.some(hasLine))
    return isWithin ? `${Math.round(x / 12)},${Math.round(y / 12)}` : []
  })
}

function faultsOn(surface: SVGElement, step: number): string[] {
  const type = agentOf<StreetSurface>(surface).getSurfaceType()
  const isOnSurface = (shape: StreetShape | CurbReturnShape) => shape.getSurfaceType() === type
  const streets = kavri.diagramManager
    .findShapesByAgentName(agentName.street, agentName.streetTransition)
    .map((shape) => agentOf<StreetShape>(shape))
    .filter(isOnSurface)
  const fills = [...surface.querySelectorAll('path')]
  const pavementOf = (keys: readonly number[]) =>
    painter(
      fills.filter((fill) => keys.includes(Number(fill.getAttribute(kvrAttr.linkId)))),
      'isPointInFill',
    )
  const curbs = findCorners()
    .filter(isOnSurface)
    .flatMap(({ node }) => linesIn(node))
  const isPaved = painter(fills, 'isPointInFill')
  const isLined = painter([...streets.flatMap(bordersOf), ...curbs], 'isPointInStroke')
  const ends = streets.flatMap(endsOf)
  const isAtEnd = (point: GeomPoint) =>
    ends.some((end) => end.getPointClosest(point).distance(point) < AT_END)
  const isAround = (spot: Spot, test: (point: GeomPoint) => boolean) =>
    ASIDE.every((aside) => [-2, 0, 2].every((ahead) => test(spot(aside, ahead)) && test(spot(-aside, ahead))))
  const faults: string[] = []
  const report = (fault: string, paths: readonly SVGPathElement[], isWrong: (spot: Spot) => boolean) => {
    const point = paths.flatMap((path) => spotsOn(path, step)).find(isWrong)?.()
    if (point) faults.push(`${fault} at ${Math.round(point.x / 12)},${Math.round(point.y / 12)}`)
  }

  for (const fill of fills) {
    report('an edge has no line', [fill], (spot) => {
      const isEdge = isPaved(spot(1)) !== isPaved(spot(-1))
      return isEdge && ![0, 2, -2].some((aside) => isLined(spot(aside))) && !isAtEnd(spot())
    })
  }
  const isOnStreet = pavementOf(streets.map((street) => street.getKey()))
  report('a curb line lies in a street', curbs, (spot) => isAround(spot, isOnStreet))
  const all = crossings()
  for (const street of streets) {
    const key = street.getKey()
    const own = all.filter(({ keys }) => keys.includes(key))
    const below = own.flatMap(({ keys, over }) => (over === key ? keys.filter((one) => one !== key) : []))
    const isOverOther = pavementOf(below)
    const isOnBridge = (spot: Spot) =>
      isOverOther(spot()) || ASIDE.some((a) => [a, -a].some((aside) => street.isPointInOverpass(spot(aside))))
    report(
      'a border lies in the pavement',
      bordersOf(street),
      (spot) => isAround(spot, isPaved) && !isOnBridge(spot),
    )
    const isAlwaysOver = (other: number) =>
      own.every(({ keys, over }) => !keys.includes(other) || over === other)
    const above = own.flatMap(({ over }) => (over && over !== key && isAlwaysOver(over) ? over : []))
    const isBeneath = pavementOf(above)
    if (above.length)
      report('a line shows through a bridge', linesIn(street.node), (spot) => isAround(spot, isBeneath))
  }
  return faults
}

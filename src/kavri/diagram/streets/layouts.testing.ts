import '../../shape/allShapes'
import { Transaction } from '../../command/Transaction'
import { kavri } from '../../kavri'
import { agentOf } from '../../shape/agents'
import type { ClosedPolyArc } from '../../shape/basic/closedPolyArc'
import { createClosedPolyArc } from '../../shape/basic/closedPolyArc/create'
import { createPolyArcOf } from '../../shape/basic/polyArc/create'
import type { CurbReturnShape } from '../../shape/road/curbReturn'
import type { Street } from '../../shape/road/street'
import { createStreetWithLanes } from '../../shape/road/street/create'
import { isStripe } from '../../streets/components'
import type { StripeRecord } from '../../streets/records'
import { draggedEnd } from '../../streets/stripeDrag'
import { agentName, DividerType, layerName, surfaceType, TransactionType } from '../../tenum'
import { readSegments } from '../../utility/GeomPath'
import { GeomPoint } from '../../utility/GeomPoint'

const FOOT = 12

/**
 * For tests: draws streets, each in an edit of its own. A street is the path data of its axis in feet, and
 * after bars what else there is to say: `M0,0 L90,0 | lanes 4 | grass`.
 */
export function drawStreets(...lines: string[]): Street[] {
  const drawn = lines.map((line) => {
    const [axis, ...wishes] = line.split(' | ')
    const words = wishes.map((wish) => wish.split(/[ ,]/))
    const street = createStreet(axis, words)
    kavri.transactor.shapeAddOrdered(street.node)
    return { street, words }
  })
  const streets = drawn.map(({ street }) => street)
  for (const { street, words } of drawn) {
    for (const [word, a, b] of words) {
      if (word === 'joins') join(streets[Number(a) - 1], street)
      if (word === 'over') passOver(street, new GeomPoint(FOOT * Number(a), FOOT * Number(b)))
    }
  }
  return streets
}

function createStreet(pathData: string, words: readonly string[][]): Street {
  const said = (word: string) => words.find(([first]) => first === word)
  const laneCount = Number(said('lanes')?.[1] ?? 2)
  const surface = said('gravel') ? surfaceType.gravel : surfaceType.paved
  const street = agentOf<Street>(createStreetWithLanes(axisOf(pathData), { laneCount, surfaceType: surface }))
  street.applyUserSettings()
  for (const [word, a, b] of words) {
    if (word in MEDIANS) street.setDividerType(MEDIANS[word])
    if (word === 'wide') street.addDividerAtPoint(word, street.getAxisPath().getMidPoint())
    if (word === 'shoulders') street.addShoulders()
    if (word === 'bay') openBay(street, Number(a) - 1, FOOT * Number(b))
  }
  return street
}

const MEDIANS: Record<string, Parameters<Street['setDividerType']>[0]> = {
  grass: DividerType.grass,
  painted: DividerType.painted,
  raised: DividerType.raisedDepressed,
  turn: DividerType.twoWayLeftTurnLane,
}

function axisOf(pathData: string): SVGElement {
  const inInches = pathData.replace(/-?[\d.]+,-?[\d.]+/g, (pair) =>
    String(pair.split(',').map((feet) => FOOT * Number(feet))),
  )
  const segments = readSegments(inInches)
  if (!pathData.endsWith('Z')) return createPolyArcOf(segments)
  const loop = createClosedPolyArc(segments[0].ptStart)
  agentOf<ClosedPolyArc>(loop).setPath(segments)
  return loop
}

/** Pulls the end of a stripe to its left. */
function openBay(street: Street, index: number, inches: number): void {
  const axis = street.getAxisPath()
  const [end, aside] = [0, inches].map((left) => axis.getAlignmentAtLength(axis.getLength(), left)!.ptAlign)
  street.changeRecord(street.getStripes()[index].key, isStripe, (stripe) =>
    Object.assign(stripe, draggedEnd(stripe, 'Stop', [aside.x - end.x, aside.y - end.y])),
  )
  street.alignComponentsToStreetAxis()
}

function join(one: Street, other: Street): void {
  kavri.diagramManager.shapesSelect([one.getId(), other.getId()])
  kavri.transactor.selectedStreetsConnect()
  kavri.diagramManager.shapesUnselectAll()
}

export function passOver(street: Street, point: GeomPoint): void {
  kavri.diagramManager.shapesSelect([street.getId()])
  kavri.transactor.selectedStreetOverpassToggle(point)
  kavri.diagramManager.shapesUnselectAll()
}

/** As a drag does it; in inches. */
export function moveStreet(id: string, cx: number, cy: number): void {
  const street = agentOf<Street>(kavri.diagramManager.findById(id)!)
  const copies = new Map([[id, street.cloneShape()]])
  street.offset(cx, cy)
  kavri.transactor.shapesTransform(copies, new Map(), TransactionType.shapeDrag)
}

/** As after a change of the settings. */
export function joinAll(): void {
  kavri.diagramManager.recomputeLayer(new Transaction(), layerName.base)
}

export function findCorners(): CurbReturnShape[] {
  return kavri.diagramManager.findShapesByAgentName(agentName.curbReturn).map((shape) => agentOf(shape))
}

const inFeet = (inches: number) => Math.round(inches / 1.2 + 1e-6) / 10 + 0

/** In feet: where the corners are, and for each street what is hidden of each of its stripes. */
export function describeStreets(streets: readonly Street[]): string[] {
  const apexes = findCorners().map((corner) => corner.getPointApex()!)
  const corners = apexes.map(({ x, y }) => [inFeet(x), inFeet(y)]).sort((a, b) => a[0] - b[0] || a[1] - b[1])
  const hiddenOf = ({ hiddenSegments = [] }: StripeRecord) => {
    const ends = hiddenSegments
      .flatMap(({ startOffset, stopOffset }) => [startOffset, stopOffset])
      .map(inFeet)
    const apart = ends.filter((end) => ends.indexOf(end) === ends.lastIndexOf(end))
    return (
      apart
        .map((end, i) => (i % 2 ? `..${end} ` : end))
        .join('')
        .trim() || '-'
    )
  }
  return [
    `corners ${corners.join(' ') || '-'}`,
    ...streets.map((street) => `hidden ${street.getStripes().map(hiddenOf).join(' / ')}`),
  ]
}

/** What is seen, whatever the keys and the order of the shapes. */
export function picture(): string[] {
  const paths = kavri.diagramManager.getLayer(layerName.base)!.querySelectorAll('path')
  const rounded = (d: string) =>
    d.replace(/-?[\d.]+(e-\d+)?/g, (number) => String(Math.round(Number(number) + 0.123) + 0))
  return Array.from(paths, (path) => {
    const { fill, stroke, strokeWidth, strokeOpacity } = getComputedStyle(path)
    const isShown = !path.closest('[opacity="0"]')
    return [isShown, fill, stroke, strokeWidth, strokeOpacity, rounded(path.getAttribute('d') ?? '')].join(
      ' ',
    )
  }).sort()
}

/** In each order in which they can be drawn. */
export function ordersOf<One>(list: readonly One[]): One[][] {
  if (list.length === 0) return [[]]
  return list.flatMap((one, i) => ordersOf(list.toSpliced(i, 1)).map((rest) => [one, ...rest]))
}

import { beforeEach, expect, test } from 'vitest'
import { storedText } from '../diagram/drawing.testing'
import { EditorState } from '../EditorState'
import { drag, openTestEditor, reported } from '../editor/editor.testing'
import { kavri } from '../kavri'
import { agentOf } from '../shape/agents'
import type { Crosswalk } from '../shape/road/crosswalk'
import type { Street } from '../shape/road/street'
import type { StripePart } from '../streets/records'
import { HandleBehavior, type HandleBehaviorCode } from '../tenum'
import { readPolyArc } from '../utility/GeomPath'
import { GeomPoint } from '../utility/GeomPoint'

beforeEach(() => openTestEditor())

type At = readonly [x: number, y: number]

const streets = () =>
  kavri.diagramManager.findShapesByAgentName('street').map((street) => agentOf<Street>(street))

/** Feet from the junction, along the approach and to its left, as a point of the drawing. */
type Place = (along: number, aside?: number) => GeomPoint

const pixelOf = (point: GeomPoint): At => {
  const { x, y } = kavri.diagramManager.userPtToDevicePt(point)
  const { left, top } = kavri.diagramManager.svgroot.getBoundingClientRect()
  return [x + left, y + top]
}

async function draw(points: GeomPoint[], tool = 'streetStraight'): Promise<void> {
  EditorState.executeCommand(`draw_${tool}`)
  await drag(points.map(pixelOf))
}

/** Drags the handle of that kind that is nearest to one place, toward another. */
async function dragHandle(street: Street, kind: HandleBehaviorCode, near: GeomPoint, to: GeomPoint) {
  const handles = street.getDragHandleDefs().filter(({ behavior }) => behavior === kind)
  const [{ ptUser }] = handles.sort((a, b) => a.ptUser!.distance(near) - b.ptUser!.distance(near))
  const [from, [x, y], [toX, toY]] = [ptUser!, near, to].map(pixelOf)
  await drag([0, 0.5, 1].map((part) => [from[0] + part * (toX - x), from[1] + part * (toY - y)]))
}

/** The approach is drawn toward the junction or away from it, at some angle. */
const drawings: [string, number, boolean][] = [
  ['level, toward the junction', 0, false],
  ['level, away from it', 0, true],
  ['at 30 degrees, toward it', 30, false],
  ['at 30 degrees, away from it', 30, true],
]

function placeAt(degrees: number): Place {
  const [cos, sin] = [Math.cos((degrees * Math.PI) / 180), Math.sin((degrees * Math.PI) / 180)]
  return (along, aside = 0) =>
    new GeomPoint(12 * (50 - along * cos - aside * sin), 12 * (-along * sin + aside * cos))
}

/** What stands after undo, redo, store and load. */
function expectToLast(read: () => unknown, before: unknown, after: unknown): void {
  expect(read()).toEqual(after)
  kavri.transactor.transactionUndo()
  expect(read()).toEqual(before)
  kavri.transactor.transactionRedo()
  expect(read()).toEqual(after)
  kavri.diagramManager.diagramLoad(storedText())
  expect(read()).toEqual(after)
  expect(reported).toEqual([])
}

/** Feet from the junction to each change of the stripe's pattern, or to the curve of its turn bay. */
function distancesOn(street: Street, index: number, part: StripePart, junction: GeomPoint): number[] {
  const { profile, patterns } = street.getStripes()[index][part]!
  const line = readPolyArc(profile)
  const isAtStop = line.getPointStop()!.distance(junction) < line.getPointStart()!.distance(junction)
  const breaks = patterns.slice(1).map(({ startPct }) => (isAtStop ? 1 - startPct : startPct))
  return breaks.map((at) => Math.round((at * line.getLength()) / 1.2) / 10).sort((a, b) => a - b)
}

test.each(drawings)(
  'lines and a turn bay keep their distance from the junction: %s',
  async (_, degrees, isAway) => {
    const at = placeAt(degrees)
    await draw([at(0, 40), at(0, -40)])
    const approach = () => streets()[1]
    await draw(isAway ? [at(0), at(90)] : [at(90), at(0)])
    kavri.transactor.changeAttributeSelectedShapes({ attributeName: 'LaneCount', value: 3 })
    const middle = approach().getStripes()[1].primary.profile
    for (const place of [at(60), at(40)]) {
      const point = readPolyArc(middle).getPointClosest(place)!
      kavri.transactor.onDropCommand(approach().node, 'patternset', 'split', point)
    }
    const border = readPolyArc(approach().getStripes()[0].primary.profile)
    const atJunction = isAway ? border.getPointStart()! : border.getPointStop()!
    const end = isAway ? HandleBehavior.offsetArcPathStart : HandleBehavior.offsetArcPathStop
    const aside = border.pointOffsetNormal(atJunction, 96)!
    await dragHandle(approach(), end, atJunction, aside)
    const read = () => [
      distancesOn(approach(), 1, 'primary', at(0)),
      distancesOn(approach(), 0, 'axis', at(0)),
    ]
    const before = read()
    expect(before[0]).toEqual([expect.closeTo(40, 0), expect.closeTo(60, 0)])
    expect(before[1]).toEqual([expect.closeTo(isAway ? 41.4 : 42.3, 0)])
    await dragHandle(approach(), HandleBehavior.endPointDrag, at(90), at(110))
    expect(approach().getAxisPath().getLength() / 12).toBeCloseTo(110, -1)
    expectToLast(read, before, before)
  },
)

test.each(drawings)('a crosswalk stays on its street: %s', async (_, degrees, isAway) => {
  const at = placeAt(degrees)
  const street = () => streets()[0]
  await draw(isAway ? [at(0), at(90)] : [at(90), at(0)])
  await draw([at(25, 20), at(25, -20)], 'crosswalk')
  const crosswalk = () => agentOf<Crosswalk>(kavri.diagramManager.findShapesByAgentName('crosswalk')[0])
  /** Its distance from the junction, from the axis, and across the street, in feet. */
  const read = () => {
    const { ptStart, ptStop } = crosswalk().getCenterLine()
    const axis = street().getAxisPath()
    const { fromStart, normal } = axis.getOffsetsToPoint(ptStart.MidPoint(ptStop))!
    const distance = isAway ? fromStart : axis.getLength() - fromStart
    return [distance, Math.abs(normal), ptStart.distance(ptStop)].map((inches) => Math.round(inches / 12))
  }
  expect(read()).toEqual([25, 0, 24])
  kavri.diagramManager.shapesUnselectAll()
  kavri.diagramManager.shapeSelectById(street().getId())
  await dragHandle(street(), HandleBehavior.endPointDrag, at(90), at(80, 45))
  expectToLast(read, [25, 0, 24], [25, 0, 24])
  kavri.diagramManager.shapeSelectById(street().getId())
  await dragHandle(street(), HandleBehavior.arcCurve, at(45), at(45, 30))
  expect(read()).toEqual([25, 0, 24])
})

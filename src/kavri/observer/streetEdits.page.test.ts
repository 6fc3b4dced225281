import { beforeEach, expect, test } from 'vitest'
import { userEvent } from 'vitest/browser'
import { storedText } from '../diagram/drawing.testing'
import { ordersOf } from '../diagram/streets/layouts.testing'
import { paintedFaults } from '../diagram/streets/painted.testing'
import { EditorState } from '../EditorState'
import { click, drag, openTestEditor, reported } from '../editor/editor.testing'
import { kavri } from '../kavri'
import { agentOf } from '../shape/agents'
import type { ShapeAttributes } from '../shape/attributes'
import type { Crosswalk } from '../shape/road/crosswalk'
import type { CurbReturnShape } from '../shape/road/curbReturn'
import type { Street } from '../shape/road/street'
import type { StreetTransition } from '../shape/road/streetTransition'
import type { StripePart } from '../streets/records'
import { agentName, DividerType, HandleBehavior, type HandleBehaviorCode } from '../tenum'
import { readPolyArc } from '../utility/GeomPath'
import { GeomPoint } from '../utility/GeomPoint'

beforeEach(async () => {
  await openTestEditor()
  EditorState.executeCommand('zoomOut')
})

type At = readonly [x: number, y: number]

const find = <Agent>(name: string) =>
  kavri.diagramManager.findShapesByAgentName(name).map((shape) => agentOf(shape) as Agent)
const streets = () => find<Street>(agentName.street)

/** Feet from the junction in the middle of the drawing, along the road and to its left, as a point. */
type Place = (along: number, aside?: number) => GeomPoint

const pixelOf = (point: GeomPoint): At => {
  const { x, y } = kavri.diagramManager.userPtToDevicePt(point)
  const { left, top } = kavri.diagramManager.svgroot.getBoundingClientRect()
  return [x + left, y + top]
}
const dragTo = (from: GeomPoint, to: GeomPoint) => {
  const [[x, y], [toX, toY]] = [from, to].map(pixelOf)
  return drag([0, 0.2, 0.6, 1].map((part) => [x + part * (toX - x), y + part * (toY - y)]))
}

/** Drags the handle of that kind that is nearest to one place, toward another. */
async function dragHandle(street: Street, kind: HandleBehaviorCode, near: GeomPoint, to: GeomPoint) {
  if (!kavri.diagramManager.isShapeSelected(street.getId())) select(street)
  const handles = street.getDragHandleDefs().filter(({ behavior }) => behavior === kind)
  const [{ ptUser }] = handles.sort((a, b) => a.ptUser!.distance(near) - b.ptUser!.distance(near))
  const moved = ptUser!.clone()
  moved.offset(to.x - near.x, to.y - near.y)
  await dragTo(ptUser!, moved)
}
function select(shape: Street | CurbReturnShape): void {
  kavri.diagramManager.shapesUnselectAll()
  kavri.diagramManager.shapeSelectById(shape.getId())
}
/** Opens the context menu there, and clicks an entry, or one of its submenu. */
async function choose(at: GeomPoint, ...entries: string[]): Promise<void> {
  await click(pixelOf(at), { button: 'right' })
  for (const entry of entries) {
    const items = [...document.querySelectorAll<HTMLElement>('[role=menuitem]')]
    items.find(({ textContent }) => textContent.trim() === entry)!.click()
  }
}
const change = (attributeName: keyof ShapeAttributes, value: unknown) => {
  kavri.transactor.changeAttributeSelectedShapes({ attributeName, value })
}

/** The roads run at an angle, and are drawn from one end or from the other. */
const drawings: [string, number, boolean][] = [
  ['at 20 degrees', 20, false],
  ['at 115 degrees, drawn the other way', 115, true],
]

function sceneOf(degrees: number, isAway: boolean) {
  const [cos, sin] = [Math.cos((degrees * Math.PI) / 180), Math.sin((degrees * Math.PI) / 180)]
  const at: Place = (along, aside = 0) =>
    new GeomPoint(12 * (along * cos - aside * sin), 12 * (along * sin + aside * cos))
  const draw = async (from: GeomPoint, to: GeomPoint, tool = 'streetStraight') => {
    EditorState.executeCommand(`draw_${tool}`)
    await dragTo(...((isAway ? [to, from] : [from, to]) as [GeomPoint, GeomPoint]))
  }
  /** What `at` was given for the point, in whole feet. */
  const placeOf = ({ x, y }: GeomPoint): At => [
    Math.round((x * cos + y * sin) / 12) + 0,
    Math.round((y * cos - x * sin) / 12) + 0,
  ]
  return { at, draw, placeOf }
}

/** What stands after undo, redo, store and load. */
function expectToLast(read: () => unknown, before: unknown, after: unknown): void {
  expect(read()).toEqual(after)
  kavri.transactor.transactionUndo()
  expect(read()).toEqual(before)
  kavri.transactor.transactionRedo()
  expect(read()).toEqual(after)
  kavri.diagramManager.diagramLoad(storedText())
  EditorState.executeCommand('zoomOut')
  expect(read()).toEqual(after)
  expect(reported).toEqual([])
}

/** Feet from the junction to each change of the stripe's pattern, or to the curve of its turn bay. */
function distancesOn(street: Street, index: number, part: StripePart): number[] {
  const junction = new GeomPoint(0, 0)
  const { profile, patterns } = street.getStripes()[index][part]!
  const line = readPolyArc(profile)
  const isAtStop = line.getPointStop()!.distance(junction) < line.getPointStart()!.distance(junction)
  const breaks = patterns.slice(1).map(({ startPct }) => (isAtStop ? 1 - startPct : startPct))
  return breaks.map((at) => Math.round((at * line.getLength()) / 1.2) / 10).sort((a, b) => a - b)
}

test.each(drawings)(
  'lines, a driveway and a turn bay keep their distance from the junction: %s',
  async (_, degrees, isAway) => {
    const { at, draw } = sceneOf(degrees, isAway)
    await draw(at(0, 40), at(0, -40))
    await draw(at(-75), at(0))
    change('LaneCount', 3)
    const [left, line, right] = isAway ? [3, 2, 0] : [0, 1, 3]
    const approach = () => streets().find((street) => street.getStripes()[right]?.axis)!
    for (const place of [at(-60, 6), at(-40, 6)])
      kavri.transactor.onDropCommand(streets()[1].node, 'patternset', 'split', place)
    EditorState.executeCommand('draw_stripeEraser')
    await dragTo(at(-45, 18), at(-25, 18))
    const end = isAway ? HandleBehavior.offsetArcPathStart : HandleBehavior.offsetArcPathStop
    await dragHandle(streets()[1], end, at(0, -18), at(0, -26))
    const read = () => [
      distancesOn(approach(), line, 'primary'),
      distancesOn(approach(), left, 'primary'),
      distancesOn(approach(), right, 'axis'),
    ]
    const before = read()
    const [sections, driveway, [storage]] = before
    expect(sections).toEqual([expect.closeTo(40, 0), expect.closeTo(60, 0)])
    expect(driveway).toEqual([expect.closeTo(25, 0), expect.closeTo(45, 0)])
    expect(storage).toBeCloseTo(35, -1)

    await dragHandle(approach(), HandleBehavior.endPointDrag, at(-75), at(-90))
    expect(approach().getAxisPath().getLength() / 12).toBeCloseTo(90, 0)
    expectToLast(read, before, before)
    await dragHandle(approach(), HandleBehavior.arcCurve, at(-45), at(-45, 10))
    expectToLast(read, before, before)
    const axis = approach().getAxisPath()
    select(approach())
    await choose(axis.getPointAtLength(axis.getLength() * (isAway ? 0.85 : 0.15)), 'Split Street')
    expect(streets()).toHaveLength(3)
    expectToLast(read, before, before)
  },
)

test.each(drawings)('a crosswalk stays on its street: %s', async (_, degrees, isAway) => {
  const { at, draw } = sceneOf(degrees, isAway)
  const street = () => streets()[0]
  await draw(at(-90), at(0))
  await draw(at(-25, 20), at(-25, -20), 'crosswalk')
  /** Its distance from the junction, from the axis, and across the street, in feet. */
  const read = () => {
    const { ptStart, ptStop } = find<Crosswalk>(agentName.crosswalk)[0].getCenterLine()
    const axis = street().getAxisPath()
    const { fromStart, normal } = axis.getOffsetsToPoint(ptStart.MidPoint(ptStop))!
    const distance = isAway ? fromStart : axis.getLength() - fromStart
    return [distance, Math.abs(normal), ptStart.distance(ptStop)].map((inches) => Math.round(inches / 12))
  }
  expect(read()).toEqual([25, 0, 24])
  await dragHandle(street(), HandleBehavior.endPointDrag, at(-90), at(-80, 45))
  expectToLast(read, [25, 0, 24], [25, 0, 24])
  await dragHandle(street(), HandleBehavior.arcCurve, at(-45), at(-45, -30))
  expect(read()).toEqual([25, 0, 24])
})

const pointsOf = (pathData: string) =>
  [...pathData.matchAll(/(-?[\d.]+),(-?[\d.]+)/g)].map(([, x, y]) => new GeomPoint(Number(x), Number(y)))

/** The first and the last point of each line that is painted of the roads. */
function paintedEnds(roads: readonly { node: SVGElement }[]): GeomPoint[] {
  const lines = roads.flatMap(({ node }) => [...node.querySelectorAll('[kvr-role=visibleCore]')])
  const pieces = lines.flatMap((line) => line.getAttribute('d')!.split('M').slice(1))
  return pieces.map(pointsOf).flatMap((points) => [points[0], points.at(-1)!])
}

/** Where the lines along the middle of the road end or go on as others. */
function endsAlong(placeOf: (point: GeomPoint) => At): number[] {
  const roads = [...streets(), ...find<StreetTransition>(agentName.streetTransition)]
  const places = paintedEnds(roads).map(placeOf)
  const ends = new Set(places.flatMap(([along, aside]) => (aside === 0 ? along : [])))
  return [...ends].sort((a, b) => a - b)
}

test.each(drawings)(
  'a crosswalk follows its street where a third one lies over it: %s',
  async (_, degrees, isAway) => {
    const { at, draw } = sceneOf(degrees, isAway)
    await draw(at(-80), at(80))
    await draw(at(0, 70), at(0))
    await draw(at(-22, -70), at(22, 70))
    await draw(at(-14, 36), at(14, 36), 'crosswalk')
    const side = () => streets()[1]
    /** In feet: how far it lies from the middle of the street, and its length. */
    const read = () => {
      const crosswalk = find<Crosswalk>(agentName.crosswalk)[0]
      const { normal } = side().getAxisPath().getOffsetsToPoint(crosswalk.getCenter())!
      return [Math.round(Math.abs(normal) / 12), Math.round(crosswalk.getLength() / 12)]
    }
    expect(read()).toEqual([0, 24])
    await dragHandle(side(), HandleBehavior.endPointDrag, at(0, 70), at(20, 70))
    expectToLast(read, [0, 24], [0, 24])
    await dragHandle(side(), HandleBehavior.endPointDrag, at(0), at(-20))
    expectToLast(read, [0, 24], [0, 24])
  },
)

test.each(drawings)('a junction keeps what was set by hand: %s', async (_, degrees, isAway) => {
  const { at, draw, placeOf } = sceneOf(degrees, isAway)
  const [main, junction] = [at(-33, 5), at(0, 3)]
  const corners = () =>
    find<CurbReturnShape>(agentName.curbReturn).filter(
      (corner) => corner.getPointApex()!.distance(at(0)) < 300,
    )
  const cornerAt = (place: GeomPoint) =>
    corners().find((corner) => corner.getPointApex()!.distance(place) < 12)!
  const pickJunction = async () => {
    select(streets()[0])
    await click(pixelOf(junction))
  }
  const describe = (corner: CurbReturnShape) => {
    const ends = [corner.getPointStart()!, corner.getPointStop()!].map(placeOf)
    return corner.getHidden() ? 'hidden' : ends.sort().join(' ')
  }
  /** Where the corners begin and end, and where the centre line of the main road does. */
  const read = () => [
    corners().map(describe).sort(),
    endsAlong(placeOf).filter((along) => Math.abs(along) < 28),
  ]
  const measures = [
    ['-12,-17 -17,-12', '-12,27 -27,12', '12,-17 17,-12', 'hidden'],
    [-26, 16],
  ]

  await draw(at(-80), at(28))
  kavri.transactor.onDropCommand(streets()[0].node, 'patternset', 'doublesolid', at(-50))
  await draw(at(0, 50), at(0, -50))
  select(cornerAt(at(-12, 12)))
  const [, , handle] = cornerAt(at(-12, 12)).getDragHandleDefs()
  await dragTo(handle.ptUser!, at(-19.5, 19.5))
  select(cornerAt(at(12, 12)))
  change('Hidden', true)
  await pickJunction()
  await dragHandle(streets()[0], HandleBehavior.stripeSetback, at(-16), at(-26))
  expect(read()).toEqual(measures)

  // A street is drawn across it, and deleted.
  await draw(at(-30, 45), at(25, -45))
  let covered = read()
  expect(covered).not.toEqual(measures)
  await userEvent.keyboard('{Delete}')
  expectToLast(read, covered, measures)

  // The side street is copied, and the copy dragged away.
  await click(pixelOf(at(4, 40)))
  await userEvent.keyboard('{Control>}c{/Control}')
  await userEvent.keyboard('{Control>}v{/Control}')
  await expect.poll(() => streets().length).toBe(3)
  covered = read()
  expect(covered).not.toEqual(measures)
  const copied = streets()
    .find(({ node }) => kavri.diagramManager.isShapeSelected(node.id))!
    .getAxisPath()
  const grip = copied.getAlignmentAtLength(copied.getLength() * 0.15, 60)!.ptAlign
  const away = at(-60)
  away.offset(grip.x, grip.y)
  await dragTo(grip, away)
  expectToLast(read, covered, measures)

  // It becomes a bridge, and a junction again.
  await pickJunction()
  await choose(junction, 'Make Overpass')
  covered = read()
  expect(covered).toEqual([['hidden', 'hidden', 'hidden', 'hidden'], []])
  await pickJunction()
  await choose(junction, 'Remove Overpass')
  expectToLast(read, covered, measures)

  // Its road is connected with another one, which takes up the junction.
  EditorState.executeCommand('zoomOut')
  await draw(at(43), at(85))
  kavri.diagramManager.shapesUnselectAll()
  await click(pixelOf(main))
  await click(pixelOf(at(70, 5)), { keys: ['shift'] })
  await choose(main, 'Connect Streets')
  expect(find(agentName.streetTransition)).toHaveLength(1)
  expectToLast(read, measures, measures)
})

/** Feet along the road and beside it, from one end of a street to the other: the road comes first. */
const meeting = [
  [-80, 0, 80, 0],
  [-45, -55, 45, 55],
  [0, 60, 0, 0],
  [0, 0, 45, -50],
]

test.each(
  drawings.flatMap(([name, degrees, isAway], i) => [
    [3, name, degrees, isAway, ordersOf(meeting.slice(0, 3))] as const,
    // All others are tried without the pointer.
    [4, name, degrees, isAway, ordersOf(meeting).filter((_, at) => at % 4 === i)] as const,
  ]),
)(
  'where %i streets meet, the stop lines of the road stay as they were set when others go: %s',
  async (_count, _name, degrees, isAway, orders) => {
    const { at, draw } = sceneOf(degrees, isAway)
    for (const order of orders) {
      const ids: string[] = []
      for (const [x, y, toX, toY] of order) {
        await draw(at(x, y), at(toX, toY))
        ids.push(streets().at(-1)!.getId())
      }
      const [idRoad] = ids.splice(order.indexOf(meeting[0]), 1)
      const road = () => streets().find(({ node }) => node.id === idRoad)!
      /** Feet from the left stop line to the crossing, and on to the right one; whether lane lines end there. */
      const read = () =>
        road()
          .getIntersectionAreas()
          .map(({ stripeSetbacksStart, stripeSetbacksStop, suppressStripes }) => {
            const lines = [stripeSetbacksStart, stripeSetbacksStop].map((ends) => ends![0].offset / 12)
            return [...(isAway ? lines.reverse() : lines).map(Math.round), suppressStripes]
          })
      select(road())
      await click(pixelOf(at(2, 3)))
      await dragHandle(road(), HandleBehavior.stripeSetback, at(-60), at(-66))
      await dragHandle(road(), HandleBehavior.stripeSetback, at(60), at(71))
      await choose(at(2, 3), 'Show Interior Stripes Here')
      const asSet = [[10, 15, false]]
      expect(read()).toEqual(asSet)
      for (const id of ids.slice(1).reverse()) {
        kavri.diagramManager.shapesSelect([id])
        await userEvent.keyboard('{Delete}')
        expect(read()).toEqual(asSet)
      }
      await userEvent.keyboard('{Control>}a{/Control}{Delete}')
    }
  },
)

test.each(drawings)(
  'lanes go to both sides of the line between the directions: %s',
  async (_, degrees, isAway) => {
    const { at, draw, placeOf } = sceneOf(degrees, isAway)
    const street = () => streets()[0]
    /** Of each stripe from the right: how far it lies to the left of the road's middle, and its pattern. */
    const read = () =>
      street()
        .getStripes()
        .map(({ primary: { profile, patterns } }) => [
          placeOf(readPolyArc(profile).getPointStart()!)[1],
          patterns[0].pattern,
        ])
        .sort(([a], [b]) => Number(a) - Number(b))
    const two = [
      [-12, 'singlesolid'],
      [0, 'doublesolid'],
      [12, 'singlesolid'],
    ]
    const four = [
      [-24, 'singlesolid'],
      [-12, 'singledash'],
      [0, 'doublesolid'],
      [12, 'singledash'],
      [24, 'singlesolid'],
    ]
    await draw(at(-80), at(80))
    kavri.transactor.onDropCommand(street().node, 'patternset', 'doublesolid', at(-50))
    kavri.transactor.selectedShapesUpdateText('Main Street')
    select(street())
    change('LaneCount', 4)
    expectToLast(read, two, four)
    select(street())
    change('LaneCount', 2)
    expectToLast(read, four, two)

    // One lane is turned round: both run the same way, and so do new ones.
    const ways = () =>
      [-18, -6, 6, 18].map((aside) => Math.round(street().getAlignmentRotation(at(0, aside))))
    const [way] = ways()
    select(street())
    await click(pixelOf(at(20, 6)))
    await choose(at(20, 6), 'Lane', 'Change Travel Direction')
    const before = ways()
    expect(before.slice(1, 3)).toEqual([way, way])
    select(street())
    change('LaneCount', 4)
    expectToLast(ways, before, [way, way, way, way])
  },
)

test.each(drawings)('lines between the directions stay joined: %s', async (_, degrees, isAway) => {
  const { at, draw, placeOf } = sceneOf(degrees, isAway)
  await draw(at(-90), at(-30))
  await draw(at(30), at(90))
  for (const [i, street] of streets().entries())
    kavri.transactor.onDropCommand(street.node, 'patternset', 'doublesolid', at(i ? 60 : -60))
  kavri.diagramManager.shapesUnselectAll()
  await click(pixelOf(at(-60, 5)))
  await click(pixelOf(at(60, 5)), { keys: ['shift'] })
  await choose(at(60, 5), 'Connect Streets')
  const read = () => endsAlong(placeOf)
  const joined = [-90, -50, 50, 90]
  expect(read()).toEqual(joined)
  const second = () => streets().find((street) => street.getCenter().distance(at(70)) < 120)!
  select(second())
  change('LaneCount', 4)
  expectToLast(read, joined, joined)
  select(second())
  change('DividerType', DividerType.grass)
  expectToLast(read, joined, [-90, -50])
})

test.each(drawings)(
  'a street that joins another one at a slant ends within it: %s',
  async (_, degrees, isAway) => {
    const { at, draw, placeOf } = sceneOf(degrees, isAway)
    await draw(at(-95), at(95))
    change('LaneCount', 1)
    await draw(at(-80, 45), at(20))
    /** How far its pavement and its centre line end from the middle of the main road, which is 12 ft wide. */
    const read = () => {
      const [, side] = streets()
      const pavement = document.querySelector(`[kvr-link="${side.getKey()}"][kvr-role=streetFill]`)!
      const line = side.getComponentByKey(side.getStripes()[1].key)!
      const ends = [pointsOf(pavement.getAttribute('d')!), paintedEnds([{ node: line }])].map((points) =>
        Math.min(...points.map((point) => placeOf(point)[1])),
      )
      return { ends, faults: paintedFaults() }
    }
    const [pavement, line] = read().ends
    expect(pavement).toBeGreaterThanOrEqual(-6)
    expect(line).toBeGreaterThanOrEqual(6)
    const asDrawn = { ends: [pavement, line], faults: [] }
    expect(read()).toEqual(asDrawn)
    kavri.diagramManager.diagramLoad(storedText())
    expect(read()).toEqual(asDrawn)
  },
)

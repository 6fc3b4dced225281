import { beforeEach, expect, test } from 'vitest'
import { Transaction } from '../../command/Transaction'
import { kavri } from '../../kavri'
import { agentOf } from '../../shape/agents'
import { createCrosswalkShape } from '../../shape/road/crosswalk/create'
import type { Street } from '../../shape/road/street'
import { areasOf } from '../../streets/components'
import { agentName, HandleBehavior, TransactionType } from '../../tenum'
import { readPolyArc } from '../../utility/GeomPath'
import { GeomPoint } from '../../utility/GeomPoint'
import { openTestDrawing, storedText } from '../drawing.testing'
import {
  describeStreets,
  drawStreets,
  findCorners,
  joinAll,
  moveStreet,
  ordersOf,
  passOver,
  picture,
} from './layouts.testing'

beforeEach(() => openTestDrawing())

const streets = () =>
  kavri.diagramManager.findShapesByAgentName(agentName.street).map((shape) => agentOf<Street>(shape))

/** Inches at which lane lines end before the crossings of the street, and behind them. */
function setBack(street: Street, before: number, behind?: number): void {
  street.changeComponents((components) => {
    for (const { stripeSetbacksStart = [], stripeSetbacksStop = [] } of areasOf(components)) {
      for (const setback of stripeSetbacksStart) setback.offset = before
      for (const setback of stripeSetbacksStop) setback.offset = behind ?? setback.offset
    }
  })
}

function dragStart(street: Street, dx: number): void {
  const id = street.getId()
  const [copy, position] = [street.cloneShape(), street.getPosition()]
  const handle = street.getDragHandleDefs().find(({ behavior }) => behavior === HandleBehavior.endPointDrag)!
  for (const bFinal of [false, true]) street.dragHandle(position, handle, dx, 0, { bFinal })
  kavri.transactor.shapesTransform(new Map([[id, copy]]), new Map(), TransactionType.shapeHandleDrag)
}

/** A corner of 15 ft, a hidden one, and a line that ends 14 ft before the crossing. */
function measure([through, side]: readonly Street[]): void {
  const [wide, hidden] = findCorners()
  wide.setMetadata(
    'streetstripes',
    wide.getStripeRecords().map((record) => ({ ...record, setbackPref: 180 })),
  )
  hidden.setHidden(true)
  for (const street of [through, side]) setBack(street, 168)
  joinAll()
}

test.each([
  ['M-60,0 L60,0', 'M0,-60 L0,60'],
  ['M60,0 L-60,0', 'M-40,-50 L40,50'],
  ['M-60,0 L60,0', 'M5,-60 L0,0'],
])('a crossing keeps its measures while a third street lies over it: %s and %s', (...axes) => {
  measure(drawStreets(...axes))
  const measured = picture()
  const isCovered = () => JSON.stringify(picture()) !== JSON.stringify(measured)
  drawStreets('M2,-70 L8,70')
  expect(isCovered()).toBe(true)
  kavri.diagramManager.diagramLoad(storedText())
  expect(isCovered()).toBe(true)
  const covered = storedText()
  kavri.diagramManager.shapesSelect([streets().at(-1)!.getId()])
  kavri.transactor.selectedShapesDelete()
  expect(picture()).toEqual(measured)
  kavri.transactor.transactionUndo()
  expect(storedText()).toBe(covered)
  kavri.transactor.transactionRedo()
  expect(picture()).toEqual(measured)
})

test('a corner that a third street has covered comes back at one place only', () => {
  const [, bent] = drawStreets('M-100,0 L100,0', 'M-10,40 L-20,60 L60,-40', 'M40,30 L50,-10')
  moveStreet(bent.getId(), 0, -480)
  const moved = picture()
  joinAll()
  expect(picture()).toEqual(moved)
})

/** Inches from the crossings of the street to where its lane lines end. */
const stopLines = (street: Street) =>
  street
    .getIntersectionAreas()
    .flatMap(({ edgeStart, stripeSetbacksStart = [], edgeStop, stripeSetbacksStop = [] }) => [
      ...(edgeStart ? stripeSetbacksStart : []),
      ...(edgeStop ? stripeSetbacksStop : []),
    ])
    .map(({ offset }) => Math.round(offset))

test.each([
  ['M-80,0 L80,0', 'M-45,-55 L45,55', 'M0,60 L0,0', 'M0,0 L45,-50'],
  ['M-48,-64 L48,64', 'M17,-69 L-17,69', 'M-48,36 L0,0', 'M0,0 L67,6'],
])('stop lines stay where they were set, whichever street comes or goes: %s, %s, %s and %s', (...axes) => {
  /** Each street has distances of its own. */
  const [before, behind] = [(i: number) => 100 + i, (i: number) => 200 + i]
  const moved = (street: Street, i: number) =>
    stopLines(street).filter((inches) => inches !== before(i) && inches !== behind(i))
  const set = (street: Street, i: number) => setBack(street, before(i), behind(i))
  for (const order of ordersOf(axes)) {
    openTestDrawing()
    drawStreets(...order.slice(0, 2)).forEach(set)
    joinAll()
    drawStreets(...order.slice(2))
    expect(streets().slice(0, 2).flatMap(moved), `${order} drawn`).toEqual([])
    streets().forEach(set)
    joinAll()
    const all = streets().map((street) => street.getId())
    for (const gone of all) {
      kavri.diagramManager.shapesSelect([gone])
      kavri.transactor.selectedShapesDelete()
      const left = streets().flatMap((street) => moved(street, all.indexOf(street.getId())))
      expect(left, `${order} without ${gone}`).toEqual([])
      kavri.transactor.transactionUndo()
    }
  }
})

test.each([
  ['M0,-60 L0,60', 'M-100,0 L100,0 | lanes 4', 'M-25,-60 L-25,60', 'M20,-60 L20,60'],
  ['M0,-60 L0,60', 'M-100,0 L100,0 | lanes 4', 'M-25,0 L-25,60', 'M20,60 L20,0'],
  ['M1,60 L-24,0', 'M-100,0 L100,0 | lanes 4', 'M-11,60 L-11,-60 | lanes 1', 'M28,60 L28,-60 | lanes 4'],
  [
    'M6,0 L6,-60 | lanes 4',
    'M110,0 L-110,0 | lanes 4 | raised',
    'M-12,-60 L68,60 | lanes 1',
    'M55,-60 L55,60 | lanes 4',
  ],
])('crossings that a street has joined are as they were when it is gone: %s over %s', (joining, ...axes) => {
  const [road] = drawStreets(...axes)
  road.changeComponents((components) => {
    const [{ stripeSetbacksStop = [] }, { stripeSetbacksStart = [] }] = areasOf(components)
    for (const setback of stripeSetbacksStop) setback.offset = 84
    for (const setback of stripeSetbacksStart) setback.offset = 96
  })
  kavri.diagramManager.shapesSelect([road.getId()])
  kavri.transactor.selectedStreetInnerStripeVisibilityToggle(new GeomPoint(240, 0))
  joinAll()
  const [before, lines] = [picture(), stopLines(road)]
  drawStreets(joining)
  expect(road.getIntersectionAreas()).toHaveLength(1)
  kavri.diagramManager.diagramLoad(storedText())
  kavri.diagramManager.shapesSelect([streets().at(-1)!.getId()])
  kavri.transactor.selectedShapesDelete()
  expect(stopLines(streets()[0])).toEqual(lines)
  expect(picture()).toEqual(before)
})

test('a stop line that is set while a street joins two crossings stays, also at the distance of another one', () => {
  const [road] = drawStreets('M-100,0 L100,0', 'M-20,-60 L-20,60', 'M20,-60 L20,60')
  const setFirst = (inches: number) => {
    road.changeComponents((components) => {
      for (const setback of areasOf(components)[0].stripeSetbacksStart ?? []) setback.offset = inches
    })
    joinAll()
  }
  setFirst(120)
  const [, ...others] = stopLines(road)
  const [joining] = drawStreets('M0,-60 L0,60')
  expect(road.getIntersectionAreas()).toHaveLength(1)
  setFirst(others[1])
  kavri.diagramManager.shapesSelect([joining.getId()])
  kavri.transactor.selectedShapesDelete()
  expect(stopLines(road)).toEqual([others[1], ...others])
})

test('a crossing that a street had joined with another is as it was when both have left it', () => {
  const [road, side] = drawStreets('M-150,0 L150,0', 'M-20,-60 L-20,60', 'M20,-60 L20,60')
  setBack(road, 120, 84)
  joinAll()
  const [joining] = drawStreets('M0,-60 L0,60')
  moveStreet(side.getId(), -600, 0)
  kavri.diagramManager.shapesSelect([joining.getId()])
  kavri.transactor.selectedShapesDelete()
  expect(stopLines(road)).toEqual([120, 84, 120, 84])
})

test.each([
  ['M0,-60 L0,60', 'M10,-60 L10,60'],
  ['M0,0 L0,60', 'M10,60 L10,0'],
])('a stop line goes along with the street that it lies before: %s and %s', (first, second) => {
  const [road, , side] = drawStreets('M-100,0 L100,0', first, second)
  setBack(road, 120, 180)
  joinAll()
  expect(stopLines(road)).toEqual([120, 180])
  moveStreet(side.getId(), 60, 0)
  expect(stopLines(road)).toEqual([120, 180])
  moveStreet(side.getId(), 420, 0)
  const [before, , , behind] = stopLines(road)
  expect([before, behind]).toEqual([120, 180])
  moveStreet(side.getId(), -480, 0)
  expect(stopLines(road)).toEqual([120, 180])
})

test.each([
  ['the end of the road', 'M-70,0 L0,0', 'M-11,-55 L39,55', 'M-30,-50 L-22,50', 48],
  ['another crossing', 'M-100,0 L100,0', 'M20,-60 L20,60', 'M-30,-60 L-30,60', 240],
  ['a crossing farther off', 'M-100,0 L100,0', 'M30,-60 L30,60', 'M-25,-60 L-25,60', 384],
])(
  'a stop line that was set stays before its street when that is moved up to %s',
  (_, axis, other, side, dx) => {
    const [road, , moved] = drawStreets(axis, other, side)
    road.changeComponents((components) => {
      for (const setback of areasOf(components)[0].stripeSetbacksStart ?? []) setback.offset = 120
    })
    joinAll()
    const [set] = stopLines(road)
    moveStreet(moved.getId(), dx, 0)
    expect(road.getIntersectionAreas()).toHaveLength(1)
    expect([set, stopLines(road)[0]]).toEqual([120, 120])
  },
)

test('a street with lines of its own that is moved beside a crossing changes none there', () => {
  const [road, , side] = drawStreets('M-100,0 L100,0', 'M0,-60 L0,60', 'M50,-60 L50,60')
  setBack(road, 120, 180)
  road.changeComponents((components) => {
    for (const setback of areasOf(components)[1].stripeSetbacksStop ?? []) setback.offset = 48
  })
  joinAll()
  moveStreet(side.getId(), -480, 0)
  expect(stopLines(road)).toEqual([120, 180])
})

test('a side street that is copied and dragged away leaves its crossing as it was', () => {
  const [, side] = drawStreets('M-60,0 L60,0', 'M0,-60 L0,60')
  measure(streets())
  const corners = () =>
    findCorners()
      .filter((corner) => corner.isConnectedToStreet(side.getKey()))
      .map((corner) => [
        corner.getKey(),
        corner.getHidden(),
        ...corner.getStripeRecords().map((one) => one.setbackPref),
      ])
      .sort(([a], [b]) => Number(a) - Number(b))
  const before = corners()
  const copy = side.clone()
  agentOf<Street>(copy).offset(24, -24)
  kavri.transactor.shapeAddOrdered(copy)
  expect(corners()).not.toEqual(before)
  moveStreet(copy.id, 500, 0)
  expect(corners()).toEqual(before)
})

test.each([
  ['M7,-80 L-10,80 | lanes 4 | over 0,0', 'M-3,19 L113,46', 'M34,-59 L-88,1', 'M113,86 L113,41'],
  [
    'M0,-80 L-10,80 | lanes 4 | over 0,0',
    'M20,-80 L31,80 | over 26,0',
    'M6,-17 L125,44',
    'M4,-21 L126,40',
    'M125,84 L125,39',
  ],
])('a street at the end of a ramp changes nothing beside the bridge where that begins: %s', (...streets) => {
  drawStreets('M-100,0 L100,0', ...streets.slice(0, -1))
  drawStreets(streets.at(-1)!)
  const drawn = picture()
  joinAll()
  expect(picture()).toEqual(drawn)
})

test('a copied street has no gap in its lane line where only its original crosses another one', () => {
  const [road] = drawStreets('M-100,0 L100,0', 'M50,-60 L50,60', 'M50,100 L200,250 | joins 2')
  const copy = road.clone()
  agentOf<Street>(copy).offset(1200, 2400)
  kavri.transactor.shapeAddOrdered(copy)
  expect(agentOf<Street>(copy).getIntersectionAreas()).toHaveLength(1)
})

test.each([
  ['toward the joint', 'M-100,0 L0,0', 'M20,0 L160,0'],
  ['away from it', 'M0,0 L-100,0', 'M160,0 L20,0'],
])('streets that are connected leave a crossing near their ends as it was, drawn %s', (_, street, other) => {
  const [first, second] = drawStreets(street, other)
  measure([first, ...drawStreets('M-15,-60 L-15,60')])
  const read = () =>
    findCorners()
      .map((corner) => [
        corner.getKey(),
        corner.getHidden(),
        ...corner.getStripeRecords().map((one) => one.setbackPref),
      ])
      .sort(([a], [b]) => Number(a) - Number(b))
  const [before, text] = [read(), storedText()]
  kavri.diagramManager.shapesSelect([first.getId(), second.getId()])
  kavri.transactor.selectedStreetsConnect()
  expect(read()).toEqual(before)
  const [transition] = kavri.diagramManager.findShapesByAgentName(agentName.streetTransition)
  const [area] = agentOf<Street>(transition).getIntersectionAreas()
  const offsets = [area.stripeSetbacksStart, area.stripeSetbacksStop].map((list) => list?.[0].offset)
  expect(offsets.sort()).toEqual([168, 48])
  kavri.transactor.transactionUndo()
  expect(storedText()).toBe(text)
})

const ROAD = 'M-200,0 L200,0'

test.each([
  ['a road', 180, ROAD, 'M-10,-60 L10,60'],
  ['a road', 170, ROAD, 'M0,-60 L0,60'],
  ['a road with a side street', 180, ROAD, 'M0,60 L0,0'],
  ['a side street', 180, 'M0,60 L0,0', ROAD],
  ['a road through a roundabout', 180, ROAD, 'M60,0 A60,60 0 0 1 -60,0 A60,60 0 0 1 60,0 Z'],
])('%s turned by %i degrees keeps what was set by hand, and each corner its place', (_, angle, ...axes) => {
  const [turned, other] = drawStreets(...axes)
  measure([turned, other])
  const read = () => {
    const corners = findCorners().map((corner) => {
      const { x, y } = corner.getPointApex()!
      const setbacks = corner.getStripeRecords().map(({ setbackPref }) => setbackPref)
      return [Math.sign(x), Math.sign(y), corner.getHidden(), ...setbacks].join(' ')
    })
    const lines = [turned, other].map((street) =>
      street
        .getIntersectionAreas()
        .flatMap(({ edgeStart, stripeSetbacksStart, edgeStop, stripeSetbacksStop }) => [
          ...((edgeStart && stripeSetbacksStart) || []),
          ...((edgeStop && stripeSetbacksStop) || []),
        ])
        .map(({ offset }) => offset),
    )
    return [corners.sort(), ...lines]
  }
  const [before, text] = [read(), storedText()]
  kavri.diagramManager.shapesSelect([turned.getId()])
  kavri.transactor.selectedShapesRotate(angle)
  expect(read()).toEqual(before)
  kavri.transactor.transactionUndo()
  expect(storedText()).toBe(text)
})

test('the lines of added lanes end beside a crossing where the line does that was there', () => {
  const roads = drawStreets('M-60,0 L60,0', 'M0,-60 L0,60')
  measure(roads)
  kavri.diagramManager.shapesSelect([roads[0].getId()])
  kavri.transactor.changeAttributeSelectedShapes({ attributeName: 'LaneCount', value: 4 })
  const [{ stripeSetbacksStart, stripeSetbacksStop }] = roads[0].getIntersectionAreas()
  const feet = [stripeSetbacksStart, stripeSetbacksStop].map((ends) => ends?.map(({ offset }) => offset / 12))
  expect(feet).toEqual([
    [14, 14, 14],
    [4, 4, 4],
  ])
})

test.each<[string, (road: Street) => void, string]>([
  ['end 6 ft inside it', (road) => setBack(road, -72), '94..100'],
  ['go on', () => kavri.transactor.selectedStreetInnerStripeVisibilityToggle(new GeomPoint(-60, 0)), '-'],
])(
  'where another street ends in the same junction, lane lines %s when the user wants it',
  (_, edit, hidden) => {
    const [, road] = drawStreets('M0,0 L0,100', 'M-100,0 L0,0 | lanes 6', 'M0,0 L100,0 | lanes 6')
    kavri.diagramManager.shapesSelect([road.getId()])
    edit(road)
    joinAll()
    const [, ...lines] = describeStreets([road])[1].split(' / ')
    expect(lines).toEqual([...Array(5).fill(hidden), '-'])
  },
)

test('lane lines that the user has go on through a crossing do so when a side street comes beside it', () => {
  const [road] = drawStreets('M-100,0 L100,0', 'M0,-60 L0,60')
  kavri.diagramManager.shapesSelect([road.getId()])
  kavri.transactor.selectedStreetInnerStripeVisibilityToggle(new GeomPoint(0, 0))
  const corners = findCorners().length
  drawStreets('M30,-60 L30,0')
  expect(findCorners().length).toBeGreaterThan(corners)
  expect(road.getIntersectionAreas()).toHaveLength(1)
  expect(describeStreets([road])[1].split(' / ')[1]).toBe('-')
})

/** In feet from the left: where the centre lines along the x axis end beside crossings. */
function lineEnds(): number[] {
  const roads = [agentName.street, agentName.streetTransition]
    .flatMap((name) => kavri.diagramManager.findShapesByAgentName(name))
    .map((shape) => agentOf<Street>(shape))
  const ends = roads.flatMap((road) =>
    road.getIntersectionAreas().flatMap((area) => {
      const { edgeStart, stripeSetbacksStart = [], edgeStop, stripeSetbacksStop = [] } = area
      const setbacks = [...(edgeStart ? stripeSetbacksStart : []), ...(edgeStop ? stripeSetbacksStop : [])]
      return setbacks.map(({ key, fromStart }) =>
        readPolyArc(road.getStripePathDataPrimary(key)!).getPointAtLength(fromStart!),
      )
    }),
  )
  const along = ends.filter(({ y }) => Math.abs(y) < 1)
  return along.map(({ x }) => Math.round(x / 12)).sort((a, b) => a - b)
}

const connect = (...streets: Street[]) => {
  kavri.diagramManager.shapesSelect(streets.map((street) => street.getId()))
  kavri.transactor.selectedStreetsConnect()
}
const split = (street: Street) => {
  kavri.diagramManager.shapesSelect([street.getId()])
  kavri.transactor.selectedStreetSplit(new GeomPoint(-480, 0))
}

test.each<[string, (one: Street, other: Street) => void, string, string, string, number[]]>([
  ['becomes a transition', connect, 'M-100,0 L0,0', 'M20,0 L160,0', 'M-40,-60 L-40,60', [-66, -18]],
  ['becomes a transition', connect, 'M0,0 L-100,0', 'M160,0 L20,0', 'M-40,-60 L-40,60', [-62, -14]],
  ['becomes a transition', connect, 'M-100,0 L0,0', 'M160,0 L20,0', 'M-50,-60 L-30,60', [-66, -18]],
  ['becomes a street', split, 'M-100,0 L0,0', 'M20,0 L160,0', 'M-40,-60 L-40,60', [-66, -18]],
] as const)(
  'lane lines end where they did when half of a crossing %s',
  (_, edit, street, other, side, ends) => {
    const [first, second] = drawStreets(street, other, side)
    setBack(first, 168, 120)
    joinAll()
    expect(lineEnds()).toEqual(ends)
    edit(first, second)
    expect(lineEnds()).toEqual(ends)
  },
)

test.each<[string, (bridge: Street) => void]>([
  ['is split', split],
  ['begins later', (bridge) => dragStart(bridge, 600)],
  ['begins earlier', (bridge) => dragStart(bridge, -600)],
])('a street of map data that %s is a bridge where it was', (_, edit) => {
  const [below, bridge] = drawStreets('M-100,0 L100,0', 'M-200,6 L100,6')
  bridge.setMetadata('hints', { bridge: true, bridgeSections: [{ start: 2400, end: 3600 }] })
  joinAll()
  const laneLine = (street: Street) => describeStreets([street])[1].split(' / ')[1]
  expect([below, bridge].map(laneLine)).toEqual(['100..200', '100..200'])
  edit(bridge)
  expect(laneLine(below)).toBe('100..200')
})

test('a hidden corner stays hidden when a bridge is taken down again', () => {
  const [, side] = drawStreets('M-60,0 L60,0', 'M10,-60 L-10,60')
  measure(streets())
  const measured = picture()
  for (const isBridge of [true, false]) {
    passOver(side, new GeomPoint(0, 0))
    expect(findCorners().every((corner) => corner.getHidden())).toBe(isBridge)
  }
  expect(picture()).toEqual(measured)
})

test('a crosswalk stays on a transition that follows its streets', () => {
  const [, second] = drawStreets('M-200,0 L-60,0', 'M60,0 L200,0 | joins 1')
  const shape = createCrosswalkShape(new GeomPoint(0, -100), new GeomPoint(0, 100))!
  kavri.transactor.shapeAddOrdered(shape)
  const before = storedText()
  moveStreet(second.getId(), 0, 720)
  const [transition] = kavri.diagramManager.findShapesByAgentName(agentName.streetTransition)
  const center = agentOf(kavri.diagramManager.findById(shape.id)!).getCenter()
  expect(center.y).toBeGreaterThan(250)
  expect(agentOf<Street>(transition).isPointInShape(center)).toBe(true)
  kavri.transactor.transactionUndo()
  expect(storedText()).toBe(before)
})

test('corners that go with a street come back in their order, in whichever they are found', () => {
  drawStreets('M-60,0 L60,0', 'M0,-60 L0,60')
  const corners = findCorners().map(({ node }) => node)
  const [a, b, c, d] = corners
  for (const found of [
    [a, b, c, d],
    [a, c, b, d],
    [d, b, c, a],
  ]) {
    const transaction = new Transaction()
    transaction.trackCurbReturnAddDelete([], found)
    for (const corner of found) kavri.diagramManager.shapeDelete(corner)
    transaction.undo()
    expect(findCorners().map(({ node }) => node)).toEqual(corners)
  }
})

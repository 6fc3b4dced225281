/*
 * Runs transitions through a real test drawing: streets are added, selected and connected by the
 * transactor, then handles are dragged and the resulting connections, records or SVG are checked.
 * Most checks compare pairs of stripe keys, written as start-stop from left to right. Coordinates
 * are in inches, with the joints of the usual two streets at x -600 and 600 and their axes at y 0.
 */
import { beforeEach, expect, test } from 'vitest'
import { openTestDrawing, storedText } from '../../../diagram/drawing.testing'
import { kavri } from '../../../kavri'
import { connectionsOf } from '../../../streets/transition/records'
import {
  agentName,
  DividerType,
  HandleBehavior,
  stripePattern,
  surfaceType,
  transitionType,
} from '../../../tenum'
import { GeomPoint } from '../../../utility/GeomPoint'
import { agentOf } from '../../agents'
import '../../allShapes'
import { createPolyLine } from '../../basic/polyArc/create'
import type { Street } from '../street'
import { createStreetShapeWithAxis } from '../street/create'
import type { StreetTransition } from '.'

function addStreet(...points: [number, number][]): Street {
  const axis = createPolyLine(points.map(([x, y]) => new GeomPoint(x, y)))!
  const street = createStreetShapeWithAxis(axis, surfaceType.paved)
  kavri.transactor.shapeAddOrdered(street)
  return agentOf(street)
}

/**
 * Gives undefined when the drawing holds no transition, which the undo test relies on.
 */
const findTransition = () =>
  kavri.diagramManager
    .findShapesByAgentName(agentName.streetTransition)
    .map((shape) => agentOf<StreetTransition>(shape))[0]

/** Two streets in line, 100 ft apart, with a transition between them. */
function joinTwoStreets(lanes = 2): StreetTransition {
  const streets = [addStreet([-2000, 0], [-600, 0]), addStreet([600, 0], [2000, 0])]
  for (const street of streets) if (lanes !== 2) street.setLaneCount(lanes)
  kavri.diagramManager.shapesSelect(streets.map((street) => street.getId()))
  kavri.transactor.selectedStreetsConnect()
  return findTransition()
}

// A new drawing for each test keeps stripe and shape keys predictable, and the expected values
// name them outright.
beforeEach(() => openTestDrawing())

/** The stripes that are joined, as their keys on both streets. */
const pairs = (transition: StreetTransition) =>
  connectionsOf(transition.getConnections())
    .map(({ stripeStartKey, stripeStopKey }) => `${stripeStartKey}-${stripeStopKey}`)
    .join(' ')

/** Drags the handle there in two steps, and lets it go. */
function drag(transition: StreetTransition, index: number, behavior: number, x: number, y: number): void {
  const handle = transition
    .getDragHandleDefs()
    .find((one) => one.index === index && one.behavior === behavior)!
  // Taken once, because both calls measure from the same starting position: the second passes the
  // full distance, not the remaining half.
  const before = transition.getPosition()
  const { cx, cy } = new GeomPoint(x, y).subtract(handle.ptUser!)
  transition.dragHandle(before, handle, cx / 2, cy / 2, {})
  transition.dragHandle(before, handle, cx, cy, { bFinal: true })
}

test('two streets are joined, and parted again by an undo', () => {
  const transition = joinTwoStreets()
  expect(pairs(transition)).toBe('1-1 3-3 5-5')
  // The borders lie at y 144 and -144, so the width is 288, or 24 ft.
  expect(transition.getStreetWidth()).toBe(288)
  const stored = storedText()
  kavri.transactor.transactionUndo()
  expect(findTransition()).toBeUndefined()
  kavri.transactor.transactionRedo()
  expect(storedText()).toBe(stored)
})

test('the transition follows its streets', () => {
  const transition = joinTwoStreets()
  const [, second] = transition.getConnectedStreets()
  // Connecting worked on a selection of both streets; the offset must move the second one alone.
  kavri.diagramManager.shapesUnselectAll()
  kavri.diagramManager.shapeSelectById(second.getId())
  kavri.transactor.selectedShapesOffset(0, 100)
  // The left border still starts at y 144 on the street that stayed, and ends at 144 + 100 = 244
  // on the one that moved.
  expect(findTransition().getStripes()[0].primary.profile).toMatch(/^M-600,144 A.* 600,244$/)
})

const { transitionStripeEndpoint, segmentStretchStart, segmentStretchStop, patternBreak } = HandleBehavior

/** Selects a stripe by its place from the left. */
function selectStripe(transition: StreetTransition, place: number): void {
  transition.idSelectedComponent = connectionsOf(transition.getConnections())[place].key
}

test('a dragged end of a stripe goes to the stripe where it is let go, or back', () => {
  const transition = joinTwoStreets(4)
  expect(pairs(transition)).toBe('1-1 8-8 3-3 6-6 5-5')
  selectStripe(transition, 2)
  const before = transition.node.outerHTML
  drag(transition, 1, transitionStripeEndpoint, 610, 60)
  // At y 60 the end is let go too far from another stripe, so the drawing must be exactly as
  // before.
  expect(transition.node.outerHTML).toBe(before)
  drag(transition, 1, transitionStripeEndpoint, 610, 147)
  // At y 147 the end lands on stripe 8, where two stripes now meet: 8-8 and 3-8.
  expect(pairs(transition)).toBe('1-1 8-8 3-8 6-6 5-5')
})

// Each row pulls the handle at one end across the gap to 2 inches beyond the joint of the opposite
// street.
test.each([
  ['start', segmentStretchStart, 0, 602],
  ['stop', segmentStretchStop, 1, -602],
])('a stripe that was removed is drawn again from its %s', (_, behavior, index, x) => {
  const transition = joinTwoStreets()
  selectStripe(transition, 1)
  transition.deleteStripeConnection()
  // Updating must not bring the removed connection back by itself; it returns after the drag
  // below.
  transition.updateStripeConnections()
  expect(pairs(transition)).toBe('1-1 5-5')
  drag(transition, index, behavior, x, 3)
  transition.updateStripeConnections()
  expect(pairs(transition)).toBe('1-1 3-3 5-5')
})

test('what is painted and coloured stays when the street changes', () => {
  const transition = joinTwoStreets()
  const [start] = transition.getConnectedStreets()
  transition.setStripePatternAtPoint(stripePattern.doubleSolid, new GeomPoint(0, 2))
  // x 0 is halfway between the joints, so the stripe is split at 0.5 before the break is dragged
  // on.
  transition.splitStripeAtPoint(new GeomPoint(0, 2))
  // The break moves to (300 + 600) / 1200 = 0.75 of the length, the `startPct` expected below.
  drag(transition, 1, patternBreak, 300, 0)
  transition.idSelectedComponent = transition.getSection()[1].key
  transition.setFillColor('#ff0000')
  // Text that isn't a number is expected to end as opacity 0.
  transition.setTransparency('nonsense')
  // Moving the street makes the section be worked out anew, and the painted pattern, break and
  // colour have to survive that.
  start.offset(0, 50)
  transition.updateStripeConnections()
  transition.updateStripeMetadata()
  const [, lane, stripe] = transition.getSection()
  expect(lane).toMatchObject({ color: '#ff0000', opacity: 0 })
  expect(stripe).toMatchObject({
    primary: { patterns: [{ pattern: 'doublesolid' }, { pattern: 'doublesolid', startPct: 0.75 }] },
  })
})

test('a curved transition: the crossing and the length of its curve are dragged', () => {
  const transition = joinTwoStreets()
  const [, stop] = transition.getConnectedStreets()
  stop.offset(0, 200)
  transition.setTransitionType(transitionType.offsetArc)
  transition.updateStripeConnections()
  transition.updateStripeMetadata()
  selectStripe(transition, 1)
  const pathInfo = () => connectionsOf(transition.getConnections())[1].pathInfo
  // x 120 lies at (120 + 600) / 1200 = 0.6 of the way, and y 100 is half of the sideways shift of
  // 200.
  drag(transition, 0, HandleBehavior.offsetArcPathTransition, 120, 100)
  expect(pathInfo()?.transitionPercentFromStart).toBeCloseTo(0.6, 1)
  // x 0 is at 0.5 of the length, 0.1 before the crossing that was just moved to 0.6.
  drag(transition, 0, HandleBehavior.offsetArcTransitionRadius, 0, 0)
  expect(pathInfo()?.curveStartOffset).toBeCloseTo(0.1, 1)
})

test('an end that is dragged off its street is free, and joined where it is let go on another', () => {
  const transition = joinTwoStreets()
  addStreet([600, 2000], [2000, 2000])
  // y 1000 is midway between the streets at 0 and 2000, so the end finds none to join.
  drag(transition, 1, HandleBehavior.endPointDrag, 600, 1000)
  expect([pairs(transition), transition.getConnectedStreets().length]).toEqual(['', 1])
  // The two red paths are the zigzags of the placeholder, one at each end.
  expect(transition.node.querySelectorAll('[stroke="red"]').length).toBe(2)
  // This point is on the street that already holds the start, and the end must not join that one
  // too.
  drag(transition, 1, HandleBehavior.endPointDrag, -700, 10)
  expect(transition.getConnectedStreets()).toHaveLength(1)
  drag(transition, 1, HandleBehavior.endPointDrag, 700, 2010)
  expect(pairs(transition)).toBe('1-1 3-3 5-5')
})

test('a copy is joined to nothing, and has a key of its own', () => {
  const copy = joinTwoStreets().clone()
  kavri.transactor.pasteShapes([copy], 1)
  const agent = agentOf<StreetTransition>(copy)
  // The two streets and the transition come before the copy, hence key 4.
  expect([agent.getConnectedStreets(), pairs(agent), agent.getKey()]).toEqual([[], '', 4])
})

test('a median that ends at the joint is rounded off, unless a street crosses there', () => {
  const [start] = joinTwoStreets().getConnectedStreets()
  kavri.diagramManager.shapesUnselectAll()
  kavri.diagramManager.shapeSelectById(start.getId())
  kavri.transactor.changeAttributeSelectedShapes({ attributeName: 'DividerType', value: DividerType.grass })
  const caps = () =>
    findTransition().node.querySelectorAll('[kvr-agent=medianEndcap][kvr-role=stripeTransition]').length
  expect(caps()).toBe(1)
  // This street runs straight through the joint at x -600, so the median's cap has to go.
  const crossing = addStreet([-600, -900], [-600, 900])
  expect(caps()).toBe(0)
  kavri.diagramManager.shapesUnselectAll()
  kavri.diagramManager.shapeSelectById(crossing.getId())
  // At x -1500 it still crosses the first street, but away from the joint, so the cap returns.
  kavri.transactor.selectedShapesOffset(-900, 0)
  expect(caps()).toBe(1)
})

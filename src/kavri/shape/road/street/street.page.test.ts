/*
 * Runs streets end to end on a test drawing: shapes are created and wrapped by their agents,
 * changed through the transactor or their own methods, and read back as path data, metadata or
 * stored text. Most tests start from one helper that adds a straight street 1200 long and compare
 * what another helper reads from the drawn stripes. The tests of old documents instead build a
 * bare node with stored metadata and look at what its agent has made of it. Coordinates are chosen
 * so that a stripe's y is its distance from the axis.
 */
import { afterEach, beforeEach, expect, test } from 'vitest'
import { openTestDrawing, storedText } from '../../../diagram/drawing.testing'
import { kavri } from '../../../kavri'
import { areasOf, crossSectionOf, isStripe } from '../../../streets/components'
import { DividerType, DrawStatus, type SurfaceType, surfaceType } from '../../../tenum'
import { GeomPoint } from '../../../utility/GeomPoint'
import { serializeMetadata } from '../../../utility/UtilitySerialize'
import { createSvgElement } from '../../../utility/UtilitySvg'
import '../../allShapes'
import { agentOf } from '../../agents'
import type { AttributeName } from '../../attributes'
import { createOffsetArc } from '../../basic/offsetArc/create'
import { createPolyLine } from '../../basic/polyArc/create'
import type { Street } from '.'
import { createStreetShapeWithAxis } from './create'
import { createStreetRoundaboutShape, type StreetRoundabout } from './tools/streetRoundabout'

beforeEach(() => openTestDrawing())
afterEach(() => {
  // The settings hang on the shared kavri object, so a direction set in one test would carry over
  // into the next.
  kavri.userSettings = undefined
})

/**
 * The axis runs from left to right along y 0, so the y values in the expected paths are offsets
 * from the axis.
 */
function add(surface: SurfaceType = surfaceType.paved): Street {
  const axis = createPolyLine([new GeomPoint(0, 0), new GeomPoint(1200, 0)])!
  const street = createStreetShapeWithAxis(axis, surface)
  kavri.transactor.shapeAddOrdered(street)
  return agentOf<Street>(street)
}
/**
 * Elements come in document order, so comparing the whole list also checks the order in which
 * stripes are inserted.
 */
const linesOf = ({ node }: Street) =>
  Array.from(node.querySelectorAll('[kvr-role=visibleCore]'), (path) => path.getAttribute('d'))

test('a street draws its stripes in order, those of a divider double', () => {
  const street = add()
  expect(linesOf(street)).toEqual([
    'M0,144 L1200,144',
    expect.stringMatching(/^M0,0 L96,0 M144,0 L240,0 /),
    'M0,-144 L1200,-144',
  ])
  street.setDividerType(DividerType.painted)
  expect(linesOf(street)).toEqual([
    'M0,180 L1200,180',
    'M0,39 L1200,39 M0,33 L1200,33',
    'M0,-33 L1200,-33 M0,-39 L1200,-39',
    'M0,-180 L1200,-180',
  ])
})

test('a street from the library runs on the chosen side; those in the diagram stay as they are', () => {
  const [there, dropped] = [add(), add()]
  // With lanes of 144, y 72 and -72 are the middles of the two lanes. The rotation at each point
  // tells which way that lane runs.
  const ways = () =>
    [there, dropped].map((street) =>
      [72, -72].map((y) => Math.round(street.getAlignmentRotation(new GeomPoint(600, y)))),
    )
  // The setting changes after both streets were added, so neither has been laid out with it yet.
  kavri.userSettings = { dirOfTravel: 'notNormal' }
  // While it is dragged, its picture already looks as it will.
  dropped.notifyDragDropStart()
  // Start and stop of the drag are reported as a pair; this street alone goes through them and is
  // expected to turn.
  dropped.notifyDragDropStop()
  // An edit to the other street under the new setting must not turn it as a side effect. With
  // lanes of 120, the points at 72 still lie inside the lanes.
  there.setLaneWidthDefault(120)
  expect(ways()).toEqual([
    [180, 0],
    [0, 180],
  ])
})

test('a road without pavement shows its borders', () => {
  expect(linesOf(add(surfaceType.gravel))).toEqual(['M0,144 L1200,144', 'M0,-144 L1200,-144'])
})

test('another surface leaves the street as it was set, but for the lines that only pavement has', () => {
  // Attributes go through the transactor, which works on the selection, so the street must be
  // selected before the first call.
  const set = (attributeName: AttributeName, value: unknown) =>
    kavri.transactor.changeAttributeSelectedShapes({ attributeName, value: value as never })
  // Asks for the selection at each call, so that after a change of surface the street now selected
  // is read and not an earlier one.
  const selected = () => agentOf<Street>(kavri.diagramManager.getSelectedShapes()[0])
  // This line meets the axis of the other street at x 650, so the surfaces are changed on a street
  // that another one crosses.
  const crossing = createPolyLine([new GeomPoint(600, -900), new GeomPoint(700, 900)])!
  kavri.transactor.shapeAddOrdered(createStreetShapeWithAxis(crossing, surfaceType.paved))
  kavri.diagramManager.shapeSelectById(add().getId())
  set('LaneWidthDefault', 108)
  set('DividerType', DividerType.painted)
  kavri.transactor.onDropCommand(selected().node, 'laneadd', 'shoulders', new GeomPoint(100, 0))
  set('PrimaryColor', '#ff0000')
  kavri.transactor.selectedShapesUpdateText('Main Street')
  set('TextSize', 31)
  // Gathers what must survive a change of surface. The hidden segments are blanked on both sides
  // of the comparison, so a difference in them doesn't count.
  const look = () => ({
    section: crossSectionOf(selected().getComponents()).map((one) => ({ ...one, hiddenSegments: undefined })),
    color: selected().getPrimaryColor(),
    name: [selected().getTextContent(), selected().getTextSize(), selected().getTextAgent()!.getCenter()],
  })
  // Taken after the last edit and before the first change of surface; the undo steps below must
  // lead back to exactly this state.
  const [before, stored, lines] = [look(), storedText(), linesOf(selected())]
  for (const surface of [surfaceType.gravel, surfaceType.dirt]) {
    kavri.transactor.replaceSelectedShapeWithStreet(surface)
    expect([selected().getSurfaceType(), look()]).toEqual([surface, before])
    // Just the two outermost stripes are drawn. The others are still in the components, as the
    // comparison of the section above shows.
    expect(linesOf(selected())).toEqual(['M0,216 L1200,216', 'M0,-216 L1200,-216'])
  }
  kavri.transactor.replaceSelectedShapeWithStreet(surfaceType.paved)
  expect([look(), linesOf(selected())]).toEqual([before, lines])
  // Gravel, dirt and paved were three replacements, each an undo step of its own, so three undos
  // restore the stored text.
  for (let step = 0; step < 3; step++) kavri.transactor.transactionUndo()
  expect(storedText()).toBe(stored)
})

test.each([
  [287, DrawStatus.CANCEL],
  [288, DrawStatus.COMPLETE],
])('a roundabout is drawn from a diameter of 288 in on: %d', (x, result) => {
  // The guide starts with diameter 0 at the press. The distance to the release is the diameter,
  // and 288 is twice the lane width of 144.
  const guide = agentOf<StreetRoundabout>(createStreetRoundaboutShape({ x: 0, y: 0 }, 0))
  expect(guide.drawOnMouseUp(new GeomPoint(0, 0), { kavriUserPt: new GeomPoint(x, 0) })).toBe(result)
})

// The axis of 1200 is split evenly: two parts of 600 or three of 400. The parts stay straight
// because the axis was. An unknown name ends with a single segment.
test.each([
  ['line', 'M0,0 L1200,0'],
  ['doublearc', 'M0,0 L600,0 L1200,0'],
  ['triplearc', 'M0,0 L400,0 L800,0 L1200,0'],
  ['no such', 'M0,0 L1200,0'],
])('the profile "%s"', (profile, expected) => {
  const street = add()
  street.onProfileSet(profile)
  expect(street.getAxisPath().getSvgPathData()).toBe(expected)
})

test('the band under a selected stripe is wider than the stripe, on the screen as well', () => {
  const street = add()
  const [stripe] = street.getStripes()
  // Looks the record up by its key at each call, so the second reading measures the stripe after
  // its change.
  const width = () =>
    street.getStripeSelectionMarkWidth(street.getComponentByKey(stripe.key)!, stripe.primary)
  expect(width()).toBe(16)
  street.changeRecord(stripe.key, isStripe, ({ primary }) => {
    primary.patterns[0].pattern = 'doublesolid'
  })
  // The double stripe adds 6 to the earlier 16, the same distance as between the two lines of a
  // pair in the divider test (39 and 33).
  expect(width()).toBe(22)
})

const stripe = (key: number, y: number) => ({
  __serializedType: 'stripe',
  key,
  primary: {
    profile: `M0,${y} L1000,${y}`,
    patterns: [{ pattern: 'singlesolid', startPct: 0, paintable: true }],
  },
})

/** A street as an old document has it. */
function storedStreet(metadata: object, axis: SVGElement): Street {
  // Axis, role and metadata are in place before the agent is asked for, since the callers expect
  // the street it returns to be up to date already.
  const node = createSvgElement('g', null, 'street')
  axis.setAttribute('kvr-role', 'axis')
  node.append(axis)
  serializeMetadata(node, metadata)
  return agentOf<Street>(node)
}

test('an intersection of an old street learns where the inner stripes end', () => {
  const area = {
    __serializedType: 'isectarea',
    key: 9,
    edgeStart: 'M400,-50L400,50',
    border1: '',
    border2: '',
  }
  // The edge at x 400 runs from y -50 to 50. It meets the stripe at y 0 but not those at 100 and
  // -100, so key 2 alone gets a setback.
  const components = [stripe(1, 100), stripe(2, 0), stripe(3, -100), area]
  const axis = createPolyLine([new GeomPoint(0, 0), new GeomPoint(1000, 0)])!
  const street = storedStreet({ version: 4, components }, axis)
  const [upgraded] = areasOf(street.getComponents())
  expect(upgraded.stripeSetbacksStart).toEqual([{ key: 2, offset: 48 }])
  // The area has no stop edge, so nothing is added for that end.
  expect(upgraded).not.toHaveProperty('stripeSetbacksStop')
  expect(street.getMetadata('version')).toBe(6)
})

test('the oldest streets keep their keys and the offset of their axis', () => {
  // The first stripe trades key 1 for its old key 7; the second has no old key and keeps 2.
  const components = [{ ...stripe(1, 100), legacyId: 7 }, stripe(2, -100)]
  const offset = { axisStopOffset: 60, axisTransitionFactor: 1.33, axisTransitionPct: 0.25 }
  const metadata = { version: 2, legacyId: 12, components, ...offset }
  const street = storedStreet(metadata, createOffsetArc(new GeomPoint(0, 0), new GeomPoint(1000, 0)))
  expect([street.getKey(), street.getStripes().map(({ key }) => key)]).toEqual([12, [7, 2]])
  const path = street.getAxisPath()
  // The line itself runs along y 0. The offset of 60 shows in the path, which starts 60 to one
  // side of it and stops 60 to the other.
  expect(`${path.getPointStart()} ${path.getPointStop()}`).toBe('0,-60 1000,60')
})

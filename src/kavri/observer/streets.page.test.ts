/*
 * Draws, bends, splits and names streets in an open editor through pointer input, then compares
 * geometry, selection and undo count with exact figures. A command picks the tool, the pointer is
 * driven in pixels, and the outcome is read back from the shapes in inches. Pixel (400, 300) is
 * the origin and inches grow upwards, so pixel (x, y) lies at ((x - 400) * 2.5, (300 - y) * 2.5).
 * The tests share one kavri instance, whose editor is opened anew before each of them, so undo
 * counts start from zero.
 */
import { beforeEach, expect, test } from 'vitest'
import { storedText } from '../diagram/drawing.testing'
import { drawStreets } from '../diagram/streets/layouts.testing'
import { EditorState } from '../EditorState'
import { click, drag, openTestEditor, reported, undoSteps } from '../editor/editor.testing'
import { kavri } from '../kavri'
import { agentOf, shapesIn } from '../shape/agents'
import type { Street } from '../shape/road/street'
import { DividerType, HandleBehavior, type HandleBehaviorCode, kvrMeta } from '../tenum'
import { readPolyArc } from '../utility/GeomPath'
import { GeomPoint } from '../utility/GeomPoint'

beforeEach(() => openTestEditor())

/** The editor shows 2.5 inches in each pixel. */
type At = readonly [x: number, y: number]

const streets = () =>
  kavri.diagramManager.findShapesByAgentName('street').map((street) => agentOf<Street>(street))
/**
 * The first street found. The handle drags below act on it, so a test with several streets has to
 * draw the one it drags first, as the ring tests do with their loop.
 */
const street = () => streets()[0]
/**
 * Heights in inches at which the stripes start, in stripe order. For a street drawn from left to
 * right that is from the top edge down to the bottom edge.
 */
const borders = () => {
  const stripes = street().getStripes()
  return stripes.map(({ primary }) => readPolyArc(primary.profile).getPointStart()!.y)
}
/** In whole inches. */
const pathOf = (one: Street) =>
  one
    .getAxisPath()
    .arrSegments.flatMap(({ ptStart, ptStop }) => [ptStart, ptStop])
    .map(({ x, y }) => `${Math.round(x) + 0},${Math.round(y) + 0}`)
    .join(' ')
/**
 * Gives both ends of every segment, so an inner corner appears twice. A bend does not show here,
 * because only end points are read.
 */
const axis = () => pathOf(street())

async function draw(tool: string, ...points: At[]): Promise<void> {
  EditorState.executeCommand(`draw_${tool}`)
  await drag(points)
}
const drawStraight = () => draw('streetStraight', [200, 300], [600, 300])

/** Drags the first handle of that kind, on the stripe with that key, by some pixels. */
async function dragHandle(behavior: HandleBehaviorCode, [dx, dy]: At, stripe?: number): Promise<void> {
  const { diagramManager } = kavri
  // Without a stripe argument this finds a handle whose dragStripe is undefined, so handles of the
  // same kind that belong to a stripe are passed over.
  const handle = street()
    .getDragHandleDefs()
    .find((one) => one.behavior === behavior && one.dragStripe === stripe)!
  // The handle's place is converted to pixels inside the svg root. The root's own offset in the
  // window is added next, since the pointer is positioned in the window.
  const { x, y } = diagramManager.userPtToDevicePt(handle.ptUser!)
  const { left, top } = diagramManager.svgroot.getBoundingClientRect()
  const from = [x + left, y + top] as const
  await drag([0, 0.5, 1].map((part) => [from[0] + part * dx, from[1] + part * dy]))
}

test('a drag with the straight tool paves a street, selected, in one undo step', async () => {
  await drawStraight()
  expect(axis()).toBe('-500,0 500,0')
  // The street is already selected after drawing. Later tests rely on this when they change
  // attributes or drag handles without selecting first.
  expect([kavri.diagramManager.idsSelectedShapes, undoSteps()]).toEqual([[street().getId()], 1])
  expect(document.querySelectorAll('[kvr-agent=streetSurface] path')).toHaveLength(1)
  kavri.transactor.transactionUndo()
  expect(shapesIn(kavri.diagramManager.getActiveLayer()!)).toEqual([])
  kavri.transactor.transactionRedo()
  expect([axis(), reported]).toEqual(['-500,0 500,0', []])
})

// The number is both the count of streets and the count of undo steps, so a rejected drag must not
// leave an empty step behind. The drags are 0, 114, 115 and 116 pixels long, and 116 * 2.5 = 290
// inches is the first length here that gives a loop.
test.each<[string, At, number]>([
  ['a click draws nothing', [200, 300], 0],
  ['a roundabout of 285 in is none', [314, 300], 0],
  ['one of 287.5 in neither', [315, 300], 0],
  ['one of 290 in is a loop', [316, 300], 1],
])('%s', async (_, stop, count) => {
  await draw('streetRoundabout', [200, 300], stop)
  expect([streets().length, undoSteps()]).toEqual([count, count])
  if (count) expect(street().hasClosedShapeProfile()).toBe(true)
})

test('streets of several clicks: two segments keep their corner, a loop closes', async () => {
  EditorState.executeCommand('draw_streetCurved')
  // The last point is clicked twice. The repeat adds no segment: four clicks give the two segments
  // from (-500, 500) over (0, 500) to (0, 125).
  for (const at of [
    [200, 100],
    [400, 100],
    [400, 250],
    [400, 250],
  ] as At[])
    await click([...at])
  expect(axis()).toBe('-500,500 0,500 0,500 0,125')
  EditorState.executeCommand('draw_streetClosed')
  for (const at of [
    [200, 300],
    [600, 300],
    [600, 550],
    [200, 550],
    [200, 550],
  ] as At[])
    await click([...at])
  const [, loop] = streets()
  expect([loop.hasClosedShapeProfile(), loop.getAxisPath().isClosed, undoSteps()]).toEqual([true, true, 2])
})

test('a loop of two points is none', async () => {
  EditorState.executeCommand('draw_streetClosed')
  for (const at of [
    [200, 300],
    [600, 300],
    [600, 300],
  ] as At[])
    await click([...at])
  expect([streets().length, undoSteps()]).toEqual([0, 0])
})

test('a street is lengthened, bent, widened and gets a turn bay, each in one undo step', async () => {
  await drawStraight()
  // Set on the agent directly and not through the transactor, so it adds no undo step. The four
  // steps counted at the end are the drawing and the three handle drags.
  street().setLaneCount(3)
  await dragHandle(HandleBehavior.endPointDrag, [-40, 0])
  expect(axis()).toBe('-600,0 500,0')
  await dragHandle(HandleBehavior.offsetArcPathStart, [0, 40], 1)
  expect(street().getStripes()[0]).toMatchObject({ arcOffsetStart: -48, stopOffsetStart: 48 })
  await dragHandle(HandleBehavior.arcCurve, [0, -40])
  // The bend leaves both ends where they were, and the ends are all that this comparison sees.
  expect(axis()).toBe('-600,0 500,0')
  expect([undoSteps(), reported]).toEqual([4, []])
})

test('a click picks a lane, then a stripe; what is selected can be changed and deleted', async () => {
  await drawStraight()
  kavri.transactor.changeAttributeSelectedShapes({ attributeName: 'DividerType', value: DividerType.painted })
  // Two lanes of 144 inches with a painted divider of 72 between them, centred on the axis: 144 +
  // 72 + 144 = 360, hence 180 and -180 at the edges.
  expect(borders()).toEqual([180, 36, -36, -180])
  // Pixel 257 is 107.5 inches up, inside the upper lane, which reaches from 36 to 180.
  await click([400, 257])
  expect(street().getPropertyUI()).toBe('LanePropertyUI')
  kavri.transactor.changeAttributeSelectedShapes({ attributeName: 'SelectedRegionWidth', value: 244 })
  // The lane gets exactly 244 inches, from -14 to 230. The others keep their widths, and the total
  // of 460 is centred again, so every border moves.
  expect(borders()).toEqual([230, -14, -86, -230])
  await click([400, 300 + 230 / 2.5])
  expect(street().getPropertyUI()).toBe('StripePropertyUI')
  kavri.transactor.selectedShapesDelete()
  // Deleting an edge stripe makes its pattern invisible but keeps the stripe in the list, so the
  // lane beside it still has its border.
  expect(street().getStripes().at(-1)!.primary.patterns[0].pattern).toBe('invisible')
  await click([400, 257])
  kavri.transactor.selectedShapesDelete()
  expect(street().getLaneCount()).toBe(1)
})

test('half of a stripe is erased, and the street is split: stored and loaded, all looks the same', async () => {
  await drawStraight()
  EditorState.executeCommand('draw_stripeEraser')
  // Covers -500 to 0 of a street that runs from -500 to 500, so the invisible pattern starts at 0
  // and the dashes resume at 0.5.
  await drag([
    [200, 300],
    [400, 300],
  ])
  expect(
    street()
      .getStripes()[1]
      .primary.patterns.map(({ pattern, startPct }) => [pattern, startPct]),
  ).toEqual([
    ['invisible', 0],
    ['singledash', expect.closeTo(0.5)],
  ])
  // The point lies 20 inches off the axis, and the cut falls at x = 100 on it. The second part
  // begins one inch further on.
  kavri.transactor.selectedStreetSplit(new GeomPoint(100, 20))
  expect(streets().map(pathOf)).toEqual(['-500,0 100,0', '101,0 500,0'])
  expect([undoSteps(), reported]).toEqual([3, []])
  const stored = storedText()
  kavri.diagramManager.diagramLoad(stored)
  expect(storedText()).toBe(stored)
})

test('a name that was just typed can be dragged', async () => {
  await drawStraight()
  kavri.transactor.selectedShapesUpdateText('Main Street')
  await dragHandle(HandleBehavior.streetName, [80, -40])
  expect(['txtPosnAxisPct', 'txtPosnAxisNorm'].map((key) => street().getMetadata(key))).toEqual([
    expect.closeTo(0.5, 1),
    expect.closeTo(172, -1),
  ])
  expect([axis(), undoSteps()]).toEqual(['-500,0 500,0', 3])
})

test('a name stays in the middle of its lane when others are added and removed, unless it was placed', async () => {
  await drawStraight()
  kavri.transactor.selectedShapesUpdateText('Main Street')
  const place = () => street().getMetadata('txtPosnAxisNorm')
  const addLane = () => {
    const { diagramManager, transactor } = kavri
    // Selects the street as a whole, so that the lane count applies to it whatever was selected
    // before.
    diagramManager.shapesSelect([street().getId()])
    transactor.changeAttributeSelectedShapes({
      attributeName: 'LaneCount',
      value: street().getLaneCount() + 1,
    })
  }
  const before = place()
  addLane()
  // With two lanes of 144 the middle of the upper one is at 72. With three, the top lane spans 72
  // to 216 and its middle is at 144.
  expect([before, place()]).toEqual([72, 144])
  kavri.transactor.transactionUndo()
  expect(place()).toBe(72)
  await dragHandle(HandleBehavior.streetName, [0, 20])
  const placed = place()
  addLane()
  // The drag takes the name 50 inches down from 72 to about 22. From then on an added lane must
  // not move it at all.
  expect([placed, place()]).toEqual([expect.closeTo(22, -1), placed])
})

test('a crosswalk follows a street that is bent, in the same undo step', async () => {
  await drawStraight()
  await draw('crosswalk', [450, 260], [450, 340])
  const middle = () => agentOf(kavri.diagramManager.findShapesByAgentName('crosswalk')[0]).getCenter().y
  // Selects the street again, at a spot away from the crosswalk that was just drawn.
  await click([250, 280])
  await dragHandle(HandleBehavior.arcCurve, [0, -30])
  // The top of the arc rises 75 inches, but the crosswalk stands at x = 125, off the middle, where
  // the arc is about 70 high.
  expect([middle(), undoSteps()]).toEqual([expect.closeTo(70, -1), 3])
  kavri.transactor.transactionUndo()
  expect(middle()).toBeCloseTo(0)
})

/**
 * One unit is 12 inches in the drawn street, so the radius of 45 becomes 540 and the arms meet the
 * ring at -540 on the left and 540 at the top.
 */
const RING = 'M45,0 A45,45 0 0 1 -45,0 A45,45 0 0 1 45,0 Z | lanes 1'
const BLOCK = 'M-45,30 L45,30 L45,-30 L-45,-30 L-45,30 Z'
const ARMS = ['M-80,0 L-45,0', 'M0,60 L0,45']

// The ring's handle is at its left end, and the right end at 540 stays put. Dragged 140 inches
// inwards, the ring spans -400 to 540, with radius 470 and centre 70. The upper arm at x = 0 then
// meets it at the root of 470² - 70², about 465. Dragged 650 inches, the ring begins at 110 and no
// longer crosses x = 0, so that arm keeps its end at 540.
test.each<[string, string, At, string[], string[]]>([
  ['smaller, takes its arms along', RING, [56, 0], ARMS, ['-960,0 -400,0', '0,720 0,465']],
  ['larger, too', RING, [-40, 0], ARMS, ['-960,0 -640,0', '0,720 0,588']],
  ['out of the reach of one, leaves that', RING, [260, 0], ARMS, ['-960,0 110,0', '0,720 0,540']],
  [
    'by a corner, leaves the street that went on from there',
    BLOCK,
    [-80, 144],
    ['M80,30 L45,30', 'M80,-10 L45,-10'],
    ['960,360 540,360', '960,-120 407,-120'],
  ],
])('a loop that is dragged %s', async (_, loop, by, arms, expected) => {
  const [ring, ...others] = drawStreets(loop, ...arms)
  const [before, steps] = [storedText(), undoSteps()]
  kavri.diagramManager.shapeSelectById(ring.getId())
  await dragHandle(HandleBehavior.endPointDrag, by)
  expect([others.map(pathOf), undoSteps()]).toEqual([expected, steps + 1])
  kavri.transactor.transactionUndo()
  expect(storedText()).toBe(before)
})

test('a crosswalk on the arm of a ring keeps its distance from it when the ring is dragged smaller', async () => {
  drawStreets(RING, ...ARMS)
  await draw('crosswalk', [110, 260], [130, 340])
  const before = storedText()
  const middle = () => agentOf(kavri.diagramManager.findShapesByAgentName('crosswalk')[0]).getCenter().x
  expect(middle()).toBeCloseTo(-700)
  // Pixel (553, 147) is 382.5 inches right and up, about 541 from the centre and so on the ring,
  // clear of both arms.
  await click([553, 147])
  await dragHandle(HandleBehavior.endPointDrag, [56, 0])
  // The crosswalk was 160 inches from the ring, at -700 against -540. It is 160 from it again, at
  // -560 against -400.
  expect([pathOf(streets()[1]), middle()]).toEqual(['-960,0 -400,0', expect.closeTo(-560, 0)])
  kavri.transactor.transactionUndo()
  expect(storedText()).toBe(before)
})

test('the name of a ring is dragged alone', async () => {
  const [ring, arm] = drawStreets(RING, ...ARMS)
  arm.setProfile('line')
  kavri.diagramManager.shapeSelectById(ring.getId())
  kavri.transactor.selectedShapesUpdateText('Circle')
  const before = arm.node.outerHTML
  const steps = undoSteps()
  await dragHandle(HandleBehavior.streetName, [20, 10])
  // Compares the whole markup of the arm, so any change to how it is drawn would show, not just a
  // moved axis.
  expect([streets()[1].node.outerHTML, undoSteps()]).toEqual([before, steps + 1])
})

test.each([
  ['flat', 0],
  ['steep', 60],
])('a click beside a selected road, on its slip road, selects that: %s', async (_, degrees) => {
  await drawStraight()
  const main = street()
  const slip = agentOf<Street>(main.clone())
  slip.setMetadata(kvrMeta.key, 0)
  slip.offset(0, -288)
  for (const one of [main, slip]) one.rotate(degrees, new GeomPoint(0, 0))
  kavri.transactor.shapeAddOrdered(slip.node)
  kavri.diagramManager.shapesSelect([main.getId()])
  // The slip road's axis is 288 inches below the main one, so the two meet at -144. This point is
  // 12 inches past that edge, on the slip road.
  const beside = new GeomPoint(0, -156)
  beside.rotateDeg(degrees, new GeomPoint(0, 0))
  // The y term is subtracted because pixels count downwards while the drawing counts upwards.
  await click([400 + beside.x / 2.5, 300 - beside.y / 2.5])
  expect(kavri.diagramManager.idsSelectedShapes).toEqual([slip.getId()])
})

test('a drag of a handle that ends where it began leaves the pavement in sight', async () => {
  await drawStraight()
  await drag([
    [400, 300],
    [400, 250],
    [400, 300],
  ])
  // The pointer goes 50 pixels away and returns, so there is a drag without a change of place. The
  // opacity attribute has to be gone, not merely set to another value.
  expect(document.querySelector('[kvr-agent=streetSurface] path')!.getAttribute('opacity')).toBeNull()
})

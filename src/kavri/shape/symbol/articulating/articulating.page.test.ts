/*
 * Runs articulated symbols through the same calls as the editor, in a real page, and checks where
 * their parts are then drawn. Each test opens an empty drawing, places symbols from text, changes
 * them through the transactor, handle drags or direct calls, and compares measured edges, getters
 * or the stored text. Transactor calls work on the current selection, which the tests also read
 * back through `selected()`, so the order of placing and selecting matters. Undo is mostly checked
 * by comparing whole stored texts, which shows up any leftover of a step.
 */
import type { AttributeName } from '../../attributes'
import '../../allShapes'
import { beforeEach, describe, expect, test } from 'vitest'
import { openTestDrawing, select, steps, storedText } from '../../../diagram/drawing.testing'
import { kavri } from '../../../kavri'
import { Topic } from '../../../tenum'
import { subscribe } from '../../../topic'
import { GeomPoint } from '../../../utility/GeomPoint'
import { GeomSize } from '../../../utility/GeomSize'
import { Matrix } from '../../../utility/Matrix'
import { serializeSvg } from '../../../utility/UtilitySvg'
import { agentOf, shapesIn } from '../../agents'
import { createCircle, createEllipse, createRectangle } from '../../basic/closed/create'
import { asLabelled, asShownByView } from '../../roles'
import { createWrapper } from '../cluster/create'
import { addLinear, guardrail } from '../linear/samples.testing'
import { CAR, CAR_ASPECTS, multiPart, part, placeSymbol, SIGNAL, singlePart, TRUCK } from '../samples.testing'
import type { Articulating } from '.'

// The evidence list sits on the shared `kavri` object, not in the drawing, so opening a new
// drawing would not clear it. Without the reset, a list set by one test would still count in the
// next.
beforeEach(() => {
  openTestDrawing()
  kavri.availableEvidence = undefined
})

/** In some aspects a vehicle has a single part. */
const selected = () => agentOf<Articulating>(kavri.diagramManager.getSelectedShapes()[0])
const inLayer = () => shapesIn(kavri.diagramManager.getActiveLayer()!)
const set = (attributeName: AttributeName, value: unknown) =>
  kavri.transactor.changeAttributeSelectedShapes({ attributeName, value: value as never })
/**
 * A handle's name is what follows the first "-h" in its id, so an id ending in "-h102" gives "102"
 * and one ending in "-h-grid-2" gives "-grid-2".
 */
const handleNames = (symbol: Articulating) =>
  symbol.getDragHandleDefs().map(({ idHandle }) => idHandle!.split('-h')[1])

/**
 * Looks the handle up afresh on each call, since an earlier drag may have moved it. dx and dy are
 * distances from where the handle is now. An unknown name makes indexOf return -1, and the handle
 * is then undefined. Snapping is off by default, so that results follow exactly from the distances
 * given.
 */
function dragHandle(symbol: Articulating, name: string, dx: number, dy: number, suppressHandleSnap = true) {
  const handle = symbol.getDragHandleDefs()[handleNames(symbol).indexOf(name)]
  symbol.dragHandle(symbol.getPosition(), handle, dx, dy, { suppressHandleSnap })
}

/** Where the page draws the element: left, bottom, right and top, in whole inches. */
function seen(element: Element): number[] {
  const { left, right, top, bottom } = element.getBoundingClientRect()
  // Client rectangles are in screen pixels with y growing downwards. The inverse of the viewport's
  // screen matrix takes them back to drawing units, where y grows upwards, which is why the lower
  // left corner goes first.
  const toLayer = Matrix.from(kavri.diagramManager.viewport.getScreenCTM()!).inverse()
  const corners = [toLayer.apply({ x: left, y: bottom }), toLayer.apply({ x: right, y: top })]
  // Math.round can give -0, which toEqual tells apart from 0; adding 0 turns it into plain 0.
  return corners.flatMap(({ x, y }) => [x, y]).map((value) => Math.round(value) + 0)
}
const trailer = () => seen(document.querySelector('#kvr-diagram [kvr-key="2"] path')!)

describe('groups', () => {
  // Leaves three labelled shapes of different kinds and sizes selected, so that mixing them up
  // would show in the measured edges.
  function addThree(): void {
    const at = (x: number) => new GeomPoint(x, 0)
    const cores = [createRectangle(at(0), 80, 30), createEllipse(at(200), 20, 60), createCircle(at(300), 40)]
    for (const shape of select(...cores.map(createWrapper))) asLabelled(shape)?.setTextContent('A')
  }
  // Keeps just the elements directly inside a cluster, so that a rectangle drawn for some other
  // purpose does not count as one of the three shapes.
  const drawn = () =>
    Array.from(document.querySelectorAll('#kvr-layer-base :is(rect, ellipse, circle)'))
      .filter((element) => element.parentElement?.getAttribute('kvr-agent') === 'cluster')
      .map(seen)

  test('grouped, turned and ungrouped, shapes are where they were seen; each is one step', () => {
    addThree()
    const [before, count] = [storedText(), steps()]
    kavri.transactor.selectedShapesGroup()
    expect([inLayer().length, selected().getCustomMenuItems()]).toMatchObject([1, [{ id: 'showOutline' }]])
    kavri.transactor.selectedShapesRotate(90)
    // Measured while the shapes are still in the turned group. Ungrouping has to hand the group's
    // turn to each piece, hence a rotation of 90 for all three without any visible move.
    const turned = drawn()
    kavri.transactor.selectedShapeUngroup()
    expect(drawn()).toEqual(turned)
    expect(inLayer().map((shape) => agentOf(shape).getRotation())).toEqual([90, 90, 90])
    expect(steps()).toBe(count + 3)
    // Grouping, turning and ungrouping make one step each, so three undos must give back the very
    // text stored before.
    for (let i = 0; i < 3; i++) kavri.transactor.transactionUndo()
    expect(storedText()).toBe(before)
  })

  test.each(['horizontal', 'vertical'] as const)(
    'after a %s flip, labels read as after a flip of their own',
    (kind) => {
      addThree()
      for (const shape of inLayer()) agentOf(shape).rotate(20)
      kavri.transactor.selectedShapesGroup()
      kavri.transactor.selectedShapesFlip(kind)
      set('TextContent', 'Debris')
      kavri.transactor.selectedShapeUngroup()
      // Mirroring a turn of 20 degrees gives -20, which reads as 340. Only the first three shapes
      // are compared, because the group's own label "Debris" comes out as a fourth.
      expect(
        inLayer()
          .slice(0, 3)
          .map((shape) => agentOf(shape).getRotation()),
      ).toEqual([340, 340, 340])
      expect(inLayer().map((shape) => asLabelled(shape)?.getTextContent())).toEqual(['A', 'A', 'A', 'Debris'])
    },
  )

  test('views show a group as a whole, and its pieces afterwards', () => {
    addThree()
    // The shapes get views [0, 1], [0, 2] and [0, 3]. The group merges them into the single list
    // [0, 1, 2, 3], and a piece taken out later keeps that list, not its own earlier one.
    for (const [i, shape] of inLayer().entries()) asShownByView(shape)?.setVisibility([0, i + 1])
    kavri.transactor.selectedShapesGroup()
    expect(selected().node.querySelectorAll('view')).toHaveLength(1)
    kavri.transactor.selectedShapeUngroup()
    expect(asShownByView(inLayer()[0])?.getVisibility()).toEqual([0, 1, 2, 3])
  })

  test('the lines of a symbol are as thick after an enlarged group is taken apart', () => {
    placeSymbol(singlePart({ attributes: 'stroke-width="2"' }))
    kavri.transactor.selectedShapesGroup()
    selected().box.scaleUniform(3, -1)
    kavri.transactor.selectedShapeUngroup()
    const line = inLayer()[0].querySelector('rect')!
    // The ratio of the two matrices is the scale from the line's own units to the drawing's.
    // Multiplying the stroke width by it gives the visible thickness, 2 * 3 = 6, however the
    // enlargement is split between width and scale.
    const scale = line.getScreenCTM()!.a / kavri.diagramManager.viewport.getScreenCTM()!.a
    expect(Number.parseFloat(getComputedStyle(line).strokeWidth) * scale).toBeCloseTo(6)
  })

  test('a vehicle comes out of a turned and enlarged group with its table as it was seen', () => {
    placeSymbol(CAR).setData([{ name: 'Make', value: 'Ford', show: true }])
    placeSymbol(TRUCK, 300)
    kavri.diagramManager.shapesSelectAll()
    kavri.transactor.selectedShapesGroup()
    selected().box.scaleUniform(2, -1)
    kavri.transactor.selectedShapesRotate(90)
    const look = () =>
      ['[kvr-role=visibleCore]', 'text', '[kvr-key="2"] path'].map((part) =>
        seen(document.querySelector(`#kvr-diagram ${part}`)!),
      )
    const before = look()
    kavri.transactor.selectedShapeUngroup()
    // A precision of -1 lets each edge differ by less than 5 units, half of 10.
    expect(look()).toEqual(before.map((edges) => edges.map((edge) => expect.closeTo(edge, -1))))
  })
})

describe('joints', () => {
  test('a trailer swings about the kingpin, also in a flipped truck', () => {
    const truck = placeSymbol(TRUCK)
    // The boxes fit a kingpin at (0, 0) with a trailer 48 long and 30 wide that reaches 6 beyond
    // it. The handle goes from (-36, 0) to (0, -36), so the trailer hangs down from y 6 to -42. In
    // the flipped truck, (36, 36) more takes the handle to (36, 0), and the trailer lies from x -6
    // to 42.
    dragHandle(truck, '102', 36, -36)
    expect(trailer()).toEqual([-15, -42, 15, 6])
    truck.flip('horizontal')
    dragHandle(truck, '102', 36, 36)
    expect(trailer()).toEqual([-6, -15, 42, 15])
  })

  test('the line to the table of data begins on the trailer, wherever that has swung', () => {
    // The parts reach from x -82 to 42, with the middle at -20, which lies on the trailer.
    // Dragging the handle from (-76, 0) to (0, -76) is a quarter turn about the pin, and it takes
    // the start of the line from (-20, 0) to (0, -20).
    const trailer = part(2, -82, 6, 'nparentKey="1" sptPin="0,0" sptHandle="-76,0"', 30)
    const truck = placeSymbol(multiPart({ width: 124, height: 40, parts: part(1, -4, 42) + trailer }))
    truck.refreshCoreRect(truck.content.getBoundingRect())
    truck.setData([{ name: 'Make', value: 'Norland', show: true }])
    const start = () =>
      ['x1', 'y1'].map((name) => Math.round(Number(truck.dataCallout!.core.getAttribute(name))) + 0)
    expect(start()).toEqual([-20, 0])
    dragHandle(truck, '102', 76, -76)
    expect(start()).toEqual([0, -20])
  })

  test('it stretches only when that is unlocked', () => {
    const truck = placeSymbol(TRUCK)
    dragHandle(truck, '102', -12, 0)
    expect(trailer()).toEqual([-54, -15, 6, 15])
    kavri.transactor.selectedShapeToggleStretchHandles()
    // The pull runs along the trailer's axis, so it could change the length but not the angle.
    // With stretching switched off by the toggle, the box must therefore stay exactly as the first
    // drag left it.
    dragHandle(truck, '102', -30, 0)
    expect(trailer()).toEqual([-54, -15, 6, 15])
  })

  test('a linear part is never scaled: its axis follows the handle', () => {
    const rail = addLinear(guardrail())
    rail.setAttribute('kvr-role', 'core')
    // The rail is only needed as text inside the arm below, so it is taken out of the drawing;
    // otherwise it would stay there as a shape of its own.
    rail.remove()
    const arm = `<g kvr-agent="articulatingNode" kvr-key="2">
      <metadata nversion="2" nparentKey="1" sptPin="0,0" sptHandle="100,0"/>${serializeSvg(rail)}</g>`
    const symbol = placeSymbol(
      multiPart({ metadata: 'sstretchLimits="unlocked"', parts: part(1, -9, 0) + arm }),
    )
    // The handle goes from (100, 0) to (0, 150). The expected matrix is a pure quarter turn
    // without any scale, so the growth from 100 to 150 has to be in the path itself.
    dragHandle(symbol, '102', -100, 150)
    const { node } = symbol.content.getPart(2)!
    expect([node.getAttribute('transform'), seen(node.querySelector('path[kvr-role=core]')!)]).toEqual([
      'matrix(0,1,-1,0,0,0)',
      [0, 0, 0, 150],
    ])
  })

  const joint = (parent: number) => `nparentKey="${parent}" sptPin="0,0" sptHandle="10,0"`
  // Parts 5 and 2 hang from part 1, part 3 from 2 and part 4 from 3. The parts are listed in
  // drawing order, not by key, and each has its own width, so the width of the symbol tells which
  // ones are left.
  const TRAIN = multiPart({
    metadata: 'bcanSelectComponents="true"',
    parts:
      part(1, 0, 50) +
      part(5, 0, 60, joint(1)) +
      part(2, 0, 70, joint(1)) +
      part(3, 0, 80, joint(2)) +
      part(4, 0, 90, joint(3)),
  })
  const keys = () =>
    selected()
      .content.getParts()
      .map((part) => part.getKey())
  // Imitates the mouse-up on a part of the symbol, which selects that part within the already
  // selected symbol.
  function click(key: number): void {
    const target = selected().node.querySelector(`[kvr-key="${key}"] path`)
    kavri.diagramManager.shapeNotifyMouseUp({ target }, selected().getId())
  }

  test('a selected part is arranged and deleted with what hangs from it; a root stays', () => {
    placeSymbol(TRAIN)
    click(2)
    // Part 2 takes 3 and 4 along, and the three keep their order among themselves. Once they are
    // at the back, sending them there again changes nothing.
    kavri.transactor.selectedShapesSendToBack()
    expect(keys()).toEqual([2, 3, 4, 1, 5])
    kavri.transactor.selectedShapesSendToBack()
    expect(keys()).toEqual([2, 3, 4, 1, 5])
    kavri.transactor.selectedShapesDelete()
    // With 2, 3 and 4 gone, the box shrinks to the widest part left, number 5, which is 60 wide.
    // The undo brings back the parts and also the selection of part 2.
    expect([keys(), selected().getWidth()]).toEqual([[1, 5], 60])
    kavri.transactor.transactionUndo()
    expect([keys().length, selected().getState()]).toEqual([5, { selectedComponentKey: 2 }])
    // Part 1 has no parent, so deleting it is refused and all five parts stay. While it is
    // selected the symbol cannot be ungrouped; after the second click, ungrouping gives one shape
    // for each of the five parts.
    click(1)
    kavri.transactor.selectedShapesDelete()
    expect([keys().length, selected().canUngroup(), selected().getCustomMenuItems()]).toEqual([5, false, []])
    click(1)
    kavri.transactor.selectedShapeUngroup()
    expect(inLayer()).toHaveLength(5)
  })
})

describe('handles and drags', () => {
  // The two sizes lie on either side of the limit below which only the rotation handle is offered.
  // Above it come the joint handle 102 and the eight handles of the box.
  test.each([
    [19, ['rot']],
    [21, ['102', 'rot', 'lt', 'lb', 'rb', 'rt', 'ml', 'mb', 'mr', 'mt']],
  ])('a truck %d pixels wide has %j', (pixels, expected) => {
    const truck = placeSymbol(TRUCK)
    truck.setHeight(pixels)
    expect(handleNames(truck)).toEqual(expected)
  })

  test('the outline runs round the box', () => {
    // The 10 by 4 box is centred on (5, 2), so its corners run from (0, 0) to (10, 4). The path
    // starts at the upper left, goes down first and returns to its start.
    const marks = placeSymbol(multiPart({ width: 10, height: 4 }), 5, 2).getSelectionMarksShape()
    expect(marks.getAttribute('d')).toBe('M0,4 L0,0 L10,0 L10,4 L0,4')
  })

  // Makes one drag with several moves. Each pair is the total distance since the drag began, not
  // since the last move, so the start position is read once. The element that was hit has to be
  // announced first, since it decides what moves.
  function drag(symbol: Articulating, hit: string, ...totals: [number, number][]): void {
    symbol.notifyDragStart(symbol.getClickTarget(symbol.node.querySelector(hit)!, new GeomPoint(0, 0)))
    const start = symbol.getPosition()
    for (const total of totals)
      symbol.dragShape(new GeomSize(0, 0), new GeomSize(...total), start, false, { isAlone: true })
  }
  const arm = ({ projection }: Articulating) =>
    `${projection!.getProjectionPinPt()} ${projection!.getProjectionHandlePt()}`

  test('a shake of under 2 pixels moves nothing, and is not lost afterwards', () => {
    const car = placeSymbol(CAR)
    // (1, 1.5) is about 1.8 long and moves nothing. In the next drag (2, 1) is about 2.2 long, and
    // the car then moves by the whole (2, 1), not just by what exceeds the limit.
    drag(car, 'path', [1, 1.5])
    expect(car.getBodyCenter().toString()).toBe('0,0')
    drag(car, 'path', [1, 1.5], [2, 1])
    expect(car.getBodyCenter().toString()).toBe('2,1')
  })

  test("the end of a signal's arm stays while the body is dragged or resized", () => {
    const signal = placeSymbol(SIGNAL)
    // The arm's pin starts at (20, 0) on the body and its end at (100, 0). Moving the body by (77,
    // 60) would put the pin at x 97, but it snaps to 100, so that the arm is upright. A drag by
    // the line instead moves body and arm together.
    drag(signal, 'path', [30, 30], [77, 60])
    expect(arm(signal)).toBe('100,60 100,0')
    drag(signal, 'line', [10, 10])
    expect(arm(signal)).toBe('110,70 110,10')
    signal.setWidth(80)
    expect(arm(signal)).toBe('150,70 110,10')
    // Snapping is on here: 110 + 38 gives 148, which becomes 150, straight below the pin.
    dragHandle(signal, '103', 38, 0, false)
    expect([arm(signal), signal.canUngroup()]).toEqual(['150,70 150,10', false])
  })

  test('turned, only the arm turns', () => {
    const signal = placeSymbol(SIGNAL)
    signal.rotate(90)
    // The arm makes a quarter turn about its middle, (60, 0), so its ends go from (20, 0) and
    // (100, 0) to (60, -40) and (60, 40). The body keeps its rotation of 0 and is merely carried
    // along, with its centre still 20 to the left of the pin.
    expect([arm(signal), signal.getRotation(), signal.getBodyCenter().toString()]).toEqual([
      '60,-40 60,40',
      0,
      '40,-40',
    ])
  })
})

test('a white label turns black outside the symbol, and white again inside', () => {
  const symbol = placeSymbol(multiPart({ metadata: 'ntxtPosition="4" stxtRectangle="-40,10,40,-10"' }))
  symbol.setTextContent('A')
  symbol.setTextColor('#ffffff')
  // Gives the text colour, whether the label is above y 30, and whether a rectangle is drawn with
  // it. The three have to change together: outside, a white label turns black and gets a
  // rectangle, and inside both are taken back.
  const look = () => [
    symbol.getTextColor(),
    seen(symbol.getTextChild()!)[1] > 30,
    !!symbol.getTextChild()!.querySelector('rect'),
  ]
  symbol.setTextPosition(0)
  expect(look()).toEqual(['#000000', true, true])
  symbol.setTextPosition(4)
  expect(look()).toEqual(['#FFFFFF', false, false])
})

describe('vehicle data', () => {
  // Texts come in document order, which is by column: all names first, then all values.
  const table = () =>
    Array.from(selected().node.querySelectorAll('[kvr-role=outerText] text'), (text) => text.textContent)
  const leader = () => seen(selected().node.querySelector('[kvr-role=visibleCore]')!)
  const row = (name: string, value: string) => ({ name, value, show: true })

  test('the first rows show a table one width above the centre, and paint the vehicle', () => {
    const car = placeSymbol(CAR)
    expect([car.getData().length, storedText()]).toEqual([5, expect.not.stringContaining('<data')])
    // Covers several rules at once: "MAKE" is shown as "Make", markup in a value stays plain text,
    // a row with an empty value is left out, and a colour paints the car even when its row is not
    // shown. The leader is 70 long, the width of the car.
    set('Data', [row('MAKE', '<b>Ford</b>'), row('Year', ''), { name: 'COLOR', value: 'blue' }])
    expect([table(), leader(), car.getFillColor()]).toEqual([
      ['Make', '<b>Ford</b>'],
      [0, 0, 0, 70],
      '#0000FF',
    ])
    // Only the first rows paint the vehicle. The table now says red, but the fill stays blue.
    set('Data', [row('Color', 'red')])
    set('VIN', '123')
    set('ShowVIN', true)
    expect([table(), car.getFillColor()]).toEqual([['Color', 'VIN', 'red', '123'], '#0000FF'])
  })

  test('the table is moved and turned by itself, points at the centre, and forgets its place when hidden', () => {
    const car = placeSymbol(CAR)
    car.setData([row('Make', 'Ford')])
    // The table starts at (0, 70), so this takes it to (100, 100). The leader still begins at the
    // car's centre.
    dragHandle(car, '-grid-2', 100, 30)
    const [, { ptUser }] = car.getDragHandleDefs()
    // Brings the turning handle to x 100, level with the table's own x, which turns the table by
    // 90 degrees and leaves the car at 0.
    dragHandle(car, '-grid-1', 100 - ptUser!.x, 50)
    expect([car.dataCallout?.getRotation(), car.getRotation(), leader()]).toEqual([90, 0, [0, 0, 100, 100]])
    const [left, bottom, right, top] = seen(car.node.querySelector('[kvr-role=calloutRect]')!)
    for (const [x, y] of Array.from(car.node.querySelectorAll('text'), seen)) {
      expect([x >= left, x < right, y >= bottom, y < top]).toEqual([true, true, true, true])
    }
    // The car grows from 180 to 200 with its left end fixed, so its centre moves to x 10. The
    // table stays at (100, 100), and only the start of the leader follows.
    car.setWidth(200)
    expect(leader()).toEqual([10, 0, 100, 100])
    // Hiding the table drops its place, so when shown again it stands 70 above the new centre.
    car.setShowVehicleData(false)
    car.setShowVehicleData(true)
    expect(leader()).toEqual([10, 0, 10, 70])
  })

  test('a label takes the place of the data text in one step', () => {
    placeSymbol(CAR).setData([row('Make', 'Ford'), row('Model', 'F150')])
    set('ShowVehicleDataText', true)
    const label = () => [selected().getTextContent(), selected().getShowVehicleDataText()]
    // Typing a label sets the text and switches the data text off. Both belong to one step, so a
    // single undo restores "Ford F150" together with the switch.
    kavri.transactor.selectedShapesUpdateText('Unit 1')
    expect(label()).toEqual(['Unit 1', false])
    kavri.transactor.transactionUndo()
    expect(label()).toEqual(['Ford F150', true])
  })

  test('a table whose text gets another size finds its place at once, not with the next edit', () => {
    const car = placeSymbol(CAR)
    car.setData([row('Make', 'Ford'), row('Color', 'red')])
    kavri.diagramManager.shapesSelect([car.getId()])
    set('VehicleDataTextSize', 60)
    // If the table were placed only by a later refresh, the text stored here would differ from the
    // one after an edit and its undo, or after the explicit refresh below.
    const stored = storedText()
    kavri.transactor.selectedShapesOffset(100, 50)
    kavri.transactor.transactionUndo()
    expect(storedText()).toBe(stored)
    selected().refreshNonCoreElements()
    expect(storedText()).toBe(stored)
  })

  test('a label that the data text has covered comes back with it gone, in each of several vehicles', () => {
    // A line break, quotes, an ampersand and an empty label all have to survive being stored and
    // read back.
    const labels = ['Unit 1\n"A & B"', 'Unit 2', '']
    const cars = labels.map((label, i) => {
      const car = placeSymbol(CAR)
      car.setData([row('Make', `Ford ${i}`)])
      car.setTextContent(label)
      return car.node
    })
    const shown = () => inLayer().map((shape) => agentOf<Articulating>(shape).getTextContent())
    kavri.diagramManager.shapesSelect([cars[0].id])
    set('ShowVehicleDataText', true)
    kavri.diagramManager.shapesSelect(cars.map(({ id }) => id))
    // The first car already shows its data text and now gets the same setting again. Its kept
    // label must not be overwritten by "Ford 0", the text it shows at this moment.
    set('ShowVehicleDataText', true)
    expect(shown()).toEqual(['Ford 0', 'Ford 1', 'Ford 2'])
    // Loads the drawing from its own stored text, so the covered labels must be part of that text.
    // The shapes are looked up again afterwards instead of using the earlier nodes.
    kavri.transactor.templateSelect(storedText(), 0)
    kavri.diagramManager.shapesSelect([inLayer()[0].id])
    set('ShowVehicleDataText', false)
    kavri.diagramManager.shapesSelectAll()
    set('ShowVehicleDataText', false)
    expect(shown()).toEqual(labels)
    // Takes back only the last step, which uncovered the second and third labels; the first was
    // uncovered in a step of its own.
    kavri.transactor.transactionUndo()
    expect(shown()).toEqual([labels[0], 'Ford 1', 'Ford 2'])
    kavri.transactor.transactionRedo()
    expect([shown(), storedText()]).toEqual([labels, expect.not.stringContaining('labelBehindData')])
  })

  test('a dropped vehicle of the case gives a vehicle its name, rows and paint, and a cluster its name', () => {
    const data = encodeURIComponent(JSON.stringify([row('Color', 'red')]))
    const [car, cluster] = [CAR, singlePart({})].map((text) => placeSymbol(text))
    car.setData([row('Color', 'blue')])
    for (const { node } of [car, cluster])
      kavri.transactor.onLabelDropOnShape(node, 'Unit 2', { x: 0, y: 0 }, data)
    expect([car.getFillColor(), car.getTextContent(), cluster.getTextContent()]).toEqual([
      '#FF0000',
      'Unit 2',
      'Unit 2',
    ])
    // The name of the vehicle appears as an extra row called "Label" after its own rows. The
    // cluster took the name too, but gives no entry in the vehicle data or the manifest.
    const [color, label] = [row('Color', 'red'), { name: 'Label', value: 'Unit 2' }]
    expect(kavri.diagramManager.getVehicleData()).toMatchObject([{ data: [color, label] }])
    expect(JSON.parse(kavri.diagramManager.getManifest())).toMatchObject([{ source: 'Car', rotation: 0 }])
  })
})

/**
 * Ties three items to the selection, of which 12 is not in the list and is dropped. The label
 * follows the order in which items were tied, not that of the list, hence "B2,A1". The list has to
 * be set before the attribute for this to work.
 */
function tieEvidence(): void {
  kavri.availableEvidence = [
    { id: 7, code: 'A1' },
    { id: 9, code: 'B2' },
  ]
  set('EvidenceItemAssocArray', [{ id: 9 }, { id: 12 }, { id: 7 }])
}

describe('evidence', () => {
  test('its label stands at the highest corner, and follows the host', () => {
    const car = placeSymbol(CAR)
    tieEvidence()
    car.setRotation(90)
    // After the quarter turn the car reaches from x -35 to 35 and from y -90 to 90. The label
    // therefore starts at -35 and its lower edge is within 3 of 90.
    const [left, bottom] = seen(car.getTextChild('evidenceText')!)
    expect([car.getEvidenceTextContent(), left, Math.abs(bottom - 90) < 3]).toEqual(['B2,A1', -35, true])
    kavri.availableEvidence = []
    kavri.diagramManager.updateEvidenceAssociations()
    expect(storedText()).not.toMatch(/evidence/)
  })

  test('without a list of the host it stays, also through an undo', () => {
    placeSymbol(CAR)
    tieEvidence()
    // Undefined means that no list is known, unlike the empty list above, which removes all ties.
    // Items 9 and 7 thus stay, while 12 was already dropped when the items were tied.
    kavri.availableEvidence = undefined
    kavri.transactor.selectedShapesOffset(5, 5)
    kavri.transactor.transactionUndo()
    expect(selected().getEvidenceItemAssocArray()).toEqual([{ id: 9 }, { id: 7 }])
    expect(selected().getEvidenceTextContent()).toBe('B2,A1')
  })

  test('a store without external links has none, not even inside a group; the drawing keeps it', () => {
    for (const x of [0, 300, 600]) {
      placeSymbol(CAR, x)
      tieEvidence()
    }
    kavri.diagramManager.shapesSelect(
      inLayer()
        .slice(1)
        .map(({ id }) => id),
    )
    kavri.transactor.selectedShapesGroup()
    const before = storedText()
    // One car is free and two are in the group, so both cases are covered. Leaving out the links
    // affects only the text returned: the drawing still stores all three labels.
    expect(storedText({ excludeExternalLinks: true })).not.toMatch(/evidence|B2/)
    expect([storedText(), before.match(/>B2,A1</g)?.length]).toEqual([before, 3])
  })
})

describe('aspects', () => {
  // The map goes from the id of a shape to the text of the symbol that replaces it. The id is read
  // on each call, from whatever is selected then.
  const show = (text: string) => kavri.transactor.ringNextAllReady(new Map([[selected().getId(), text]]))

  test('a red vehicle goes round its ring and comes back as it was; all is undone and redone', () => {
    const car = placeSymbol(CAR, 100, 50)
    car.box.scaleUniform(1.5, -1)
    car.setRotation(30)
    car.flip('vertical')
    set('Data', [{ name: 'Color', value: 'red', show: true }])
    set('TextContent', 'Unit 1')
    set('Visibility', [0, 3])
    tieEvidence()
    const look = (symbol: Articulating) => [
      symbol.box.getCorners().join(' '),
      symbol.getFillColor(),
      symbol.getTextContent(),
      seen(symbol.getTextChild()!),
      symbol.getData(),
      seen(symbol.dataCallout!.node),
      symbol.getEvidenceTextContent(),
      symbol.getEvidenceItemAssocArray(),
      symbol.getVisibility(),
    ]
    const [before, stored] = [look(car), storedText()]
    // The first aspect is the one the car already shows, so it is put last and the ring closes
    // where it began.
    const [top, ...others] = Object.values(CAR_ASPECTS)
    const fills = [...others, top].map((aspect) => {
      show(aspect)
      expect([inLayer().length, selected().getTextContent(), selected().getEvidenceTextContent()]).toEqual([
        1,
        'Unit 1',
        'B2,A1',
      ])
      return selected().getFillColor()
    })
    // The third aspect is not painted and stays grey, yet the next one is red again, so the colour
    // has to be carried through an aspect that does not show it. Each change of aspect is one
    // step, as the undo and redo loops require.
    expect(fills).toEqual(['#FF0000', '#FF0000', '#808080', '#FF0000', '#FF0000'])
    expect(look(selected())).toEqual(before)
    const after = storedText()
    for (const _ of fills) kavri.transactor.transactionUndo()
    expect(storedText()).toBe(stored)
    for (const _ of fills) kavri.transactor.transactionRedo()
    expect(storedText()).toBe(after)
  })

  test('a label waits behind the data text in all of them, and one typed in between takes its place', () => {
    // Switches the data text on and goes through two aspects. A label given as `typed` is entered
    // after the first, so the second has to take over both the new label and the switched-off data
    // text.
    const goRound = (typed?: string) => {
      set('ShowVehicleDataText', true)
      for (const aspect of [CAR_ASPECTS.Car_Under, CAR_ASPECTS.Car_Side]) {
        show(aspect)
        if (typed && aspect === CAR_ASPECTS.Car_Under) kavri.transactor.selectedShapesUpdateText(typed)
      }
      return [selected().getShowVehicleDataText(), selected().getTextContent()]
    }
    placeSymbol(CAR).setTextContent('Unit 1')
    // Without data the covered text is empty, which must still hide "Unit 1" and not be taken for
    // a missing label. The second round starts from the aspect at which the first ended.
    for (const data of ['', 'Ford']) {
      if (data) set('Data', [{ name: 'Make', value: data, show: true }])
      expect(goRound()).toEqual([true, data])
      set('ShowVehicleDataText', false)
      expect(selected().getTextContent()).toBe('Unit 1')
    }
    expect(goRound('Unit 2')).toEqual([false, 'Unit 2'])
  })

  test('after a half turn the label still stands above', () => {
    placeSymbol(CAR).setTextContent('Unit 1')
    show(CAR_ASPECTS.Car_Side)
    // The new aspect is turned by 180 degrees, so the label needs another position relative to the
    // symbol to remain above it on the page.
    expect([selected().getRotation(), selected().getTextPosition()]).toEqual([180, 2])
    expect(seen(selected().getTextChild()!)[1]).toBeGreaterThan(25)
  })

  test('an undo keeps the place of a label that is still to come', () => {
    placeSymbol(CAR)
    show(CAR_ASPECTS.Car_Side)
    // No label exists yet, so there is no text element to hold the position. Moving and undoing
    // shows that it is kept all the same.
    kavri.transactor.selectedShapesOffset(5, 5)
    kavri.transactor.transactionUndo()
    expect(selected().getTextPosition()).toBe(2)
  })

  test('a narrower single part is scaled to the old length, and its lines stay as thick', () => {
    placeSymbol(singlePart({ width: 100, metadata: 'ssymbolClass="unit"', attributes: 'stroke-width="2"' }))
    show(singlePart({ width: 80, metadata: 'ssymbolClass="unit"' }))
    // The factor is 100 / 80 = 1.25, which brings the length back to 100. The stored line width is
    // divided by it, 2 / 1.25 = 1.6, so that the line is still drawn 2 thick.
    expect([selected().getDimension('width'), selected().getLineWidth()]).toEqual([100, 1.6])
  })

  test('when one would leave the canvas, none changes; nor for a document without a symbol', () => {
    const [near, far] = [0, 190000].map((x) => placeSymbol(CAR_ASPECTS.Car_Front, x).getId())
    const before = storedText()
    // Both shapes are changed in one call. The far one would leave the canvas, and that also holds
    // back the near one, which would have fitted.
    kavri.transactor.ringNextAllReady(new Map([near, far].map((id) => [id, CAR])))
    kavri.transactor.ringNextAllReady(new Map([[near, '<svg/>']]))
    expect(storedText()).toBe(before)
  })
})

describe('stored symbols', () => {
  // The first two sources are stored under another name, while the last two come through as they
  // are, with the case of their letters kept.
  test.each([
    ['Round_Table', 2, 'Round_Table_1'],
    ['Police_2Top', 2, 'Police_Top_Open'],
    ['Tarantula', 3, 'Tarantula'],
    ['tarantula', 2, 'tarantula'],
  ])('"%s" of version %d is called %s', (source, version, name) => {
    const metadata = `nversion="${version}" ssource="${source}"`
    const symbols = [multiPart({ metadata }), singlePart({ metadata })].map((text) => placeSymbol(text))
    expect(symbols.map((symbol) => symbol.getMetadata('source'))).toEqual([name, name])
  })

  test('hold the corners of the box, and no drop target', () => {
    placeSymbol(CAR, 10, 5)
    expect(document.querySelector('.kavriDndTarget')).not.toBeNull()
    // The car is 180 by 70 and centred on (10, 5), so its left end is at x -80 and its corners
    // there are at y 40 and -30, upper one first.
    expect(storedText()).toMatch(/<cachedVertices[^>]*><item nx="-80" ny="40"\/><item nx="-80" ny="-30"\/>/)
    expect(storedText()).not.toContain('dropTarget')
  })

  test('one without a container is reported once, and can still be moved', () => {
    const errors: unknown[] = []
    // Subscribed before the symbol is placed, so that an error raised on reading it is caught. The
    // single 1000 after the move shows that later work does not report it again.
    subscribe(Topic.exceptionOccurred, (_, number) => void errors.push(number))
    const { node } = placeSymbol(CAR.replace('kvr-role="content"', ''))
    kavri.transactor.selectedShapesOffset(10, 0)
    expect([errors, seen(node)]).toEqual([[1000], [-80, -35, 100, 35]])
  })

  test('unreadable joints and rows count as absent', () => {
    // Taken literally, each part would be the other's parent. With the unreadable pin, scales and
    // rotation ignored, both parts end with the plain shift by 7 that places the symbol, and the
    // unreadable rows give an empty list.
    const parts =
      part(1, 0, 50, 'nparentKey="2" sptPin="x" nscale="y"') +
      part(2, 0, 50, 'nparentKey="1" sptPin="0,0" sptHandle="9,0" nscale="-1" nrotation="z"')
    const symbol = placeSymbol(multiPart({ parts, metadata: 'sdata="rows" bshowData="true"' }), 7, 0)
    expect(symbol.content.getParts().map(({ node }) => node.getAttribute('transform'))).toEqual(
      Array(2).fill('matrix(1,0,0,1,7,0)'),
    )
    expect(symbol.getData()).toEqual([])
  })
})

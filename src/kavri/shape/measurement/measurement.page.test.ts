/*
 * Runs the measurement shapes in a real page, because many expectations need the geometry that a
 * browser computes. Each test begins with a new drawing and the measurement layer active, edits
 * through properties, handles or the transactor, and then compares up to three views of the
 * result: what is drawn, what the record says and what would be stored. The history is shared by
 * all shapes of a drawing, so the order of edits within a test decides what an undo takes back.
 */
import '../allShapes'
import { afterEach, beforeEach, describe, expect, test } from 'vitest'
import { openTestDrawing, storedText } from '../../diagram/drawing.testing'
import { kavri } from '../../kavri'
import { agentName, id, Topic } from '../../tenum'
import { publish, subscribe } from '../../topic'
import { GeomPoint } from '../../utility/GeomPoint'
import { Measurement } from '../../utility/Measurement'
import { agentOf } from '../agents'
import type { MeasuredPoints } from '../roles'
import type { DragOptions, ShapeAgent } from '../types'
import { addAngle, addReferencePoints, addStationLine, addXY, change, findNetwork } from './samples.testing'
import { MeasuringTape } from './tape'
import { createMeasuringTapeShape } from './tape/create'
import { XYMeasurement } from './xy'

beforeEach(() => {
  openTestDrawing()
  kavri.diagramManager.setActiveLayer('measurement')
})
// The unit is kept on the class and not in the drawing, so meters set by one test would otherwise
// reach the next.
afterEach(() => Measurement.setCurrentUom('feetAndInches'))

const record = () => kavri.diagramManager.getMeasurementLayer().getMeasurementData()
const texts = ({ node }: ShapeAgent) => Array.from(node.querySelectorAll('text'), (text) => text.textContent)
/**
 * Looks the agent up by id anew. After an undo, an agent held from before may belong to a node
 * that is no longer in the page.
 */
const again = <Agent extends ShapeAgent>(shape: Agent) =>
  agentOf<Agent>(kavri.diagramManager.findById(shape.getId())!)

/** Where the page draws the middle of the part. */
function drawnAt({ node }: ShapeAgent, selector: string): number[] {
  const { x, y, width, height } = node.querySelector<SVGGraphicsElement>(selector)!.getBBox()
  // Rounds to hundredths. Adding 0 turns a negative zero into a plain one, which toEqual would
  // otherwise tell apart. The box is in the part's own coordinates, so a transform on the part
  // itself doesn't count.
  return [x + width / 2, y + height / 2].map((value) => Math.round(value * 100) / 100 + 0)
}

function pointsOf(shape: MeasuredPoints): string[] {
  const points: GeomPoint[] = []
  shape.getMeasurementPoints(points)
  return points.map(String)
}

/**
 * Tests name the place where a handle should end up, while the shape expects the distance moved,
 * so the handle's present position is subtracted. The -h in front of the suffix keeps 1 from also
 * matching a longer number that ends in 1.
 */
function dragHandle(
  shape: ShapeAgent,
  suffix: string,
  to: [number, number],
  options: DragOptions = {},
): void {
  const handle = shape.getDragHandleDefs().find(({ idHandle }) => idHandle?.endsWith(`-h${suffix}`))!
  shape.dragHandle(shape.getPosition(), handle, to[0] - handle.ptUser!.x, to[1] - handle.ptUser!.y, options)
}

const CROSSES = '[kvr-role=markers]'

describe('X-Y measurement and station line', () => {
  const shoe = { markerId: '1', description: 'Shoe', x: 120, y: 60 }

  // A marker whose x is no number is neither drawn nor labelled, yet stays in the stored text.
  // Turning the axes from 90 to 0 takes the cross a quarter turn clockwise, from 120,60 to
  // 60,-120, while the record is relative to the axes and stays equal. Without markers the path of
  // crosses goes, and the four arm labels remain.
  test('the cross of a point turns with the axes, and its record stays', () => {
    const xy = change(addXY(), 'Markers', { markers: [shoe, { markerId: 'bad', x: 'far', y: 0 }] })
    const before = record()
    expect([drawnAt(xy, CROSSES), texts(xy)]).toEqual([
      [120, 60],
      ['Y+', 'Y-', 'X-', 'X+', '1'],
    ])
    change(xy, 'Rotation', 0)
    expect([drawnAt(xy, CROSSES), record()]).toEqual([[60, -120], before])
    expect(storedText()).toContain('sx="far"')
    change(xy, 'Markers', { markers: [] })
    expect([xy.node.querySelector(CROSSES), texts(xy).length, record().xyMeasurements]).toEqual([
      null,
      4,
      [{}],
    ])
  })

  // The distance from 0,0 to 60,180 is the root of 36000, about 189.74, and the direction of that
  // drag is ignored. The other handle, at 2.5,100, lies at about 88.6 degrees, which gives 89
  // without snapping and 90 with it.
  test('the head only stretches its arm; the rotation snaps unless told not to', () => {
    const xy = addXY()
    dragHandle(xy, '1', [60, 180])
    expect([xy.getMetadata('lenZeroHead'), xy.getFrame().rotation]).toEqual([expect.closeTo(189.74, 2), 90])
    dragHandle(xy, 'rot', [2.5, 100], { suppressHandleSnap: true })
    expect(xy.getFrame().rotation).toBe(89)
    dragHandle(xy, 'rot', [2.5, 100])
    expect(xy.getFrame().rotation).toBe(90)
  })

  // The stray point gets in by loading, past the checks of an edit. An edit that keeps it and adds
  // the shoe goes through; the next one, which would add a second stray, leaves the two points as
  // they were. The shape is looked up each time because loading replaces the drawing.
  test('a point that a file has off the canvas blocks no edit, but no edit puts one there', () => {
    change(addXY(), 'Markers', { markers: [shoe] })
    kavri.diagramManager.diagramLoad(storedText().replace('nx="120"', 'nx="500000"'))
    const find = () =>
      agentOf(kavri.diagramManager.findShapesByAgentName(agentName.xyMeasurement)[0], XYMeasurement)
    const [stray] = find().getMarkers().markers
    change(find(), 'Markers', { markers: [stray, shoe] })
    change(find(), 'Markers', { markers: [stray, stray, shoe] })
    expect(pointsOf(find())).toEqual(['500000,60', '120,60'])
  })

  // Station 1350 at an increment of 600 is two increments and 150 inches. At 1200 the same reading
  // lies at 2 * 1200 + 150 = 2550, and 150 inches are the 12 ft 6 in of the formatted station. A
  // negative increment is stored as 0, and then the point stays at 2550.
  test('another increment moves a station so that it reads the same; none leaves it', () => {
    const line = change(addStationLine(), 'StationLength', 600)
    change(line, 'Markers', { markers: [{ markerId: '1', station: 1350, offset: 120 }] })
    expect([drawnAt(line, CROSSES), texts(line)]).toEqual([
      [-120, 1350],
      ['N', 'S', 'W', 'E', '1'],
    ])
    change(line, 'StationLength', 1200)
    expect(drawnAt(line, CROSSES)).toEqual([-120, 2550])
    expect(record().stationLines[0].markers?.[0].formattedStation).toBe('2+12 ft 6 in')
    change(line, 'StationLength', -5)
    expect([line.getStationLength(), pointsOf(line)]).toEqual([0, ['-120,2550']])
  })

  // The subscriptions come first, so that the alignment to the first shape is already heard. The
  // first undo only restores the deleted shape, which the grid no longer followed, so the origin
  // stays; the second takes back the line and returns the grid to 10,10.
  test('the grid follows the newest one, whatever an angle does; undo and loading give it back', () => {
    let origin = ''
    subscribe(Topic.alignGridToShape, (point) => void (origin = String(point)))
    subscribe(Topic.setGridToDiagramZero, () => void (origin = 'none'))
    const first = addXY(10, 10)
    addAngle().notifyAdded()
    expect(origin).toBe('10,10')
    const line = addStationLine('E', 50, 50)
    line.notifyAdded()
    expect([origin, first.getAlignToGrid(), line.getAlignToGrid()]).toEqual(['50,50', false, true])
    kavri.transactor.shapesDelete([first.node])
    kavri.transactor.transactionUndo()
    expect(origin).toBe('50,50')
    kavri.transactor.transactionUndo()
    expect(origin).toBe('10,10')
    kavri.diagramManager.diagramLoad(storedText())
    expect(origin).toBe('10,10')
  })

  test('the grid leaves what it follows only when that is deleted', () => {
    let origin = 'none'
    subscribe(Topic.alignGridToShape, (point) => void (origin = String(point)))
    subscribe(Topic.setGridToDiagramZero, () => void (origin = 'none'))
    // Deletes for good and then reads the origin, so the calls inside an expectation run one after
    // the other and each builds on the drawing that the last one left.
    const originAfter = (...shapes: { node: SVGElement }[]) => {
      kavri.transactor.shapesDelete(shapes.map(({ node }) => node))
      return origin
    }
    const followed = addXY(10, 10)
    const [line, xy, last] = [addStationLine('E', 50, 50), addXY(70, 70), addXY(90, 90)]
    followed.setAlignToGrid(true)
    expect([originAfter(addAngle()), originAfter(last, addAngle())]).toEqual(['10,10', '10,10'])
    // With the followed shape, xy and last gone, the line at 50,50 is the only one left for the
    // grid to follow. Once the line is deleted too, it falls back to the origin of the diagram.
    expect(originAfter(followed, xy)).toBe('50,50')
    kavri.transactor.transactionUndo()
    expect(origin).toBe('10,10')
    kavri.transactor.transactionRedo()
    expect([origin, originAfter(line)]).toEqual(['50,50', 'none'])
  })

  // After the state is cleared no shape is followed, so deleting the first must not make the grid
  // pick the second as a successor.
  test('a grid that counts from the origin of the diagram stays there', () => {
    const [first, second] = [addXY(10, 10), addXY(50, 50)]
    publish(Topic.clearAlignToGridState)
    publish(Topic.setGridToDiagramZero)
    kavri.transactor.shapesDelete([addAngle().node, first.node])
    expect(second.getAlignToGrid()).toBe(false)
  })
})

describe('angle', () => {
  // The right angle shows no figure, which is why the texts start out empty; 44.6 is rounded to 45
  // and then labelled. The last line checks that writing the name leaves the default text size of
  // the drawing unset.
  test('a new one is a right angle that points up; a name goes to its base and into the record', () => {
    const angle = addAngle()
    expect([angle.getRotation(), texts(angle), record().angleMeasurements]).toEqual([90, [], [{ angle: 90 }]])
    change(change(angle, 'Name', 'Skid'), 'AngleMeasurementAngle', 44.6)
    expect([texts(angle), record().angleMeasurements]).toEqual([['Skid', '45°'], [{ id: 'Skid', angle: 45 }]])
    expect(kavri.diagramManager.getDefaultTextSize()).toBeUndefined()
  })

  // The base points up and the leg goes to the right, so the measured angle is 270. Halfway along
  // it is the direction 90 + 135 = 225, down and to the left, hence two negative coordinates. The
  // small arc would have its middle up and to the right.
  test('a leg on the clockwise side makes the large arc', () => {
    const angle = addAngle()
    dragHandle(angle, '3', [100, 0])
    expect([angle.getAngleMeasurementAngle(), texts(angle)]).toEqual([270, ['270°']])
    const arc = angle.node.querySelector<SVGPathElement>('[kvr-role=indicator] [kvr-role=core]')!
    const { x, y } = arc.getPointAtLength(arc.getTotalLength() / 2)
    expect([x, y]).toEqual([expect.closeTo(-15.6, 0), expect.closeTo(-15.6, 0)])
  })
})

describe('network', () => {
  const point = { id: 1, description: '', pt1: 'A', pt2: 'B', distance1: 100, distance2: 100, direction: '1' }
  const MEASURED = '[kvr-role=triangNetMeasPts] path'
  // The network first learns which of its parts was hit and is selected afterwards, as a click
  // would do it.
  const press = (part: Element) => {
    findNetwork().getClickTarget(part, new GeomPoint())
    kavri.diagramManager.shapeSelectById(findNetwork().getId())
  }

  // Circles of radius 100 around 0,0 and 120,0 meet at x = 60 and y = 80 or -80, as 100² - 60² =
  // 80². Moved by 1000, the chosen point is farther away than both radii together, so nothing is
  // drawn, but the measurement stays in the record. Direction 2 takes the lower crossing.
  test('a point vanishes while its circles are apart, and returns', () => {
    const network = change(addReferencePoints([0, 0], [120, 0]), 'Measurements', [point])
    expect(drawnAt(network, MEASURED)).toEqual([60, 80])
    kavri.transactor.selectedShapesOffset(1000, 0)
    expect([
      network.node.querySelector(MEASURED),
      record().triangulationMeasurements.markerPoints.length,
    ]).toEqual([null, 1])
    kavri.transactor.selectedShapesOffset(-1000, 0)
    change(network, 'Measurements', [{ ...point, direction: '2' }])
    expect(drawnAt(network, MEASURED)).toEqual([60, -80])
  })

  // Swapping the names has to swap the distances with them: 120 from B and 240 from A become 240
  // from A and 120 from B. The second half writes the metadata directly, past the ordering of the
  // property, and marks it as version 1, so that the clone must put it in order.
  test('pairs are stored in order, also those of an older file', () => {
    const reversed = { ...point, pt1: 'B', pt2: 'A', distance1: 120, distance2: 240 }
    const ordered = [{ ...point, distance1: 240, distance2: 120 }]
    const network = change(addReferencePoints([0, 0], [200, 0]), 'Measurements', [reversed])
    expect(network.getMeasurements().measurementPts).toEqual(ordered)
    network.setMetadata('triangnetmeaspts', [reversed])
    network.setMetadata('version', 1)
    const older = network.cloneShape()
    network.node.replaceWith(older)
    expect(findNetwork().getMeasurements().measurementPts).toEqual(ordered)
  })

  // B at 500,0 is too far from A for circles of 100, so from the start only the point between A
  // and C is drawn. Deleting B drops its measurement and makes C the new B, still at 120,0, and
  // the measured point stays at 60,80.
  test('deleting takes the clicked point and letters the others anew', () => {
    const network = change(addReferencePoints([0, 0], [500, 0], [120, 0]), 'Measurements', [
      point,
      { ...point, pt2: 'C' },
    ])
    network.getClickTarget(network.node.querySelector('#kvr-ref-pt-2 circle')!, new GeomPoint(500, 0))
    kavri.transactor.selectedShapesDelete()
    expect([texts(network), pointsOf(network), drawnAt(network, '#kvr-ref-pt-2 circle')]).toEqual([
      ['A', 'B', '1'],
      ['60,80'],
      [120, 0],
    ])
    expect(kavri.diagramManager.areShapesSelected()).toBe(false)
    kavri.transactor.transactionUndo()
    expect(texts(again(network))).toEqual(['A', 'B', 'C', '1'])
  })

  test.each([
    ['a measured point is clicked', press],
    ['everything is selected', () => kavri.diagramManager.shapesSelectAll()],
  ])('keys leave the reference points alone when %s', (_, select) => {
    change(addReferencePoints([0, 0], [120, 0]), 'Measurements', [point])
    const before = storedText()
    kavri.diagramManager.shapesUnselectAll()
    // Goes back and forth through the history first, so the keys are tried on a network that came
    // out of a redo. It is looked up again afterwards for the same reason.
    for (const step of ['transactionUndo', 'transactionRedo'] as const)
      for (let times = 0; times < 2; times++) kavri.transactor[step]()
    select(findNetwork().node.querySelector(MEASURED)!)
    kavri.transactor.selectedShapesOffset(10, 0)
    kavri.transactor.selectedShapesDelete()
    expect([kavri.diagramManager.idsSelectedShapes, storedText()]).toEqual([[findNetwork().getId()], before])
  })

  // At a zoom of 3 the label's distance in the page shrinks to a third, 4 instead of 12, so that
  // it looks the same on screen. Storing must bring back the 12 without depending on the zoom.
  test('its labels are stored 9 points, 12 inches, beside their points at any zoom', () => {
    addReferencePoints([0, 0])
    kavri.diagramManager.findById(id.host)!.setAttribute('transform', 'matrix(3 0 0 -3 0 0)')
    publish(Topic.viewportChange)
    publish(Topic.zoomPan, true, false, false)
    const label = (text: string) => / x="(.*?)" y=".*?">A</.exec(text)?.[1]
    expect([label(findNetwork().node.outerHTML), label(storedText())]).toEqual(['4', '12'])
  })

  test.each([
    ['alone, only the chosen point moves', false, ['0,0', '130,-20']],
    ['among others the whole network moves', true, ['10,-20', '130,-20']],
  ])('%s', (_, isAmongOthers, references) => {
    const network = change(addReferencePoints([0, 0], [120, 0]), 'Measurements', [point])
    // Added before the selection is made, because the selection must hold both shapes when the
    // keys move them.
    const others = isAmongOthers ? [addXY().getId()] : []
    const { diagramManager, transactor } = kavri
    const places = () =>
      again(network)
        .getMeasurements()
        .referencePts.map(({ ptRef }) => String(ptRef))
    diagramManager.shapesSelect([network.getId(), ...others])
    transactor.selectedShapesOffset(10, -20)
    expect(places()).toEqual(references)
    if (isAmongOthers) expect(pointsOf(again(network))).toEqual(['70,60'])
    transactor.transactionUndo()
    expect([places(), pointsOf(again(network))]).toEqual([['0,0', '120,0'], ['60,80']])
  })

  test('of a newer file, with a mark that is something else, it can be saved', () => {
    addReferencePoints([0, 0])
    // In the replacement, $199 is the first group followed by 99, as the pattern has just one
    // group. The second replacement turns the mark's group into a text element but keeps its
    // attributes, and saving is expected to write a group again while the newer version number
    // stays.
    const newer = storedText()
      .replace(/(agent="triangulationNetwork".*? nversion=")2/, '$199')
      .replace(/<g (kvr-agent="referencePoint".*?)<\/g>/, '<text $1</text>')
    expect(newer).toMatch(/ nversion="99".*<text kvr-agent="referencePoint"/)
    expect(kavri.diagramManager.diagramLoad(newer)).toBe(true)
    expect(storedText()).toMatch(/ nversion="99".*<g kvr-agent="referencePoint"/)
  })

  // The points are passed as B and A, yet the shade belongs to the way from A to B. That runs
  // along positive x, so its right side is where y is negative: -80 is inside and 80 is not.
  test('the shade lies to the right of the way from the lower label, whichever is named first', () => {
    const [a, b] = addReferencePoints([0, 0], [120, 0]).getMeasurements().referencePts
    publish(Topic.showTriangMeasShading, b, a)
    const shade = () => document.querySelector<SVGPathElement>('#kvr-meas-layer-shade-shape')
    expect([-80, 80].map((y) => shade()!.isPointInFill(new DOMPoint(60, y)))).toEqual([true, false])
    publish(Topic.propertyUIClosed)
    expect(shade()).toBeNull()
  })

  // Erasing is a step in the history like the others, so redoing everything passes through it
  // before the reference point is added again.
  test('its points come back with a redo that passes an erasure', () => {
    const { transactor } = kavri
    addXY()
    transactor.eraseAndStartOver()
    addReferencePoints([0, 0])
    while (transactor.getEnableUndo()) transactor.transactionUndo()
    while (transactor.getEnableRedo()) transactor.transactionRedo()
    expect(texts(findNetwork())).toEqual(['A'])
  })
})

// The tape is on another layer than the measured point and still snaps from 403,33 to 400,30. It
// is then 400 inches long, a little over 33 ft or 10 m, which gives the figures. Drawn from right
// to left, its labels are anchored at their end, and the two positive scales show that they are
// neither mirrored nor upside down.
test('a tape snaps to measured points, reads upright, and follows the unit', () => {
  change(addXY(), 'Markers', { markers: [{ markerId: '1', x: 400, y: 30 }] })
  kavri.diagramManager.setActiveLayer('base')
  const start = new GeomPoint(800, 30)
  const shape = createMeasuringTapeShape(start)
  kavri.transactor.shapeDrawStart(shape)
  kavri.diagramManager.touchBegin()
  const tape = agentOf(shape, MeasuringTape)
  tape.drawOnMouseUp(start, { kavriUserPt: new GeomPoint(403, 33) })
  expect([String(tape.getPointStop()), texts(tape)]).toEqual(['400,30', ['10 ft', '20 ft', '30 ft']])
  const labels = shape.querySelector('[kvr-role=labels]')!
  const { a, d } = (labels.firstElementChild as SVGTextElement).getScreenCTM()!
  expect([labels.getAttribute('text-anchor'), a, d]).toEqual(['end', expect.closeTo(1), expect.closeTo(1)])
  Measurement.setCurrentUom('meters')
  tape.onUOMChange()
  expect(texts(tape)).toEqual(['5 m', '10 m'])
})

// The tape is 240 inches long. At 30 ft to the inch, 360 inches, it covers two thirds of an inch
// of paper and has room for both figures; at 50 it covers 0.4 and the inner one goes. At 200 it
// covers only a tenth, but the figure at its end is still shown.
test.each([
  [30, ['10 ft', '20 ft']],
  [50, ['20 ft']],
  [200, ['20 ft']],
])('a tape of 20 ft at %i ft to an inch of paper shows %s', (scale, figures) => {
  const tape = agentOf(createMeasuringTapeShape({ x: 0, y: 0 }, { x: 240, y: 0 }), MeasuringTape)
  tape.forceResolutionChange((scale * 12) / 300, 300 / 72)
  expect(texts(tape)).toEqual(figures)
})

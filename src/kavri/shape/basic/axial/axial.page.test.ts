/*
 * Checks, on a drawing opened anew for each test, what a line looks like and how edits change it.
 * Most tests put a horizontal line in the diagram with addLine, call its setters and read the path
 * data, roles or text of the parts that were made. Edits from the menu run through edit, which
 * also undoes and redoes them, and closing a line runs through close. Lengths are in inches, so 12
 * is one foot.
 */
import { afterEach, beforeEach, describe, expect, test } from 'vitest'
import { openTestDrawing } from '../../../diagram/drawing.testing'
import { kavri } from '../../../kavri'
import { TransactionType } from '../../../tenum'
import { readPolyArc } from '../../../utility/GeomPath'
import { GeomPoint } from '../../../utility/GeomPoint'
import { Matrix } from '../../../utility/Matrix'
import { Measurement } from '../../../utility/Measurement'
import { agentOf } from '../../agents'
import { createAxialShapeWithAxis } from './create'
import '../../allShapes'
import { drawWith } from '../../samples.testing'
import { Cluster } from '../../symbol/cluster'
import type { ShapeCommand } from '../../types'
import { Axial } from '.'
import { createAxialShape } from './create'

beforeEach(() => openTestDrawing())
// The unit of measure is shared by all lines, so a test that switches to meters would change the
// texts expected by the next one.
afterEach(() => Measurement.setCurrentUom('feetAndInches'))

/**
 * The shape joins the diagram before its width is set. The width is given outright because the
 * numbers expected below are multiples of it.
 */
function addLine(length: number, width = 2): Axial {
  const shape = createAxialShape('line', { x: 0, y: 0 }, { x: length, y: 0 })
  kavri.diagramManager.shapeAddOrdered(shape)
  const line = agentOf(shape, Axial)
  line.setLineWidth(width)
  return line
}
/**
 * In the order of the elements, which in SVG is also the order of painting: later parts lie on
 * top.
 */
const roles = ({ node }: Axial) => Array.from(node.children, (part) => part.getAttribute('kvr-role'))
const visible = (line: Axial) => line.getComponent('visibleCore')?.getAttribute('d')

describe('arrowheads', () => {
  test('shorten the line that is seen, and fit on it', () => {
    const line = addLine(100)
    line.setTerminatorStyle('arrowSimple')
    line.setTerminatorWidth(40)
    // Two line widths stay free: 100 - 2 * 2 = 96, so each arrowhead gets 48 and the line is seen
    // from 48 to 52.
    expect(visible(line)).toBe('M48,0 L52,0')
    // Now 20 - 4 = 16 leaves 8 for each end. The arrowheads that fit there would be narrower than
    // 6, three line widths, so none are made and the whole line is seen.
    line.setPointStop({ x: 20, y: 0 })
    expect([visible(line), roles(line)]).toEqual(['M0,0 L20,0', [null, 'core', 'visibleCore']])
  })

  test('who asks for a style gets them at both ends', () => {
    const line = addLine(100)
    line.setTerminatorStyle('arrowFancy')
    // The width nobody asked for is six line widths, 6 * 2 = 12.
    expect([line.getTerminatorType(), line.getTerminatorWidth()]).toEqual(['both', 12])
    // Without arrowheads, style and width are forgotten too. Asking for one end afterwards still
    // draws an arrowhead, with no style set by the test.
    line.setTerminatorType('none')
    expect([line.getTerminatorStyle(), line.getTerminatorWidth()]).toEqual([undefined, undefined])
    line.setTerminatorType('stopOnly')
    expect(roles(line)).toEqual([null, 'core', 'visibleCore', 'stopTerminator'])
  })

  test('are never too small for the line', () => {
    const line = addLine(100)
    // A line without arrowheads gets no width for them, however thick it becomes.
    line.setLineWidth(5)
    expect(line.getTerminatorWidth()).toBeUndefined()
    line.setLineWidth(2)
    // The least is three line widths, so 1 is raised to 6, and a line width of 5 raises that to
    // 15.
    line.setTerminatorWidth(1)
    expect(line.getTerminatorWidth()).toBe(6)
    line.setLineWidth(5)
    expect(line.getTerminatorWidth()).toBe(15)
  })
})

// A refresh of an unchanged line must not alter its children or their order.
test('parts that look as before stay the elements that they are', () => {
  const line = addLine(100)
  line.setTerminatorStyle('arrowSimple')
  line.setShowInterval(true)
  line.setTextContent('label')
  const before = Array.from(line.node.children)
  line.refreshNonCoreElements()
  expect(Array.from(line.node.children)).toEqual(before)
  // The first child has no role and is left out. Marks come after the arrowheads, and the text is
  // last.
  expect(roles(line).slice(1)).toEqual([
    'core',
    'visibleCore',
    'startTerminator',
    'stopTerminator',
    'intervalMarks',
    'text',
  ])
})

describe('the length as text', () => {
  test('follows the line and the unit of measure', () => {
    const line = addLine(1000)
    line.setTextContent('mine')
    line.setShowLength(true)
    // Ignored, since the measured length holds the place of the text until it is switched off.
    line.setTextContent('not now')
    // 83 * 12 = 996, and 4 more inches make 1000.
    expect(line.getTextContent()).toBe('83 ft 4 in')
    line.setPointStop({ x: 12, y: 0 })
    expect(line.getTextContent()).toBe('1 ft')
    Measurement.setCurrentUom('meters')
    // A change of unit doesn't reach the line by itself in this test, so it is told here. 12
    // inches are 0.3048 m.
    line.onUOMChange()
    expect(line.getTextContent()).toBe('0.30 m')
    // A line that already has a text goes on showing its length at zero, rather than keeping the
    // old number.
    line.setPointStop({ x: 0, y: 0 })
    expect(line.getTextContent()).toBe('0.00 m')
    line.setShowLength(false)
    // Switching it off empties the text; the earlier 'mine' doesn't come back.
    expect(line.getTextContent()).toBe('')
  })

  test.each([
    ['feetAndInches', 0.5, 12],
    ['meters', 1.25 / 2.54, 30 / 2.54],
  ] as const)('comes with the dimension tool, in %s', (uom, width, terminator) => {
    Measurement.setCurrentUom(uom)
    const line = agentOf(drawWith('dimensionLine'), Axial)
    expect(line.getLineWidth()).toBeCloseTo(width)
    expect(line.getTerminatorWidth()).toBeCloseTo(terminator)
    // The line drawn is 144 inches long: 12 feet, or 3.6576 m.
    expect(line.getTextContent()).toBe(uom === 'meters' ? '3.66 m' : '12 ft')
  })

  test('is as large on the screen at any zoom in the dimensions of other shapes', () => {
    const line = addLine(1000)
    line.configureShapeDimensionLine(4)
    // These are the sizes in pixels, as the test drawing has one unit to a pixel.
    expect([line.getLineWidth(), line.getTerminatorWidth(), line.getTextSize()]).toEqual([1.5, 7, 13])
    // Position 4 lies on the side of negative y for a line that runs to the right.
    expect(line.getTextAgent()!.getCenter().y).toBeLessThan(0)
  })
})

describe('tick marks', () => {
  test('begin with one unit apart', () => {
    const line = addLine(30)
    line.setShowInterval(true)
    expect(line.getIntervalWidth()).toBe(12)
    // Ticks stand at 0, 12 and 24; 36 would be past the end. Without arrowheads they are ten line
    // widths long, 20, half on each side.
    expect(line.getComponent('intervalMarks')!.getAttribute('d')).toBe(
      'M0,10 L0,-10 M12,10 L12,-10 M24,10 L24,-10',
    )
  })
})

/** Runs it as the menu does; undone, all is as before, and redone, as after it. */
function edit(line: Axial, change: (line: Axial) => ShapeCommand[]): Axial {
  const { id } = line.node
  // Looked up by id each time, because an edit, its undo or its redo may put another element in
  // the place of the old one.
  const now = () => kavri.diagramManager.findById(id)!
  const before = now().outerHTML
  kavri.transactor.run(TransactionType.shapeChange, () => change(line) as never)
  const after = now().outerHTML
  kavri.transactor.transactionUndo()
  expect(now().outerHTML).toBe(before)
  kavri.transactor.transactionRedo()
  expect(now().outerHTML).toBe(after)
  // The agent passed in may belong to an element that has been replaced, so callers go on with
  // this one.
  return agentOf(now(), Axial)
}

describe('profile', () => {
  // New profiles start out straight between the old ends, cut into equal segments: 12 becomes two
  // of 6 or three of 4. The circle has the old line as its diameter, and a name that isn't known
  // gives a plain line.
  test.each([
    ['line', 'M0,0 L12,0'],
    ['arc', 'M0,0 L12,0'],
    ['doublearc', 'M0,0 L6,0 L12,0'],
    ['triplearc', 'M0,0 L4,0 L8,0 L12,0'],
    ['closedpathcircle', 'M0,0 A6 6 0 0 1 6,-6 A6 6 0 0 1 12,0 A6 6 0 0 1 6,6 A6 6 0 0 1 0,0'],
    ['unheard of', 'M0,0 L12,0'],
  ])('%s', (profile, path) => {
    const line = edit(addLine(12), (old) => old.onProfileSet(profile))
    expect([line.core.getAttribute('d'), visible(line)]).toEqual([path, path])
  })

  test('a shift between lanes', () => {
    const line = edit(addLine(1200), (old) => old.onProfileSet('offsetarc'))
    expect(line.core.getAttribute('kvr-agent')).toBe('offsetArc')
  })

  test('a circle becomes a line through its centre, and is never smaller than its line', () => {
    const line = addLine(2)
    line.setProfile('closedpathcircle')
    // A line of length 2 and width 2 would make a circle of diameter 2. It is widened to 4 around
    // the same centre, x = 1, and so reaches from -1 to 3.
    expect(line.getPointStart()).toMatchObject({ x: -1, y: 0 })
    line.setProfile('line')
    expect(line.getPointStop()!.distance({ x: 3, y: 0 })).toBeLessThan(1e-9)
  })
})

// The seen line must follow the given segments, arcs included, and not just join their ends.
test('made along a path, it is seen along that path', () => {
  const pathData = 'M0,0 L100,0 A50 50 0 0 1 100,100'
  const line = createAxialShapeWithAxis(readPolyArc(pathData))
  kavri.transactor.shapeAddOrdered(line)
  expect(line.querySelector('[kvr-role="visibleCore"]')!.getAttribute('d')).toBe(pathData)
})

test('segments are split, merged and deleted in undo steps', () => {
  // The plain line becomes two segments that meet at 6, then the second of them is halved at 9.
  let line = edit(addLine(12), (old) => old.splitSegment(0))
  line = edit(line, (old) => old.splitSegment(1))
  expect(line.core.getAttribute('d')).toBe('M0,0 L6,0 L9,0 L12,0')
  // Merging at 1 drops the point at 6, and deleting at 2 takes away the piece from 9 to 12.
  line = edit(line, (old) => old.mergeSegment(1))
  line = edit(line, (old) => old.deleteSegment(2))
  expect(visible(line)).toBe('M0,0 L9,0')
})

/** The shape that takes the place of the line. */
function close(line: Axial): Cluster {
  const { id } = line.node
  // Runs as one transaction, so that a single undo brings the line back. The list starts empty and
  // closePath fills it.
  kavri.transactor.run(TransactionType.shapeChange, () => {
    const commands: ShapeCommand[] = []
    line.closePath(commands)
    return commands as never
  })
  return agentOf(kavri.diagramManager.findById(id)!, Cluster)
}

test('closed, it no longer shows the length that it had', () => {
  const line = addLine(12)
  line.setProfile('triplearc')
  line.setShowLength(true)
  expect(line.getTextContent()).not.toBe('')
  expect(close(line).getTextContent()).toBe('')
})

test('closed, it becomes a shape with its id, look and text', () => {
  const line = addLine(12)
  line.setProfile('triplearc')
  // Moves the end of the core only. That is enough here, as closing reads the geometry of the core
  // and not of the seen parts.
  line.path.setPointStop({ x: 4, y: 9 })
  line.setPrimaryColor('#0000FF')
  line.setTextContent('area')
  line.setTextSize(7)
  const shape = close(line)
  // The ends, 0,0 and 4,9, don't meet, so a straight segment back to the start is added.
  expect(shape.core.getAttribute('d')).toBe('M0,0 L4,0 L8,0 L4,9 L0,0 Z')
  expect([shape.getStrokeColor(), shape.getLineWidth(), shape.getFillColor()]).toEqual([
    '#0000FF',
    2,
    'transparent',
  ])
  expect([shape.getTextContent(), shape.getTextSize()]).toEqual(['area', 7])
  kavri.transactor.transactionUndo()
  // Undo must bring back the very same element, not a copy of it.
  expect(kavri.diagramManager.findById(line.node.id)).toBe(line.node)
})

// The scale of the group goes into the geometry and the stroke: 12 becomes 24, and the width 2
// becomes 4.
test('taken out of a group, it is placed and as wide as it was seen', () => {
  const copy = agentOf(addLine(12).cloneAsTopLevelShape(Matrix.scaling(2))!, Axial)
  expect([copy.getPointStop()!.x, copy.getLineWidth()]).toEqual([24, 4])
})

test('aligned twice, it still finds back to where it was', () => {
  const line = addLine(12)
  const axis = (y: number) => ({ ptStart: new GeomPoint(0, y), ptStop: new GeomPoint(9, y) })
  line.setAlignmentAxis(axis(5))
  // The second alignment must not take the aligned place, y = 5, for the original one, or the last
  // step would end there.
  line.setAlignmentAxis(axis(6))
  expect(visible(line)).toBe('M0,6 L9,6')
  line.setAlignmentAxis(undefined)
  expect(visible(line)).toBe('M0,0 L12,0')
})

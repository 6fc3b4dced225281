/*
 * Checks callouts on a fresh test drawing whose default text size is 12. Most tests build one
 * through `addCallout`, change it by its methods or by dragging handles, and read the results from
 * the attributes of its parts. Two draw with the tool instead, to cover selection, the request for
 * text, and undo. Expected sizes are worked out from the text size and line width, so a change to
 * those proportions shows up here.
 */
import { beforeEach, describe, expect, test, vi } from 'vitest'
import { openTestDrawing, storedText } from '../../../diagram/drawing.testing'
import { kavri } from '../../../kavri'
import { Topic } from '../../../tenum'
import { publish, subscribe } from '../../../topic'
import { GeomPoint } from '../../../utility/GeomPoint'
import { serializeShapes } from '../../../utility/UtilitySvg'
import { getComputedTextLength } from '../../../utility/UtilityText'
import { agentOf } from '../../agents'
import '../../allShapes'
import { drag } from '../../paths.testing'
import { drawWith } from '../../samples.testing'
import { Callout } from '.'
import { createCalloutShape } from './create'

beforeEach(() => {
  openTestDrawing()
  kavri.diagramManager.setDefaultTextSize(12)
})

/**
 * The number flag is set before the shape joins the diagram, so the callout is already marked when
 * it is added. The default stop lies well away from the tip at the origin.
 */
function addCallout(stop = { x: 200, y: 100 }, isNumber = false): Callout {
  const shape = createCalloutShape({ x: 0, y: 0 }, stop)
  const callout = agentOf(shape, Callout)
  if (isNumber) callout.setMetadata('autoNumber', true)
  kavri.diagramManager.shapeAddOrdered(shape)
  callout.notifyAdded(true)
  callout.refreshNonCoreElements()
  return callout
}
/**
 * A missing attribute reads as 0, because `Number(null)` is 0.
 */
const read = (callout: Callout, role: string, ...names: string[]) =>
  names.map((name) => Number(callout.getComponent(role)!.getAttribute(name)))

describe('box', () => {
  test.each([
    ['Unit 1', '40'],
    ['', null],
  ])('around "%s" fits the text size %s of the diagram that it is pasted into', (text, size) => {
    const { diagramManager, transactor } = kavri
    const original = addCallout()
    original.setTextContent(text)
    const value = serializeShapes([original.node])
    // Changed after the original was serialized at size 12, so the copy has to be fitted anew. At
    // size 40 its height must be 1.5 * 40 + 4 = 64.
    diagramManager.restoreTextSize(size)
    transactor.pasteClipboardContent({ type: 'shapes', value }, 0)
    // Pasting leaves the copy selected, which is how it is found.
    const copy = agentOf(diagramManager.findById(diagramManager.idsSelectedShapes[0])!, Callout)
    expect(read(copy, 'calloutRect', 'height')).toEqual([1.5 * diagramManager.getDefaultTextSize()! + 4])
  })

  test('fits the text, and stands around the end of the leader', () => {
    const callout = addCallout()
    // One line at size 12 is 1.5 * 12 + 4 = 22 high, even while the text is empty; the second line
    // below adds 12 more, giving 34.
    expect(read(callout, 'calloutRect', 'width', 'height')).toEqual([76, 22])
    callout.setTextContent('A\nlonger')
    const width = getComputedTextLength('longer', callout.getTextChild()!) + 12 + 4
    expect(read(callout, 'calloutRect', 'width', 'height', 'rx')).toEqual([width, 34, 8])
    expect(callout.box!.getCenter().distance(callout.getPointStop())).toBeLessThan(1e-9)
  })

  // The widths are those of the box outline and of the underline, in that order. Null means that
  // the attribute is absent, while '0' hides the stroke.
  test.each([
    ['box', [null, '0'], 8],
    ['underline', ['0', null], 0.2],
    ['bare', ['0', '0'], 0.2],
  ] as const)('of type "%s"', (type, widths, radius) => {
    const callout = addCallout()
    callout.setBoxType(type)
    const parts = ['calloutRect', 'calloutUnderline'].map((role) => callout.getComponent(role)!)
    expect(parts.map((part) => part.getAttribute('stroke-width'))).toEqual(widths)
    expect(read(callout, 'calloutRect', 'rx')).toEqual([radius])
  })

  test('turns with its text and its underline', () => {
    const callout = addCallout()
    callout.setTextContent('A')
    drag(callout, 'rot', -60, 40)
    const turned = callout.getRotation()
    expect(turned).not.toBe(0)
    const text = agentOf<{ getTransformRotationValue(): number }>(callout.getTextChild()!)
    expect(text.getTransformRotationValue()).toBeCloseTo(turned, 9)
    const [x1, y1, x2, y2] = read(callout, 'calloutUnderline', 'x1', 'y1', 'x2', 'y2')
    // `atan2` answers between -180 and 180, so a rotation above 180 is brought into that range
    // first: 300 is compared as -60.
    expect(Math.atan2(y2 - y1, x2 - x1) * (180 / Math.PI)).toBeCloseTo(
      turned > 180 ? turned - 360 : turned,
      9,
    )
  })
})

// In SVG later siblings are painted over earlier ones: the box covers the end of the leader, the
// text lies on the box, and the arrowhead comes on top.
test('the parts lie over each other as they must', () => {
  const parts = Array.from(addCallout().node.children, (part) => part.getAttribute('kvr-role'))
  expect(parts).toEqual([
    null,
    'visibleCore',
    'core',
    'calloutRect',
    'text',
    'calloutUnderline',
    'startTerminator',
  ])
})

test('the arrowhead keeps its proportion to the line', () => {
  const callout = addCallout()
  callout.setLineWidth(4)
  // A width of 0 is refused, so the line stays at 4 and the arrowhead at 5 * 4 = 20. The arrowhead
  // width of 1 asked for next is raised to the least, 2 * 4 = 8.
  callout.setLineWidth(0)
  expect([callout.getLineWidth(), callout.getTerminatorWidth()]).toEqual([4, 20])
  callout.setTerminatorWidth(1)
  expect(callout.getTerminatorWidth()).toBe(8)
})

test('the box can be dragged anywhere but onto the tip', () => {
  const callout = addCallout()
  // From (200, 100) this would land on the tip at (0, 0), so the end stays where it was. The next
  // drag is counted from there.
  drag(callout, '2', -200, -100)
  expect(callout.getPointStop()).toMatchObject({ x: 200, y: 100 })
  drag(callout, '2', 50, 60)
  expect(callout.getPointStop()).toMatchObject({ x: 250, y: 160 })
  drag(callout, '1', 30, 0)
  expect(callout.getPointStart()).toMatchObject({ x: 30, y: 0 })
})

test('drawn, it is selected and asks for its text', () => {
  // Subscribed before drawing, as the request for text is published in the course of it.
  const edit = vi.fn()
  subscribe(Topic.cmdEditProperties, edit)
  const { id } = drawWith('callout')
  expect([kavri.diagramManager.isShapeSelected(id), edit.mock.calls.length]).toEqual([true, 1])
})

test('it stays on the canvas while it is drawn', () => {
  const callout = addCallout()
  // The pointer is far out to the right, and the end must keep its last place instead of
  // following.
  callout.drawOnMouseMove(new GeomPoint(0, 0), { kavriUserPt: new GeomPoint(190070, 300) })
  expect(callout.getPointStop()).toMatchObject({ x: 200, y: 100 })
})

describe('numbers', () => {
  test('are the next free ones, and end when the user types', () => {
    const [first, second, third] = [addCallout(undefined, true), addCallout(undefined, true), addCallout()]
    expect([first, second, third].map((callout) => callout.getTextContent())).toEqual(['1', '2', ''])
    // Numbers 1 and 2 were handed out above. The later call on `third` without the second argument
    // counts as typing, and so turns its numbering off.
    first.setTextContent('2', true)
    third.setAutoNumber(true)
    expect(third.getTextContent()).toBe('3')
    third.setTextContent('mine')
    expect(third.getAutoNumber()).toBe(false)
    second.setAutoNumber(false)
    expect(second.getTextContent()).toBe('')
  })

  test('keep their distance from what they point to', () => {
    // The stop asked for is only 5 away from the tip, too near for the box and the arrowhead. The
    // leader is lengthened to 1.1 times half the diagonal of the box plus the depth of the
    // arrowhead, and keeps its 3 to 4 direction.
    const callout = addCallout({ x: 3, y: 4 }, true)
    const { width, height } = callout.box!.getBox()
    const arrowhead = 1.5 * callout.getTerminatorWidth()!
    expect(callout.getLength()).toBeCloseTo(1.1 * (Math.hypot(width, height) / 2 + arrowhead), 9)
    expect(callout.getPointStop().x / callout.getPointStop().y).toBeCloseTo(3 / 4, 9)
  })
})

test('the text size that the first callout in a view gives the diagram is undone with it', () => {
  // Opened anew so that the size of 12 set before each test does not stand: the callout drawn here
  // has to bring the size itself, and one undo must take back both.
  openTestDrawing()
  publish(Topic.cmdAddView)
  const before = storedText()
  drawWith('callout')
  kavri.transactor.transactionUndo()
  expect(storedText()).toBe(before)
})

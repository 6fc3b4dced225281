/*
 * Checks how style, visibility and sizes that depend on the resolution reach the SVG attributes of
 * a shape. The style and visibility tests put a wrapped rectangle into the open drawing, change it
 * through its agent and read the element back. Views are driven by published commands. The label
 * at the end is never added to the drawing; its agent alone sets the size.
 */
import { beforeEach, expect, test } from 'vitest'
import { openTestDrawing } from '../../diagram/drawing.testing'
import { kavri } from '../../kavri'
import { displayPxPerPt, Topic } from '../../tenum'
import { publish } from '../../topic'
import { createSvgElement } from '../../utility/UtilitySvg'
import { agentOf, registerShape } from '../agents'
import '../allShapes'
import { createRectangle } from '../basic/closed/create'
import { compose } from '../mixin'
import { _ShapeBase, type PointsToUnits } from '../ShapeBase'
import { Cluster } from '../symbol/cluster'
import { createWrapper } from '../symbol/cluster/create'
import { _MixinLifeCycle } from './_MixinLifeCycle'
import { _MixinResolutionDependent } from './_MixinResolutionDependent'

beforeEach(() => openTestDrawing())

function add(): Cluster {
  const shape = createWrapper(createRectangle({ x: 0, y: 0 }, 30, 20))
  kavri.transactor.shapeAddOrdered(shape)
  return agentOf(shape, Cluster)
}

test('dashes grow with the line', () => {
  const shape = add()
  // The pattern is set before the width, so the change of width has to renew the dashes: 16,4 is 8
  // and 2 line widths.
  shape.setStrokePattern('dashes')
  shape.setLineWidth(2)
  expect(shape.node.getAttribute('stroke-dasharray')).toBe('16,4')
  shape.setStrokePattern('solid')
  expect(shape.node.getAttribute('stroke-dasharray')).toBe('none')
})

test('dashes go only to shapes that know their pattern', () => {
  const dashed = add()
  const other = add()
  const plain = createRectangle({ x: 0, y: 0 }, 1, 1)
  dashed.setLineWidth(1)
  dashed.setStrokePattern('dots')
  // The bare rectangle takes over the line width but gets no dashes, while the other wrapper gets
  // both pattern and dashes.
  for (const target of [other.node, plain]) dashed.copyStyleTo(target)
  expect([other.getStrokePattern(), other.node.getAttribute('stroke-dasharray')]).toEqual(['dots', '2,2'])
  expect([plain.getAttribute('stroke-width'), plain.hasAttribute('stroke-dasharray')]).toEqual(['1', false])
})

// 1 - 33 / 100 is not exact in binary, yet 33 must be read back. Neither 150 nor a text is clamped
// to fully transparent: both leave the shape opaque.
test.each([
  [33, '0.6699999999999999', 33],
  [150, '1', 0],
  ['much', '1', 0],
])('a transparency of %s', (percent, opacity, read) => {
  const shape = add()
  shape.setTransparency(percent)
  expect([shape.node.getAttribute('opacity'), shape.getTransparency()]).toEqual([opacity, read])
})

test('a shape is shown and can be selected only in its views', () => {
  const shape = add()
  shape.setVisibility([3])
  expect(shape.isSelectable(), 'while there is no such view').toBe(true)
  // View 3 exists only after the third command; from then on the restriction to it takes effect.
  for (const _ of [1, 2, 3]) publish(Topic.cmdAddView)
  publish(Topic.cmdDeactivateView)
  expect([shape.node.getAttribute('display'), shape.isSelectable()]).toEqual(['none', false])
  shape.applyVisibilityForView(3)
  expect(shape.node.hasAttribute('display')).toBe(false)
  const copy = createSvgElement('g')
  // The copy is taken while the original is shown and stands outside the drawing, yet it is hidden
  // once it has an agent.
  copy.append(shape.clone())
  const loaded = agentOf(copy.firstElementChild!, Cluster)
  expect(loaded.node.getAttribute('display')).toBe('none')
  // Storing for view 3 shows what belongs to that view, without making it the active one.
  loaded.beforeStore(undefined, [], { viewKey: 3 })
  expect(loaded.node.hasAttribute('display')).toBe(false)
  // 'all' outweighs the single view listed with it, so no restriction remains.
  shape.setVisibility([2, 'all'])
  expect(shape.getVisibility()).toBeUndefined()
})

class Label extends compose(_ShapeBase, _MixinLifeCycle, _MixinResolutionDependent) {
  override onResolutionChange(toUserUnits: PointsToUnits) {
    this.node.setAttribute('font-size', String(toUserUnits(8)))
  }
}
registerShape('testLabel', Label)

test('sizes in points are those of the screen, and then of the output', () => {
  const label = createSvgElement('g', null, 'testLabel')
  const agent = agentOf(label, Label)
  expect(label.getAttribute('font-size')).toBe('11')
  // 8 points at 4 pixels each and 0.1 user units per pixel make 3.2.
  agent.beforeStore(undefined, [], { pxPerPt: 4 }, 0.1)
  expect(label.getAttribute('font-size')).toBe('3.2')
  // Half the user units per pixel turn the 11 of the start into 5.5.
  agent.forceResolutionChange(0.5, displayPxPerPt)
  expect(label.getAttribute('font-size')).toBe('5.5')
})

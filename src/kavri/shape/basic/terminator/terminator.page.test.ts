/*
 * Checks the outline, reach and widest fit of the arrowhead styles, then the direction of one and
 * how its moves add up.
 */
import { expect, test } from 'vitest'
import { agentOf } from '../../agents'
import { createTerminator, getMaximumWidth } from './create'
import '../../allShapes'

const options = { tip: { x: 0, y: 0 }, angleAt: () => 0, width: 2, lineWidth: 3 }

// For arrowFancy, width 2 turns depth 1.5 into x = -3 and notch 1 into -2, also its length; a line
// of 6 allows 6 / 1.5 = 4.
test.each([
  ['arrowSimple', 'M0,0 L-3,1 L-3,-1 L0,0', 3, 4],
  ['arrowTriangleLine', 'M0,0 L-1,1 L-1,-1 L0,0', 1, 12],
  ['arrowFancy', 'M0,0 L-3,1 L-2,0 L-3,-1 L0,0', 2, 4],
  ['none', undefined, 0, 0],
] as const)('%s', (style, outline, length, widest) => {
  const made = createTerminator({ ...options, style })
  expect(made.terminator.querySelector('path')?.getAttribute('d')).toBe(outline)
  expect([made.length, getMaximumWidth(6, style)]).toEqual([length, widest])
})

test('points the way that its line runs over its length', () => {
  // The head reaches back 1.5 * 2 = 3; asked about any other length, it would stay unturned and
  // miss the box below.
  const angleAt = (length: number) => (length === 3 ? Math.PI / 2 : 0)
  const { terminator } = createTerminator({ ...options, tip: { x: 5, y: 5 }, angleAt, style: 'arrowSimple' })
  expect(String(agentOf(terminator).getBoundingBox())).toBe('{left:4,top:5,right:6,bottom:2}')
  agentOf(terminator).offset(0.001, 0)
  agentOf(terminator).offset(0.001, 0)
  expect(agentOf(terminator).getBoundingBox()!.left).toBeCloseTo(4.002, 10)
})

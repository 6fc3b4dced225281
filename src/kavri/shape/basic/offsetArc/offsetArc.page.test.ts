/*
 * Checks offset arcs in a freshly opened test drawing, mostly on a level axis 240 long, where the
 * distance to the side can be read as y. The tests cover the first drawing, each kind of handle,
 * reversing and mirroring, restoring a position record, and reading parameters that are not
 * stored. Paths are compared as rounded data, so tiny differences in the arithmetic do not count.
 */
import { beforeEach, describe, expect, test } from 'vitest'
import { openTestDrawing } from '../../../diagram/drawing.testing'
import { GeomPoint } from '../../../utility/GeomPoint'
import { Matrix } from '../../../utility/Matrix'
import { agentOf } from '../../agents'
import { drag, show } from '../../paths.testing'
import { OffsetArc } from '.'
import { createOffsetArc } from './create'
import '.'

beforeEach(() => openTestDrawing())

const pt = (x: number, y: number) => new GeomPoint(x, y)
const draw = (x = 240, y = 0) => show<OffsetArc>(createOffsetArc(pt(0, 0), pt(x, y), 'core'))
const axisOf = (agent: OffsetArc) => agent.axisAgent.getSvgPathData()
const pathOf = (agent: OffsetArc) => agent.getGeomPolyArc().getSvgPathData()
/** Sideways places of the path's two ends. */
const ends = (agent: OffsetArc) => [agent.getPointStart()!.y, agent.getPointStop()!.y]

test('a new one shifts by a quarter of its length', () => {
  const agent = draw()
  // An eighth of 240 is the offset, so the pieces run at -30 and 30. The curves reach 48 to either
  // side of the crossing at 120, from 72 to 168.
  expect(pathOf(agent)).toMatch(/^M0,-30 L72,-30 A\S+ \S+ 0 0 1 120,0 A\S+ \S+ 0 0 0 168,30 L240,30$/)
  expect([agent.getTransitionRadius(), agent.getTransitionMidPoint()]).toEqual([80, pt(120, 0)])
  expect(Array.from(agent.node.children, (child) => child.getAttribute('kvr-role'))).toEqual([
    null,
    'axis',
    'drawPath',
  ])
  // With both ends together the length is zero, and the path still has to be valid data.
  expect(pathOf(draw(0))).toBe('M0,0 L0,0')
})

describe('handles', () => {
  test('one piece follows the pointer sideways, the other stays', () => {
    const agent = draw()
    // The move of 40 is shared: the offset falls by 20 from 30 to 10 and the axis moves by 20, so
    // the start goes from -30 to 10 while the stop stays at 30.
    drag(agent, '1-h', 0, 40)
    expect(agent.getStopOffset()).toBe(10)
    expect(ends(agent)).toEqual([10, 30])
    // The stop goes from 30 to -20: the offset becomes -15 and the axis moves to -5, which keeps
    // the start at 10. The 7 along the axis has no effect.
    drag(agent, '2-h', 7, -50)
    expect(ends(agent)).toEqual([10, -20])
  })

  test('beside an arc too', () => {
    const agent = draw()
    agent.axis.setAttribute('d', 'M0,0 A200 200 0 0 1 240,0')
    // The axis was changed behind the agent's back, so the path has to be drawn anew before it is
    // measured.
    agent.updatePath()
    const center = agent.axisAgent.getCircleCenter()!
    const [start, stop] = [agent.getPointStart()!.distance(center), agent.getPointStop()!.distance(center)]
    const handle = agent.getDragHandleDefs().find(({ idHandle }) => idHandle?.endsWith('1-h'))!
    const inward = handle.ptUser!.clone()
    // On an arc, sideways means toward or away from the center: the start piece must come 20
    // nearer and the other keep its distance.
    inward.offsetToward(center, 20)
    drag(agent, '1-h', inward.x - handle.ptUser!.x, inward.y - handle.ptUser!.y)
    expect(agent.getPointStart()!.distance(center)).toBeCloseTo(start - 20, 6)
    expect(agent.getPointStop()!.distance(center)).toBeCloseTo(stop, 6)
  })

  test('without a shift there is no crossing to move', () => {
    const agent = draw()
    // Half of 59 leaves an offset of 0.5, which is below the smallest one and becomes 0, so the
    // path falls on the axis.
    drag(agent, '1-h', 0, 59)
    expect(pathOf(agent)).toBe(axisOf(agent))
    expect(agent.getDragHandleDefs().some(({ idHandle }) => idHandle?.endsWith('0-h'))).toBe(false)
  })

  test('the crossing and the curves stay within the path', () => {
    const agent = draw()
    // The drag leads far past the end, and the crossing is held 30 short of it, at 210. Going back
    // by 90 gives 120, which is half of the axis.
    drag(agent, '0-h', 500, 0)
    expect(agent.getTransitionPercentFromStart()).toBe(1 - 30 / 240)
    drag(agent, '0-h', -90, 0)
    expect(agent.getTransitionPercentFromStart()).toBeCloseTo(0.5, 12)
    drag(agent, '4-h', 24, 0)
    const wider = agent.getCurveStartOffset()
    // The curve start is pulled beyond the crossing, and half the curve length is held at 0.05.
    drag(agent, '3-h', 300, 0)
    expect([wider > 0.1, agent.getCurveStartOffset()]).toEqual([true, 0.05])
  })

  test('those of the axis bend it', () => {
    const agent = draw()
    // Raising the middle of a chord of 240 by 40 gives a radius of (120² + 40²) / 80 = 200. The
    // path then has four segments: two pieces and the two curves between them.
    drag(agent, '1-amp', 0, -40)
    expect(axisOf(agent)).toMatch(/^M0,0 A200 200 0 0 1 240,0$/)
    expect(agent.getGeomSegments()).toHaveLength(4)
  })
})

test('reversed it runs the same way back; flipped it turns over', () => {
  const agent = draw()
  // A crossing away from the middle shows whether reversing counts it from the other end, 0.4
  // becoming 0.6; at 0.5 a mistake would not be seen.
  agent.setTransitionPercentFromStart(0.4)
  agent.updatePath()
  const there = agent.getGeomPolyArc()
  agent.reverse()
  there.reverse()
  expect(pathOf(agent)).toBe(there.getSvgPathData())
  agent.flip('vertical')
  for (const segment of there.arrSegments) segment.flipVertical(0)
  expect(pathOf(agent)).toBe(there.getSvgPathData())
  // The mirroring matrix has a negative determinant, so the copy must change the sign of its
  // offset to stay the mirror image of the path.
  const mirrored = agentOf(agent.cloneTransformed(Matrix.scaling(-1, 1)), OffsetArc)
  for (const segment of there.arrSegments) segment.flipHorizontal(0)
  expect(pathOf(mirrored)).toBe(there.getSvgPathData())
})

test('a position record puts everything back', () => {
  const agent = draw(240, 100)
  // The whole markup is compared, so the axis, the drawn path and the stored parameters must all
  // come back.
  const [before, record] = [agent.node.outerHTML, agent.getPosition()]
  agent.rotate(33)
  agent.offset(5, 9)
  agent.setPointStop(pt(100, 0))
  agent.setPosition(record)
  expect(agent.node.outerHTML).toBe(before)
})

test('older drawings tell the curves only by their path', () => {
  const agent = draw()
  agent.setCurveStartOffset(0.3)
  // The path has to be drawn with 0.3 before the entry is removed, because the getter then
  // measures it: the crossing at 0.5 less the curve start at 0.2. The offset is not measured and
  // falls back to its standard of 90, though the path was drawn with 30.
  agent.updatePath()
  agent.removeMetadata('curveStartOffset')
  agent.removeMetadata('stopOffset')
  expect(agent.getCurveStartOffset()).toBeCloseTo(0.3, 12)
  expect(agent.getStopOffset()).toBe(90)
})

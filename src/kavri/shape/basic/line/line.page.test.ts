/*
 * Checks lines in a test drawing, which is opened anew before each test: how coordinates are
 * stored and printed, drawing with the pointer, dragging the ends, trimming, and the changes of
 * length, direction and place. Most results are compared as path data, which shows both ends and
 * their order at once.
 */
import { beforeEach, describe, expect, test } from 'vitest'
import { openTestDrawing } from '../../../diagram/drawing.testing'
import { GeomPoint } from '../../../utility/GeomPoint'
import { Matrix } from '../../../utility/Matrix'
import { agentOf } from '../../agents'
import { Line } from '.'
import { createSegment } from './create'
import '.'
import { at, drag, show } from '../../paths.testing'

beforeEach(() => openTestDrawing())

const pt = (x: number, y: number) => new GeomPoint(x, y)
const line = (x1: number, y1: number, x2: number, y2: number) =>
  show<Line>(createSegment(pt(x1, y1), pt(x2, y2), 'core'))

test('keeps every digit, and reads old files with units', () => {
  const agent = line(0, 0, 1 / 3, 150000.123456789)
  agent.offset(0, 1)
  agent.offset(0, -1)
  // The attribute holds the full number, while the path data below is rounded to four decimals.
  expect(agent.node.getAttribute('x2')).toBe(String(1 / 3))
  expect(agent.getSvgPathData()).toBe('M0,0 L0.3333,150000.1235')
  agent.node.setAttribute('x1', '12.5px')
  expect(agent.getPointStart()).toEqual(pt(12.5, 0))
})

test('drawing aligns the stop with the start', () => {
  const agent = show<Line>(createSegment(pt(10, 10)))
  agent.drawOnMouseMove(pt(10, 10), at(110, 12))
  expect(agent.getPointStop()).toEqual(pt(110, 10))
  // A pointer back on the start gives no new stop, so 110,10 from the step before remains.
  agent.drawOnMouseMove(pt(10, 10), at(10, 10))
  expect(agent.getPointStop()).toEqual(pt(110, 10))
  expect(agent.drawOnMouseUp(pt(10, 10), at(10.5, 10))).toBe(2)
  expect(agent.drawOnMouseUp(pt(10, 10), at(60, 80))).toBe(1)
  expect(agent.getPointStop()).toEqual(pt(60, 80))
})

describe('handles', () => {
  test('move one end, aligned with the other', () => {
    const agent = line(0, 0, 100, 50)
    // The start would land at 50,48 and snaps to the height of the other end, 50. The next drag
    // suppresses snapping, so 100,50 moves by exactly 10,7.
    drag(agent, '1', 50, 48)
    expect(agent.getSvgPathData()).toBe('M50,50 L100,50')
    drag(agent, '2', 10, 7, { suppressHandleSnap: true })
    expect(agent.getSvgPathData()).toBe('M50,50 L110,57')
  })

  test('an end that would meet the other stays', () => {
    const agent = line(0, 0, 100, 50)
    drag(agent, '1', 40, 20)
    const start = agent.getPosition()
    // From the recorded 40,20 this move leads to 100,50, which is the other end, so nothing is
    // written.
    agent.dragHandle(start, agent.getDragHandleDefs()[0], 60, 30, {})
    expect(agent.getSvgPathData()).toBe('M40,20 L100,50')
  })
})

test.each([
  [6, 6, undefined],
  [6, 5, 'M6,0 L7,0'],
  [-3, 0, 'M0,0 L12,0'],
])('trimmed by %d and %d', (start, stop, expected) => {
  const part = line(0, 0, 12, 0).copyTrimmedShape(start, stop, 'visibleCore')
  expect(part && agentOf(part, Line).getSvgPathData()).toBe(expected)
})

test('length, turns and copies', () => {
  const agent = line(0, 0, 0, 4)
  agent.setLength(10)
  expect(agent.getSvgPathData()).toBe('M0,0 L0,10')
  // Without a pivot the line turns about its middle, 0,5, which takes 0,0 to 5,5 and 0,10 to -5,5.
  agent.rotate(90)
  expect(agent.getSvgPathData()).toBe('M5,5 L-5,5')
  expect(agent.getActionButtonDefs()).toMatchObject({ tr: pt(5, 5), br: pt(-5, 5) })
  expect([agent.getStartAngle(), agent.getStopAngle()]).toEqual([0, Math.PI])
  const copy = agent.cloneTransformed(Matrix.translation(1, 2))
  expect(copy.id).toBe('')
  expect(agentOf(copy, Line).getSvgPathData()).toBe('M6,7 L-4,7')
  // The flip exchanges the two ends and the reversal exchanges them back, so what remains is the
  // shift of 2, from height 5 to 3.
  agent.offsetNormal(2)
  agent.flip('horizontal')
  agent.reverse()
  expect(agent.getSvgPathData()).toBe('M5,3 L-5,3')
  agent.setPointStop(agent.getPointStart())
  agent.setLength(7)
  expect(agent.getLength()).toBe(0)
})

/*
 * Checks in an open drawing how the type, count, angle and rotation handle of a row change its
 * stalls and its baseline. A fresh row is made before each test, and its expected numbers follow
 * from stalls that start out 102 wide and 216 long.
 */
import { beforeEach, expect, test } from 'vitest'
import type { ParkingStalls } from '.'
import '../../allShapes'
import { openTestDrawing } from '../../../diagram/drawing.testing'
import { kavri } from '../../../kavri'
import { HandleBehavior, type ParkingStallType } from '../../../tenum'
import { agentOf } from '../../agents'
import { createParkingStallsShape } from './create'

let row: ParkingStalls

beforeEach(() => {
  openTestDrawing()
  // A length of 360 has room for three stalls of 102, with 54 left over.
  const shape = createParkingStallsShape({ x: 0, y: 0 }, { x: 360, y: 0 })
  kavri.transactor.shapeAddOrdered(shape)
  row = agentOf(shape)
  row.refreshNonCoreElements()
})

test('another type lays the stalls along the baseline and back', () => {
  const set = (type: ParkingStallType) => {
    row.setStallType(type)
    return [row.getStallWidth(), row.getStallLength(), row.getStallSeparator()]
  }
  expect(set('parallel1')).toEqual([216, 102, 'line'])
  expect(set('parallel2')).toEqual([216, 102, 'tee'])
  // An unknown type keeps both the size and the tee from the step before.
  expect(set('unheard of' as never)).toEqual([216, 102, 'tee'])
  expect(set('standard')).toEqual([102, 216, 'line'])
})

test('the row grows from its middle for more stalls, and for turned ones', () => {
  row.setStallCount(5)
  expect([row.getPointStart()!.x, row.getPointStop()!.x]).toEqual([-75, 435])
  row.setStallAngle(30)
  // At 30 degrees a stall takes 102 / sin 30 = 204 of the baseline, and five take 1020.
  expect([row.getStallCount(), row.getLength()]).toEqual([5, 1020])
  // A row of 100 is too short for one stall at either angle, so turning it leaves its length
  // alone.
  row.setPointStop({ x: row.getPointStart()!.x + 100, y: 0 })
  row.setStallAngle(90)
  expect([row.getStallCount(), row.getLength()]).toEqual([0, 100])
})

test('the middle separator turns the stalls; back where it was, so is the row', () => {
  const handles = row.getDragHandleDefs()
  expect(handles.map(({ behavior }) => behavior)).toEqual([
    HandleBehavior.endPointDrag,
    HandleBehavior.endPointDrag,
    HandleBehavior.rotate,
  ])
  const start = row.getPosition()
  const before = row.node.outerHTML
  const drag = (dx: number, dy: number, suppressHandleSnap = false) => {
    row.dragHandle(start, handles[2]!, dx, dy, { suppressHandleSnap })
    return [row.getStallRotation(), row.getStallCount()]
  }
  // The steps share one start record, so their offsets don't add up. The first brings the handle
  // level with the baseline, which is a quarter turn.
  expect(drag(-216, -216)).toEqual([90, 3])
  expect(drag(-8, 0, true)).toEqual([2, 3])
  expect(drag(-8, 0)).toEqual([0, 3])
  // Compares the whole markup, so a baseline refitted to three stalls, or marks left from an
  // earlier step, would show up.
  expect(row.node.outerHTML).toBe(before)
})

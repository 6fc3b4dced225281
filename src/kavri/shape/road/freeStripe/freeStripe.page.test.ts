/*
 * Exercises a free stripe in an open drawing, through the same drop commands, clicks and handle
 * drags that a user makes. The stripe runs from x = 0 to x = 240, so a position divided by 240
 * gives the fraction at which a section starts. Because commands replace the element, the helpers
 * look the stripe up by its id on each call and never hold on to an agent.
 */
import { beforeEach, expect, test } from 'vitest'
import { openTestDrawing } from '../../../diagram/drawing.testing'
import { kavri } from '../../../kavri'
import type { StripePattern } from '../../../tenum'
import { GeomPoint } from '../../../utility/GeomPoint'
import '../../allShapes'
import { agentOf } from '../../agents'
import type { FreeStripe } from '.'
import { createFreeStripeShape } from './create'

let id: string
/** Commands and undo replace the element. */
const stripe = () => agentOf<FreeStripe>(kavri.diagramManager.findById(id)!)

beforeEach(() => {
  openTestDrawing()
  const shape = createFreeStripeShape({ x: 0, y: 0 }, { x: 240, y: 0 })
  kavri.transactor.shapeAddOrdered(shape)
  id = shape.id
})

const drop = (argument: string, x: number) =>
  kavri.transactor.onDropCommand(stripe().node, 'patternset', argument, new GeomPoint(x, 2))
const sections = () =>
  stripe()
    .getSections()
    .map(({ pattern, startPct }) => [pattern, startPct])
const painted = () => stripe().getComponent('visibleCore')!.getAttribute('d')
const targets = () =>
  Array.from(stripe().node.querySelectorAll('.kvr-stripe-selection'), (target) => target.getAttribute('d'))
/**
 * Priority 1 is what the stripe gives to the handles of its breaks; those of the path have other
 * numbers.
 */
const breaks = () =>
  stripe()
    .getDragHandleDefs()
    .filter(({ priority }) => priority === 1)

test('stripe tools split it and change the section under them', () => {
  drop('split', 120)
  expect(sections()).toEqual([
    ['singlesolid', 0],
    ['singlesolid', 0.5],
  ])
  expect([targets(), breaks().map(({ ptUser }) => ptUser!.x)]).toEqual([
    ['M0,0 L120,0', 'M120,0 L240,0'],
    [120],
  ])
  drop('singledash', 180)
  expect(stripe().getSections()[1]).toEqual({
    pattern: 'singledash',
    startPct: 0.5,
    paintable: true,
    dashLength: 96,
    gapLength: 48,
    initDash: 96,
    initGap: 0,
  })
  // The second section is 120 long. Its dash of 96 ends at 216, and the gap of 48 would reach 264,
  // past the end, so no further dash is painted.
  expect(painted()).toBe('M0,0 L120,0 M120,0 L216,0')
  // One undo takes back the dashes, the other the split.
  kavri.transactor.transactionUndo()
  kavri.transactor.transactionUndo()
  expect(sections()).toEqual([['singlesolid', 0]])
})

test('something of it stays visible', () => {
  drop('invisible', 60)
  // The only visible section can't be hidden, so the drop changes nothing.
  expect(sections()).toEqual([['singlesolid', 0]])
  drop('split', 120)
  drop('invisible', 60)
  drop('invisible', 180)
  // The first section was hidden, and hiding the second was refused.
  expect(painted()).toBe('M120,0 L240,0')
})

test('clicks choose a section and then the whole stripe again', () => {
  const click = (x: number) => {
    stripe().notifyMouseUp({ kavriUserPt: new GeomPoint(x, 0) })
    return stripe().idSelectedComponent
  }
  expect(click(168)).toBeUndefined()
  drop('split', 120)
  // 168 of 240 is 0.7, past the break at 0.5, so section 1 is chosen.
  expect([click(168), stripe().getPropertyUI()]).toEqual([1, 'FreeStripeSectionPropertyUI'])
  stripe().setStripePattern('doubledash')
  stripe().setStripeDashLength(60)
  expect([stripe().getStripeDashLength(), stripe().getStripeGapLength()]).toEqual([60, 48])
  expect(click(168)).toBeUndefined()
  // With no section selected, the pattern applies to the whole stripe and the split is gone.
  stripe().setStripePattern('circles')
  expect(sections()).toEqual([['circles', 0]])
})

// A double pattern counts as 2.5 line widths instead of one, hence the wider band.
test.each<[StripePattern, number]>([
  ['singlesolid', 16],
  ['doubledash', 22],
])('%s: the mark is %i in wide', (pattern, width) => {
  stripe().setStripePattern(pattern)
  expect(stripe().getStripeSelectionMarkWidth()).toBe(width)
})

test('a section begins where it did when an end of the stripe is dragged', () => {
  drop('split', 120)
  const end = stripe()
    .getDragHandleDefs()
    .find(({ ptUser }) => ptUser?.x === 240)!
  const start = stripe().getPosition()
  // The stripe shrinks to 40, and the break at 120 lies beyond its end.
  stripe().dragHandle(start, end, -200, 0, {})
  expect(sections()).toEqual([['singlesolid', 0]])
  // Measured again from the start position, the stripe grows to 480, so the lost section returns
  // at 120 / 480 = 0.25.
  stripe().dragHandle(start, end, 240, 0, { bFinal: true })
  expect(sections()).toEqual([
    ['singlesolid', 0],
    ['singlesolid', 0.25],
  ])
})

test('a break is dragged along the stripe, and off its end', () => {
  drop('split', 120)
  const [handle] = breaks()
  const start = stripe().getPosition()
  stripe().dragHandle(start, handle!, 60, 0, {})
  expect(sections()[1]).toEqual(['singlesolid', 0.75])
  // The break would land at 239 of 240; when such a drag ends, the short rest is dropped along
  // with its handle.
  stripe().dragHandle(start, handle!, 119, 0, { bFinal: true })
  expect([sections(), breaks()]).toEqual([[['singlesolid', 0]], []])
})

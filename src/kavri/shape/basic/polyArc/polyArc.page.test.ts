/*
 * Drives poly arcs on a test drawing through the calls that pointer, keyboard and menu handling
 * would make, and mostly checks the resulting path text. Each test starts with a freshly opened
 * drawing and builds its own element, either from a start point or from given path data. Within a
 * test the steps often build on each other: a drag or move starts from the path the previous one
 * left.
 */
import { beforeEach, describe, expect, test } from 'vitest'
import { openTestDrawing } from '../../../diagram/drawing.testing'
import { Topic } from '../../../tenum'
import { releaseAll, subscribe } from '../../../topic'
import { GeomPoint } from '../../../utility/GeomPoint'
import { Matrix } from '../../../utility/Matrix'
import { agentOf } from '../../agents'
import { at, drag, show } from '../../paths.testing'
import type { MenuItem } from '../../types'
import { PolyArc } from '.'
import { createArc, createLine, createPolyArc } from './create'
import '.'

beforeEach(() => openTestDrawing())

const pt = (x: number, y: number) => new GeomPoint(x, y)
/**
 * The element is created at the origin, then its data is replaced before it is shown, so a test
 * can begin with any finished path.
 */
const path = (pathData: string) => {
  const element = createPolyArc(pt(0, 0))
  element.setAttribute('d', pathData)
  return show<PolyArc>(element)
}
const dataOf = (agent: PolyArc) => agent.getSvgPathData()
const CONTINUE = 0
const COMPLETE = 1
const CANCEL = 2
/**
 * Two lines of 100 each, 200 in all; the trimming and handle tests count on these lengths.
 */
const corner = 'M0,0 L100,0 L100,100'

describe('drawing vertex by vertex', () => {
  const start = pt(0, 0)

  test('a double click ends the path at its first click', () => {
    const agent = show<PolyArc>(createPolyArc(start))
    agent.drawOnMouseMove(start, at(100, 60))
    agent.drawOnMouseDown(at(100, 60))
    agent.drawOnMouseMove(start, at(200, 0))
    expect(agent.drawOnMouseDown(at(200, 0))).toBe(CONTINUE)
    // The second press, with no move in between, ends the drawing and adds no duplicate of 200,0.
    expect(agent.drawOnMouseDown(at(200, 0))).toBe(COMPLETE)
    expect(dataOf(agent)).toBe('M0,0 L100,60 L200,0')
  })

  test('a right click ends it where the pointer is, but not before the second vertex', () => {
    const agent = show<PolyArc>(createPolyArc(start))
    agent.drawOnMouseMove(start, at(100, 60))
    // Too early to end the path, but the press still fixes the vertex: 100,60 is in the final
    // data.
    expect(agent.drawOnMouseDown(at(100, 60, { button: 2 }))).toBe(CONTINUE)
    agent.drawOnMouseMove(start, at(200, 0))
    expect(agent.drawOnMouseDown(at(200, 0, { button: 2 }))).toBe(COMPLETE)
    expect(dataOf(agent)).toBe('M0,0 L100,60 L200,0')
  })

  test('a held press leaves a vertex every 50 pixels', () => {
    const agent = show<PolyArc>(createPolyArc(start))
    // Distance counts from the last vertex left. 10,10 is about 14 from the start and 40,40 about
    // 57, so the latter becomes a vertex; 70,70 is only 42 beyond it, and 100,100 is 85 beyond it.
    for (const x of [10, 40, 70, 100]) agent.drawOnMouseMove(start, at(x, x, { buttons: 1 }))
    expect(agent.drawOnMouseUp(start, at(100, 100))).toBe(CONTINUE)
    // The same release continues the drawing with the default pointer but completes it for touch.
    expect(agent.drawOnMouseUp(start, at(100, 100, { pointerType: 'touch' }))).toBe(COMPLETE)
    expect(dataOf(agent)).toBe('M0,0 L40,40 L100,100')
  })

  // The first place, 10 from the start, is too near to leave a vertex; the others are far enough
  // apart. In the second row, 1e6 is cut to 190080.
  test.each([
    ['', [pt(0, 10), pt(0, 60), pt(60, 60), pt(60, 0)], 'M0,0 L0,60 L60,60 L60,0'],
    [', within the limits of the drawing', [pt(0, 10), pt(0, 1e6), pt(0, -60)], 'M0,0 L0,190080 L0,-60'],
  ])('on a busy page, too, where one move stands for several%s', (_, places, data) => {
    const agent = show<PolyArc>(createPolyArc(start))
    const matrix = document.querySelector<SVGGElement>('#kvr-host')!.getScreenCTM()!
    const getCoalescedEvents = () =>
      places.map((place) => {
        // Events carry screen coordinates, so each place is taken through the matrix of the host
        // group first; the drawing then finds it at the intended user coordinates.
        const { x: clientX, y: clientY } = new DOMPoint(place.x, place.y).matrixTransform(matrix)
        return new PointerEvent('pointermove', { clientX, clientY })
      })
    const { x, y } = places.at(-1)!
    agent.drawOnMouseMove(start, at(x, y, { buttons: 1, getCoalescedEvents }))
    expect(agent.drawOnMouseUp(start, at(x, y, { pointerType: 'touch' }))).toBe(COMPLETE)
    expect(dataOf(agent)).toBe(data)
  })

  test('a tap draws nothing', () => {
    const agent = show<PolyArc>(createPolyArc(start))
    agent.drawOnMouseMove(start, at(1, 1))
    expect(agent.drawOnMouseUp(start, at(1, 1, { pointerType: 'touch' }))).toBe(CANCEL)
  })

  test('Escape takes back one vertex, then the drawing', () => {
    const agent = path('M0,0 A50 50 0 0 1 100,0 L200,50')
    // One vertex goes, and what remains is a straight line to 100,0, although an arc led there
    // before. With a single segment left, the next call cancels the drawing.
    expect(agent.drawDelete()).toBe(CONTINUE)
    expect(dataOf(agent)).toBe('M0,0 L100,0')
    expect(agent.drawDelete()).toBe(CANCEL)
  })
})

describe('drawing one segment', () => {
  test('arcs are as wide as their radius, short ones straight', () => {
    const start = pt(0, 0)
    const agent = show<PolyArc>(createArc(start))
    // The distance to 6,8 is 10, which stays straight; to 30,40 it is 50, which becomes the
    // radius.
    agent.drawOnMouseMove(start, at(6, 8))
    expect(dataOf(agent)).toBe('M0,0 L6,8')
    agent.drawOnMouseMove(start, at(30, 40))
    expect(dataOf(agent)).toBe('M0,0 A50 50 0 0 0 30,40')
    expect(agent.drawOnMouseUp(start, at(30, 40))).toBe(COMPLETE)
    // Once the release has completed the arc, drawing on to 99,99 leaves it alone.
    agent.newShapeDrawTo(start, pt(99, 99))
    expect(dataOf(agent)).toBe('M0,0 A50 50 0 0 0 30,40')
  })

  test('the canvas ends the line', () => {
    const agent = show<PolyArc>(createLine(pt(0, 0)))
    agent.drawOnMouseMove(pt(0, 0), at(190000, 5000))
    // A move past the limit is ignored and the last good end stays, whereas the held press above
    // is cut off at the limit.
    agent.drawOnMouseMove(pt(0, 0), at(190100, 5000))
    expect(dataOf(agent)).toBe('M0,0 L190000,5000')
  })
})

describe('handles', () => {
  test('stand on vertices and in the middle of segments', () => {
    const agent = path('M0,0 L100,0 A50 50 0 0 1 200,0')
    const handles = agent.getDragHandleDefs()
    // Cutting nine characters leaves the vertex number, or the segment number with `-amp` for a
    // handle in the middle. The one at 150,-50 sits on top of a half circle: radius 50 over a
    // chord of 100.
    expect(handles.map(({ idHandle }) => idHandle?.slice(9))).toEqual(['0', '1-amp', '1', '2-amp', '2-2'])
    expect(handles.map(({ ptUser }) => `${ptUser}`)).toEqual(['0,0', '50,0', '100,0', '150,-50', '200,0'])
  })

  test('bend a line by 10 pixels, not by 2, and an arc back into a line', () => {
    const agent = path('M0,0 L100,0')
    drag(agent, '1-amp', 0, 2)
    expect(dataOf(agent)).toBe('M0,0 L100,0')
    // Half the chord is 50 and the height 10, so the radius is (50² + 10²) / (2 · 10) = 130.
    drag(agent, '1-amp', 0, 10)
    expect(dataOf(agent)).toMatch(/^M0,0 A130/)
    // Going back by 9 leaves a height of 1, small enough to snap to a line. With snapping
    // suppressed, even 2 bends it.
    drag(agent, '1-amp', 0, -9)
    expect(dataOf(agent)).toBe('M0,0 L100,0')
    drag(agent, '1-amp', 0, 2, { suppressHandleSnap: true })
    expect(dataOf(agent)).toMatch(/^M0,0 A/)
  })

  test('ends are aligned with their neighbour, inner vertices are not', () => {
    const agent = path(corner)
    // The end would land on 103,120, but x snaps to the 100 of its neighbour. Later the start
    // would land on -10,1 and takes y = 3 from vertex 1, which had itself kept its 3.
    drag(agent, '2', 3, 20)
    expect(dataOf(agent)).toBe('M0,0 L100,0 L100,120')
    drag(agent, '1', 0, 3)
    expect(dataOf(agent)).toBe('M0,0 L100,3 L100,120')
    drag(agent, '0', -10, 1)
    expect(dataOf(agent)).toBe('M-10,3 L100,3 L100,120')
  })
})

test('moves as a whole', () => {
  const agent = path('M0,0 A50 50 0 0 1 100,0 L100,100')
  agent.offset(5, 5)
  expect(dataOf(agent)).toBe('M5,5 A50 50 0 0 1 105,5 L105,105')
  // Running the arc backwards swaps its sweep flag, as mirroring does below; turning and scaling
  // leave the flag alone.
  agent.reverse()
  expect(dataOf(agent)).toBe('M105,105 L105,5 A50 50 0 0 0 5,5')
  agent.rotate(90, pt(0, 0))
  expect(dataOf(agent)).toBe('M-105,105 L-5,105 A50 50 0 0 0 -5,5')
  const copy = agentOf(agent.cloneTransformed(Matrix.scaling(2)), PolyArc)
  expect(dataOf(copy)).toBe('M-210,210 L-10,210 A100 100 0 0 0 -10,10')
  agent.flip('vertical')
  expect(dataOf(agent)).toBe('M-105,5 L-5,5 A50 50 0 0 1 -5,105')
})

test('parts of the path', () => {
  const agent = path(corner)
  const part = (element: SVGElement | undefined) => element && dataOf(agentOf(element, PolyArc))
  // The numbers are lengths taken off the start and the end. Nothing is returned when they use up
  // all 200, whether exactly (30 + 170) or with excess (150 + 60).
  expect(part(agent.copyTrimmedShape(10, 70))).toBe('M10,0 L100,0 L100,30')
  expect(part(agent.copyTrimmedShape(0, 100))).toBe('M0,0 L100,0')
  expect(part(agent.copyTrimmedShape(150, 60))).toBeUndefined()
  expect(part(agent.copyTrimmedShape(30, 170))).toBeUndefined()
  expect(agent.copyTrimmedShape(1, 1, 'x')?.getAttribute('kvr-role')).toBe('x')
})

// Half the stroke width is 2.5 and the tolerance 2. Beside the line the larger of the two decides,
// not their sum; past a butt end only the tolerance counts.
test.each([
  ['beside the line', 50, 2.4, true],
  ['too far beside it', 50, 2.6, false],
  ['beyond the end, within the tolerance', 100, 101.9, true],
  ['beyond the end, within the width', 100, 102.4, false],
])('hit: %s', (_, x, y, hit) => {
  const agent = path(corner)
  agent.node.setAttribute('stroke-width', '5')
  agent.node.setAttribute('stroke-linecap', 'butt')
  expect(agent.proximityTest(pt(x, y), 2)).toBe(hit)
  // A round cap reaches 2.5 past the end, so 102.4 now hits.
  agent.node.setAttribute('stroke-linecap', 'round')
  expect(agent.proximityTest(pt(100, 102.4), 2)).toBe(true)
})

test('commands offered on a segment', () => {
  const menu = (agent: PolyArc, x: number, y: number) => {
    const items: MenuItem[] = []
    agent.addCustomSegmentMenus(items, pt(x, y))
    return items as { label: string; run: () => void }[]
  }
  expect(menu(path('M0,0 L100,0'), 3, 3).map(({ label }) => label)).toEqual(['Split Segment'])
  expect(menu(path(corner), 3, 3)[0].label).toBe('Delete Segment')
  // The point lies beside the second segment, so both commands must publish index 1, counted from
  // zero.
  const [merge, split] = menu(path(corner), 102, 20)
  const heard: unknown[] = []
  releaseAll()
  subscribe(Topic.cmdSegmentMerge, (index) => heard.push(merge.label, index))
  subscribe(Topic.cmdSegmentSplit, (index) => heard.push(split.label, index))
  merge.run()
  split.run()
  expect(heard).toEqual(['Merge Segments', 1, 'Split Segment', 1])
})

test('changing returned segments leaves other paths alone', () => {
  const agent = path(corner)
  // Moves a point of a returned segment, then reads the path again: the geometry handed out must
  // not be shared.
  agent.getGeomSegments()[0].ptStart.offset(9, 9)
  expect(agent.getGeomPolyArc().getSvgPathData()).toBe(corner)
  expect([agent.isStraight(), agent.getPropertyUI(), agent.getChord()]).toEqual([true, undefined, undefined])
  expect(path('M0,0 A50 50 0 0 1 100,0').getCircleCenter()).toEqual(pt(50, 0))
})

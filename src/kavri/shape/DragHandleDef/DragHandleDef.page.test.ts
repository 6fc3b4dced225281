/*
 * Checks the handles drawn on shapes: their markup, the glyph for each behaviour, how an existing
 * element is refreshed or judged unfit for reuse, and how a drag is held to a path. Each test
 * builds a definition from a few fields and compares the SVG or the point that comes out.
 */
import { beforeEach, expect, test } from 'vitest'
import { openTestDrawing } from '../../diagram/drawing.testing'
import { kavri } from '../../kavri'
import { HandleBehavior } from '../../tenum'
import { GeomAlignRect } from '../../utility/GeomAlignRect'
import { GeomPoint } from '../../utility/GeomPoint'
import { GeomRect } from '../../utility/GeomRect'
import { roundSceneDistance } from '../../utility/Measurement'
import { agentOf } from '../agents'
import '../allShapes'
import { createRectangle } from '../basic/closed/create'
import { createWrapper } from '../symbol/cluster/create'
import { DragHandleDef, type DragHandleFields } from '.'

beforeEach(() => openTestDrawing())

/**
 * User coordinates have y pointing up, so this point appears as 100,50 in the markup expected
 * below.
 */
const ptUser = new GeomPoint(100, -50)
/**
 * Fields given by a test are spread last and replace these defaults.
 */
const make = (fields: DragHandleFields) =>
  new DragHandleDef({ idShape: 'kvr-s-1', idHandle: 'kvr-s-1-hx', ptUser, ...fields })

// The square of 6 pixels is centred on the point, hence x = 100 - 3 = 97. The angle is written in
// whole degrees, -12.5 becoming -13.
test('a handle says whose it is and what it does, in device pixels', () => {
  const handle = make({ behavior: HandleBehavior.resizeProportional, rotationDeg: -12.5 }).dragHandleCreate()!
  const [metadata, touch, glyph] = handle.children
  expect(metadata.outerHTML).toBe('<metadata sownerShapeId="kvr-s-1" shandleIndex="0"></metadata>')
  expect(touch.outerHTML).toContain('cx="100" cy="50" r="6"')
  expect(touch.getAttribute('cursor')).toBe('crosshair')
  expect(glyph.outerHTML).toBe(
    '<rect x="97" y="47" width="6" height="6" cursor="crosshair" transform="rotate(-13,100,50)" id="h-kvr-s-1-hx"></rect>',
  )
})

// For the crop handles the end of the id sets the shape: "hrb" draws two arms of 15 pixels, to the
// left and up from the corner, and "hml" a single upright bar.
test.each([
  [HandleBehavior.rotate, 'kvr-s-1-hrot', 'circle'],
  [HandleBehavior.arcCurve, 'kvr-s-1-h1', 'M100,46.43L94.9,50L100,53.57L105.1,50L100,46.43'],
  [HandleBehavior.cropProportional, 'kvr-s-1-hrb', 'M100,50L85,50M100,50L100,35'],
  [HandleBehavior.cropNonProportional, 'kvr-s-1-hml', 'M100,42.5L100,57.5'],
  [HandleBehavior.patternBreak, 'kvr-s-1-h2', 'M97.75,44L97.75,56M102.25,44L102.25,56'],
])('glyph of behaviour %s', (behavior, idHandle, expected) => {
  expect(make({ behavior, idHandle }).dragHandleCreate()!.outerHTML).toContain(expected)
})

// Replacing an element that the pointer holds could break off the drag, so identity is compared as
// well as markup. The element must also point to the new definition afterwards.
test('a refresh moves the parts that the pointer may hold, and replaces none', () => {
  const element = make({
    behavior: HandleBehavior.cropProportional,
    idHandle: 'kvr-s-1-hlt',
  }).dragHandleCreate()!
  const parts = [...element.querySelectorAll('*')]
  const moved = make({
    behavior: HandleBehavior.cropProportional,
    idHandle: 'kvr-s-1-hlt',
    ptUser: new GeomPoint(7, 0),
  })
  moved.dragHandleRefresh(element)
  expect([...element.querySelectorAll('*')]).toEqual(parts)
  expect(element.outerHTML).toBe(moved.dragHandleCreate()!.outerHTML)
  expect(element._kavriHandleDef).toBe(moved)
})

// A shift of 5 keeps the outline, but a width of 21 instead of 20 or a turn of 5 degrees does not.
// Without a rectangle to outline no element is made.
test('an outline that only moved is kept, one of another size is made anew', () => {
  const drag = (x: number, width: number, rotateDeg = 0) => {
    const rAlign = new GeomRect({ x, y: 0, width, height: 10 })
    const largeHandleAlign = new GeomAlignRect({ rAlign, rotateDeg })
    return make({ behavior: HandleBehavior.shapeDrag, largeHandleAlign })
  }
  const element = drag(0, 20).dragHandleCreate()!
  const matches = [drag(5, 20), drag(0, 21), drag(0, 20, 5)].map((def) => def.isMatchingHandleShape(element))
  expect(matches).toEqual([true, false, false])
  expect(make({ behavior: HandleBehavior.shapeDrag }).dragHandleCreate()).toBeUndefined()
})

// The pointer at 124.8,30 is nearest to the first leg of the path, at 124.8,0, and rounding the
// distance from 0,0 gives 120. The record at handleDefIndex takes over the new place. Without a
// constraint the point comes back unchanged.
test('a constrained handle stays on its path, at a round distance, and its record follows', () => {
  const owner = createWrapper(createRectangle({ x: 0, y: 0 }, 10, 10))
  kavri.transactor.shapeAddOrdered(owner)
  const records = [{ ptRef: '0,0', ptHandle: '0,0', handleRotation: null, transform: '' }]
  agentOf(owner).setMetadata('handles', records)
  const handle = make({
    idShape: owner.id,
    dragConstraintPathData: 'M0,0L200,0L200,200',
    roundingFunction: roundSceneDistance,
    ptRoundingRef: '0,0',
    handleDefIndex: 0,
  })
  const free = new GeomPoint(124.8, 30)
  expect(String(handle.dragTo(free))).toBe('120,0')
  expect(agentOf(owner).getMetadata('handles')).toEqual([
    { ptRef: '0,0', ptHandle: '120,0', handleRotation: 0, transform: 'matrix(1,0,0,-1,120,0)' },
  ])
  expect(String(make({}).dragTo(free))).toBe('124.8,30')
})

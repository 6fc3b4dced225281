import { expect, test } from 'vitest'
import { GeomLine } from '../../utility/GeomLine'
import { readPolyArc } from '../../utility/GeomPath'
import { allCorners, type Band, mapCorners, stripeEnd } from './band'
import { type CrossedStreet, fitToStreet } from './snap'

/** A street of 200 in along the path, which lies between y = -100 and 100 around the crosswalk. */
function streetAlong(pathData: string): CrossedStreet {
  const border = (offset: number) => {
    const path = readPolyArc(pathData).clone()
    path.offsetNormal(offset)
    return path
  }
  const axis = readPolyArc(pathData)
  return {
    axis,
    width: 200,
    borders: [border(100), border(-100)],
    contains: (point) => {
      const { fromStartPercent, normal } = axis.getOffsetsToPoint(point)!
      return fromStartPercent > 0 && fromStartPercent < 1 && Math.abs(normal) < 100
    },
  }
}
const across = (x: number, y: number, lean = 0): Band => ({
  line: new GeomLine({ x: x - lean, y: y - 40 }, { x: x + lean, y: y + 40 }),
  width: 64,
  reach: allCorners(40),
})
const straight = streetAlong('M0,0L1000,0')

test('a crosswalk reaches squarely from border to border', () => {
  const fitted = fitToStreet(across(300, 30), straight, 8)!
  expect(String(fitted.line.getSvgPathData())).toBe('M300,-100 L300,100')
  expect([fitted.reach, fitted.endAngles]).toEqual([allCorners(100), allCorners(0)])
})

test.each([
  [10, 'M0,0L1000,0'],
  [-25, 'M1000,0L0,0'],
])('at %s° to square, its stripes end on the borders and run along them', (degrees, pathData) => {
  const lean = 40 * Math.tan((degrees * Math.PI) / 180)
  const fitted = fitToStreet(across(300, 0, lean), streetAlong(pathData), 8)!
  const ends = mapCorners(
    {
      topLeft: 'topLeft',
      topRight: 'topRight',
      bottomLeft: 'bottomLeft',
      bottomRight: 'bottomRight',
    } as const,
    (corner) => stripeEnd(fitted, corner).y,
  )
  const on = (y: number) => expect.closeTo(y, 3)
  expect(ends).toEqual({ topLeft: on(-100), topRight: on(100), bottomLeft: on(-100), bottomRight: on(100) })
  expect(fitted.endAngles).toEqual(allCorners(expect.closeTo(degrees, 3)))
})

test('on a curve, every stripe end lies on a border', () => {
  const curve = streetAlong('M-500,-500A500 500 0 0 0 0,0A500 500 0 0 0 500,-500')
  const fitted = fitToStreet(across(60, 0), curve, 8)!
  for (const corner of ['topLeft', 'topRight', 'bottomLeft', 'bottomRight'] as const) {
    const end = stripeEnd(fitted, corner)
    const gaps = curve.borders.map((border) => Math.abs(border.getOffsetsToPoint(end)!.normal))
    expect(Math.min(...gaps), corner).toBeLessThan(0.01)
  }
})

test.each<[string, Band, string | undefined]>([
  ['beside the street', across(300, 400), undefined],
  ['beyond its end', across(1100, 0), undefined],
  ['half beyond its end: only centred', across(990, 30), 'M990,-40 L990,40'],
])('%s', (_, band, expected) => {
  const fitted = fitToStreet(band, straight, 8)
  expect(fitted?.line.getSvgPathData()).toBe(expected)
  expect(fitted?.endAngles).toBeUndefined()
})

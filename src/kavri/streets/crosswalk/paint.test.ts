import { describe, expect, test } from 'vitest'
import type { CrosswalkStripeType } from '../../tenum'
import { GeomLine } from '../../utility/GeomLine'
import { allCorners, type Band } from './band'
import { background, type CrosswalkStyle, type Painted, paint, slantOf } from './paint'

const band: Band = { line: new GeomLine({ x: 0, y: 0 }, { x: 240, y: 0 }), width: 64, reach: allCorners(120) }
const style: CrosswalkStyle = {
  type: 'horizontal',
  outsideWidth: 8,
  insideWidth: 12,
  insideGap: 18,
  endAngles: allCorners(0),
}
const draw = (type: CrosswalkStripeType, more: Partial<CrosswalkStyle> = {}) =>
  paint(band, { ...style, type, ...more }).map(describePart)

function describePart(part: Painted): string {
  if (part.kind === 'bar') return `bar ${part.x},${part.y} ${part.width}x${part.height}`
  return part.kind === 'area'
    ? part.points.join(' ')
    : `${part.outline.join(' ')} along ${part.line.getSvgPathData()}`
}

const top = '0,36 0,28 240,28 240,36'
const bottom = '0,-28 0,-36 240,-36 240,-28'
const bars = [9, 39, 69, 99, 129, 159, 189, 219].map((x) => `bar ${x},-32 12x64`)

describe('stripes', () => {
  test.each<[CrosswalkStripeType, Partial<CrosswalkStyle>, string[]]>([
    ['horizontal', {}, [top, bottom]],
    ['unheard of' as 'horizontal', {}, [top, bottom]],
    ['vertical', {}, bars],
    ['vertical', { insideWidth: 0, insideGap: 0 }, []],
    ['ladder', {}, [top, bottom, ...bars]],
    ['solid', {}, ['0,32 0,-32 240,-32 240,32']],
    ['dashed', {}, [`${top} along M0,32 L240,32`, `${bottom} along M0,-32 L240,-32`]],
    ['horizontal', { outsideWidth: 0 }, ['0,32 0,32 240,32 240,32', '0,-32 0,-32 240,-32 240,-32']],
  ])('%s %o', (type, more, expected) => {
    expect(draw(type, more)).toEqual(expected)
  })

  test('zebra bars lean by 20° and stay between the ends', () => {
    const [, , first, ...others] = draw('zebra', { insideWidth: 18, insideGap: 12 })
    expect(first).toBe('47.647,32 24.353,-32 42.353,-32 65.647,32')
    expect(others).toHaveLength(5)
  })

  test('ends run along the border that they meet', () => {
    const endAngles = { topLeft: 45, topRight: -45, bottomLeft: 0, bottomRight: 90 }
    expect(draw('horizontal', { endAngles })).toEqual([
      '-4,36 4,28 236,28 244,36',
      '0,-28 0,-36 244,-32 236,-32',
    ])
  })
})

test('the background lies under the stripes, and is never turned inside out', () => {
  expect([background(band, 8), background(band, 300)]).toEqual([
    { x: 4, y: -32, width: 232, height: 64 },
    { x: 0, y: -32, width: 240, height: 64 },
  ])
})

test.each([
  ['along slanted borders', [152, 88, 88, 152], '-28,32 36,-32 268,-32 204,32'],
  ['along borders that are not parallel', [152, 100, 88, 152], '-28,32 36,-32 268,-32 216,32'],
  ['along a border on the left only', [152, 120, 120, 120], '-28,32 4,-32 236,-32 236,32'],
])('the background is cut %s', (_, [topLeft, topRight, bottomLeft, bottomRight], expected) => {
  const slanted = { ...band, reach: { topLeft, topRight, bottomLeft, bottomRight } }
  const { stretch, lean, shift, outline } = slantOf(slanted, { outsideWidth: 8, endAngles: allCorners(45) })!
  const { x, y, width, height } = background(slanted, 8)
  const corners = outline ?? [
    { x, y: y + height },
    { x, y },
    { x: x + width, y },
    { x: x + width, y: y + height },
  ]
  const painted = corners.map((one) => `${Math.round(stretch * one.x + lean * one.y + shift)},${one.y}`)
  expect(painted.join(' ')).toBe(expected)
})

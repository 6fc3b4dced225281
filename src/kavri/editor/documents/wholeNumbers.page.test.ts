import { expect, test } from 'vitest'
import { parseSvg } from '../../utility/parseSvg'
import { toLegible } from './legible'
import { keepNumbersWhole } from './wholeNumbers'

const PAGES = [0, 400].map((left) => ({ left, top: 0, width: 400, height: 400 }))

interface Printed {
  x: number
  y: number
  width: number
  height: number
}

/** Prints on two pages, with a seam at 400, and answers where the texts are. */
async function print(shapes: string, leastSize = 0.5): Promise<Record<string, Printed>> {
  const drawing = parseSvg(`<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 800 400">${shapes}</svg>`)!
  await keepNumbersWhole(drawing, PAGES, false, leastSize)
  drawing.setAttribute('width', '800')
  document.body.replaceChildren(drawing)
  const { x, y } = drawing.getBoundingClientRect()
  const corners = Array.from(drawing.querySelectorAll('text'), (text) => {
    const { left, top, width, height } = text.getBoundingClientRect()
    return [text.textContent, { x: left - x, y: top - y, width, height }]
  })
  return Object.fromEntries(corners)
}

test('the length of a curve leaves a seam beside the curve, not on its inside', async () => {
  const measured = (path: string, text: string) => {
    const line = `d="${path}" fill="none" stroke="#000"`
    return `<g><path kvr-role="core" ${line}/><path kvr-role="visibleCore" ${line}/><g kvr-agent="text">${text}</g></g>`
  }
  const texts = await print(`
    ${measured('M250,300 A150,150 0 0 1 550,300', '<text x="380" y="145" font-size="12">20 ft</text>')}
    ${measured('M100,120 L700,120', '<text x="200" y="115" font-size="12">50 ft</text>')}`)
  expect(texts['20 ft'].y).toBeLessThan(160)
})

test('between other texts a long one leaves a seam first, for a short one finds room anywhere', async () => {
  const texts = await print(`<g font-size="12">
    <text x="388" y="196">Oak</text>
    <text x="312" y="201">Harbor Road North</text>
    <text x="200" y="184">MMMMMMMMMMMMMMMMMM</text>
    <text x="200" y="217">MMMMMMMMMMMMMMMMMM.</text></g>`)
  expect([texts['Harbor Road North'].x, texts.Oak.x].map(Math.round)).toEqual([306, 400])
})

const wall = (...ends: [x1: number, y1: number, x2: number, y2: number]) => {
  const [x1, y1, x2, y2] = ends
  return `<g kvr-agent="structureWall" stroke="#000" stroke-width="6"><metadata sprofile="M${x1},${y1} L${x2},${y2}"/>
    <path d="M${x1},${y1} L${x2},${y2}"/></g>`
}

test('in a turned house the length of a wall moves along its line, not behind it', async () => {
  const shelves = Array.from({ length: 25 }, (_, i) => `M${130 + 5 * i},100 v150`).join(' ')
  const texts = await print(`<path d="${shelves}" stroke="#000"/>${wall(217, 100, 317, 273)}
    <g><metadata slayer="topmost"/><path transform="translate(200,100) rotate(60)" d="M0,0 L200,0" stroke="#00F"/>
    <g font-size="12"><text x="222" y="200">9 ft</text></g></g>`)
  const { x, y } = texts['9 ft']
  expect(y).toBeGreaterThan(200)
  expect(x).toBeLessThan(200 + (y - 100) / Math.sqrt(3))
})

/** The number of a measured point beside its cross. */
const measured = (x: number, y: number, number: string) =>
  `<g kvr-agent="measurementLayer" font-size="12"><path d="M${x - 4},${y} h8 M${x},${y - 4} v8" stroke="#00F"/>
    <text x="${x + 5}" y="${y - 3}">${number}</text></g>`
const length = (y: number, from: number, to: number, number: string) =>
  `${wall(from, y - 12, to, y - 12)}
    <g><metadata slayer="topmost"/><path transform="translate(${(from + to) / 2},${y})" d="M${(from - to) / 2},0 L${(to - from) / 2},0" stroke="#00F"/>
    <g font-size="12" text-anchor="middle"><text x="${(from + to) / 2}" y="${y + 14}">${number}</text></g></g>`

test('the length of a wall makes room for the number of a point, or the point for it in a narrow room', async () => {
  const { 4: usual } = await print(measured(108, 216, '4'))
  const texts = await print(`${length(100, 100, 300, '5.20 m')}${length(200, 100, 142, '2.60 m')}
    ${measured(192, 116, '3')}${measured(108, 216, '4')}`)
  expect(Math.abs(texts['5.20 m'].x - 182)).toBeGreaterThan(10)
  expect(texts['3'].x).toBeCloseTo(197, 0)
  expect(Math.abs(texts['2.60 m'].x - 102)).toBeLessThan(5)
  expect(Math.hypot(texts['4'].x - usual.x, texts['4'].y - usual.y)).toBeGreaterThan(5)
})

const hatched = (x: number, y: number, width: number, height: number) =>
  `<path d="${Array.from({ length: width / 2 }, (_, i) => `M${x + 2 * i},${y} v${height}`).join(' ')}" stroke="#000"/>`

test('the length of a wall leaves the only clear place beside a point to the number that has to move there', async () => {
  const texts = await print(`${hatched(170, 150, 36, 46)}${hatched(204, 200, 96, 40)}
    ${length(200, 100, 300, '5.20 m')}${measured(200, 200, '3')}${measured(208, 192, '4')}`)
  expect(texts['3'].x + texts['3'].width).toBeLessThan(204)
  expect(texts['3'].y).toBeGreaterThan(200)
  expect(texts['3'].y).toBeLessThan(210)
})

test('where two lengths of walls have room for one, the other is left out with its line', async () => {
  const texts = await print(`${length(100, 100, 140, '2.60 m')}${length(102, 100, 140, '4.55 m')}`)
  expect(Object.keys(texts)).toHaveLength(1)
  expect(document.querySelectorAll('path[transform]')).toHaveLength(1)
})

test('a number for which the nearest room would be that of another point goes on to where it isn’t', async () => {
  const texts = await print(`${measured(300, 175, '11')}${measured(300, 145, '13')}
    <text x="100" y="220" font-size="60">2222 Miller</text>`)
  expect(texts['11'].y).toBeGreaterThan(210)
})

test('a number beneath the disc of a reference point isn’t paler than others', async () => {
  const reference = (x: number) =>
    `<g kvr-agent="referencePoint"><circle kvr-role="circle" cx="${x}" cy="200" r="14" fill="#FFF" fill-opacity="0.5"/></g>`
  await print(`<text x="100" y="205" font-size="12">2.14 m</text>
    <g kvr-agent="measurementLayer">${reference(100)}${reference(300)}<text x="310" y="190" font-size="12">B</text></g>`)
  const discs = Array.from(document.querySelectorAll('circle'), (disc) => disc.getAttribute('fill-opacity'))
  expect(discs).toEqual(['0', '0.5'])
})

test('in a narrow room a length is written smaller as far as it can be read, the more so the finer a picture is', async () => {
  const room = `${wall(100, 100, 100, 300)}${wall(142, 100, 142, 300)}
    <g><metadata slayer="topmost"/><path transform="translate(115,200) rotate(90)" d="M-95,0 L95,0" stroke="#00F"/>
    <g font-size="12" text-anchor="middle"><text x="136" y="212">5.20 m</text></g></g>`
  const { x, width, height } = (await print(room))['5.20 m']
  expect([x > 115, x + width < 139, height < 12]).toEqual([true, true, true])
  expect(await print(room, 0.8)).toEqual({})
  expect(document.querySelector('path[transform]')).toBeNull()
  const partition = wall(117, 100, 117, 300).replace('"6"', '"1"')
  expect(await print(room + partition), 'it would be that of the next room').toEqual({})
  const drawing = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 800 400">${room}</svg>`
  const pictures = await Promise.all([1.25, 5].map((pxPerPt) => toLegible(drawing, false, pxPerPt)))
  expect(pictures.map((text) => text.includes('5.20 m'))).toEqual([false, true])
})

const crowd = Array.from({ length: 16 }, (_, i) => [300 + 7 * (i % 4), 200 + 7 * Math.floor(i / 4)])

test.each([
  ['two', 2, crowd.slice(0, 2)],
  [
    'four',
    4,
    [
      [208, 201],
      [207, 207],
      [201, 209],
      [216, 214],
    ],
  ],
  ['sixteen', 10, crowd],
])(
  'of %s points close together all have a number, and at least %d one that is nearest to them',
  async (_, least, points) => {
    const texts = await print(points.map(([x, y], i) => measured(x, y, String(i + 1))).join(''))
    expect(Object.keys(texts)).toHaveLength(points.length)
    const covered: number[] = []
    const nearest = Object.entries(texts).filter(([number, { x, y, width, height }]) => {
      const [top, bottom] = [y + height / 6, y + (5 * height) / 6]
      const distances = points.map(([px, py]) =>
        Math.hypot(Math.max(x - px, 0, px - x - width), Math.max(top - py, 0, py - bottom)),
      )
      covered.push(...distances.filter((away, i) => i + 1 !== Number(number) && away < height / 8))
      return distances.indexOf(Math.min(...distances)) + 1 === Number(number)
    })
    expect(covered).toEqual([])
    expect(nearest.length).toBeGreaterThanOrEqual(least)
  },
)

test('the number of a point moves off a length right behind it, as they would be read as one', async () => {
  const texts = await print(`${measured(100, 100, '4')}<text x="114" y="97" font-size="12">20 ft</text>`)
  const [four, feet] = [texts['4'], texts['20 ft']]
  const isOnLine = Math.abs(four.y - feet.y) < four.height / 2
  const blank = Math.max(feet.x - four.x - four.width, four.x - feet.x - feet.width)
  expect(!isOnLine || blank > four.height / 4).toBe(true)
})

test('where a page has no room for all numbers, those that are left can be read', async () => {
  const numbers = Array.from({ length: 40 }, (_, i) =>
    measured(60 + (i % 3), 200 + i / 2, `${i + 10}`.repeat(20)),
  )
  const texts = Object.values(await print(numbers.join('')))
  expect(texts.length).toBeGreaterThan(15)
  const isOn = (one: Printed, other: Printed) => one !== other && Math.abs(one.y - other.y) < one.height / 2
  expect(texts.filter((one) => texts.some((other) => isOn(one, other)))).toEqual([])
})

test('numbers that drive others away are printed also where one of those finds no room', async () => {
  const points = `45,61,101010 29,75,111111 40,69,12 63,40,1313 3,30,141414 49,73,151515 26,62,161616 63,42,22
    64,42,24242424 50,22,26262626 41,78,272727 57,22,2828 68,83,30 13,34,3131 57,64,3333 26,67,34 70,69,3535
    10,60,36 44,24,373737 5,80,38383838 17,40,3939 53,94,4040`.split(/\s+/)
  const shapes = points.map((point) => {
    const [x, y, number] = point.split(',')
    return measured(Number(x), Number(y), number!)
  })
  const drawing = parseSvg(
    `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 120 120">${shapes.join('')}</svg>`,
  )!
  await keepNumbersWhole(drawing, [{ left: 0, top: 0, width: 120, height: 120 }], false, 1)
  expect(drawing.querySelectorAll('text').length).toBeGreaterThan(points.length / 2)
})

test('both numbers of a point that was measured twice stay where they can be read', async () => {
  const again = measured(100, 100, '7').replace('x="105"', 'x="88"')
  const texts = await print(`${hatched(80, 84, 40, 14)}${measured(100, 100, '1')}${again}`)
  expect([texts['1'], texts['7']].map(({ x }) => Math.round(x))).toEqual([105, 88])
})

const hasEdge = (number: string) =>
  Array.from(document.querySelectorAll('text'))
    .find(({ textContent }) => textContent === number)!
    .hasAttribute('stroke')

test('on a skid mark the number of a point stays, also beside a house, with an edge around its digits', async () => {
  const { x, y } = (await print(measured(100, 100, '4')))['4']
  const [mark, house] = [hatched(96, 84, 30, 14), length(300, 100, 300, '5.20 m')]
  const onMark = (await print(mark + house + measured(100, 100, '4')))['4']
  expect([onMark.x - x, onMark.y - y].map(Math.round)).toEqual([0, 0])
  expect(hasEdge('4')).toBe(true)
})

test('in a picture nothing covers the source of the map', async () => {
  const source = `<g><text kvr-role="attributionText" x="10" y="390" font-size="12">Map: City</text></g>`
  const drawing = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 800 400">${source}<rect width="800" height="400"/></svg>`
  expect(await toLegible(drawing, false, 1)).toMatch(/<rect.*Map: City/s)
})

test('on a photo the length of a wall stays, with an edge around its letters', async () => {
  const grain = `<svg xmlns="http://www.w3.org/2000/svg" width="800" height="400">${hatched(180, 100, 30, 40)}</svg>`
  const photo = `<image href="data:image/svg+xml,${encodeURIComponent(grain)}" width="800" height="400"/>`
  const room = length(100, 100, 300, '5.20 m')
  const { x } = (await print(room))['5.20 m']
  expect(hasEdge('5.20 m')).toBe(false)
  expect((await print(photo + room))['5.20 m'].x).toBeCloseTo(x, 1)
  expect(hasEdge('5.20 m')).toBe(true)
})

test('letters on a sign stay there, and a number stays on a name, whose letters it doesn’t cut off', async () => {
  const shapes = `<g kvr-agent="cluster" font-size="12"><g kvr-role="core"><text x="385" y="100">EXIT 25</text></g></g>
    <text x="100" y="200" font-size="12">Kitchen</text>${measured(105, 203, '4')}`
  const texts = await print(shapes)
  expect([texts['EXIT 25'], texts['4']].map(({ x }) => Math.round(x))).toEqual([385, 110])
  expect(hasEdge('4')).toBe(false)
})

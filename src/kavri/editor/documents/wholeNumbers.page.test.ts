import { expect, test } from 'vitest'
import { parseSvg } from '../../utility/parseSvg'
import { keepNumbersWhole } from './wholeNumbers'

const PAGES = [0, 400].map((left) => ({ left, top: 0, width: 400, height: 400 }))

/** Prints on two pages, with a seam at 400, and answers the upper left corners of the texts. */
async function print(shapes: string): Promise<Record<string, { x: number; y: number }>> {
  const drawing = parseSvg(`<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 800 400">${shapes}</svg>`)!
  await keepNumbersWhole(drawing, PAGES, false)
  drawing.setAttribute('width', '800')
  document.body.replaceChildren(drawing)
  const { x, y } = drawing.getBoundingClientRect()
  const corners = Array.from(drawing.querySelectorAll('text'), (text) => {
    const { left, top } = text.getBoundingClientRect()
    return [text.textContent, { x: left - x, y: top - y }]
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

test('in a turned house the length of a wall moves along its line, not behind it', async () => {
  const shelves = Array.from({ length: 25 }, (_, i) => `M${130 + 5 * i},100 v150`).join(' ')
  const texts = await print(`<path d="${shelves}" stroke="#000"/>
    <g><metadata slayer="topmost"/><path transform="translate(200,100) rotate(60)" d="M0,0 L200,0" stroke="#00F"/>
    <g font-size="12"><text x="222" y="200">9 ft</text></g></g>`)
  const { x, y } = texts['9 ft']
  expect(y).toBeGreaterThan(200)
  expect(x).toBeLessThan(200 + (y - 100) / Math.sqrt(3))
})

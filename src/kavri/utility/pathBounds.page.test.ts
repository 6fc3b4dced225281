import { expect, test } from 'vitest'
import { pathBounds } from './pathBounds'
import { createSvgElement } from './UtilitySvg'

const ARCS = ['0 0', '0 1', '1 0', '1 1'].flatMap((flags) =>
  ['30 30 0', '40 20 25', '5 10 -70'].map((ellipse) => `M3,4A${ellipse} ${flags} 33,14`),
)

test.each([
  '',
  'M1,2H10V-5Z',
  'M0,0Q10,20 20,0T40,0',
  'M0,0C-30,50 60,-60 10,10s20,40 5,5',
  'M0,0C0,10 10,10 10,0Zl-5,-5',
  'M0,0A0 5 0 0 0 10,10',
  ...ARCS,
])('the box of "%s" is the one that the page measures', (d) => {
  const path = document.body.appendChild(createSvgElement('svg')).appendChild(createSvgElement('path'))
  path.setAttribute('d', d)
  const edges = ({ x, y, width, height }: ReturnType<typeof pathBounds>) => [x, y, width, height]
  expect(edges(pathBounds(d))).toEqual(edges(path.getBBox()).map((edge) => expect.closeTo(edge, 1)))
})

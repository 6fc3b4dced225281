/*
 * Checks with small tables how diagram shapes are recognised and cut out of clipboard HTML, and
 * how a picture is scaled to a pixel limit.
 */
import { expect, test } from 'vitest'
import { fitImage, shapesOf, shapesVersion } from './clipboardContent'

const shapes = `<svg xmlns="x" clipboard-diagram-version="13"><g><metadata sName="A"/></g></svg>`

// The search runs from the svg tag to the end of its line, so an attribute after a line break is
// not found.
test.each([
  [shapes, 13],
  [`<SVG a="1" clipboard-diagram-version='12'>`, 12],
  ['<svg xmlns="x"><g/></svg>', undefined],
  ['<svg a="1"\nclipboard-diagram-version="13">', undefined],
  ['<p>clipboard-diagram-version="13"</p>', undefined],
])('version of the shapes in %s', (html, version) => {
  expect(shapesVersion(html)).toBe(version)
})

test('shapes are taken out of the page that another system has put around them', () => {
  expect(shapesOf(`<html><body><!--StartFragment-->${shapes}<!--EndFragment--></body></html>`)).toBe(shapes)
})

// For 4000 by 3000 the factor is about 0.2887: 1154.7 is floored to 1154, and 865.5 rounds to 866.
// In the last row the height would round to 0, so the minimum of 1 wins over the limit.
test.each([
  [4000, 3000, 1_000_000, 1154, 866],
  [3000, 4000, 1_000_000, 866, 1154],
  [1000, 1000, 1_000_000, 1000, 1000],
  [4000, 3000, 0, 4000, 3000],
  [20_000, 1, 100, 1414, 1],
])('a picture of %d by %d with at most %d pixels', (width, height, maxPixels, newWidth, newHeight) => {
  expect(fitImage({ width, height }, maxPixels)).toEqual({ width: newWidth, height: newHeight })
})

/*
 * Compares measuring on a canvas with the length that the page itself reports, then checks the
 * wrapping and the scaling matrix that rest on it. Both lengths come from the browser's fonts, so
 * a real page is needed. Each test starts with a new text element, whose size of 100 is inherited
 * from its group.
 */
import { beforeEach, describe, expect, test } from 'vitest'
import { GeomAlignRect } from '../GeomAlignRect'
import { GeomRect } from '../GeomRect'
import { Matrix } from '../Matrix'
import { computeAutoSizeMatrix, getAutoWrappedLines, getComputedTextLength, getMeasuredLines } from '.'

let text: SVGTextElement

beforeEach(() => {
  // The font stands on the group too, because the attribute lookup stops before the svg element.
  document.body.innerHTML =
    '<svg font-family="Arial"><g font-family="Arial" font-size="100" font-style="italic"><text>old</text></g></svg>'
  text = document.querySelector('text')!
})

test('a text is as long as the page draws it, at every size', () => {
  for (const weight of ['normal', 'bold']) {
    text.parentElement!.setAttribute('font-weight', weight)
    // The second round would otherwise start with the 0.1 left by the first, and its last ratio
    // would be 1000 instead of 1.
    text.removeAttribute('font-size')
    text.textContent = 'AVA 83\u00A0ft 4\u00A0in'
    const drawn = text.getComputedTextLength()
    expect(getComputedTextLength(text.textContent, text) / drawn).toBeCloseTo(1, 3)
    text.setAttribute('font-size', '0.1')
    expect((getComputedTextLength(text.textContent, text) * 1000) / drawn).toBeCloseTo(1, 3)
  }
})

test('several lines are as long as the longest', () => {
  const { lines, maxTextLength } = getMeasuredLines('a\nlonger', text)
  expect([lines, maxTextLength]).toEqual([['a', 'longer'], getComputedTextLength('longer', text)])
  expect(getMeasuredLines('', text)).toEqual({ lines: [''], maxTextLength: 0 })
})

test('wrapping needs a font', () => {
  expect(getAutoWrappedLines('a b', new GeomRect({ x: 0, y: 0, width: 9, height: 9 }), null)).toEqual([])
})

describe('text that is sized to its rectangle', () => {
  const place = (width: number, height: number, rotateDeg = 0) =>
    new GeomAlignRect({ rAlign: new GeomRect({ x: 0, y: 0, width, height }), rotateDeg })

  test('stays as it is when it fits', () => {
    const placement = place(1000, 200)
    const lines = ['short']
    computeAutoSizeMatrix('short', placement, 100, lines, text, false)
    expect([placement.matrix, lines]).toEqual([null, ['short']])
  })

  test('grows until it meets the rectangle', () => {
    const placement = place(10000, 200)
    // One line of 100 in a height of 200 allows a factor of 2; the width of 10000 allows far more,
    // so the height decides.
    computeAutoSizeMatrix('short', placement, 100, ['short'], text, true)
    expect(placement.matrix!.a).toBeCloseTo(2, 10)
  })

  test('shrinks, wrapped anew, about the centre of a turned rectangle', () => {
    const words = 'many words that need several lines'
    const placement = place(300, 100, 90)
    const lines = [words]
    computeAutoSizeMatrix(words, placement, 100, lines, text, false)
    const matrix = Matrix.from(placement.matrix!)
    const scale = Math.hypot(matrix.a, matrix.b)
    expect(lines.length).toBeGreaterThan(1)
    // The turn is now part of the matrix, and an angle left here would apply it twice.
    expect(placement.rotateDeg).toBe(0)
    expect(matrix.a).toBeCloseTo(0, 10)
    expect(matrix.apply({ x: 150, y: 50 })).toMatchObject({ x: 150, y: 50 })
    const { maxTextLength } = getMeasuredLines(lines.join('\n'), text)
    // The factor is the smaller of the two that fit, so the tighter side is filled exactly and its
    // share is 1.
    expect(Math.max((scale * maxTextLength) / 300, (scale * lines.length * 100) / 100)).toBeCloseTo(1, 10)
  })
})

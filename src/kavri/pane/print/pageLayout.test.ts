/*
 * Checks the arithmetic from paper to grid: margins give the content area, and the content area
 * gives the page counts and scales. Unit and header are shared state that each test may change, so
 * they are put back after each one.
 */
import { afterEach, expect, test } from 'vitest'
import { kavri } from '../../kavri'
import { Measurement } from '../../utility/Measurement'
import { getHeaderHeight, getPrintablePage } from './PaperSizes'
import { layoutForScale, validPageLayouts } from './pageLayout'

/**
 * Ids are places in the table of papers, so reordering it breaks these.
 */
const LETTER = 0
const A2 = 5
const A4 = 7

const contentOf = (page: ReturnType<typeof getPrintablePage>) => ({
  width: page.getContentWidth(),
  height: page.getContentHeight(),
})
const letter = contentOf(getPrintablePage(LETTER, 0.5, 'portrait'))
const tenFeet = { width: 120, height: 120 }

afterEach(() => {
  Measurement.setCurrentUom('feetAndInches')
  kavri.printHeaderConfiguration = null
})

test('Letter with half an inch of margin leaves 7.45 in to print on', () => {
  // 8.5 − 2 × 0.5 − 0.05 = 7.45; border and padding then take 0.006.
  const page = getPrintablePage(LETTER, 0.5, 'portrait')
  expect([page.getPrintWidth(), page.getPrintHeight()]).toEqual([7.45, 9.95])
  expect(letter).toEqual({ width: 7.444, height: 9.944 })
})

test('only page counts that the diagram fills are offered', () => {
  // Three is missing: a row of three is 22.332 in wide, the square drawn 9.944 in high leaves
  // 12.388 in, and that is more than a page.
  const layouts = validPageLayouts(tenFeet, letter)
  expect(layouts.map(({ pages }) => pages)).toEqual([1, 2, 4, 6, 9, 12, 15, 20])
  expect(layouts[1]).toEqual({ pages: 2, xPages: 2, yPages: 1, scaleFactor: 9.944 / 120 })
})

test.each([
  ['fits the fewest pages', 1 / 12, 4],
  ['is larger than any layout', 10, 20],
  ['is tiny', 0.001, 1],
])('a scale that %s', (_, scaleFactor, pages) => {
  // 1/12 is 0.0833, but two pages reach only 9.944 / 120 = 0.0829, so four are needed.
  expect(layoutForScale(validPageLayouts(tenFeet, letter), scaleFactor)?.pages).toBe(pages)
})

test('a diagram without area has no layout', () => {
  expect(validPageLayouts({ width: 0, height: 50 }, letter)).toEqual([])
  // The header leaves 9.444 in spare, less than a page, so a scale is found; the area of 0 rules
  // it out.
  expect(validPageLayouts({ width: 50, height: 0 }, letter, 0.5)).toEqual([])
})

test('the header is taken once from the height of the whole grid', () => {
  const cell = { caption: 'Case', value: '1' }
  kavri.printHeaderConfiguration = { title: 'Report', header: [[cell], [cell]], diagramCaption: 'Scene' }
  // 2 × 0.31 + 0.2 + 0.1.
  expect(getHeaderHeight()).toBeCloseTo(0.92)
  const [one, , four] = validPageLayouts({ width: 10, height: 100 }, letter, getHeaderHeight())
  expect(one?.scaleFactor).toBeCloseTo((9.944 - 0.92) / 100)
  expect(four?.scaleFactor).toBeCloseTo((9.944 * four!.yPages - 0.92) / 100)
})

test('margins stay within what the paper allows, in the steps of the unit', () => {
  // A third of 8.268 in is 2.756, rounded to 3; in metric steps it is 7 cm.
  expect(getPrintablePage(A4, 5, 'portrait').margin).toBe(3)
  expect(getPrintablePage(A4, 0, 'portrait').margin).toBe(0.25)
  Measurement.setCurrentUom('meters')
  expect(getPrintablePage(A4, 5, 'portrait').margin).toBeCloseTo(7 / 2.54, 3)
})

test('papers whose name browsers take for another one are told by their measures', () => {
  expect(getPrintablePage(A2, 1, 'landscape')).toMatchObject({
    cssPageSize: '42cm 59.4cm landscape',
    width: 23.386,
    height: 16.535,
  })
  expect(() => getPrintablePage(99, 1, 'portrait')).toThrow('Invalid paper size id: 99')
})

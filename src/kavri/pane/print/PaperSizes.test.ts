/*
 * Checks that the printer's sheet, matched in either orientation, goes ahead of the paper usual
 * for the locale's region.
 */
import { expect, test } from 'vitest'
import { findUsualPaper, getPaperSize } from './PaperSizes'

/**
 * Off from the table's 8.268 by 11.693, yet within the tolerance of 0.05.
 */
const a4 = { width: 8.264, height: 11.694 }

test.each([
  ['en-CA', undefined, 'Letter'],
  ['es-MX', undefined, 'Letter'],
  ['en', undefined, 'Letter'],
  ['es', undefined, 'A4'],
  ['en-GB', undefined, 'A4'],
  ['en-CA', a4, 'A4'],
  ['de-DE', { width: 14, height: 8.5 }, 'Legal'],
  // Photographs and labels are no paper for diagrams.
  ['en-CA', { width: 4, height: 6 }, 'Letter'],
])('with "%s" and a printer with %o, "%s" is proposed', (locale, size, label) => {
  expect(getPaperSize(findUsualPaper({ locale, size }))?.label).toBe(label)
})

/*
 * Drives the dialog with real clicks and keys in a browser, against a fake diagram manager that
 * reads its size, views and emptiness from `diagram`. The dialog's callback collects in `answers`,
 * and the tests compare these with what the fields show. A change to `diagram` takes effect when
 * the dialog next measures, on `show` or when a box on the contents page is clicked. Most expected
 * scales rest on Letter with half an inch of margin, whose content area is 7.444 by 9.944 in.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { userEvent } from 'vitest/browser'
import type { DiagramManager } from '../../diagram/manager'
import { kavri } from '../../kavri'
import { releaseAll } from '../../topic'
import { registry } from '../../ui'
import { Measurement } from '../../utility/Measurement'
import '../../theme/kavri.css'
import { PrintOptionsDialog } from '.'

const diagram = {
  width: 120,
  height: 120,
  isEmpty: false,
  views: [] as { key: number; name: string; isPrimary?: boolean }[],
}
/**
 * One entry for each call of the callback: `[false]`, or `[true, options]`.
 */
const answers: unknown[][] = []
let dialog: PrintOptionsDialog

const node = (id: string) => document.getElementById(id)!
const field = (id: string) =>
  (registry.byId(id) as unknown as { control: HTMLInputElement & HTMLSelectElement }).control
const show = (viewKey?: number) => dialog.show((...answer) => answers.push(answer), viewKey)
const counts = () =>
  [...field('kvr-print-pages').querySelectorAll('option')].map(({ value }) => Number(value))

/**
 * Leaving the field commits the text, so the dialog has taken it in when this returns.
 */
async function type(id: string, text: string): Promise<void> {
  await userEvent.fill(field(id), text)
  field(id).blur()
}

/** Prints and answers with the options chosen. */
async function print(): Promise<Record<string, unknown>> {
  // A click that doesn't print adds no answer; this would then return the options of an earlier
  // print, or throw if there was none.
  await userEvent.click(dialog.okButton.domNode)
  await dialog.hide()
  return answers.at(-1)![1] as Record<string, unknown>
}

beforeEach(() => {
  Object.assign(diagram, { width: 120, height: 120, isEmpty: false, views: [] })
  // It has no `generation`, so one `show` after another counts as the same drawing until a test
  // sets a new symbol.
  kavri.diagramManager = {
    isDiagramEmpty: () => diagram.isEmpty,
    getDiagramOutputBBox: () => ({ Width: () => diagram.width, Height: () => diagram.height }),
    getViewDefs: () => diagram.views,
    findViewShapeByKey: () => null,
  } as unknown as DiagramManager
  dialog = new PrintOptionsDialog({ duration: 0 })
})

// Unit and host are shared by the whole page, and the fields are looked up by fixed ids, so
// nothing may remain for the next dialog.
afterEach(() => {
  dialog.destroy()
  releaseAll()
  answers.length = 0
  kavri.printerAccess = undefined
  Measurement.setCurrentUom('feetAndInches')
})

test('a typed scale is printed as typed, on the pages that it needs', async () => {
  await show()
  node('kvr-print-layout-page-tab').click()
  expect(counts()).toEqual([1, 2, 4, 6, 9, 12, 15, 20])
  // The drawing becomes 10 in square. Two pages side by side are only 9.944 in high, so it takes
  // four.
  await type('kvr-print-ratio', '1 ft')
  expect(field('kvr-print-pages').value).toBe('4')
  expect(await print()).toMatchObject({ scaleFactor: 1 / 12, formattedScale: '1 in = 1 ft' })
})

test('a scale stays through a change of paper, until a number of pages is chosen', async () => {
  await show()
  node('kvr-print-layout-page-tab').click()
  await type('kvr-print-ratio', '1 ft')
  await userEvent.selectOptions(field('kvr-print-layout'), 'landscape')
  expect(field('kvr-print-ratio').value).toBe('1 ft')
  await userEvent.selectOptions(field('kvr-print-pages'), '1')
  // 120 / 7.444 is 16.1204 in, rounded up to 16.13 so that the drawing still fits.
  expect(field('kvr-print-ratio').value).toBe('1 ft 4.13 in')
})

test("the printer's paper is proposed until another one is chosen, and hears what comes", async () => {
  const prepare = vi.fn()
  const paper = { locale: 'en-US', size: { width: 8.27, height: 11.69 } }
  // Answers after `show` has gone on, as a slow printer would, which is why the chosen paper is
  // polled below.
  kavri.printerAccess = { findPaper: (propose) => setTimeout(propose, 0, paper), prepare }
  await show()
  const chosen = () => field('kvr-paper-size').selectedOptions[0]!.label
  await expect.poll(chosen).toBe('A4')
  await print()
  // The host gets the measures from the table of papers, not the rounded ones that the printer
  // told.
  expect(prepare).toHaveBeenLastCalledWith({ width: 8.268, height: 11.693, isPart: false })
  await show()
  node('kvr-print-layout-page-tab').click()
  await userEvent.selectOptions(field('kvr-paper-size'), 'Legal')
  await userEvent.selectOptions(field('kvr-print-layout'), 'landscape')
  await type('kvr-print-ratio', '1 ft')
  await print()
  // Lying Legal has 7.444 in of height for a drawing of 10 in, so it goes over several pages.
  expect(prepare).toHaveBeenLastCalledWith({ width: 14, height: 8.5, isPart: true })
  diagram.isEmpty = true
  await show()
  await print()
  // The printer proposes A4 on each `show`, but the user's choice stays. Without a scale the host
  // is told undefined.
  expect([chosen(), prepare.mock.lastCall]).toEqual(['Legal', [undefined]])
})

test('a scale that needs too many pages gives way to the largest possible', async () => {
  await show()
  node('kvr-print-layout-page-tab').click()
  // This asks for 240 in of paper; a grid of five by four pages holds 37.22 in at most.
  await type('kvr-print-ratio', '0.5 in')
  expect(field('kvr-print-pages').value).toBe('20')
  expect((await print()).scaleFactor).toBeLessThan(1)
})

test('a change of the unit keeps margin and scale; paper is measured in centimetres', async () => {
  await show()
  node('kvr-print-layout-page-tab').click()
  await type('kvr-print-margin', '0.75 in')
  await type('kvr-print-ratio', '25 in')
  expect(await print()).toMatchObject({ formattedScale: '1 in = 2 ft 1 in' })
  Measurement.setCurrentUom('meters')
  await show()
  const texts = [node('kvr-scale-ratio-txt').textContent, field('kvr-print-ratio').value]
  // 0.75 in is 1.905 cm and is shown as 1.9 cm. The scale of 1 to 25 is exact in both units.
  expect([...texts, field('kvr-print-margin').value]).toEqual(['1 cm', '0.25 m', '1.9 cm'])
  const { page, ...chosen } = await print()
  expect(chosen).toMatchObject({ scaleFactor: 1 / 25, formattedScale: '1 cm = 0.25 m' })
  // Two digits allow a difference below 0.005 in, which covers 1.9 cm, or 0.748 in.
  expect((page as { margin: number }).margin).toBeCloseTo(0.75, 2)
})

test('what stands in the fields can be typed', async () => {
  Measurement.setCurrentUom('meters')
  await show()
  node('kvr-print-layout-page-tab').click()
  for (const id of ['kvr-print-margin', 'kvr-print-ratio']) {
    const { value } = field(id)
    const pages = field('kvr-print-pages').value
    // Another value goes in first, so that typing the shown text again is a real change. Rounding
    // in that text must not alter the page count.
    await type(id, id.endsWith('margin') ? '2.5 cm' : '7 m')
    await type(id, value)
    expect([field(id).value, field('kvr-print-pages').value]).toEqual([value, pages])
  }
})

test('a typed scale outlasts other contents; where it takes more pages, the user sees that first', async () => {
  await show()
  node('kvr-print-layout-page-tab').click()
  await type('kvr-print-ratio', '20 in')
  node('kvr-print-contents-page-tab').click()
  // The dialog learns of the new height only through the click below. At 1 in = 20 in the drawing
  // is 6 by 7.5 in and stays on one page, so it prints at once.
  diagram.height = 150
  await userEvent.click(field('kvr-print-measurementsCheck'))
  expect(await print()).toMatchObject({ scaleFactor: 1 / 20, formattedScale: '1 in = 1 ft 8 in' })
  await show()
  diagram.height = 250
  await userEvent.click(field('kvr-print-measurementsCheck'))
  await userEvent.click(dialog.okButton.domNode)
  // Now 250 in need 12.5 in of paper. The first click prints nothing and brings the layout tab
  // forward, so there is still just the one earlier answer.
  expect([answers.length, node('kvr-print-layout-page').checkVisibility()]).toEqual([1, true])
  expect(field('kvr-print-pages').value).toBe('2')
  expect(await print()).toMatchObject({ scaleFactor: 1 / 20 })
})

test('another drawing is fitted to the page again', async () => {
  await show()
  node('kvr-print-layout-page-tab').click()
  await type('kvr-print-ratio', '20 ft')
  await print()
  diagram.width = 130
  await show()
  // Only the width has changed, not the drawing's `generation`, so 20 ft, or 240 in, stays.
  expect(await print()).toMatchObject({ scaleFactor: 1 / 240 })
  kavri.diagramManager.generation = Symbol()
  await show()
  // 130 in on 7.444 in of paper
  expect((await print()).formattedScale).toBe('1 in = 1 ft 5.47 in')
})

test.each([
  ['a view', () => show(1)],
  [
    'another primary view',
    () => {
      // The first `show` found no primary view and kept 0; this one finds key 1, which counts as
      // another view.
      diagram.views = [{ key: 1, name: 'Kitchen', isPrimary: true }]
      return show()
    },
  ],
])('after a typed scale, %s is fitted to the page', async (_, showOther) => {
  await show()
  node('kvr-print-layout-page-tab').click()
  await type('kvr-print-ratio', '20 ft')
  await print()
  await showOther()
  expect((await print()).formattedScale).toBe('1 in = 1 ft 4.13 in')
})

test.each([
  [
    'the number of pages that stands there is chosen',
    async () => {
      field('kvr-print-pages').focus()
      await userEvent.keyboard('{ArrowDown}')
    },
  ],
  ['the scale is emptied', () => type('kvr-print-ratio', '')],
])('after a typed scale the largest one comes back when %s', async (_, choose) => {
  await show()
  node('kvr-print-layout-page-tab').click()
  // The drawing is 5 in square and leaves room on its one page, so the count can stay at 1 while
  // the scale grows.
  await type('kvr-print-ratio', '2 ft')
  expect(field('kvr-print-pages').value).toBe('1')
  await choose()
  // 120 in on 7.444 in of paper
  expect([field('kvr-print-pages').value, field('kvr-print-ratio').value]).toEqual(['1', '1 ft 4.13 in'])
})

test('nothing to print: no scale to choose, and none in the answer', async () => {
  diagram.isEmpty = true
  await show()
  node('kvr-print-layout-page-tab').click()
  expect([counts(), node('kvr-scale-ratio-block').checkVisibility()]).toEqual([[1], false])
  // The layout page exists, so `printHeader` is answered, but page and scale are left out
  // altogether.
  expect(Object.keys(await print()).sort()).toEqual([
    'includeFieldMeasurements',
    'printAllViews',
    'printBorders',
    'printHeader',
    'printSelectedViews',
  ])
})

test('all views or some; either way each has a page of its own', async () => {
  diagram.views = [
    { key: 1, name: 'North' },
    { key: 7, name: 'South' },
  ]
  await show()
  field('kvr-print-measurementsCheck').click()
  field('kvr-print-all-views').click()
  // The arrow key must not reach the layout tab, which is off while views are printed.
  document.querySelector<HTMLElement>('[role=tab][aria-selected=true]')!.focus()
  await userEvent.keyboard('{ArrowRight}')
  expect(node('kvr-print-layout-page').checkVisibility()).toBe(false)
  field('kvr-print-selected-views').click()
  field('viewPrintOption7').click()
  expect(await print()).toMatchObject({
    printAllViews: false,
    printSelectedViews: true,
    selectedViews: [{ key: 7 }],
  })
  // A single view is asked for here, so the views selected before must not turn up in its answer.
  await show(7)
  expect(await print()).toMatchObject({ printAllViews: false, printSelectedViews: false })
})

test.each([
  ['Cancel', () => dialog.cancelButton.domNode.click()],
  ['the close box', () => dialog.domNode.querySelector<HTMLElement>('.kvr-ui-dialog-close')!.click()],
  ['Escape', () => userEvent.keyboard('{Escape}')],
])('%s answers that nothing is to be printed', async (_, leave) => {
  await show()
  await leave()
  // Exactly one answer, and no options with it.
  expect(answers).toEqual([[false]])
})

test.each([
  ['Enter', () => userEvent.keyboard('{Enter}')],
  ['click', () => userEvent.click(dialog.okButton.domNode)],
])('the %s that replaces a typed scale, or finds a wrong one, prints nothing', async (_, confirm) => {
  // At 1 in = 2 ft this drawing is 100 in square, far beyond the 37.22 in that twenty pages hold,
  // so the typed scale gets replaced.
  Object.assign(diagram, { width: 2400, height: 2400 })
  await show()
  await userEvent.click(document.querySelectorAll('[role="tab"]')[1])
  for (const text of ['large', '2 ft']) {
    await userEvent.fill(field('kvr-print-ratio'), text)
    await confirm()
    // Both a text that is no length and a scale that is too large keep the dialog open without an
    // answer.
    expect([answers, dialog.showing]).toEqual([[], true])
  }
  expect(field('kvr-print-ratio').value).not.toBe('2 ft')
  // The user has now had the replaced scale in view, so the same key or click prints, and does so
  // once.
  await confirm()
  expect(answers).toHaveLength(1)
})

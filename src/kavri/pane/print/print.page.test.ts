import { afterEach, beforeEach, expect, test } from 'vitest'
import { userEvent } from 'vitest/browser'
import type { DiagramManager } from '../../diagram/manager'
import { kavri } from '../../kavri'
import { releaseAll } from '../../topic'
import { registry } from '../../ui'
import { Measurement } from '../../utility/Measurement'
import '../../theme/kavri.css'
import { PrintOptionsDialog } from '.'

const diagram = { width: 120, height: 120, isEmpty: false, views: [] as { key: number; name: string }[] }
const answers: unknown[][] = []
let dialog: PrintOptionsDialog

const node = (id: string) => document.getElementById(id)!
const field = (id: string) => (registry.byId(id) as unknown as { control: HTMLInputElement }).control
const show = (viewKey?: number) => dialog.show((...answer) => answers.push(answer), viewKey)
const counts = () =>
  [...field('kvr-print-pages').querySelectorAll('option')].map(({ value }) => Number(value))

async function type(id: string, text: string): Promise<void> {
  await userEvent.fill(field(id), text)
  field(id).blur()
}

/** Prints and answers with the options chosen. */
async function print(): Promise<Record<string, unknown>> {
  await userEvent.click(dialog.okButton.domNode)
  await dialog.hide()
  return answers.at(-1)![1] as Record<string, unknown>
}

beforeEach(() => {
  Object.assign(diagram, { width: 120, height: 120, isEmpty: false, views: [] })
  kavri.diagramManager = {
    isDiagramEmpty: () => diagram.isEmpty,
    getDiagramOutputBBox: () => ({ Width: () => diagram.width, Height: () => diagram.height }),
    getViewDefs: () => diagram.views,
    findViewShapeByKey: () => null,
  } as unknown as DiagramManager
  dialog = new PrintOptionsDialog({ duration: 0 })
})

afterEach(() => {
  dialog.destroy()
  releaseAll()
  answers.length = 0
  Measurement.setCurrentUom('feetAndInches')
})

test('a typed scale is printed as typed, on the pages that it needs', async () => {
  await show()
  node('kvr-print-layout-page-tab').click()
  expect(counts()).toEqual([1, 2, 4, 6, 9, 12, 15, 20])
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
  expect(field('kvr-print-ratio').value).toBe('1 ft 4.12 in')
})

test('a scale that needs too many pages gives way to the largest possible', async () => {
  await show()
  node('kvr-print-layout-page-tab').click()
  await type('kvr-print-ratio', '0.5 in')
  expect(field('kvr-print-pages').value).toBe('20')
  expect((await print()).scaleFactor).toBeLessThan(1)
})

test('a changed diagram goes on one page again, a change of the unit keeps the margin', async () => {
  await show()
  node('kvr-print-layout-page-tab').click()
  await type('kvr-print-margin', '0.75 in')
  await type('kvr-print-ratio', '1 ft')
  await print()
  diagram.width = 200
  Measurement.setCurrentUom('meters')
  await show()
  expect(field('kvr-print-pages').value).toBe('1')
  expect(node('kvr-scale-ratio-txt').textContent).toBe('0.01 m')
  expect(((await print()).page as { margin: number }).margin).toBeCloseTo(0.75, 2)
})

test('nothing to print: no scale to choose, and none in the answer', async () => {
  diagram.isEmpty = true
  await show()
  node('kvr-print-layout-page-tab').click()
  expect([counts(), node('kvr-scale-ratio-block').checkVisibility()]).toEqual([[1], false])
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
  expect(answers).toEqual([[false]])
})

test.each([
  ['Enter', () => userEvent.keyboard('{Enter}')],
  ['click', () => userEvent.click(dialog.okButton.domNode)],
])('the %s that replaces a typed scale, or finds a wrong one, prints nothing', async (_, confirm) => {
  Object.assign(diagram, { width: 2400, height: 2400 })
  await show()
  await userEvent.click(document.querySelectorAll('[role="tab"]')[1])
  for (const text of ['large', '2 ft']) {
    await userEvent.fill(field('kvr-print-ratio'), text)
    await confirm()
    expect([answers, dialog.showing]).toEqual([[], true])
  }
  expect(field('kvr-print-ratio').value).not.toBe('2 ft')
  await confirm()
  expect(answers).toHaveLength(1)
})

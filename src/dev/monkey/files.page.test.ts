import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { openTestDrawing, storedText } from '../../kavri/diagram/drawing.testing'
import { Chance } from '../../kavri/diagram/randomEdits.testing'
import { kavri } from '../../kavri/kavri'
import { samples } from '../../kavri/shape/samples.testing'
import { spoil } from './spoil'
import { doubleIds } from './watch'

/** VITE_FILE_SEEDS=5000 makes a long run of it. */
const { VITE_FILE_SEEDS = 40, VITE_FILE_FROM = 1 } = import.meta.env
const seeds = Array.from({ length: Number(VITE_FILE_SEEDS) }, (_, index) => Number(VITE_FILE_FROM) + index)

beforeEach(() => {
  openTestDrawing()
  vi.spyOn(console, 'error').mockImplementation(() => {})
})
afterEach(() => {
  vi.restoreAllMocks()
})

/** Attributes that were taken away and put back stand in another order. */
function live(): string {
  const copy = kavri.diagramManager.viewport.cloneNode(true) as Element
  for (const element of [copy, ...copy.querySelectorAll('*')]) {
    const attributes = Array.from(element.attributes).sort((a, b) => (a.name < b.name ? -1 : 1))
    for (const attribute of attributes) element.removeAttributeNode(attribute)
    for (const attribute of attributes) element.setAttributeNode(attribute)
  }
  return copy.outerHTML
}

/** An edit may fail, but never halfway. */
function edit(change: () => void): void {
  const before = live()
  try {
    change()
  } catch {
    expect(live()).toBe(before)
  }
}

/** A file may hold two networks of reference points. Both work: nothing looks for their parts by these ids. */
const IN_EACH_NETWORK = /"kvr-(ref-pt-\d+|meas-layer-drop-target)"/

/** Whatever was loaded can be selected, worked on, stored and loaded again. */
function useDiagram(): void {
  const { diagramManager, transactor } = kavri
  diagramManager.shapesSelectAll()
  edit(() => transactor.selectedShapesOffset(3, 4))
  edit(() => transactor.selectedShapesRotate(10))
  transactor.transactionUndo()
  transactor.selectedShapesDelete()
  transactor.transactionUndo()
  diagramManager.shapesUnselectAll()
  expect(doubleIds().filter((fault) => !IN_EACH_NETWORK.test(fault))).toEqual([])
  expect(diagramManager.diagramLoad(storedText())).toBe(true)
}

test.each(seeds)('a damaged file loads whole or not at all: seed %i', (seed) => {
  const chance = new Chance(seed)
  for (let count = 0; count < 4; count++) chance.of(Object.values(samples))()
  kavri.diagramManager.shapesUnselectAll()
  const damaged = spoil(storedText(), chance)
  const before = live()
  try {
    if (kavri.diagramManager.diagramLoad(damaged)) useDiagram()
    else expect(live()).toBe(before)
  } catch (error) {
    console.log(damaged)
    throw error
  }
})

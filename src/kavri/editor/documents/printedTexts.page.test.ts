import '../../shape/allShapes'
import { expect, test } from 'vitest'
import { openTestDrawing } from '../../diagram/drawing.testing'
import { placeSymbol, singlePart, TRUCK } from '../../shape/symbol/samples.testing'
import { findSymbols } from './printedTexts'

test('a text can name a car, or a truck by its tractor or its trailer', () => {
  openTestDrawing()
  placeSymbol(TRUCK)
  placeSymbol(singlePart({}), 300)
  expect(findSymbols(document.querySelector('svg')!).map(({ parts }) => parts.length)).toEqual([2, 1])
})

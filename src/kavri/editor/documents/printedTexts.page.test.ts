import '../../shape/allShapes'
import { expect, test } from 'vitest'
import { openTestDrawing } from '../../diagram/drawing.testing'
import { placeSymbol, singlePart, TRUCK } from '../../shape/symbol/samples.testing'
import { findSymbols } from './printedTexts'

test('a truck with its trailer is one thing that a text can name, as is a car', () => {
  openTestDrawing()
  placeSymbol(TRUCK)
  placeSymbol(singlePart({}), 300)
  expect(findSymbols(document.querySelector('svg')!)).toHaveLength(2)
})

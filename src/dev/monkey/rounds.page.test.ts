/*
 * Checks for each sample shape that storing and loading don't change the stored text, even with
 * long fractions and large coordinates.
 */
import { expect, test } from 'vitest'
import { openTestDrawing, storedText } from '../../kavri/diagram/drawing.testing'
import { kavri } from '../../kavri/kavri'
import { agentOf } from '../../kavri/shape/agents'
import '../../kavri/shape/allShapes'
import { samples } from '../../kavri/shape/samples.testing'

test.each(Object.entries(samples))('%s keeps every digit over 50 rounds of saving, far away', (_, make) => {
  openTestDrawing()
  const shape = agentOf(make())
  kavri.diagramManager.shapesUnselectAll()
  if (shape.supportsFullShapeEditorOps()) {
    shape.offset(180000.123456789, -170000.987654321)
    shape.rotate(12.3456789)
  }
  // Taken after the move and turn. Each round loads what the one before left, so small roundings
  // would add up.
  const text = storedText()
  for (let round = 0; round < 50; round++) {
    expect(kavri.diagramManager.diagramLoad(storedText())).toBe(true)
  }
  expect(storedText()).toBe(text)
})

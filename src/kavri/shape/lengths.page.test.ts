/*
 * Draws one shape per case, gives it each length in turn and checks after every edit that the
 * dimension still reads the same in each unit. Values are compared as formatted text, so a
 * rounding error counts as soon as it shows.
 */
import { afterEach, beforeEach, expect, test } from 'vitest'
import { openTestDrawing } from '../diagram/drawing.testing'
import { kavri } from '../kavri'
import { Measurement } from '../utility/Measurement'
import './allShapes'
import { agentOf } from './agents'
import type { WithCore } from './mixins/_MixinCore'
import type { WithText } from './mixins/_MixinText'
import { drawWith } from './samples.testing'

const { convertFromStandardUnits, format, uoms } = Measurement

beforeEach(() => openTestDrawing())
afterEach(() => Measurement.setCurrentUom(uoms.feetAndInches))

/** Eighths of an inch lie halfway between the steps of the coarser units. */
const LENGTHS = [0.125, 12.875, 70.5, 303, 709.5, 1234.625, 5999.875]
const EDITS = {
  'turned often': () => {
    // Seven turns of 51.3 add up to 359.1 degrees, so the shape doesn't come back to where it
    // began.
    for (let count = 0; count < 7; count++) kavri.transactor.selectedShapesRotate(51.3)
  },
  flipped: () => kavri.transactor.selectedShapesFlip('horizontal'),
  'far away': () => kavri.transactor.selectedShapesOffset(171234.567, -160000.123),
  'turned there': () => kavri.transactor.selectedShapesRotate(33.3),
}

test.each([
  ['dimensionLine', 'chord'],
  ['rect', 'width'],
  ['rect', 'height'],
  ['square', 'width'],
  ['circle', 'radius'],
  ['ellipse', 'height'],
])('in every unit, a %s has the %s that it was given, however it lies', (tool, dimensionName) => {
  const { id } = drawWith(tool)
  // Looked up by id at each call, so an edit that replaces the element can't leave an outdated
  // agent behind.
  const agent = () => agentOf<WithCore & WithText>(kavri.diagramManager.findById(id)!)
  const isDimension = tool === 'dimensionLine'
  kavri.diagramManager.shapesSelect([id])
  for (const value of LENGTHS) {
    kavri.transactor.changeDimensionSelectedShapes({ dimensionName, value })
    for (const [when, edit] of Object.entries(EDITS)) {
      // The edits pile up in the order of EDITS; after the last one the far move alone is taken
      // back.
      edit()
      for (const uom of Object.values(uoms)) {
        const show = (inches?: number) => format(convertFromStandardUnits(inches, uom) ?? Number.NaN, { uom })
        expect(show(agent().getDimension(dimensionName)), `${value} in ${when}`).toBe(show(value))
      }
      // The text is in the current unit, hence no uom here.
      if (isDimension) expect(agent().getTextContent()).toBe(format(convertFromStandardUnits(value)))
    }
    kavri.transactor.selectedShapesOffset(-171234.567, 160000.123)
  }
})

/*
 * Builds controls for the transparency of the selected shapes, the views they show in and the
 * place of their text. The first two tie a widget to an attribute; the third adapts a control from
 * `textPlaces` by wrapping its `setSelectorValue`.
 */
import type { WithText } from '../shape/mixins/_MixinText'
import { asLabelled } from '../shape/roles'
import { clusterTextPosition as positions } from '../tenum'
import { _MixinShapeValueSelector, type ShapeGetter } from './_MixinShapeValueSelector'
import { _MixinShapeAttributeSelector, attribute } from './adapters'
import { textPlaces } from './kinds'
import { NumberSpinner } from './NumberSpinner'
import { formatNumber, parseNumber } from './numberText'
import { type ViewMark, VisibilitySelector } from './VisibilitySelector'

/** Whole percent, written with their sign. */
class PercentSpinner extends NumberSpinner {
  override parse(text: string): number {
    return parseNumber(text.trim().replace(/%$/, ''), false)
  }
  override format(value: number): string {
    return `${formatNumber(value)}%`
  }
}

/**
 * A large step of 0 makes `step` return at once, so page up and page down leave the value alone;
 * an arrow goes from 95 to 100, not 105.
 */
export const transparency = () =>
  _MixinShapeAttributeSelector(
    new PercentSpinner({
      className: 'kavriTransparencySelector',
      constraints: { min: 0, max: 100 },
      smallDelta: 10,
      largeDelta: 0,
    }),
    'Transparency',
  )

/** No list of a shape means all views. */
export const visibility = () =>
  _MixinShapeValueSelector(new VisibilitySelector(), attribute('Visibility'), {
    // A missing list becomes ["all"], so null in the control is left for shapes that differ or for
    // none.
    convertExternalValueToInternalValue: (value) => (value ?? ['all']) as ViewMark[],
    convertInternalValueToExternalValue: (marks: ViewMark[]) => (marks.includes('all') ? null : marks),
  })

/** Offers the places that the selected shape's text can take, and hides itself when there is no choice. */
export const clusterTextPosition = ({ centerPositionValid = false } = {}) => {
  const button = textPlaces([])()
  // Taken before `Object.assign` replaces it on the same object, or the new method would call
  // itself.
  const readValue = button.setSelectorValue
  const configure = (shape: WithText | undefined) => {
    const { topPosition, rightPosition, bottomPosition, leftPosition, centerPosition } = positions
    const center = shape?.isValidTextPosition(centerPosition) ?? centerPositionValid
    button.selections = [
      topPosition,
      rightPosition,
      bottomPosition,
      leftPosition,
      ...(center ? [centerPosition] : []),
    ]
    // No shape gives undefined, which isn't 1, so the control stays visible.
    button.visible = shape?.getSupportedTextPositions().length !== 1
  }
  configure(undefined)
  return Object.assign(button, {
    setSelectorValue(getters: readonly ShapeGetter[]) {
      // The last getter decides which places are offered, and they are set before the value is
      // shown.
      for (const getter of getters) configure(asLabelled(getter()?.node))
      return readValue(getters)
    },
  })
}

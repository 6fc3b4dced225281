/*
 * Defines the pages that show and change the size, rotation, scale and location of shapes. Rows of
 * cells describe what a page holds, and the types of the parts are derived from those rows, so the
 * keys of a row are also the names its handlers receive. After a change or after the shapes have
 * been read, the handlers adjust limits, labels and disabled states that depend on several fields
 * or on all selected shapes. The arc and rectangle rows are exported together with their handlers,
 * so that other pages can combine them.
 */
import { nls } from '../../nls'
import { resizeHandleType } from '../../tenum'
import { Measurement } from '../../utility/Measurement'
import type { ShapeGetter } from '../../widget/_MixinShapeValueSelector'
import { ask } from '../../widget/adapters'
import { item, wholeRow } from './cells'
import { agentsOf } from './groups'
import { type PartsOf, section } from './Section'

const size = { topic: 'Size', title: 'sizePageTitle' } as const
/**
 * One row for several pages; the image page spreads it to put the transparency beside it.
 */
const rotation = { shapeRotationSelector: item('ShapeRotationSelector', { label: 'shapeRotationSelector' }) }

export const LineSizePropertyPage = section({
  ...size,
  rows: [{ shapeLengthSelector: item('ShapeLengthSelector', { label: 'shapeLengthSelector' }) }],
})

/**
 * The limits reach the chord field as its settings; without an argument it gets none from here.
 * The constant type keeps the exact keys, from which followArcSize gets its parts.
 */
export const arcSizeRows = (chordLimits: { max?: number } = {}) =>
  [
    {
      shapeChordSelector: item('ShapeChordSelector', { label: 'shapeChordSelector', settings: chordLimits }),
    },
    {
      shapeOrdinateRadius: wholeRow(),
      shapeOrdinateSelector: item('ShapeOrdinateSelector', { label: 'shapeOrdinateSelector' }),
      shapeRadiusSelector: item('ArcRadiusSelector', { label: 'shapeRadiusSelector', gap: 'wide' }),
    },
  ] as const

/** No radius spans less than the chord; a radius of 0 means that the arc is straight. */
export function followArcSize(parts: PartsOf<ReturnType<typeof arcSizeRows>>): void {
  const {
    shapeChordSelector,
    shapeOrdinateRadius,
    shapeOrdinateSelector,
    shapeRadiusSelector: radius,
  } = parts
  const chord = shapeChordSelector.value
  const ordinate = shapeOrdinateSelector.value
  // Without both values there is nothing to reckon from, and the limits stay as they were. A chord
  // of 10 gives a minimum radius of 5, half the chord, so a radius of 3 is raised to 5. With an
  // ordinate of 0 the minimum is 0, which lets a straight arc keep its radius of 0.
  if (chord !== null && ordinate !== null) {
    const min = ordinate === 0 ? 0 : Measurement.round(chord / 2)
    // The value is raised before the limits change, so it already meets the new minimum when that
    // is set. The maximum is carried over, as the whole constraints object is replaced.
    if (radius.value !== null && radius.value < min) radius.set('value', min, false)
    radius.constraints = { min, max: radius.constraints.max }
  }
  // Asked after the correction above: a radius of 0 with a chord of 10 and an ordinate other than
  // 0 has become 5 by now and no longer counts as straight. A radius of null is not straight
  // either.
  const isStraight = radius.value === 0
  // The chord of a straight arc is its length, hence the other label, and its ordinate and radius
  // have nothing to tell, so their row is hidden.
  const label = isStraight ? nls.core.shapeLengthSelector : nls.core.shapeChordSelector
  shapeChordSelector.frame.querySelector('label')!.textContent = label
  shapeOrdinateRadius.visible = !isStraight
}

export const ArcSizePropertyPage = section({ ...size, rows: arcSizeRows(), onChange: followArcSize })

export const CircleSizePropertyPage = section({
  ...size,
  rows: [{ shapeRadiusSelector: item('CircleRadiusSelector', { label: 'shapeRadiusSelector' }) }, rotation],
})

/** Vehicles have a length and a width, other things a width and a height. */
export const rectangleSizeRows = (lengthAndWidthLabels: boolean) =>
  [
    {
      shapeWidthSelector: item('ShapeWidthSelector', {
        label: lengthAndWidthLabels ? 'shapeLengthSelector' : 'shapeWidthSelector',
      }),
      shapeHeightSelector: item('ShapeHeightSelector', {
        label: lengthAndWidthLabels ? 'shapeWidthSelector' : 'shapeHeightSelector',
        gap: 'wide',
      }),
    },
    rotation,
  ] as const

type RectangleSizeParts = PartsOf<ReturnType<typeof rectangleSizeRows>>

/** A scale bar, or a group with one in it, tells its size, but keeps it. */
export function keepFixedSize(
  { shapeWidthSelector, shapeHeightSelector }: RectangleSizeParts,
  getters: readonly ShapeGetter[],
): void {
  // One fixed shape among those selected is enough to disable both fields, because an edit would
  // go to the whole selection.
  const isFixed = agentsOf(getters).some((agent) => agent.getResizeHandleType() === resizeHandleType.none)
  shapeWidthSelector.disabled = shapeHeightSelector.disabled = isFixed
}

/**
 * A function, since the labels differ between users of the page. With lengthAndWidthLabels the
 * width field is labelled as length and the height field as width; the fields themselves stay the
 * same.
 */
export const RectangleSizePropertyPage = ({ lengthAndWidthLabels = false } = {}) =>
  section({ ...size, rows: rectangleSizeRows(lengthAndWidthLabels), afterWalk: keepFixedSize })

export const SquareSizePropertyPage = section({
  ...size,
  rows: [{ shapeWidthSelector: item('ShapeWidthSelector', { label: 'shapeWidthSelector' }) }, rotation],
})

export const ImageSizePropertyPage = section({
  ...size,
  rows: [
    {
      shapeWidthSelector: item('ShapeWidthSelector', { label: 'shapeWidthSelector' }),
      shapeHeightSelector: item('ShapeHeightSelector', { label: 'shapeHeightSelector', gap: 'wide' }),
      imageAspectRatioCheckbox: item('PreserveAspectRatioSelector', {
        label: 'shapeAspectRatioCheckbox',
        gap: 'wide',
      }),
    },
    {
      ...rotation,
      shapeTransparencySelector: item('TransparencySelector', {
        label: 'shapeTransparencySelector',
        gap: 'wide',
      }),
    },
    {
      shapeXScaleSelector: item('ShapeXScaleSelector', { label: 'xScale' }),
      shapeYScaleSelector: item('ShapeYScaleSelector', { label: 'yScale', gap: 'wide' }),
      imageResetScaleButton: item('ImageResetScaleButton', { gap: 'wide' }),
    },
  ],
  afterWalk({ imageResetScaleButton, shapeXScaleSelector, shapeYScaleSelector }, getters) {
    // Both scales must be there on the same shape, and neither null nor 0 counts. If one shape had
    // just an x scale and another just a y scale, the button would stay disabled.
    const isScaled = agentsOf(getters).some(
      (agent) => shapeXScaleSelector.getShapeValue(agent) && shapeYScaleSelector.getShapeValue(agent),
    )
    imageResetScaleButton.disabled = !isScaled
  },
})

/** Its topic is that of its size page, which is found first. */
export const ImageLocationPropertyPage = section({
  topic: 'Size',
  title: 'locationPageTitle',
  rows: [
    {
      shapeLatitudeSelector: item('ShapeLatitudeSelector', { label: 'shapeLatitudeSelector' }),
      shapeLongitudeSelector: item('ShapeLongitudeSelector', {
        label: 'shapeLongitudeSelector',
        gap: 'wide',
      }),
    },
    {
      imageAlignToMapButton: item('ImageAlignToMapButton'),
      imageAlignMapToImageButton: item('ImageAlignMapToImageButton'),
    },
  ],
  afterWalk({ imageAlignToMapButton, imageAlignMapToImageButton }, getters: readonly ShapeGetter[]) {
    const agents = agentsOf(getters)
    // Each button needs just one shape that can use it, and the two are judged apart: a shape may
    // have a location without being able to align to the map.
    imageAlignToMapButton.disabled = !agents.some((agent) => agent.canAlignToMap())
    imageAlignMapToImageButton.disabled = !agents.some((agent) => ask(agent, 'getLocation'))
  },
})

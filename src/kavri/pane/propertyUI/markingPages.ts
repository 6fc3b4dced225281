import type { AttributeName } from '../../shape/attributes'
import { crosswalkStripeType, Limits } from '../../tenum'
import { Measurement } from '../../utility/Measurement'
import { ask } from '../../widget/adapters'
import { group, item, wholeRow } from './cells'
import { agentsOf, ColorTransparencyPropertyGroup } from './groups'
import { section } from './Section'
import { dashes, disableMissingLengths, pattern } from './stripeRows'

const style = { topic: 'Style', title: 'stylePageTitle' } as const
const size = { topic: 'Size', title: 'sizePageTitle' } as const

const stripeWidth = (attributeName: AttributeName) => ({ settings: { attributeName, min: 0 } })
const { horizontal, vertical, dashed, zebra, ladder } = crosswalkStripeType

export const CrosswalkStylePropertyPage = section({
  ...style,
  rows: [
    {
      crosswalkStripeTypeSelector: item('CrosswalkStripeTypeSelector', { label: 'crosswalkStripeType' }),
      snapToStreetSelector: item('SnapToStreetSelector', { boundLabel: 'snapToStreet', gap: 'wide' }),
    },
    {
      outsideStripeControls: wholeRow(),
      lineWidthSelector: item('LineWidthSelector', {
        label: 'crosswalkOutsideStripeWidth',
        ...stripeWidth('OutsideStripeWidth'),
      }),
    },
    {
      insideStripeControls: wholeRow(),
      insideStripeWidthSelector: item('LineWidthSelector', {
        label: 'crosswalkInsideStripeWidth',
        ...stripeWidth('InsideStripeWidth'),
      }),
    },
    {
      insideGapControls: wholeRow(),
      insideStripeGapSelector: item('LineWidthSelector', {
        label: 'crosswalkInsideGapWidth',
        ...stripeWidth('InsideGapWidth'),
      }),
    },
    { colorTransparencyPropertyGroup: group(ColorTransparencyPropertyGroup) },
    { stripeColorSelector: item('StripeColorSelector', { label: 'stripeColor' }) },
  ],
  onChange(parts) {
    const isOneOf = (...types: string[]) => types.includes(parts.crosswalkStripeTypeSelector.value ?? '')
    parts.outsideStripeControls.visible = isOneOf(horizontal, dashed, zebra, ladder)
    parts.insideStripeControls.visible = isOneOf(vertical, zebra, ladder)
    parts.insideGapControls.visible = parts.insideStripeControls.visible
  },
})

export const CrosswalkSizePropertyPage = section({
  ...size,
  rows: [{ crosswalkWidthSelector: item('CrosswalkWidthSelector', { label: 'shapeWidthSelector' }) }],
  /** There is room for both outside stripes. */
  afterWalk({ crosswalkWidthSelector }, getters) {
    const [stripe, ...others] = new Set(agentsOf(getters).map((agent) => ask(agent, 'getOutsideStripeWidth')))
    if (typeof stripe !== 'number' || others.length) return
    const min = Math.max(2 * stripe, Limits.minCrosswalkWidth * 12)
    const { max } = crosswalkWidthSelector.constraints
    crosswalkWidthSelector.constraints = { min: Measurement.convertFromStandardUnits(min), max }
  },
})

export const FreeStripeStylePropertyPage = section({
  ...style,
  keepsTab: true,
  rows: [
    {
      ...pattern,
      lineWidthSelector: item('LineWidthSelector', { label: 'width', gap: 'wide' }),
      primaryColorSelector: item('StreetPrimaryColorSelector', { gap: 'small' }),
    },
    dashes,
  ],
  afterWalk: disableMissingLengths,
})

export const FreeStripeSectionStylePropertyPage = section({
  ...style,
  keepsTab: true,
  rows: [pattern, dashes],
  afterWalk: disableMissingLengths,
})

export const ParkingStallStylePropertyPage = section({
  ...style,
  rows: [
    {
      stallStyleSelector: item('ParkingStallStyleSelector'),
      stallRotationSelector: item('ParkingStallShapeRotationSelector', { label: 'stallAngle', gap: 'wide' }),
    },
    { parkingStallCountSelector: item('ParkingStallCountSelector', { label: 'stallCount' }) },
    {
      lineWidthSelector: item('LineWidthSelector', { label: 'stripeWidth' }),
      primaryColorSelector: item('StreetPrimaryColorSelector', { gap: 'small' }),
    },
    { ShowBaselineSelector: item('ShowBaselineSelector', { boundLabel: 'showBaseline' }) },
  ],
})

export const ParkingStallSizePropertyPage = section({
  ...size,
  rows: [
    { stallWidthSelector: item('ParkingStallWidthSelector', { label: 'stallWidth' }) },
    { stallLengthSelector: item('ParkingStallLengthSelector', { label: 'stallLength' }) },
  ],
})

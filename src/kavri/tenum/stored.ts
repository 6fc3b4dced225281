/*
 * Defines the words and numbers that diagrams keep, one frozen group for each property, with a
 * union type for most of them. The test of this folder spreads all exports of this module into its
 * comparison with released.txt, so a group added here is checked without being listed there.
 * Member names are free to change as long as the stored value stays; the values are not. The types
 * vanish at run time and take no part in that comparison.
 */
import { frozen, type ValueOf } from './frozen'

/**
 * The values are lower case where the names are not: `dashDot` holds 'dashdot'. Looking up a
 * stored value as if it were a member name therefore fails for the last two.
 */
export const strokePattern = frozen({
  solid: 'solid',
  dashes: 'dashes',
  dots: 'dots',
  dashDot: 'dashdot',
  dashDotDot: 'dashdotdot',
})

export type StrokePattern = ValueOf<typeof strokePattern>

export const terminatorType = frozen({
  none: 'none',
  startOnly: 'startOnly',
  stopOnly: 'stopOnly',
  both: 'both',
})

export type TerminatorType = ValueOf<typeof terminatorType>

export const terminatorStyle = frozen({
  none: 'none',
  arrowSimple: 'arrowSimple',
  arrowTriangleLine: 'arrowTriangleLine',
  arrowFancy: 'arrowFancy',
})

export type TerminatorStyle = ValueOf<typeof terminatorStyle>

export const calloutBoxType = frozen({
  box: 'box',
  underline: 'underline',
  bare: 'bare',
})

export type CalloutBoxType = ValueOf<typeof calloutBoxType>

/**
 * 'no' is a non-empty string and so truthy; compare with the member.
 */
export const autoTextSize = frozen({
  no: 'no',
  full: 'full',
  shrink: 'shrink',
})

export type AutoTextSize = ValueOf<typeof autoTextSize>

export const txtRotRule = frozen({
  withShape: 'withShape',
  withLetters: 'withLetters',
  noRotate: 'noRotate',
  noInvert: 'noInvert',
})

export type TxtRotRule = ValueOf<typeof txtRotRule>

export const textHorizontalAlign = frozen({
  center: 'center',
  right: 'right',
  left: 'left',
})

export type TextHorizontalAlign = ValueOf<typeof textHorizontalAlign>

export const textVerticalAlign = frozen({
  middle: 'middle',
  top: 'top',
  bottom: 'bottom',
})

export type TextVerticalAlign = ValueOf<typeof textVerticalAlign>

export const symbolAlign = frozen({
  street: 'street',
  wall: 'wall',
  lane: 'lane',
})

export type SymbolAlign = ValueOf<typeof symbolAlign>

/**
 * Holds single letters, whereas the alignments of text above hold whole words such as 'top' and
 * 'left'.
 */
export const symbolAlignInfo = frozen({
  top: 'T',
  bottom: 'B',
  left: 'L',
  right: 'R',
})

export type SymbolAlignInfo = ValueOf<typeof symbolAlignInfo>

export const symbolClass = frozen({
  unit: 'unit',
})

export const resizeHandleType = frozen({
  none: 'none',
  proportional: 'proportional',
  all: 'all',
})

export type ResizeHandleType = ValueOf<typeof resizeHandleType>

export const stretchLimits = frozen({
  fixed: 'fixed',
  locked: 'locked',
  unlocked: 'unlocked',
})

export type StretchLimits = ValueOf<typeof stretchLimits>

/**
 * The same three words are the keys of `shapeOrder.street` and the endings of the `streetFill_`
 * colors, so a further surface needs entries there too.
 */
export const surfaceType = frozen({
  paved: 'paved',
  gravel: 'gravel',
  dirt: 'dirt',
})

export type SurfaceType = ValueOf<typeof surfaceType>

export const transitionType = frozen({
  followAxis: 'followAxis',
  offsetArc: 'offsetArc',
})

export type TransitionType = ValueOf<typeof transitionType>

export const crosswalkStripeType = frozen({
  vertical: 'vertical',
  horizontal: 'horizontal',
  solid: 'solid',
  dashed: 'dashed',
  zebra: 'zebra',
  ladder: 'ladder',
})

export type CrosswalkStripeType = ValueOf<typeof crosswalkStripeType>

export const parkingStallSeparator = frozen({
  line: 'line',
  tee: 'tee',
})

export type ParkingStallSeparator = ValueOf<typeof parkingStallSeparator>

export const parkingStallType = frozen({
  standard: 'standard',
  parallel1: 'parallel1',
  parallel2: 'parallel2',
})

export type ParkingStallType = ValueOf<typeof parkingStallType>

/**
 * `dashSolid` and `solidDash` are separate values, as the order of the two words matters. As with
 * `strokePattern`, the stored words are all lower case.
 */
export const stripePattern = frozen({
  singleSolid: 'singlesolid',
  singleDash: 'singledash',
  doubleSolid: 'doublesolid',
  dashSolid: 'dashsolid',
  solidDash: 'soliddash',
  circles: 'circles',
  irregular: 'irregular',
  doubleDash: 'doubledash',
  invisible: 'invisible',
})

export type StripePattern = ValueOf<typeof stripePattern>

export const directionOfTravel = frozen({
  none: 'none',
  normal: 'normal',
  notNormal: 'notNormal',
})

export type DirectionOfTravel = ValueOf<typeof directionOfTravel>

export const streetRegionType = frozen({
  lane: 'lane',
  divider: 'divider',
  shoulder: 'shoulder',
})

export type StreetRegionType = ValueOf<typeof streetRegionType>

/**
 * Clockwise from the top left, with the center last. Among the six outer places the opposite one
 * is three steps on, modulo 6: `topRight` is 2, and 5 is `bottomLeft`. `topLeft` is 0, so a
 * default supplied with `||` would replace it.
 */
export const textPosition = frozen({
  topLeft: 0,
  topMiddle: 1,
  topRight: 2,
  bottomRight: 3,
  bottomMiddle: 4,
  bottomLeft: 5,
  center: 6,
})

export type TextPosition = ValueOf<typeof textPosition>

/**
 * Clockwise from the top, but with its own numbering: 4 is the center here and `bottomMiddle` in
 * `textPosition`.
 */
export const clusterTextPosition = frozen({
  topPosition: 0,
  rightPosition: 1,
  bottomPosition: 2,
  leftPosition: 3,
  centerPosition: 4,
})

/**
 * Truth tests mislead here: `notSpecified` is -1 and truthy, while `noDivider`, a definite choice,
 * is 0 and falsy.
 */
export const DividerType = frozen({
  notSpecified: -1,
  noDivider: 0,
  raisedDepressed: 1,
  twoWayLeftTurnLane: 2,
  painted: 3,
  grass: 4,
})

export type DividerTypeCode = ValueOf<typeof DividerType>

/**
 * `travel` is 0, so a missing lane type has to be told from it by comparing with undefined.
 */
export const streetLaneType = frozen({
  travel: 0,
  bike: 1,
})

export type StreetLaneType = ValueOf<typeof streetLaneType>

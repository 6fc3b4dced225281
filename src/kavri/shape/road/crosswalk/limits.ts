/*
 * Turns the size limits from feet into whole inches once, when the module is loaded, and lists the
 * usual bar sizes by stripe type. A limit of 0.33 feet comes to 3.96 and is rounded to 4.
 */
import { type CrosswalkStripeType, crosswalkStripeType, Limits } from '../../../tenum'

/** Whole inches, whatever the unit of measure. */
const inches = (feet: number) => Math.round(feet * 12)

/**
 * The whole width, including the outside stripes, so a new crosswalk takes one stripe off to get
 * its band.
 */
export const WIDTH = inches(Limits.defaultCrosswalkWidth)
export const MIN_WIDTH = inches(Limits.minCrosswalkWidth)
export const MAX_WIDTH = inches(Limits.maxCrosswalkWidth)
export const MAX_LENGTH = inches(Limits.maxCrosswalkLength)
export const OUTSIDE_STRIPE_WIDTH = inches(Limits.defaultCrosswalkOutsideStripeWidth)
/** Of stripes, bars and the gaps between them. */
export const MAX_STRIPE_WIDTH = inches(Limits.maxCrosswalkStripeGapWidth)

interface Bars {
  width: number
  gap: number
}

/**
 * One object shared by two types, so changing it in place would change both.
 */
const squareBars: Bars = {
  width: inches(Limits.defaultCrosswalkVerticalStripeWidth),
  gap: inches(Limits.defaultCrosswalkVerticalGapWidth),
}

/** Only these styles have bars. */
export const usualBars: Partial<Record<CrosswalkStripeType, Bars>> = {
  [crosswalkStripeType.vertical]: squareBars,
  [crosswalkStripeType.ladder]: squareBars,
  [crosswalkStripeType.zebra]: {
    width: inches(Limits.defaultCrosswalkZebraStripeWidth),
    gap: inches(Limits.defaultCrosswalkZebraGapWidth),
  },
}

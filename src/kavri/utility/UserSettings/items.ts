/*
 * Holds the built-in value of each user setting and derives from that one record the setting
 * names, their types and the items that callers pass around. While the module loads, the page's
 * locale chooses the unit of length and the symbol regions to leave out. A setting added to
 * `defaults` thereby gets its name, type and item, but a length is bounded just when `limits` has
 * an entry for it too. Bounds are numbers in feet, while the defaults are texts that carry their
 * own unit.
 */
import { pageLocale } from '../../nls'
import { customColor, directionOfTravel, Limits } from '../../tenum'
import type { Uom } from '../Measurement'

/** Codes of the symbol library. Regions that aren't listed have those of "us". */
const REGION_CODES = new Map([
  ['us', ['US', 'MS-Imperial']],
  ['it', ['IT', 'MS-Metric']],
  ['tw', ['TW', 'MS-Metric']],
  ['eg', ['EG', 'MS-Metric']],
])
/**
 * A code that is missing here can't be excluded for anyone. For "it-it" the filter leaves US, GB,
 * TW, EG and MS-Imperial.
 */
const ALL_CODES = ['US', 'GB', 'IT', 'TW', 'EG', 'MS-Imperial', 'MS-Metric']

/** Everything that follows from where the user lives. */
export function regionDefaults(locale: string): { uom: Uom; excludedSymbolRegions: string[] } {
  // Drops the language and the separator: "zh-tw" gives "tw". The keys are lower case, so the
  // region must be too; a bare "en" gives an empty text and falls back to "us".
  const codes = REGION_CODES.get(locale.slice(3)) ?? REGION_CODES.get('us')!
  return {
    uom: codes.includes('MS-Metric') ? 'meters' : 'feetAndInches',
    excludedSymbolRegions: ALL_CODES.filter((code) => !codes.includes(code)),
  }
}

/** The only keys that the setting may have. */
export const exportOptions = {
  width: 1200,
  height: 1200,
  margin: 10,
  format: 'image/png',
  imageQuality: 0.75,
  resolutionPixels: 75,
  resolutionUnit: 'inch',
}

/** The built-in defaults. Lengths are texts, as a host writes them. */
export const defaults = {
  ...regionDefaults(pageLocale),
  excludedSymbolCollections: [] as string[],
  dimInactiveLayer: true,
  dirOfTravel: directionOfTravel.normal as string,
  laneWidth: '12 ft',
  curbReturnSetback_dirt: '2.5 ft',
  curbReturnSetback_gravel: '2.5 ft',
  curbReturnSetback_paved: '5 ft',
  divider_painted: '6 ft',
  divider_raisedDepressed: '24 ft',
  divider_twoWayLeftTurnLane: '12 ft',
  divider_grass: '12 ft',
  interiorStripeSegmentMin: '8 ft',
  interiorStripeSetback: '4 ft',
  outlineOnly: false,
  showCurbReturnApex: false,
  shoulderWidth: '6 ft',
  streetFillColor_paved: customColor.streetFill_paved as string,
  streetFillColor_gravel: customColor.streetFill_gravel as string,
  streetFillColor_dirt: customColor.streetFill_dirt as string,
  stripeDashLength: '8 ft',
  stripeGapLength: '4 ft',
  stripeWidth: '4 in',
  strokeWidth: '1 in',
  textSize: undefined as string | null | undefined,
  includeFieldMeasurements: false,
  includeFieldMeasurementsPrint: false,
  includeFieldMeasurementsExport: false,
  includeAttachments: false,
  exportOptions,
}

/**
 * Inferred from the values, which is why some of them are widened with `as`: without that, a
 * setting could take no more than the type of its default.
 */
export type SettingValues = typeof defaults
export type SettingName = keyof SettingValues

export interface SettingItem<Name extends SettingName = SettingName> {
  name: Name
  defaultValue: SettingValues[Name]
}

/**
 * `Object.fromEntries` forgets which key has which type, so the cast restores the link between a
 * name and its value.
 */
export const items = Object.fromEntries(
  Object.entries(defaults).map(([name, defaultValue]) => [name, { name, defaultValue }]),
) as { readonly [Name in SettingName]: SettingItem<Name> }

export interface Limit {
  /** Feet. */
  min?: number
  /**
   * Feet as well, and still allowed itself.
   */
  max: number
  /**
   * Lets null and undefined pass in place of a length.
   */
  undefinedOrNullValid?: boolean
}

const width: Limit = { min: Limits.minLaneWidth, max: Limits.maxLaneWidth }
const setback: Limit = { min: Limits.minCurbReturnSetback, max: Limits.maxCurbReturnSetback }
const dash: Limit = { min: Limits.minStripeDashLength, max: Limits.maxStripeDashLength }
const gap: Limit = { min: Limits.minStripeGapLength, max: Limits.maxStripeGapLength }
/**
 * Without a `min` just the upper bound is checked.
 */
const line: Limit = { max: Limits.maxLineWidth }

/** The items with limits are lengths. */
export const limits: { readonly [Name in SettingName]?: Limit } = {
  laneWidth: width,
  curbReturnSetback_dirt: setback,
  curbReturnSetback_gravel: setback,
  curbReturnSetback_paved: setback,
  divider_painted: width,
  divider_raisedDepressed: width,
  divider_twoWayLeftTurnLane: width,
  divider_grass: width,
  interiorStripeSegmentMin: dash,
  shoulderWidth: width,
  stripeDashLength: dash,
  stripeGapLength: gap,
  stripeWidth: line,
  strokeWidth: line,
  textSize: { min: Limits.minTextSize, max: Limits.maxTextSize, undefinedOrNullValid: true },
}

/*
 * Holds the smallest, largest and default value of the length and export settings, each with the
 * text for a value outside its range. Length limits are text with a unit, parsed when a range is
 * checked, so they mean the same whichever unit is displayed; export limits are plain numbers. The
 * length table also yields the keys that options.ts walks when it reads and writes settings.
 * Messages are functions, so i18n runs when a warning is drawn and not when the module loads.
 */
import { i18n } from '../../utility/i18n'
import type { StepKind } from './lengths'

/** Takes the minimum and the maximum. */
type Message = (...limits: (string | number)[]) => string

export interface LengthLimits {
  pane: 'editor' | 'street'
  /**
   * Needs a unit mark: the range check parses it without naming a unit, and a bare "3" would count
   * as feet.
   */
  min: string
  max: string
  /**
   * Stored in place of a length that was left empty, except for textSize, which is stored as null.
   */
  defaultValue: string
  /** Lengths with minor steps show whole centimetres. */
  stepKind: StepKind
  /**
   * Gets the limits as written here, or in metres as converted text: "3'" arrives as "91.4cm".
   */
  message: Message
}

/**
 * The three texts go in the order minimum, maximum, default. All are plain strings, so the
 * compiler won't notice a swap.
 */
function row(
  pane: LengthLimits['pane'],
  [min, max, defaultValue]: string[],
  stepKind: StepKind,
  message: Message,
): LengthLimits {
  return { pane, min, max, defaultValue, stepKind, message }
}

/** In the order in which they are checked. */
export const measurementSettingLimits = {
  strokeWidth: row('editor', ['0.1"', "50'", '1"'], 'minor', (...limits) =>
    i18n(
      'The Default line width for new geometric shapes in new diagram setting must be a value between %s and %s.',
      ...limits,
    ),
  ),
  textSize: row('editor', ['0.1"', "500'", '8"'], 'minor', (...limits) =>
    i18n('The Default Text Size setting must be a value between %s and %s.', ...limits),
  ),
  laneWidth: row('street', ["3'", "50'", "12'"], 'major', (...limits) =>
    i18n('The Travel Lane Width setting must be a value between %s and %s.', ...limits),
  ),
  shoulderWidth: row('street', ["1'", "50'", "6'"], 'major', (...limits) =>
    i18n('The Shoulder Width setting must be a value between %s and %s.', ...limits),
  ),
  curbReturnSetback_paved: row('street', ["1'", "50'", "5'"], 'major', (...limits) =>
    i18n('The Paved Curb Return Setbacks setting must be a value between %s and %s.', ...limits),
  ),
  curbReturnSetback_gravel: row('street', ["1'", "50'", "5'"], 'major', (...limits) =>
    i18n('The Gravel Curb Return Setbacks setting must be a value between %s and %s.', ...limits),
  ),
  curbReturnSetback_dirt: row('street', ["1'", "50'", "5'"], 'major', (...limits) =>
    i18n('The Dirt Curb Return Setbacks setting must be a value between %s and %s.', ...limits),
  ),
  stripeDashLength: row('street', ["1'", "50'", "8'"], 'major', (...limits) =>
    i18n('The Dash Length setting must be a value between %s and %s.', ...limits),
  ),
  stripeGapLength: row('street', ["1'", "50'", "4'"], 'major', (...limits) =>
    i18n('The Dash Gap Length setting must be a value between %s and %s.', ...limits),
  ),
  stripeWidth: row('street', ['1"', "10'", '4"'], 'minor', (...limits) =>
    i18n('The Stripe Width setting must be a value between %s and %s.', ...limits),
  ),
  interiorStripeSetback: row('street', ["1'", "50'", "4'"], 'major', (...limits) =>
    i18n('The Inner Stripe Setback setting must be a value between %s and %s.', ...limits),
  ),
}

export type LengthKey = keyof typeof measurementSettingLimits

/**
 * Object.keys is typed as string[], hence the cast. It keeps the order of the rows above.
 */
export const lengthKeys = Object.keys(measurementSettingLimits) as LengthKey[]

export const metricNote = () =>
  i18n('Also, formatting is restricted: 305cm or 3.05m will work; 3m 5cm will not.')

export interface NumberLimits {
  /**
   * Also what the field falls back to when its text holds no number.
   */
  min: number
  max: number
  defaultValue: number
  /**
   * Added or taken away by one press, before clamping: an image quality of 0.95 goes to 1.05, then
   * back to 1 with a warning.
   */
  step: number
  message: Message
}

const SIDE = { min: 100, max: 10000, defaultValue: 1200, step: 100 }

/**
 * With satisfies the entries are checked, yet the object keeps its own keys, so ExportKey stays a
 * union of four names instead of any string.
 */
export const exportSettingLimits = {
  width: {
    ...SIDE,
    message: (...limits) =>
      i18n('Please correct the width setting using a value between %s and %s.', ...limits),
  },
  height: {
    ...SIDE,
    message: (...limits) =>
      i18n('Please correct the height setting using a value between %s and %s.', ...limits),
  },
  margin: {
    min: 0,
    max: 5000,
    defaultValue: 15,
    step: 10,
    message: (...limits) =>
      i18n('Please correct the margin setting using a value between %s and %s.', ...limits),
  },
  imageQuality: {
    min: 0,
    max: 1,
    defaultValue: 0.75,
    step: 0.1,
    message: (...limits) =>
      i18n('Please correct the image quality setting using a value between %s and %s.', ...limits),
  },
} satisfies Record<string, NumberLimits>

export type ExportKey = keyof typeof exportSettingLimits

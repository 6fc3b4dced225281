/*
 * Looks up settings and checks the records that a host wants to install. A lookup goes through the
 * user's record, the host's defaults and the built-in ones, and lengths then pass through
 * `toInches` to become comparable numbers. Validation stops at the first error thrown, and it
 * changes the record only after all checks have passed. The records live on the shared `kavri`
 * object, so a change there shows in the next lookup.
 */
import { kavri } from '../../kavri'
import { format, nls } from '../../nls'
import {
  convertFeetToStandardUnits,
  convertToStandardUnits,
  currentUom,
  isValidUOM,
  parseStored,
  roundStandardUnits,
  setCurrentUom,
  type Uom,
} from '../Measurement'
import { isNonEmptyString, isNumeric, isTypeofString, isValid } from '../Utility'
import {
  defaults,
  exportOptions,
  items,
  type Limit,
  limits,
  type SettingItem,
  type SettingName,
  type SettingValues,
} from './items'

export { items, limits }

/** The value that the user chose, else the host's default, else the built-in one. */
export function getSetting<Name extends SettingName>(item: SettingItem<Name> | Name): SettingValues[Name] {
  const name = typeof item === 'string' ? item : item.name
  // Ownership of the key decides, not its value: a user's `false` or `undefined` still wins over
  // the host's default.
  const owner = [kavri.userSettings, kavri.userSettingDefaults].find(
    (given) => given && Object.hasOwn(given, name),
  )
  return (owner ?? defaults)[name] as SettingValues[Name]
}

/** A length in inches; nothing when the setting holds none. */
export function getSettingInStdU(item: SettingItem | SettingName): number | undefined {
  const value: unknown = getSetting(item)
  // `currentUom` matters for texts without a unit of their own. NaN stands for "no length" until
  // the return turns it into undefined.
  const inches = isNonEmptyString(value) ? toInches(value, currentUom) : Number.NaN
  return Number.isNaN(inches) ? undefined : inches
}

/**
 * Throws at the first fault of a record that a host wants to install. One that includes the field
 * measurements has them in prints and exports from then on.
 */
export function validate(settings: unknown): void {
  if (typeof settings !== 'object' || settings === null)
    throw new Error(nls.errorMessages.invalidUserSettingAll)
  const record = settings as Record<string, unknown>
  // A record that brings its own valid unit is measured in that one, not in the unit now in use.
  const uom = isValidUOM(record.uom) ? record.uom : currentUom
  for (const [name, value] of Object.entries(record)) {
    // `hasOwn` also refuses inherited names such as "toString", which `in` would accept.
    if (!Object.hasOwn(items, name)) refuse(name)
    const limit = limits[name as SettingName]
    if (limit) validateLength(name, value, limit, uom)
  }
  if (Object.hasOwn(record, 'exportOptions')) validateExportOptions(record.exportOptions)
  // Writes into the caller's own object.
  if (record.includeFieldMeasurements)
    Object.assign(record, { includeFieldMeasurementsExport: true, includeFieldMeasurementsPrint: true })
}

function validateLength(name: string, value: unknown, limit: Limit, uom: Uom): void {
  if (!isValid(value) && limit.undefinedOrNullValid) return
  if (!isTypeofString(value)) refuse(name)
  const inches = toInches(value, uom)
  // Bounds get the rounding of the unit, so that a length typed as the rounded limit isn't refused
  // for a tiny remainder.
  const bound = (feet: number) => roundStandardUnits(convertFeetToStandardUnits(feet), uom)
  const isTooShort = limit.min !== undefined && inches < bound(limit.min)
  if (isTooShort || inches > bound(limit.max)) refuse(name, nls.errorMessages.outOfBoundsUserSetting)
}

function validateExportOptions(options: unknown): void {
  if (typeof options !== 'object' || options === null) refuse('exportOptions')
  const unknownKey = Object.keys(options).find((key) => !Object.hasOwn(exportOptions, key))
  if (unknownKey !== undefined) refuse(`exportOptions.${unknownKey}`)
}

/**
 * The `never` result lets TypeScript narrow the checked value after each call.
 */
function refuse(name: string, message: string = nls.errorMessages.invalidUserSetting): never {
  throw new Error(format(message, { name }))
}

function toInches(text: string, uom: Uom): number {
  return convertToStandardUnits(isNumeric(text) ? text : parseStored(text, uom), uom)
}

declare module '../../kavri' {
  interface Kavri {
    userSettings?: Partial<SettingValues>
    userSettingDefaults?: Partial<SettingValues>
  }
}

// A record that the host set before this module loaded is kept.
kavri.userSettings ??= { uom: defaults.uom }
setCurrentUom(defaults.uom)

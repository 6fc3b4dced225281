import type { TemplatesConfig } from '../../templates/templateConfiguration'
import { USER_CONFIG_DEFAULTS } from '../../utility/configDefaults'
import { parseMeasurementText, toStoredText, UOMS, type Uom } from './lengths'
import { type ExportKey, type LengthKey, lengthKeys, measurementSettingLimits } from './limits'

export type FlagKey =
  | 'dimInactiveLayer'
  | 'outlineOnly'
  | 'showCurbReturnApex'
  | 'includeFieldMeasurementsPrint'
  | 'includeFieldMeasurementsExport'

export type ExportOptions = Partial<Record<ExportKey | 'resolutionPixels', number>> & { format?: string }

/** What the window changes of the user's settings; other keys pass through. */
export interface UserSettings extends Partial<Record<LengthKey, string | null> & Record<FlagKey, boolean>> {
  uom?: Uom
  dirOfTravel?: string
  exportOptions?: ExportOptions
  excludedSymbolCollections?: string[]
  excludedSymbolRegions?: string[]
}

/** A geocoder, a source of maps or a source of data for Auto Draw. */
export interface Scheme {
  schemeId: string
  displayName?: string
  options?: {
    key?: string
    region?: string
    /** Empty while its field holds no number. */
    maxZoomLevel?: number | ''
    layerUrls?: string[]
    layerUrl?: string
    overpassEndpoint?: string
    mapURL?: string
    include?: Record<string, boolean>
  }
}

export interface MapsConfig {
  geoCodeScheme: Scheme
  mapSchemes: Scheme[]
}

/** The working copies of all that the window stores, by their keys in the settings files. */
export interface Options {
  templates: TemplatesConfig
  /** Null where an installation has no maps. */
  gisConfiguration: MapsConfig | null
  userSettings: UserSettings
  autoDraw: { dataSources?: Scheme[] } | null
  measurementSystem: string
  /** The unit that comes back with the standard system. */
  usUOM: Uom
  maximizeOnStartup: boolean
}

export const defaults = USER_CONFIG_DEFAULTS as Readonly<Options & { gisConfiguration: MapsConfig }>

interface Store {
  get(key: string): unknown
  set(key: string, value: unknown): void
}

export type Stores = Record<'user' | 'window', Store>

const USER_KEYS = [
  'templates',
  'gisConfiguration',
  'userSettings',
  'autoDraw',
  'measurementSystem',
  'usUOM',
] as const

export const uomOf = ({ userSettings }: Options): Uom => userSettings.uom ?? 'feetAndInches'

/** The files may have been written by hand: what the panes can't do without comes from the defaults. */
export function readOptions({ user, window }: Stores): Options {
  const stored: Partial<Options> = Object.fromEntries(USER_KEYS.map((key) => [key, user.get(key)]))
  const { gisConfiguration: maps, measurementSystem = defaults.measurementSystem } = stored
  const usUOM = UOMS.find((uom) => uom === stored.usUOM) ?? defaults.usUOM
  const settings = { ...stored.userSettings }
  if (settings.uom && !UOMS.includes(settings.uom))
    settings.uom = measurementSystem === 'metric' ? 'meters' : usUOM
  return {
    templates: stored.templates ?? defaults.templates,
    gisConfiguration: maps
      ? {
          ...maps,
          geoCodeScheme: maps.geoCodeScheme ?? defaults.gisConfiguration.geoCodeScheme,
          mapSchemes: Array.isArray(maps.mapSchemes) ? maps.mapSchemes : defaults.gisConfiguration.mapSchemes,
        }
      : null,
    userSettings: withUnits(settings),
    autoDraw: stored.autoDraw ?? null,
    measurementSystem,
    usUOM,
    maximizeOnStartup: window.get('maximizeOnStartup') === true,
  }
}

/** A bare number would be another length after a change of the unit, and a comma in another language. */
function withUnits(settings: UserSettings): UserSettings {
  for (const key of lengthKeys) {
    const length = parseMeasurementText(settings[key], settings.uom)
    if (length && /^[\d.\s]+$|,/.test(`${settings[key]}`)) settings[key] = toStoredText(length)
  }
  return settings
}

/** What has been edited since it was opened, and all else as it is now. */
function merge<Values extends object>(edited: Values, opened: Values, current: Values): Values {
  const isEdited = (key: string) =>
    JSON.stringify(Reflect.get(edited, key)) !== JSON.stringify(Reflect.get(opened, key))
  const changes = Object.entries(edited).filter(([key]) => isEdited(key))
  return { ...current, ...Object.fromEntries(changes) }
}

/**
 * The program may run twice, with its options open in both.
 * @param opened what the window began with
 * @returns what has been written: empty lengths have their defaults, and lists no empty addresses
 */
export function writeOptions(edited: Options, opened: Options, stores: Stores): Options {
  const { user, window } = stores
  const current = readOptions(stores)
  const options = structuredClone({
    ...merge(edited, opened, current),
    userSettings: merge(edited.userSettings, opened.userSettings, current.userSettings),
  })
  const { userSettings, gisConfiguration } = options
  for (const key of lengthKeys)
    if (key in userSettings && !userSettings[key])
      userSettings[key] = key === 'textSize' ? null : measurementSettingLimits[key].defaultValue
  for (const { options: source } of gisConfiguration?.mapSchemes ?? [])
    if (source?.layerUrls?.some(Boolean)) source.layerUrls = source.layerUrls.filter(Boolean)
  for (const key of USER_KEYS) user.set(key, options[key])
  window.set('maximizeOnStartup', options.maximizeOnStartup)
  return options
}

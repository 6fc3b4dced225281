import { isTypeofString } from '../utility/Utility/values'

export type SchemeOptions = Readonly<Record<string, unknown>>

/** One service that the editor is to offer. */
export interface SchemeEntry {
  schemeId?: string
  displayName?: string
  options?: SchemeOptions
}

export interface GisConfiguration {
  geoCodeScheme?: SchemeEntry
  mapSchemes?: SchemeEntry[]
}

export interface AutoDrawConfiguration {
  dataSources?: SchemeEntry[]
}

type Check = (value: unknown) => boolean

export function isRecord(value: unknown): value is Record<string, unknown> {
  return typeof value === 'object' && value !== null && !Array.isArray(value)
}

const oneOf =
  (...allowed: unknown[]): Check =>
  (value) =>
    allowed.includes(value)

const listOf =
  (check: Check, least = 0): Check =>
  (value) =>
    Array.isArray(value) && value.length >= least && value.every(check)

/** Fields may be missing unless they are required, and there may be others. */
const record =
  (fields: Record<string, Check>, ...required: string[]): Check =>
  (value) =>
    isRecord(value) &&
    Object.entries(fields).every(([name, check]) =>
      value[name] === undefined ? !required.includes(name) : check(value[name]),
    )

const text = isTypeofString
const maxZoomLevel = oneOf(18, 19, 20, 21, 22, 23, 24)
const aerialOrRoad = oneOf('Aerial', 'AerialWithLabels', 'Road')

const ADDRESS_PARTS = `neighborhood city subregion region postal country locality adminDistrict adminDistrict2
  postalCode countryRegion route administrative_area postal_code`.split(/\s+/)

const additionalOptions: Check = (value) =>
  isRecord(value) && Object.entries(value).every(([name, part]) => ADDRESS_PARTS.includes(name) && text(part))

const entry = (schemeId: string, options: Check, ...required: string[]) =>
  record({ schemeId: oneOf(schemeId), displayName: text, options }, ...required)

const entryWithKey = (schemeId: string, options: Record<string, Check>) =>
  entry(schemeId, record({ key: text, ...options }, 'key'), 'schemeId', 'options')

const MAP_ENTRIES = [
  entry('OSM', isRecord),
  entry('Tiled', record({ maxZoomLevel, layerUrl: text, apiKey: text })),
  entryWithKey('Azure', { mapType: aerialOrRoad }),
  entryWithKey('Bing', { mapType: aerialOrRoad }),
  entryWithKey('Google', { mapType: oneOf('hybrid', 'roadmap', 'satellite', 'terrain') }),
  entryWithKey('NearMap', { region: oneOf('us', 'au') }),
  entry(
    'ESRI Base Layer',
    record({ mapType: oneOf('Imagery', 'ImageryAndLabels', 'Streets', 'Topographic') }),
    'schemeId',
  ),
  entry(
    'ESRI Custom',
    record({ maxZoomLevel, layerUrls: listOf(text, 1) }, 'layerUrls'),
    'schemeId',
    'options',
  ),
]

const gis = record({
  geoCodeScheme: record({
    schemeId: text,
    options: record({ key: text, serverURL: text, additionalOptions }),
  }),
  mapSchemes: listOf((value) => MAP_ENTRIES.some((check) => check(value))),
})

const autoDraw = record({
  dataSources: listOf(record({ schemeId: text, displayName: text, options: isRecord }, 'schemeId')),
})

export const isGisConfiguration = (value: unknown): value is GisConfiguration => gis(value)

export const isAutoDrawConfiguration = (value: unknown): value is AutoDrawConfiguration => autoDraw(value)

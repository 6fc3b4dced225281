/*
 * Tests the edited options and returns lists of problems, each naming the pane where it is mended;
 * an empty list means that the check has passed. Lengths are read in the user's unit and compared
 * with fixed limits, the export margin with the picture size, and map services with the key or
 * addresses they need. The template folder is looked up through a function of the caller, which
 * makes that check asynchronous.
 */
import { i18n } from '../../utility/i18n'
import { formatMeasurement, isMeasurementInRange, parseMeasurementText } from './lengths'
import {
  type ExportKey,
  exportSettingLimits,
  lengthKeys,
  measurementSettingLimits,
  metricNote,
} from './limits'
import { type Options, type Scheme, uomOf } from './options'

/** Why the options can't be stored, and the pane in which that is mended. */
export interface Problem {
  pane: 'editor' | 'street' | 'export' | 'template' | 'map'
  message: string
}

const KEYED_MAP_SOURCES = ['Google', 'Bing', 'Azure', 'NearMap']

export function validateMeasurementConstraints(options: Options): Problem[] {
  const uom = uomOf(options)
  const note = options.measurementSystem === 'metric' ? ` \n\r${metricNote()}` : ''
  return lengthKeys.flatMap((key) => {
    const { pane, min, max, defaultValue, message } = measurementSettingLimits[key]
    // An empty or null setting is judged by its default.
    if (isMeasurementInRange(parseMeasurementText(options.userSettings[key] || defaultValue, uom), min, max))
      return []
    // The limits are named in the user's unit: one of 91.4cm reads 3' in feet and inches.
    const limits = [min, max].map((limit) => formatMeasurement(parseMeasurementText(limit), uom))
    return { pane, message: message(...limits) + note }
  })
}

/** With margins that leave no room for the picture, every export would fail. */
export function validateExportMargin({ userSettings }: Options): Problem[] {
  const valueFor = (key: ExportKey) =>
    userSettings.exportOptions?.[key] ?? exportSettingLimits[key].defaultValue
  const { min, message } = exportSettingLimits.margin
  // The margin may take up to half of the shorter side: 800 by 601 pixels allow 300, as 300.5 is
  // rounded down.
  const max = Math.floor(Math.min(valueFor('width'), valueFor('height')) / 2)
  return valueFor('margin') > max ? [{ pane: 'export', message: message(min, max) }] : []
}

export async function validateTemplateLocation(
  { templates: { location } }: Options,
  isFolder: (path: string) => Promise<boolean>,
): Promise<Problem[]> {
  const path = `${location ?? ''}`
  // A blank path counts as no template folder and passes without a look at the disk.
  if (!path.trim() || (await isFolder(path))) return []
  const message = i18n(
    'The "Template Path" must be a valid directory. Please enter a valid path or select a folder using the arrow button.',
  )
  return [{ pane: 'template', message }]
}

/** The last problem that is found comes first. These texts are English in every language. */
export function validateMaps({ gisConfiguration }: Options): Problem[] {
  if (!gisConfiguration) return []
  const { geoCodeScheme, mapSchemes } = gisConfiguration
  const messages = mapSchemes.flatMap(checkSource)
  // `unshift` puts the geolocation message in front, and the reversal below moves it to the end,
  // after those of the maps.
  if (geoCodeScheme.schemeId !== 'ESRI') messages.unshift(...checkKey(geoCodeScheme, 'geolocation'))
  return messages.reverse().map((message) => ({ pane: 'map', message }))
}

function checkKey({ schemeId, options }: Scheme, kind: string): string[] {
  return options?.key ? [] : [`The ${schemeId} ${kind} service "Key" is empty. Please enter a valid "Key".`]
}

function checkSource(source: Scheme): string[] {
  const { schemeId, options } = source
  if (KEYED_MAP_SOURCES.includes(schemeId)) return checkKey(source, 'map')
  if (schemeId !== 'ESRI Custom') return []
  const messages: string[] = []
  // A missing zoom level counts as 19, which lies within the limits.
  const zoom = Number(options?.maxZoomLevel ?? 19)
  if (!options?.layerUrls?.length)
    messages.push(`The ${schemeId} map service have at least one "URL" Please enter a valid "URL".`)
  if (zoom < 18 || zoom > 24)
    messages.push(
      `The ${schemeId} map service's "Max Zoom Level" must be between 18 and 24. Please enter a valid "Max Zoom Level". `,
    )
  return messages
}

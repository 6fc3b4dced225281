import { format, nls } from '../nls'
import { Measurement } from '../utility/Measurement'
import { UserSettings } from '../utility/UserSettings'

/** The part of the diagram to output: inches, `top` being its larger y. */
export interface OutputArea {
  top: number
  left: number
  width: number
  height: number
}

/** What decides how the diagram leaves the editor, complete and checked. */
export interface ParsedOutputOptions {
  doStreetRecompute: boolean
  image: boolean
  ignoreMapError: boolean
  /** The map's picture stays the one on the screen: no service is asked. */
  keepMap: boolean
  includeFieldMeasurements: boolean
  includeAttachments: boolean
  excludeExternalLinks: boolean
  includeViews: boolean
  suppressMap: boolean
  zoomTo?: OutputArea
  uom?: string
  viewKey?: number
  watermarkText?: string
  resolutionPixels: number
  resolutionUnit: string
  /** Output pixels per inch. */
  resolution: number
  pxPerPt: number
  // Pixels; the margin lies inside width and height.
  width?: number
  height?: number
  margin?: number
  // Of pictures
  includePrefix?: boolean
  format?: string
  imageQuality?: number
  trim?: boolean
  /** Milliseconds between drawing and capturing; -1 captures at once. */
  captureDelay?: number
}

type PixelSize = Pick<ParsedOutputOptions, 'width' | 'height' | 'margin'>

/** Options as a caller gives them. */
type Given = Readonly<Record<string, unknown>>

const FLAGS = [
  'doStreetRecompute',
  'image',
  'ignoreMapError',
  'keepMap',
  'includeFieldMeasurements',
  'includeAttachments',
  'excludeExternalLinks',
  'includeViews',
  'suppressMap',
] as const

const ALLOWED = new Set<string>([
  ...FLAGS,
  ...['zoomTo', 'viewKey', 'watermarkText', 'uom', 'resolutionPixels', 'resolutionUnit'],
  ...['width', 'height', 'margin', 'includePrefix', 'format', 'imageQuality', 'trim', 'captureDelay'],
  // Callers pass these on from their own requests; nothing reads them.
  ...['encoding', 'data', 'userId', 'context', 'requestId', 'sourcePath', 'imagePath', 'clipRectangle'],
])

const MAX_PICTURE_PIXELS = 10_000
const MAX_PIXELS = 100_000_000
const POINTS_PER_INCH = 72
/** How long the longer side of a picture is taken to be, when that is only given in pixels. */
const PICTURE_INCHES = 8

/** An error is answered, not thrown; it names the first option that is wrong. */
export function parseOutputOptions(options: object): ParsedOutputOptions | Error {
  try {
    return parse(options as Given)
  } catch (error) {
    const { message } = error as Error
    return new Error(format(nls.errorMessages.invalidOutputOption, { message }))
  }
}

function parse(given: Given): ParsedOutputOptions {
  const unknown = Object.keys(given).find((key) => !ALLOWED.has(key))
  if (unknown !== undefined) throw new Error(unknown)
  const setting = (name: 'includeFieldMeasurements' | 'includeAttachments') =>
    UserSettings.getSetting(UserSettings.items[name])
  const defaults: Given = {
    includeFieldMeasurements: setting('includeFieldMeasurements'),
    includeAttachments: setting('includeAttachments'),
    includeViews: true,
  }
  const flags = Object.fromEntries(FLAGS.map((name) => [name, Boolean(given[name] ?? defaults[name])]))
  const common = {
    ...(flags as Record<(typeof FLAGS)[number], boolean>),
    ...present({
      zoomTo: check(given.zoomTo, isArea, 'mustBeValidRectangle', 'zoomTo') as OutputArea | undefined,
      uom: check(given.uom, Measurement.isValidUOM, 'mustBeValidIUom') as string | undefined,
      viewKey: given.viewKey as number | undefined,
      watermarkText: given.watermarkText?.toString(),
    }),
  }
  return common.image ? { ...common, ...parsePicture(given) } : { ...common, ...parsePlain(given) }
}

function parsePlain(given: Given) {
  const resolution = parseResolution({ resolutionPixels: 96, resolutionUnit: 'in', ...present(given) })
  return { ...resolution, ...parseSize(given, {}, resolution.resolution, MAX_PIXELS) }
}

function parsePicture(given: Given) {
  const defaults = UserSettings.getSetting(UserSettings.items.exportOptions) as Given
  const all: Given = { ...defaults, ...present(given) }
  const resolution = parseResolution(all)
  const size = parseSize(given, defaults, resolution.resolution, MAX_PICTURE_PIXELS)
  const isSizedInInches = typeof given.width === 'string' || typeof given.height === 'string'
  return {
    ...resolution,
    ...size,
    ...(!isSizedInInches && { pxPerPt: pointsOnPicture(size) }),
    includePrefix: Boolean(all.includePrefix ?? true),
    format: check(String(all.format).toLowerCase(), isPictureFormat, 'mustBeValidImageFormat') as string,
    imageQuality: inRange('imageQuality', all.imageQuality, 0, 1),
    trim: Boolean(all.trim),
    captureDelay: wholeInRange('captureDelay', all.captureDelay ?? 0, -1, 1000),
  }
}

/** A picture's resolution tells how sharp it is on paper: what is measured in points stays as large in the picture. */
function pointsOnPicture({ width = 0, height = 0 }: PixelSize): number {
  return Math.max(1, Math.max(width, height) / PICTURE_INCHES / POINTS_PER_INCH)
}

function parseResolution({ resolutionPixels, resolutionUnit }: Given) {
  const inches = Measurement.convertMeasurementToStandardUnits(`1${resolutionUnit}`, undefined, false)
  if (!(inches > 0)) throw new Error(nls.errorMessages.invalidResolutionUnit)
  const pixels = Number(resolutionPixels)
  if (!(pixels > 0 && pixels <= MAX_PIXELS))
    throw new Error(text('mustBeBetween', { name: 'resolutionPixels', min: 1, max: MAX_PIXELS }))
  const resolution = Math.max(1, Math.round(pixels / inches))
  return {
    resolutionPixels: pixels,
    resolutionUnit: String(resolutionUnit),
    resolution,
    pxPerPt: resolution / POINTS_PER_INCH,
  }
}

/** Lengths given as text become pixels. Either both sides have a size, or neither. */
function parseSize(given: Given, defaults: Given, resolution: number, max: number): PixelSize {
  const read = (name: string) =>
    given[name] == null ? defaults[name] : toPixels(name, given[name], resolution)
  const [height, width, margin] = ['height', 'width', 'margin'].map(read)
  if (width == null && height == null) return present({ margin: margin as number | undefined })
  const size = {
    width: wholeInRange('width', width, 1, max),
    height: wholeInRange('height', height, 1, max),
  }
  const maxMargin = Math.floor(Math.min(size.width, size.height) / 2)
  return { ...size, margin: wholeInRange('margin', margin ?? 0, 0, maxMargin) }
}

function toPixels(name: string, value: unknown, resolution: number): number {
  const pixels =
    typeof value === 'string'
      ? Math.round(Measurement.convertMeasurementToStandardUnits(value, undefined, false) * resolution)
      : value
  if (typeof pixels === 'number' && !Number.isNaN(pixels)) return pixels
  throw new Error(text('invalidMeasurement', { name }))
}

function wholeInRange(name: string, value: unknown, min: number, max: number): number {
  return Math.round(inRange(name, value, min, max))
}

function inRange(name: string, value: unknown, min: number, max: number): number {
  if (typeof value !== 'number' || Number.isNaN(value)) throw new Error(text('mustBeNumber', { name }))
  if (value < min || value > max) throw new Error(text('mustBeBetween', { name, min, max }))
  return value
}

function isPictureFormat(value: unknown): boolean {
  return value === 'image/png' || value === 'image/jpeg'
}

function isArea(value: unknown): boolean {
  const { top, left, width, height } = value as OutputArea
  return [top, left, width, height].every(Number.isFinite) && width > 0 && height > 0
}

/** The value, when there is none or it passes. */
function check<Value>(
  value: Value,
  passes: (value: Value) => boolean,
  key: MessageKey,
  name?: string,
): Value {
  if (value == null || passes(value)) return value
  throw new Error(text(key, { name }))
}

type MessageKey = keyof typeof nls.errorMessages

function text(key: MessageKey, values: Parameters<typeof format>[1]): string {
  return format(nls.errorMessages[key], values)
}

function present<Options extends object>(options: Options): Options {
  return Object.fromEntries(Object.entries(options).filter(([, value]) => value != null)) as Options
}

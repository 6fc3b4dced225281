/*
 * Keeps the editor's settings and the rules by which a host may set them. Each key that can be set
 * has a check, which answers the value to keep or throws, and setConfigProperty assigns only what
 * a check has answered. Some checks also look at whether the editor has started or at the present
 * configuration. The defaults of resetConfig are assigned directly, without the checks.
 */
import { kavri } from './kavri'
import { type PointerDevice, pointerDevice } from './tenum'
import { features } from './utility/Compatibility'
import type { KavriConfig } from './utility/config'
import { isInteger, isNonEmptyString, isNumeric, isValid } from './utility/Utility'
import { version } from './version'

/**
 * Adds to an interface that is declared elsewhere; keys such as requestTimeout and touchMode come
 * from there.
 */
declare module './utility/config' {
  interface KavriConfig {
    /** Further milliseconds for each character of a posted body. */
    requestTimeoutExtendFactor?: number
    /** Entries of the error log; 0 keeps none. */
    maxLogExceptions?: number
    clientVersion?: string
    templateLibraryUrl?: string | null
    /** Width times height in pixels; 0 turns the import of pictures off. */
    maxImportedImageSize?: number
    /**
     * Above 0 and at most 1.
     */
    scaledJPEGImageQuality?: number
    viewAreasEnabled?: boolean
    copyDrawingEnabled?: boolean
    /** Pictures of the diagram are made in the page, not by the service. */
    localRasterizerEnabled?: boolean
    desktopMode?: boolean
    ruvEditorMode?: boolean
    pointerDevice?: PointerDevice
    templateManagementEnabled?: boolean
    editorOptionsEnabled?: boolean
    enableMaps?: boolean
    productAcronym?: string
    intersectionDebug?: boolean
  }
}

/** Replaces the configuration by the one that a new editor starts with. */
export function resetConfig(): void {
  const isTablet = features.ipadOS || isValid(features.ios) || isValid(features.android)
  // The object is replaced and not emptied, so a reference taken before no longer follows. Keys
  // that are not listed, such as requestTimeoutExtendFactor, are undefined afterwards.
  kavri.config = {
    requestTimeout: 30000,
    maxLogExceptions: 25,
    clientVersion: version.clientVersionNum,
    beginZIndex: 2000,
    maxImportedImageSize: 1000000,
    scaledJPEGImageQuality: 0.75,
    viewAreasEnabled: true,
    copyDrawingEnabled: false,
    localRasterizerEnabled: true,
    desktopMode: false,
    rasterizerMode: false,
    readOnlyMode: false,
    pointerDevice: navigator.maxTouchPoints > 0 ? pointerDevice.auto : pointerDevice.mouse,
    touchMode: isTablet,
    templateMode: false,
    templateManagementEnabled: false,
    editorOptionsEnabled: false,
    enableMaps: true,
  }
}

/** Turns what the host gives into what is kept, or throws. */
type Check = (value: unknown, isStarted: boolean) => unknown

/**
 * Goes by truthiness and refuses nothing: 1 becomes true, and so does the text 'false'.
 */
const flag: Check = Boolean
const asGiven: Check = (value) => value

/**
 * Declared as an assertion, so after the call the compiler takes the condition for granted.
 */
function require(isRight: boolean, message: string): asserts isRight {
  if (!isRight) throw new Error(message)
}

export function requireMaps(): void {
  require(kavri.config.enableMaps === true, 'Mapping is not enabled.')
}

const onlyBeforeStart =
  (check: Check): Check =>
  (value, isStarted) => {
    // Asked before the value is looked at, so a late value gets this message even when it is wrong
    // in itself.
    require(!isStarted, 'Property cannot be set after startup.')
    return check(value, isStarted)
  }

const integerFrom =
  (minimum: number, refusal: string): Check =>
  (value) => {
    // Numbers given as text pass and are kept as numbers. With a minimum of 1, '500' becomes 500,
    // while 0 and 1.5 are refused.
    require(isInteger(value) && Number(value) >= minimum, refusal)
    return Number(value)
  }

/** How the host sets each key of the configuration. */
const checks = {
  beginZIndex: onlyBeforeStart(integerFrom(1, 'Must be an integer > 0.')),
  desktopMode: flag,
  ruvEditorMode: flag,
  enableMaps: onlyBeforeStart((value) => {
    // Stricter than a flag: 1 is refused and not turned into true.
    require(typeof value === 'boolean', 'Must be a boolean value.')
    return value
  }),
  templateMode: flag,
  templateManagementEnabled: flag,
  intersectionDebug: flag,
  localRasterizerEnabled: flag,
  maxImportedImageSize(value, isStarted) {
    // The fraction is cut off, so '99.7' becomes 99. Without a value the size is undefined, which
    // passes. Anything that gives NaN is refused, since NaN >= 0 is false.
    const size = isValid(value) ? Math.floor(Number(value)) : undefined
    require(size === undefined || size >= 0, 'Value must be >= 0 or undefined.')
    // Going to 0 or away from it switches the import of pictures. After the start only changes
    // between other sizes are possible, such as from 1000000 to 500000.
    const turnsImportOnOrOff = size === 0 || kavri.config.maxImportedImageSize === 0
    require(!isStarted || !turnsImportOnOrOff, 'Image import cannot be enabled or disabled after startup.')
    return size
  },
  maxLogExceptions: integerFrom(0, 'Must be a positive integer.'),
  pointerDevice: onlyBeforeStart((value) => {
    const devices = Object.values(pointerDevice)
    require(devices.includes(value as PointerDevice), `Must be a string value of (${devices.join('|')})`)
    // Touch and mouse settle touch mode as well, while auto leaves it as it is. This has to stay
    // below the check, or a refused value would change the configuration.
    if (value !== pointerDevice.auto) kavri.config.touchMode = value === pointerDevice.touch
    return value
  }),
  productAcronym: asGiven,
  rasterizerMode: flag,
  readOnlyMode: flag,
  requestTimeout: integerFrom(1, 'Must be an integer > 0.'),
  requestTimeoutExtendFactor(value) {
    // The limit is small because it counts for each character: at 0.01 a body of 10000 characters
    // adds 100 milliseconds.
    const isRight = isNumeric(value) && Number(value) >= 0 && Number(value) <= 0.01
    require(isRight, 'Must be: 0 <= value <= 0.01')
    return Number(value)
  },
  scaledJPEGImageQuality(value) {
    const quality = Number(value)
    // Text that is no number gives NaN, which fails both comparisons and is refused too.
    require(quality > 0 && quality <= 1, 'Value must be > 0 and <= 1.0.')
    return quality
  },
  viewAreasEnabled: asGiven,
  copyDrawingEnabled: asGiven,
  editorOptionsEnabled: flag,
  templateLibraryUrl(value) {
    const isRight = isNonEmptyString(value) || !isValid(value)
    require(isRight, 'Must be a non-empty string, null, or undefined.')
    return value
  },
} satisfies { [Key in keyof KavriConfig]?: Check }

/**
 * Read from the table, which keeps its exact keys because it uses satisfies and not a type
 * annotation. A key without a check, such as touchMode, can't be set by this way.
 */
export type ConfigProperty = keyof typeof checks

export function isConfigProperty(name: string): name is ConfigProperty {
  // Asks for own keys only, so that inherited names such as toString don't pass.
  return Object.hasOwn(checks, name)
}

/** Checks and keeps a value from the host; when it is refused, the old one stays. */
export function setConfigProperty(name: ConfigProperty, value: unknown, isStarted: boolean): void {
  // The check runs while the new object is being built, so when it throws nothing has been
  // assigned yet.
  Object.assign(kavri.config, { [name]: checks[name](value, isStarted) })
}

/** The properties that a host may give at start-up, in the order in which they are set. */
export const startupKeys = [
  'beginZIndex',
  'desktopMode',
  'ruvEditorMode',
  'enableMaps',
  'templateMode',
  'templateManagementEnabled',
  'intersectionDebug',
  'localRasterizerEnabled',
  'maxImportedImageSize',
  'maxLogExceptions',
  'pointerDevice',
  'productAcronym',
  'rasterizerMode',
  'readOnlyMode',
  'requestTimeout',
  'requestTimeoutExtendFactor',
  'scaledJPEGImageQuality',
  'showToolbar',
  'userSettings',
  'userSettingDefaults',
  'viewAreasEnabled',
  'copyDrawingEnabled',
  'sessionToken',
  'editorOptionsEnabled',
] as const

/**
 * Wider than ConfigProperty: showToolbar and sessionToken, for example, have no check above.
 */
export type StartupKey = (typeof startupKeys)[number]

/** What a host passes to `startup`. */
export interface StartupConfig extends Pick<KavriConfig, Extract<StartupKey, keyof KavriConfig>> {
  serviceUrl: string
  userId: string
  templateServiceUrl?: string
  computerId?: string
  productType?: string
  showToolbar?: boolean
  userSettings?: object
  userSettingDefaults?: object
}

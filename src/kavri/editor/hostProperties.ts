import { autodraw } from '../autodraw/autodraw'
import { requireMaps } from '../config'
import type { AvailableAttachment } from '../diagram/manager/caseData'
import { gis } from '../gis/gis'
import { kavri } from '../kavri'
import { nls } from '../nls'
import type { SymbolManager } from '../pane/library'
import type { PrinterAccess } from '../pane/print'
import { readEntries } from '../symbols/evidence'
import { Topic } from '../tenum'
import { publish } from '../topic'
import { isNonEmptyString, isTypeofString } from '../utility/Utility'
import { checkVehicleData, lookupVINs, type VehicleData } from './documents/vehicles'
import { readRecord } from './givenRecords'
import { checkPrintHeader } from './printHeader'
import { getUserSettings, setUserSettings } from './userSettings'

/** The editor whose properties these are. */
export interface PropertyOwner {
  readonly isStarted: boolean
  /** An editor that only shows diagrams has none. */
  readonly library?: SymbolManager
  showToolbar: boolean
}

interface HostProperty {
  get?(owner: PropertyOwner): unknown
  set(value: unknown, owner: PropertyOwner): void
}

export function requireStarted({ isStarted }: Pick<PropertyOwner, 'isStarted'>): void {
  if (!isStarted) throw new Error('The editor has not been started (startup() has not been called).')
}

export function requireNotStarted({ isStarted }: Pick<PropertyOwner, 'isStarted'>): void {
  if (isStarted) throw new Error('The editor has been started (startup() has been called).')
}

function afterStart({ get, set }: HostProperty): HostProperty {
  const read = (owner: PropertyOwner) => {
    requireStarted(owner)
    return get?.(owner)
  }
  return {
    get: get && read,
    set(value, owner) {
      requireStarted(owner)
      set(value, owner)
    },
  }
}

function libraryOf({ library }: PropertyOwner): SymbolManager {
  if (!library) throw new Error('A read-only editor has no symbol library.')
  return library
}

const copyOf = (value: unknown) => (value && typeof value === 'object' ? structuredClone(value) : null)

function libraryRecord(name: 'preferences' | 'caseData'): HostProperty {
  return afterStart({
    get: ({ library }) => (library ? JSON.stringify(library[name]) : null),
    set(value, { library }) {
      if (library) library[name] = isTypeofString(value) ? JSON.parse(value) : value
    },
  })
}

function mapConfiguration(
  name: 'gisConfiguration' | 'autodrawConfiguration',
  invalid: string,
  title: string,
  apply: (configuration: unknown) => void,
): HostProperty {
  const wrongType = `Unable to set ${title} configuration, value must be null, undefined or ${
    title === 'GIS' ? 'a GIS' : `an ${title}`
  } configuration object.`
  return afterStart({
    get: () => copyOf(kavri[name]),
    set(value) {
      const record = readRecord(value, isTypeofString(value) ? invalid : wrongType)
      requireMaps()
      apply(copyOf(record))
      kavri[name] = copyOf(record)
    },
  })
}

const userSettings = (name: 'userSettings' | 'userSettingDefaults'): HostProperty => ({
  get: () => getUserSettings(name),
  set: (value, { isStarted }) => setUserSettings(name, value, isStarted),
})

const notVehicleData = 'Unable to set vehicle data, value is not an object or a JSON string'
const notEvidence = 'Unable to set available evidence, value is not an object or a JSON string'
const notSymbols = 'Unable to set required symbols, value is not an object or a JSON string'
const notHeader =
  'Unable to set header print configuration, value must be null, undefined or a configuration object.'

/** What a host tells the editor about its case, its user and itself. */
export const hostProperties: Readonly<Record<string, HostProperty>> = {
  vehicleData: afterStart({
    get: (owner) => libraryOf(owner).vehicleData,
    set: (value, { library }) => library && setVehicleData(value, library),
  }),
  requiredSymbols: afterStart({
    get: (owner) => libraryOf(owner).requiredSymbols,
    set(value, { library }) {
      if (library) library.requiredSymbols = readRecord(value, notSymbols)
    },
  }),
  availableEvidence: afterStart({
    set(value) {
      kavri.availableEvidence = readEntries(readRecord(value, notEvidence))
      kavri.diagramManager.updateEvidenceAssociations()
    },
  }),
  availableAttachments: afterStart({
    set(value) {
      const attachments = isTypeofString(value) ? JSON.parse(value) : value
      if (!attachments) return
      kavri.availableAttachments = attachments as AvailableAttachment[]
      kavri.diagramManager.updateAttachments()
    },
  }),
  preferences: libraryRecord('preferences'),
  caseData: libraryRecord('caseData'),
  showToolbar: {
    get: ({ showToolbar }) => showToolbar,
    set(value, owner) {
      requireNotStarted(owner)
      owner.showToolbar = Boolean(value)
    },
  },
  userSettings: userSettings('userSettings'),
  userSettingDefaults: userSettings('userSettingDefaults'),
  sessionToken: {
    get: () => kavri.config.sessionToken,
    set(value, owner) {
      requireNotStarted(owner)
      if (!isNonEmptyString(value)) throw new Error('The session token must be a non-empty string')
      kavri.config.sessionToken = value
    },
  },
  gisConfiguration: mapConfiguration(
    'gisConfiguration',
    nls.errorMessages.mapConfigValidationError,
    'GIS',
    (record) => gis.setGisConfiguration(record),
  ),
  autoDrawConfiguration: mapConfiguration(
    'autodrawConfiguration',
    nls.errorMessages.autodrawConfigValidationError,
    'Auto Draw',
    (record) => autodraw.setAutoDrawConfiguration(record),
  ),
  printedDiagramHeader: afterStart({
    get: () => copyOf(kavri.printHeaderConfiguration),
    set(value) {
      const { printHeaderValidationError } = nls.errorMessages
      const record = readRecord(value, isTypeofString(value) ? printHeaderValidationError : notHeader)
      kavri.printHeaderConfiguration = record ? checkPrintHeader(record) : null
    },
  }),
  printerAccess: {
    set(value) {
      kavri.printerAccess = value as PrinterAccess
    },
  },
}

/** What the host has given last: the numbers of older vehicles may be decoded later. */
let givenVehicles: unknown

/** When the numbers can't be decoded, the library gets what the host has given. */
function setVehicleData(value: unknown, library: SymbolManager): void {
  const record = readRecord(value, notVehicleData)
  if (!record) {
    givenVehicles = undefined
    library.vehicleData = undefined
    return
  }
  const vehicleData = checkVehicleData(record)
  givenVehicles = vehicleData
  const take = (completed: VehicleData) => {
    if (givenVehicles === vehicleData) library.vehicleData = completed
  }
  if (!vehicleData.decodeVINs) take(vehicleData)
  else
    lookupVINs(vehicleData, take, (error) => {
      take(vehicleData)
      publish(Topic.exceptionOccurred, error, undefined, undefined, undefined, true)
      return true
    })
}

declare module '../kavri' {
  interface Kavri {
    gisConfiguration?: object | null
    autodrawConfiguration?: object | null
  }
}

import { isConfigProperty, setConfigProperty } from '../config'
import { kavri } from '../kavri'
import { id } from '../tenum'
import { registry } from '../ui'
import { currentUom } from '../utility/Measurement'
import { getDiagramLocation, setDiagramLocation } from './documents/location'
import { setUnitOfMeasure } from './unitOfMeasure'

interface Property {
  get(): unknown
  set?(value: unknown): void
}

function obsolete(): never {
  throw new Error('The serviceTimeout property is obsolete.')
}

/** What a host can read and change besides the keys of the configuration. */
const properties: Readonly<Record<string, Property>> = {
  uom: { get: () => currentUom, set: setUnitOfMeasure },
  diagramLocation: { get: getDiagramLocation, set: setDiagramLocation },
  /** Whether the start panel is shown. */
  showEmptyDiagramInfo: { get: () => registry.byId(id.autoDrawContainer)?.visible === true },
  manifest: { get: () => kavri.diagramManager.getManifest() },
  serviceTimeout: { get: obsolete, set: obsolete },
}

export function hasProperty(name: string): boolean {
  return isConfigProperty(name) || Object.hasOwn(properties, name)
}

export function getProperty(name: string): unknown {
  return isConfigProperty(name) ? kavri.config[name] : properties[name]?.get()
}

/** Throws what the host is to read when the value is refused; the old one stays then. */
export function setProperty(name: string, value: unknown, isStarted: boolean): void {
  if (isConfigProperty(name)) setConfigProperty(name, value, isStarted)
  else properties[name]?.set?.(value)
}

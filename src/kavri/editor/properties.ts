import { isConfigProperty, requireMaps, setConfigProperty } from '../config'
import { getDiagramLocation, setDiagramLocation } from '../diagram/location'
import { gis } from '../gis/gis'
import { kavri } from '../kavri'
import { StartPanel } from '../pane/startPanel'
import { id } from '../tenum'
import { registry } from '../ui'
import {
  convertFromStandardUnits,
  convertMeasurementToStandardUnits,
  currentUom,
} from '../utility/Measurement'
import { setUnitOfMeasure } from './unitOfMeasure'

interface Property {
  get(): unknown
  set?(value: unknown): void
}

function obsolete(): never {
  throw new Error('The serviceTimeout property is obsolete.')
}

function isStartShown(): boolean {
  const panel = registry.byId(id.autoDrawContainer)
  return panel instanceof StartPanel && panel.isStartShown
}

/** Given and told in the current unit of measure; a text may name another. */
const leastMapSize = (side: 'Width' | 'Height'): Property => ({
  get() {
    requireMaps()
    return convertFromStandardUnits(gis[`getMinMap${side}`]())
  },
  set(value) {
    requireMaps()
    const inches = convertMeasurementToStandardUnits(value)
    if (!Number.isFinite(inches)) throw new Error(`Invalid measurement value: ${value}`)
    gis[`setMinMap${side}`](inches)
  },
})

/** What a host can read and change besides the keys of the configuration. */
const properties: Readonly<Record<string, Property>> = {
  uom: { get: () => currentUom, set: setUnitOfMeasure },
  diagramLocation: { get: getDiagramLocation, set: setDiagramLocation },
  minMapWidth: leastMapSize('Width'),
  minMapHeight: leastMapSize('Height'),
  /** Whether the start panel is shown. */
  showEmptyDiagramInfo: { get: () => isStartShown() },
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

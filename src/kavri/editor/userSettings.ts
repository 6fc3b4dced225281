import { kavri } from '../kavri'
import { diagramDirtyState, Topic } from '../tenum'
import { publish } from '../topic'
import { currentUom, type Uom } from '../utility/Measurement'
import { UserSettings } from '../utility/UserSettings'
import { checkUnit, setUnitOfMeasure } from './unitOfMeasure'

type Owner = 'userSettings' | 'userSettingDefaults'
type Settings = (typeof kavri)[Owner]

/** What an output of the diagram depends on. */
const SHOWN_IN_DIAGRAM = [
  'includeAttachments',
  'includeFieldMeasurements',
  'includeFieldMeasurementsPrint',
  'includeFieldMeasurementsExport',
  'uom',
] as const

/** What the editor has to show anew. */
const SHOWN_IN_EDITOR = [
  'uom',
  'showCurbReturnApex',
  'interiorStripeSetback',
  'dimInactiveLayer',
  'excludedSymbolCollections',
  'excludedSymbolRegions',
] as const

const describe = (names: readonly (keyof typeof UserSettings.items)[]) =>
  JSON.stringify(names.map((name) => UserSettings.getSetting(name) ?? null))

export const getUserSettings = (owner: Owner): object => structuredClone(kavri[owner]) ?? {}

/** Takes the settings of the user, or the host's defaults for what the user hasn't set. Refused, the former stay. */
export function setUserSettings(owner: Owner, settings: unknown, isStarted: boolean): void {
  UserSettings.validate(settings)
  // One that another setting covers would be taken for now, and stand in the way later.
  const { uom } = settings as Settings & object
  if (uom) checkUnit(uom)
  const [former, formerUom] = [kavri[owner], currentUom]
  try {
    install(owner, structuredClone(settings) as Settings, isStarted)
  } catch (error) {
    install(owner, former, isStarted, formerUom)
    throw error
  }
}

/** The unit is that of the settings, unless another one is given. */
function install(owner: Owner, settings: Settings, isStarted: boolean, given?: Uom): void {
  const [diagram, editor] = [describe(SHOWN_IN_DIAGRAM), describe(SHOWN_IN_EDITOR)]
  kavri[owner] = settings
  if (describe(SHOWN_IN_EDITOR) !== editor) {
    const uom = given ?? UserSettings.getSetting('uom')
    if (uom) setUnitOfMeasure(uom)
    publish(Topic.userSettingsChange)
  }
  if (isStarted && !kavri.diagramManager.isDiagramEmpty() && describe(SHOWN_IN_DIAGRAM) !== diagram)
    kavri.diagramManager.setDirtyState(diagramDirtyState.dirty)
}

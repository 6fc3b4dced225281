import { kavri } from '../kavri'
import { Topic } from '../tenum'
import { subscribe } from '../topic'
import { Widget } from '../ui'

/**
 * The symbol library, as far as it is there: it keeps what the host tells it, and makes the first layer
 * the active one. Made before the drawing starts.
 */
export class SymbolManager extends Widget {
  vehicleData: object | undefined
  requiredSymbols: unknown
  preferences: Record<string, unknown> = {}
  caseData: object = {}

  constructor() {
    super()
    this.own(subscribe(Topic.setDefaultLayer, (layer) => kavri.diagramManager.setActiveLayer(layer)))
  }
}

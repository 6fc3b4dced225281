import { kavri } from '../kavri'
import { Topic } from '../tenum'
import { publish } from '../topic'
import { Widget } from '../ui'
import type { MetadataValue } from '../utility/UtilitySerialize'
import { getAttachmentPositionsInExpImage } from './documents/attachmentPositions'
import { addShapesFromJSON } from './documents/geographicShapes'
import { load, loadWithTransaction } from './documents/load'
import { exportImage, store } from './documents/store'
import { lookupVINs } from './documents/vehicles'

/**
 * Through here a diagram enters and leaves the engine. An error callback that answers true keeps the
 * failure to itself; else it is reported too.
 */
export abstract class DocumentEntry extends Widget {
  readonly load = load
  readonly loadWithTransaction = loadWithTransaction
  readonly store = store
  readonly exportImage = exportImage
  readonly addShapesFromJSON = addShapesFromJSON
  readonly lookupVINs = lookupVINs
  readonly getAttachmentPositionsInExpImage = getAttachmentPositionsInExpImage

  eraseDiagram(): void {
    publish(Topic.terminateDraw)
    kavri.diagramManager.eraseDiagram()
    publish(Topic.isDirty, false)
    publish(Topic.showEmptyDiagramInfo, true)
  }

  isDiagramEmpty(): boolean {
    return kavri.diagramManager.isDiagramEmpty()
  }
  isDiagramDirty(): boolean {
    return kavri.diagramManager.isDiagramDirty()
  }
  isTemplate(): boolean {
    return kavri.diagramManager.isTemplate()
  }
  getDiagramMetadata(key: string): MetadataValue {
    return kavri.diagramManager.getDiagramMetadata(key)
  }
  setDiagramMetadata(key: string, value: MetadataValue): void {
    kavri.diagramManager.setDiagramMetadata(key, value)
  }
}

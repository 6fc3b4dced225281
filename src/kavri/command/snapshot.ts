import type { DiagramDirtyState, LayerName } from '../tenum'
import type { Metadata } from '../utility/UtilitySerialize'

/** The whole state of the document. It is never changed and can be restored any number of times. */
export interface DiagramSnapshot {
  readonly dirtyState: DiagramDirtyState | undefined
  readonly hasUnrecordedChange: boolean
  readonly gridEnabled: boolean
  readonly activeLayerName: LayerName | null
  readonly fontSize: string | null
  readonly strokeWidth: string | null
  readonly idShapeNext: string | null
  readonly rootMetadata: Metadata | null
  /** Copies of the stored layers, from bottom to top. */
  readonly diagramLayerNodes: DocumentFragment
}

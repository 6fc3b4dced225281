import type { DiagramDirtyState, LayerName } from '../tenum'
import type { Metadata } from '../utility/UtilitySerialize'

/**
 * What is known of the file that a diagram lies in. Each diagram has a record of its own: a load, an erasure and a
 * template begin another one, undo and redo bring back that of their diagram. The program around the editor fills it.
 */
export interface FileRecord {
  /** With its ending, without its folder. Absent for a diagram that is in no file. */
  name?: string
  /** The names of the folders that tell it from the files of the same name in other cases. A disk takes its time. */
  caseFolders?: Promise<readonly string[]>
  /** The file that the diagram was opened from. */
  opened?: File
  /**
   * What lies in the file. Once all was deleted, the diagram may be another case than the file's. Absent when the file
   * was just read or written.
   */
  holds?: 'nothing' | 'this case' | 'another case'
  /** How many pictures and maps are still being read for it. */
  arriving?: number
}

/** The whole state of the document. It is never changed and can be restored any number of times. */
export interface DiagramSnapshot {
  readonly dirtyState: DiagramDirtyState | undefined
  readonly hasUnrecordedChange: boolean
  readonly fileRecord: FileRecord
  readonly gridEnabled: boolean
  readonly activeLayerName: LayerName | null
  readonly fontSize: string | null
  readonly strokeWidth: string | null
  readonly idShapeNext: string | null
  readonly rootMetadata: Metadata | null
  /** Copies of the stored layers, from bottom to top. */
  readonly diagramLayerNodes: DocumentFragment
}

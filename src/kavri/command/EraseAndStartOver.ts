import { kavri } from '../kavri'
import { serializeMetadata } from '../utility/UtilitySerialize'
import { _CommandBase } from './_CommandBase'
import type { DiagramSnapshot, FileRecord } from './snapshot'

/** Empties the diagram. The place on earth and what the host has noted on the diagram stay. */
export class EraseAndStartOver extends _CommandBase {
  readonly diagramSnapshot: DiagramSnapshot = kavri.diagramManager.getDiagramSnapshot()
  /** A redo finds the file in which the new diagram was saved. */
  private readonly fileRecord: FileRecord = {}

  execute(): void {
    kavri.diagramManager.eraseDiagram(true)
    kavri.diagramManager.fileRecord = this.fileRecord
    // These tell from which older diagram the erased one was converted.
    const { quorbinVerConverted, quorbinVerLastUpdate, ...kept } = this.diagramSnapshot.rootMetadata ?? {}
    serializeMetadata(kavri.diagramManager.svgroot, kept)
  }

  undo(): void {
    kavri.diagramManager.setDiagramSnapshot(this.diagramSnapshot)
  }

  redo(): void {
    this.execute()
  }

  override getWeight(): number {
    return 2000
  }
}

import { kavri } from '../kavri'
import { nls } from '../nls'
import { createError } from '../utility/Utility'
import { _CommandBase } from './_CommandBase'
import type { DiagramSnapshot, FileRecord } from './snapshot'

/** Up to this version structures lay in any layer. */
const LAST_WITH_MIXED_STRUCTURES = 8

/** A template that takes the place of the diagram. Made before it does. */
export class TemplateSelect extends _CommandBase {
  readonly diagramSnapshot: DiagramSnapshot = kavri.diagramManager.getDiagramSnapshot()
  /** A redo finds the file in which the new diagram was saved. */
  private readonly fileRecord: FileRecord = {}
  readonly templateSvg: string

  constructor({ templateSvg }: { templateSvg: string }) {
    super()
    this.templateSvg = templateSvg
  }

  /** Throws when the template can't be read; the diagram is then as it was. */
  execute(): void {
    if (!this.templateSvg) return
    const manager = kavri.diagramManager
    const version = manager.getDiagramVersion(this.templateSvg)
    const refusal = manager.checkDiagramVersion(version)
    if (refusal || !version) throw refusal
    const isOld = version < manager.documentVersion
    if (!manager.diagramLoad(this.templateSvg, isOld, true, version <= LAST_WITH_MIXED_STRUCTURES)) {
      throw createError(nls.errorMessages.diagramDataInvalid1060, 1060)
    }
    manager.renewDefaultTextSize()
    manager.fileRecord = this.fileRecord
    this.streetRecompute ||= isOld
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

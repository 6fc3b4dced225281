import { kavri } from '../kavri'
import { _CommandBase } from './_CommandBase'
import type { DiagramSnapshot } from './snapshot'

type Load = (text: string, onLoaded: (version?: number) => void, onFailed: (error: unknown) => void) => void

/** A diagram that takes the place of the one before. Made before the load. */
export class LoadDiagram extends _CommandBase {
  readonly preDiagramSnapshot = takeSnapshot()
  postDiagramSnapshot?: DiagramSnapshot

  /** A failed load leaves the diagram as it was, so there is nothing to take back then. */
  execute(load: Load, text: string, onLoaded: () => void, onFailed: (error: unknown) => void): void {
    const keep = (version?: number) => {
      this.postDiagramSnapshot = takeSnapshot()
      this.streetRecompute = version !== undefined && version < kavri.diagramManager.documentVersion
      onLoaded()
    }
    load(text, keep, onFailed)
  }

  undo(): void {
    kavri.diagramManager.setDiagramSnapshot(this.preDiagramSnapshot)
  }

  redo(): void {
    if (this.postDiagramSnapshot) kavri.diagramManager.setDiagramSnapshot(this.postDiagramSnapshot)
  }

  override getWeight(): number {
    return 5000
  }
}

function takeSnapshot(): DiagramSnapshot {
  const { diagramManager } = kavri
  // The load empties the history: edits that weren't stored can't be undone any more.
  return { ...diagramManager.getDiagramSnapshot(), hasUnrecordedChange: diagramManager.isDiagramDirty() }
}

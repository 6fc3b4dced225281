import { kavri } from '../kavri'
import { _CommandBase } from './_CommandBase'
import type { DiagramSnapshot } from './snapshot'

type Load = (text: string, onLoaded: (version?: number) => void, onFailed: (error: unknown) => void) => void

/** A diagram that takes the place of the one before. Made before the load. */
export class LoadDiagram extends _CommandBase {
  private readonly before: DiagramSnapshot
  /** What was loaded, once that has been undone. */
  private loaded?: DiagramSnapshot

  constructor() {
    super()
    const { diagramManager } = kavri
    // The load empties the history: edits that weren't stored can't be undone any more.
    const hasUnrecordedChange = diagramManager.isDiagramDirty()
    this.before = { ...diagramManager.getDiagramSnapshot(), hasUnrecordedChange }
  }

  /** A failed load leaves the diagram as it was, so there is nothing to take back then. */
  execute(load: Load, text: string, onLoaded: () => void, onFailed: (error: unknown) => void): void {
    const keep = (version?: number) => {
      this.streetRecompute = version !== undefined && version < kavri.diagramManager.documentVersion
      onLoaded()
    }
    load(text, keep, onFailed)
  }

  undo(): void {
    this.loaded = kavri.diagramManager.getDiagramSnapshot()
    kavri.diagramManager.setDiagramSnapshot(this.before)
  }

  redo(): void {
    if (this.loaded) kavri.diagramManager.setDiagramSnapshot(this.loaded)
  }

  override getWeight(): number {
    return 5000
  }
}

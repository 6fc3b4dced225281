import { kavri } from '../kavri'
import { _PresenceBase } from './_PresenceBase'

export interface ShapeDeleteOptions {
  idShape: string
  svgShape: SVGElement
  /** The shape directly above it. */
  idNextShape?: string | null
  bSelected?: boolean
  layerName?: string | null
}

/** A shape that is about to be removed: by `execute`, or by whoever makes the command. */
export class ShapeDelete extends _PresenceBase {
  constructor({ idShape, svgShape, idNextShape = null, bSelected = false, layerName }: ShapeDeleteOptions) {
    super(idShape)
    this.svgShape = svgShape
    this.idNextShape = idNextShape
    this.bSelected = bSelected
    this.layerName = layerName || kavri.diagramManager.getActiveLayerName()
  }

  execute(): void {
    this.takeOut()
  }

  undo(): void {
    this.putBack()
  }

  redo(): void {
    this.takeOut()
  }
}

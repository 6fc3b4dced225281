import { kavri } from '../../kavri'
import { kvrMeta, layerName } from '../../tenum'
import type { GeomPoint } from '../../utility/GeomPoint'
import { agentOf } from '../agents'
import type { Alignment, LayerAgent } from '../types'
import { Copies } from './copies'

/** Layers that offer something to align to, from the topmost down. */
const LAYERS: string[] = [layerName.symbols, layerName.structures, layerName.base]

/** Laying symbols onto streets, lanes and walls. */
export abstract class Aligning extends Copies {
  /** How a symbol at the point is laid onto this shape. */
  getAlignToRotation(_pt: GeomPoint, _symbolAlign?: string, _rotateExtra?: number): Alignment | undefined {
    return undefined
  }
  /** Whether anything changed. */
  setAlignmentAxis(_axis: unknown): boolean {
    return false
  }
  setAlignmentRotation(angleDeg: number): boolean {
    const turn = angleDeg - this.getRotation()
    if (turn !== 0) this.rotate(turn)
    return turn !== 0
  }

  /** Turns the shape to what lies at the point, or level where nothing does; whether it changed. */
  alignAtPoint(pt: GeomPoint): boolean {
    if (!this.isAlignable()) return false
    const { rotation, axis } = this.findAlignment(pt) ?? { rotation: 0, axis: undefined }
    const turned = this.setAlignmentRotation(rotation)
    return this.setAlignmentAxis(axis) || turned
  }

  private findAlignment(pt: GeomPoint): Alignment | undefined {
    const extra = this.getMetadata(kvrMeta.rotateExtra)
    const rotateExtra = typeof extra === 'number' ? extra : 0
    const active = LAYERS.indexOf(kavri.diagramManager.getActiveLayerName() ?? '')
    if (active < 0) return undefined
    for (const name of LAYERS.slice(active)) {
      const layer = kavri.diagramManager.getLayer(name)
      const found =
        layer && agentOf<LayerAgent>(layer).getAlignToRotation(pt, this.getSymbolAlign(), rotateExtra)
      if (found) return found
    }
    return undefined
  }
}

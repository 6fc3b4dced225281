/*
 * Ties a command to its shape by id and not by element, so each lookup finds the element that
 * bears the id at that moment.
 */
import { kavri } from '../kavri'
import { agentName, kvrAttr } from '../tenum'
import { _CommandBase } from './_CommandBase'

const PICTURE_WEIGHT = 1000
const SHAPE_WEIGHT = 100

export abstract class _ShapeCommandBase extends _CommandBase {
  idShape: string

  constructor(idShape: string) {
    super()
    this.idShape = idShape
  }

  override getShape(): SVGElement | null {
    return kavri.diagramManager.findById(this.idShape)
  }

  override getWeight(): number {
    return isPicture(this.getShape()) ? PICTURE_WEIGHT : SHAPE_WEIGHT
  }
}

/** Imported pictures are clusters around an image shape; they carry the whole picture as text. */
function isPicture(shape: Element | null): boolean {
  if (shape?.getAttribute(kvrAttr.agent) !== agentName.cluster) return false
  // Metadata is skipped wherever it stands, so the first other child decides what the cluster
  // counts as.
  const core = Array.from(shape.children).find((child) => child.tagName !== 'metadata')
  return core?.getAttribute(kvrAttr.agent) === agentName.image
}

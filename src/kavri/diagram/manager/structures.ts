import type { _CommandBase } from '../../command/_CommandBase'
import { asStructure } from '../../shape/roles'
import { agentName, kvrAttr, layerName, Topic } from '../../tenum'
import { publish } from '../../topic'
import type { DiagramManager } from '.'

/** Moves structures that lie elsewhere into their own layer, with what stands in them. */
export const structures = {
  moveAllStructuresToStructuresLayer(commands: _CommandBase[] = []): void {
    for (const structure of this.findStructureShapes())
      this.moveStructureToStructuresLayer(structure, commands)
  },

  moveStructureToStructuresLayer(structure: SVGElement | null, commands: _CommandBase[] = []): void {
    const target = this.getLayer(layerName.structures)
    const layer = structure?.parentElement
    const isStructure = structure?.getAttribute(kvrAttr.agent) === agentName.structure
    if (!target || !layer || !isStructure || layer === (target as Element)) return
    const content = asStructure(structure)?.getShapesFromLayer(layer as Element as SVGElement) ?? []
    for (const shape of [structure, ...content]) this.moveShapeToLayer(shape, target, commands)
  },

  /** Asks once at a time. */
  askToMoveStructures(structureId: string): void {
    if (this.isStructureMoveDialogVisible) return
    this.isStructureMoveDialogVisible = true
    this.host.askToMoveStructures((isAgreed) => {
      this.isStructureMoveDialogVisible = false
      if (isAgreed) publish(Topic.cmdMoveAllStructuresToStructuresLayer, structureId)
    })
  },
} satisfies ThisType<DiagramManager>

import { agentName } from '../../../tenum'
import { agentOf, registerShape } from '../../agents'
import { compose } from '../../mixin'
import { _MixinLifeCycle } from '../../mixins/_MixinLifeCycle'
import { _ShapeBase } from '../../ShapeBase'
import { takeItemDrops } from '../itemDrops'
import type { Structure } from '.'
import { STRUCTURE_COMMAND } from './component'

/** Lies unseen over a building and around it while an item is dragged. It is never stored. */
export class StructureDropTarget extends compose(_ShapeBase, _MixinLifeCycle) {
  override version = 1

  override initComplete(): boolean {
    const structure = () => agentOf<Structure>(this.node.parentElement!)
    takeItemDrops(this.node, STRUCTURE_COMMAND, {
      show: ({ command, argument, point }) => structure().showDropPreview(command, argument, point),
      hide: () => this.node.isConnected && structure().hideDropPreview(),
    })
    return true
  }
}

registerShape(agentName.structureDropTarget, StructureDropTarget)

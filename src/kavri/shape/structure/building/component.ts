import { HandleBehavior, id, kvrMeta } from '../../../tenum'
import type { GeomPoint } from '../../../utility/GeomPoint'
import type { Offset } from '../../../walls/lines'
import type { Plan } from '../../../walls/Plan'
import type { WallDrag } from '../../../walls/wallDrags'
import { agentOf } from '../../agents'
import type { DragHandleDef } from '../../DragHandleDef'
import { kavri } from '../../engine'
import { compose } from '../../mixin'
import { _MixinLifeCycle } from '../../mixins/_MixinLifeCycle'
import { _ShapeBase } from '../../ShapeBase'
import type { HandleDrag } from '../../snapping'
import type { ActionButtonDefs, ClientArea } from '../../types'
import type { StructureCore } from './core'

/** A stored number that is so large counts as missing: arithmetic with it might not end in a number. */
export const ABSURD = 1e9

/**
 * A wall or an opening. It keeps its own record in its element; what it looks like and what an edit does
 * follows from the plan of the whole building. Points and offsets are in the frame of the core.
 */
export abstract class StructureComponent extends compose(_ShapeBase, _MixinLifeCycle) {
  override version = 1

  protected get building(): StructureCore {
    return agentOf<StructureCore>(this.node.parentElement!)
  }
  protected get plan(): Plan {
    return this.building.plan
  }
  protected readNumber(key: string): number | undefined {
    const value = this.getMetadata(key)
    return typeof value === 'number' && Math.abs(value) < ABSURD ? value : undefined
  }
  /** Writes those that differ. */
  protected store(values: Readonly<Record<string, unknown>>): void {
    this.beginMetaDataTransaction()
    for (const [key, value] of Object.entries(values)) {
      if (this.getMetadata(key) !== value) this.setMetadata(key, value)
    }
    this.endMetaDataTransaction()
  }

  getKey(): number {
    return this.readNumber(kvrMeta.key) ?? Number.NaN
  }

  abstract isHit(point: GeomPoint, tolerance: number): boolean
  /** The wall whose dimension lines are shown while it is selected, and whether no others are. */
  abstract getDimensionFocus(): { focusKey: number; focusOnly: boolean }

  // Drags answer what they make of the plan at the press; nothing when the move isn't possible.
  abstract draggedBy(start: Plan, offset: Offset): WallDrag | undefined
  abstract handleDraggedBy(start: Plan, drag: HandleDrag): WallDrag
  abstract nudgedBy(offset: Offset): Plan | undefined

  /** In the diagram. */
  protected abstract getAnchors(): ActionButtonDefs & { center: GeomPoint }
  override getActionButtonDefs(): ActionButtonDefs {
    return this.getAnchors()
  }
  override getPropertyDialogPosition(area: ClientArea, width: number, height: number): GeomPoint | undefined {
    return kavri.diagramManager.getPropertyDialogPosition(area, width, height, this.getAnchors())
  }

  /** They count from 1. */
  protected createHandles(points: readonly GeomPoint[], priorityOfLast = 0): DragHandleDef[] {
    const matrix = this.building.getTransformMatrix()
    return points.map((point, i) =>
      this.createHandleDef(i + 1, {
        index: i + 1,
        behavior: HandleBehavior.endPointDrag,
        priority: i ? priorityOfLast : 0,
        ptUser: matrix.apply(point),
      }),
    )
  }

  /** An item like those of the library, whose drop makes a copy. */
  protected writeCloneItem(command: string, argument: string, picture: string): string {
    return JSON.stringify({
      id: [id.dragCloneSymbolID],
      name: ['StructureSymbol'],
      type: ['command'],
      command: [command],
      commandType: [STRUCTURE_COMMAND],
      svgImageString: [picture],
      argument: [argument],
      collection: ['Structures'],
    })
  }
}

/** The type of the items that add to a building, and their commands. */
export const STRUCTURE_COMMAND = 'structureCmd'
export const ADD_WALL = 'addWall'
export const ADD_OPENING = 'addWallOpening'

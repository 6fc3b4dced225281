import { kavri } from '../../../kavri'
import { layerName, symbolAlign } from '../../../tenum'
import type { GeomLine } from '../../../utility/GeomLine'
import type { GeomPoint } from '../../../utility/GeomPoint'
import { agentOf } from '../../agents'
import { changeCommand, changeShape } from '../../changeShape'
import type { Alignment, ShapeAgent, ShapeCommand } from '../../types'
import type { StreetAreas } from './areas'
import type { StreetLayer } from './layer'
import { StreetPicking } from './picking'

interface CrosswalkAgent extends ShapeAgent {
  getSnapToStreet(): boolean
  snapToStreet(idStreet: string): void
}

/** What lies on a street and follows it: crosswalks, and symbols that are aligned with it. */
export abstract class StreetFollowers extends StreetPicking {
  abstract isPointInShape(point: GeomPoint, tolerance?: number): boolean
  abstract getAlignmentRotation(point: GeomPoint): number
  abstract getStreetAlignmentAxis(point: GeomPoint): GeomLine | undefined
  abstract getLaneAlignmentAxis(point: GeomPoint): GeomLine | undefined

  /** The crosswalks that lie on this street and no other. */
  findParticipatingCrosswalks(): SVGElement[] {
    const active = kavri.diagramManager.getActiveLayer()
    const layer = active && agentOf<Partial<StreetLayer>>(active)
    return (layer?.getCrosswalks?.() ?? []).filter((crosswalk) => {
      const agent = agentOf<CrosswalkAgent>(crosswalk)
      const center = agent.getSnapToStreet() && agent.getCenter()
      if (!center || !this.isPointInShape(center)) return false
      return layer!.getStreetLikeShapesAtPoint!(center).length === 1
    })
  }
  snapCrosswalks(): void {
    for (const crosswalk of this.findParticipatingCrosswalks())
      agentOf<CrosswalkAgent>(crosswalk).snapToStreet(this.getId())
  }
  /** Adds the commands that fit the crosswalks to the street's new outline. */
  snapCrosswalkCommands(commands: ShapeCommand[]): void {
    for (const command of this.crosswalkCommands()) {
      command.execute()
      commands.push(command)
    }
  }
  /** The same, not executed yet. */
  protected crosswalkCommands() {
    const id = this.getId()
    return this.findParticipatingCrosswalks().map((crosswalk) =>
      changeCommand(agentOf<CrosswalkAgent>(crosswalk), (agent) => agent.snapToStreet(id)),
    )
  }
  /** The commands of an edit that changes the outline. */
  protected changeOutline(edit: (street: this) => unknown): ShapeCommand[] {
    const commands = changeShape(this, edit)
    if (commands.length) this.snapCrosswalkCommands(commands)
    return commands
  }

  /** Under the bridge of another street, symbols are not aligned with this one. */
  override getAlignToRotation(point: GeomPoint, kind?: string, extra = 0): Alignment | undefined {
    if (!this.isPointInShape(point)) return undefined
    if (!this.isPointInOverpass(point) && isUnderBridge(point)) return undefined
    const axis = {
      [symbolAlign.street]: () => this.getStreetAlignmentAxis(point),
      [symbolAlign.lane]: () => this.getLaneAlignmentAxis(point),
    }[kind ?? '']
    return axis && { rotation: this.getAlignmentRotation(point) + extra, axis: axis() }
  }
}

function isUnderBridge(point: GeomPoint): boolean {
  const base = kavri.diagramManager.getLayer(layerName.base)
  const streets = base && agentOf<Partial<StreetLayer>>(base).getStreetLikeShapesAtPoint?.(point)
  return !!streets?.some((street) => agentOf<StreetAreas>(street).isPointInOverpass(point))
}

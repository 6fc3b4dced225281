import { kavri } from '../../../kavri'
import { isLane, isRegion, isStripe } from '../../../streets/components'
import { nearestEnds } from '../../../streets/connection'
import { removeRegion } from '../../../streets/crossSection'
import { type StreetPart, splitStreet } from '../../../streets/split'
import { kvrMeta, stripePattern } from '../../../tenum'
import type { GeomPoint } from '../../../utility/GeomPoint'
import { agentOf } from '../../agents'
import { createPolyArcOf } from '../../basic/polyArc/create'
import { changeCommand, changeShape } from '../../changeShape'
import type { ShapeCommand } from '../../types'
import { createStreetTransitionShape } from '../streetTransition/create'
import { StreetJoined } from './joined'

type DeleteCommand = ShapeCommand & { idNextShape?: string | null }

/** Deletes the street or a part of it, cuts it in two, and joins it with another. */
export abstract class StreetEditing extends StreetJoined {
  deleteSelectedComponent(commands: ShapeCommand[], execute: boolean): void {
    const key = this.idSelectedComponent
    if (!isRegion(this._getComponentItem(key))) return
    const removal = changeCommand(this, (street) => {
      street.removeRegionByKey(key!)
      street.refreshMarksIfSelected()
    })
    const followers = this.crosswalkCommands()
    for (const command of [removal, ...followers]) {
      if (execute) command.execute()
      commands.push(command)
    }
    this.pick({})
  }
  private removeRegionByKey(key: number): void {
    const region = this._getComponentItem(key)
    this.pick({})
    if (isRegion(region)) this.editSection((street) => removeRegion(street, region))
  }

  /** Deletes the selected lane; a selected stripe gets invisible; without either, the street goes. */
  override deletionCommandsPrepare(commands: ShapeCommand[]): void {
    const selected = this.selectedRecord()
    if (isLane(selected) && this.getLaneCount() === 1) return
    if (isRegion(selected)) this.deleteSelectedComponent(commands, false)
    else if (isStripe(selected)) commands.push(this.setStripePattern(stripePattern.invisible, false)!)
    else this.prepareDeletion(commands)
  }
  private prepareDeletion(commands: ShapeCommand[]): void {
    const count = commands.length
    super.deletionCommandsPrepare(commands)
    if (commands.length === count) return
    // The place among the streets follows from the surface, not from the neighbours of that moment.
    if (!this.canArrange()) (commands.at(-1) as DeleteCommand).idNextShape = ''
    for (const atStart of [true, false])
      for (const { transition, end } of this.jointsAt(atStart))
        commands.push(
          changeCommand(transition, (one) =>
            end === 'start' ? one.connectStart(null) : one.connectEnd(null),
          ),
        )
  }

  /** The second part is a new street; what was joined to the end of the street is now joined to that. */
  splitStreet(point: GeomPoint): ShapeCommand[] {
    const parts = splitStreet(this.getAxisPath(), this.getComponents(), point)
    if (!parts) return []
    const joints = this.jointsAt(false)
    const second = this.clone()
    const commands = changeShape(this, (street) => street.takePart(parts[0]))
    if (!commands.length) return []
    const key = kavri.diagramManager.findNextStreetKey()
    for (const { transition, end } of joints)
      commands.push(
        ...changeShape(transition, (one) =>
          one.setMetadata(end === 'start' ? 'streetStart' : 'streetStop', key),
        ),
      )
    const agent = agentOf<StreetEditing>(second)
    for (const name of ['hints', 'autoDrawn', 'autoDrawSource']) agent.removeMetadata(name)
    agent.setMetadata(kvrMeta.key, key)
    kavri.diagramManager.shapeAddOrdered(second)
    agent.takePart(parts[1])
    commands.push(new kavri.command.ShapeAdd({ idShape: second.id, layerName: agent.getParentLayerName() }))
    return commands
  }
  private takePart({ axis, components }: StreetPart): void {
    this.setComponents(structuredClone(components))
    this.replaceAxis(createPolyArcOf(axis.arrSegments))
  }

  /** Joins the nearest ends of the streets by a transition, which needs some room. */
  connectWithStreet(other: SVGElement): ShapeCommand[] {
    const agent = agentOf<StreetEditing>(other)
    const ends = nearestEnds(this.getAxisPath(), agent.getAxisPath())
    if (!ends) return []
    const [first, second] = ends
    const commands: ShapeCommand[] = []
    if (first.trimmed) this.applyAxis(first.trimmed, commands)
    if (second.trimmed) agent.applyAxis(second.trimmed, commands)
    const transition = createStreetTransitionShape({
      startStreetKey: this.getKey(),
      startPoint: first.point,
      startEnd: first.atStart,
      stopStreetKey: agent.getKey(),
      stopPoint: second.point,
      stopEnd: second.atStart,
    })
    kavri.diagramManager.shapeAddOrdered(transition)
    const layerName = agentOf(transition).getParentLayerName()
    return [...commands, new kavri.command.ShapeAdd({ idShape: transition.id, layerName })]
  }
}

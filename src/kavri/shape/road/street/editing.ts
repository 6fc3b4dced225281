import { nearestEnds } from '../../../streets/connection'
import type { StreetPart } from '../../../streets/split'
import { isBeyondCut, splitStreet } from '../../../streets/split'
import { kvrMeta } from '../../../tenum'
import type { GeomPoint } from '../../../utility/GeomPoint'
import { agentOf } from '../../agents'
import { createPolyArcOf } from '../../basic/polyArc/create'
import { changeShape } from '../../changeShape'
import { kavri } from '../../engine'
import type { ShapeCommand } from '../../types'
import { renameCovered } from '../common/covered'
import { CurbReturnShape } from '../curbReturn'
import { asStreet } from '../roles'
import { StreetTransition } from '../streetTransition'
import { createStreetTransitionShape } from '../streetTransition/create'
import type { Street } from '.'
import { handOver } from './handOver'

/** The second part is a new street; corners beyond the cut, and what was joined to the end, go to that. */
export function cutInTwo(street: Street, point: GeomPoint): ShapeCommand[] {
  const axis = street.getAxisPath()
  const parts = splitStreet(axis, street.getComponents(), point)
  if (!parts) return []
  const joints = street.jointsAt(false)
  const second = asStreet(street.clone())!
  const commands = changeShape(street, (street) => takePart(street, parts[0]))
  if (!commands.length) return []
  const key = kavri.diagramManager.findNextStreetKey()
  for (const { transition, end } of joints)
    commands.push(
      ...changeShape(transition, (one) =>
        one.setMetadata(end === 'start' ? 'streetStart' : 'streetStop', key),
      ),
    )
  for (const shape of street.getCurbReturnsForStreet()) {
    const corner = agentOf(shape, CurbReturnShape)
    const [oldKey, apex] = [street.getKey(), corner.getPointApex()]
    if (apex && isBeyondCut(axis, point, apex))
      commands.push(...changeShape(corner, (one) => one.changeStreet(oldKey, key)))
  }
  second.setMetadata(kvrMeta.key, key)
  renameCovered(second, street.getKey(), key)
  kavri.diagramManager.shapeAddOrdered(second.node)
  takePart(second, parts[1])
  const layerName = second.getParentLayerName()
  commands.push(new kavri.command.ShapeAdd({ idShape: second.getId(), layerName }))
  return commands
}

function takePart(street: Street, { axis, components }: StreetPart): void {
  street.setComponents(structuredClone(components))
  street.replaceAxis(createPolyArcOf(axis.arrSegments))
}

/** Joins the nearest ends of the streets by a transition, which needs some room. */
export function joinByTransition(street: Street, other: SVGElement): ShapeCommand[] {
  const agent = asStreet(other)
  const ends = agent && nearestEnds(street.getAxisPath(), agent.getAxisPath())
  if (!ends) return []
  const [first, second] = ends
  const before = [street, agent].map((one) => one.getAxisPath())
  const commands: ShapeCommand[] = []
  if (first.trimmed) street.applyAxis(first.trimmed, commands)
  if (second.trimmed) agent.applyAxis(second.trimmed, commands)
  const transition = createStreetTransitionShape({
    startStreetKey: street.getKey(),
    startPoint: first.point,
    startEnd: first.atStart,
    stopStreetKey: agent.getKey(),
    stopPoint: second.point,
    stopEnd: second.atStart,
  })
  const joined = agentOf(transition, StreetTransition)
  joined.setMetadata(kvrMeta.key, kavri.diagramManager.findNextStreetKey())
  kavri.diagramManager.shapeAddOrdered(transition)
  joined.updateStripeConnections()
  joined.updateStripeMetadata()
  for (const [i, one] of [street, agent].entries())
    if (ends[i].trimmed) commands.push(...handOver(one, ends[i].atStart, before[i], joined))
  const layerName = joined.getParentLayerName()
  return [...commands, new kavri.command.ShapeAdd({ idShape: transition.id, layerName })]
}

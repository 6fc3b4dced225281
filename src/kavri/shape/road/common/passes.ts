/*
 * Flips one intersection of a street between overpass and level, then carries the change to the
 * curb returns there and to the paved streets that cross it. All steps share one list of commands,
 * which goes back to the caller and is empty if no area is found.
 */
import { areasMatch } from '../../../streets/areas'
import type { GeomPoint } from '../../../utility/GeomPoint'
import { agentOf } from '../../agents'
import type { ShapeCommand } from '../../types'
import { CurbReturnShape } from '../curbReturn'
import type { StreetCommon } from '.'

/** Takes the street over the others at the point, or in the selected area, or back to their level. */
export function toggleOverpass(street: StreetCommon, point?: GeomPoint): ShapeCommand[] {
  const area = street.areaToToggle(point)
  if (!area) return []
  const isOverpass = !area.isOverpass
  const commands: ShapeCommand[] = []
  street.setOverpass(area.key, isOverpass, commands)
  const passCurbReturns = (one: StreetCommon, areaKey: number) => {
    for (const curbReturn of one.getIntersectionCurbReturns(areaKey)) {
      const agent = agentOf(curbReturn, CurbReturnShape)
      const command = agent.generateOverpassCommand(street.getKey(), isOverpass)
      // The command arrives unexecuted, so it has to run here; one whose execute gives false is
      // not recorded.
      if (command.execute()) commands.push(command)
    }
  }
  passCurbReturns(street, area.key)
  for (const crossed of street.otherPavedStreets())
    for (const other of crossed.getIntersectionAreas().filter((one) => areasMatch(area, one))) {
      // A crossed street takes the opposite role, and its area is addressed by its own key, not by
      // that of the first street.
      crossed.setUnderpass(other.key, isOverpass, commands)
      passCurbReturns(crossed, other.key)
    }
  return commands
}

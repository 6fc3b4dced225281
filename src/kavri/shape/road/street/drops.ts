import { type StripePattern, surfaceType } from '../../../tenum'
import type { GeomPoint } from '../../../utility/GeomPoint'
import { changeShape } from '../../changeShape'
import type { ShapeCommand } from '../../types'
import type { StreetCommon } from '../common'
import type { Street } from '.'

/** Whether a stripe tool of the library finds a stripe at the point. */
export function takesPattern(shape: StreetCommon, tool: string, point: GeomPoint | undefined): boolean {
  if (!tool || !point || shape.getSurfaceType() !== surfaceType.paved) return false
  const hit = shape.getStripeInProximity(point, shape._getStripeHitTestProximity())
  return hit !== undefined && !(hit.part === 'axis' && tool === 'split')
}

/** Splits or paints the section under the point, and selects the shape. */
export function dropPattern(shape: StreetCommon, tool: string, point: GeomPoint): ShapeCommand[] {
  if (!shape.getStripeInProximity(point, shape._getStripeHitTestProximity())) return []
  shape.selectUnlessSelected()
  return changeShape(shape, (striped) =>
    tool === 'split'
      ? striped.splitStripeAtPoint(point)
      : striped.setStripePatternAtPoint(tool as StripePattern, point),
  )
}

type StreetEdit = (street: Street, point: GeomPoint) => unknown

const addDivider =
  (name: string): StreetEdit =>
  (street, point) =>
    street.addDividerAtPoint(name, point)

/** What the street tools of the library do, by command and argument. */
const EDITS: Readonly<Record<string, Readonly<Record<string, StreetEdit>>>> = {
  laneadd: {
    travel: (street, point) => street.addTravelLane(point),
    bike: (street, point) => street.addBikeLane(point),
    shoulder: (street, point) => street.addShoulderAtPoint(point),
    shoulders: (street) => street.addShoulders(),
  },
  divideradd: {
    '2way': addDivider('2way'),
    painted: addDivider('painted'),
    grass: addDivider('grass'),
    wide: addDivider('wide'),
  },
  regiondelete: { '': (street, point) => street.removeRegionAtPoint(point) },
}

/** Roads without pavement have travel lanes and nothing else. */
export function takesDrop(street: Street, command: string, argument: string, point?: GeomPoint): boolean {
  if (command === 'patternset') return takesPattern(street, argument, point)
  if (command === 'addText') return argument === 'street'
  if (command === 'regiondelete' || (command === 'laneadd' && argument === 'travel')) return true
  return command in EDITS && street.getSurfaceType() === surfaceType.paved
}

export function dropOnStreet(
  street: Street,
  command: string,
  argument: unknown,
  point?: GeomPoint,
): ShapeCommand[] {
  const tool = typeof argument === 'string' ? argument : ''
  if (!point) return []
  if (command === 'patternset') return dropPattern(street, tool, point)
  const edit = EDITS[command]?.[tool]
  const commands = edit ? changeShape(street, (changed) => edit(changed, point)) : []
  if (commands.length) street.snapCrosswalkCommands(commands)
  return commands
}

import { agentName } from '../tenum'
import { cornerFills } from './corners'
import type { Joint } from './joints'
import type { Opening } from './openings'
import type { Plan, Wall } from './Plan'

function areSame<Item>(
  a: readonly Item[],
  b: readonly Item[],
  isSame: (a: Item, b: Item) => boolean = Object.is,
): boolean {
  return a.length === b.length && a.every((item, i) => isSame(item, b[i]))
}

export function areSameJoints(a: readonly Joint[], b: readonly Joint[]): boolean {
  return areSame(a, b, (joint, other) =>
    areSame(joint, other, (one, two) => one.key === two.key && one.at === two.at),
  )
}

/** The walls and openings that may look otherwise than in the plan before. */
export function changesOf(plan: Plan, before: Plan): { walls: Wall[]; openings: Opening[] } {
  const isKept = (wall: Wall) => before.wall(wall.key) === wall
  const keepsCorners = (wall: Wall) =>
    areSame(
      cornerFills(plan, wall),
      cornerFills(before, wall),
      (a, b) =>
        a?.joinKey === b?.joinKey &&
        areSame(a?.points ?? [], b?.points ?? [], (one, two) => one.isEqual(two)),
    )
  const keepsGaps = ({ key }: Wall) => areSame(plan.openingsOf(key), before.openingsOf(key))
  // Any wall may change the side to which a garage door is raised.
  const keepsLook = (opening: Opening) =>
    before.openings.includes(opening) &&
    isKept(plan.wallOf(opening)) &&
    opening.kind !== agentName.structureDoorGarage
  return {
    walls: plan.walls.filter((wall) => !(isKept(wall) && keepsGaps(wall) && keepsCorners(wall))),
    openings: plan.openings.filter((opening) => !keepsLook(opening)),
  }
}

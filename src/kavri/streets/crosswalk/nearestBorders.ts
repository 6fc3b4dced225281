import type { GeomPoint } from '../../utility/GeomPoint'
import type { GeomPolyArc } from '../../utility/GeomPolyArc'
import { type Beside, type Course, findBeside, isBetween, isWithin } from './besideStreets'

/** Inches from a crossing street within which markings belong to it. Crosswalks that lie farther off lead to something else. */
export const REACH = 480
const CROSSWALK_REACH = 240
/** Inches by which the borders of two halves of a street may differ. */
const SAME = 2

interface Street {
  key: number
  /** Counts up, as ids do: the older, the less. */
  age: number
  before: Course
}

/**
 * A crosswalk or a marking belongs to the crossing street whose border is nearest, and to that street's other half.
 * A street that lies over an older one there, as a copy does at first, has nothing of what was there before it.
 */
export function nearestBorders(
  one: { center: GeomPoint; isCrosswalk: boolean; age: number },
  home: Course,
  crossing: readonly Street[],
  others: readonly Street[],
): (Beside & { course: Course })[] {
  const reach = one.isCrosswalk ? CROSSWALK_REACH : REACH
  const isOlder = ({ age }: Street) => age < one.age
  /** The older streets on which it lies there. */
  const under = ({ before: { axis, borders } }: Street) => {
    const places = [axis, ...borders].map((path) => nearestOn(path, one.center))
    return others.filter(
      (street) => isOlder(street) && places.some((place) => isWithin(street.before, place, CROSSWALK_REACH)),
    )
  }
  // A copy that covers a street has that one's corners.
  const covered = crossing.filter((street) => !isOlder(street)).flatMap(under)
  const found = [...new Set([...crossing, ...covered])].flatMap((street) =>
    findBeside(home, [street], one.center, reach).map((edge) => ({
      ...edge,
      course: street.before,
      whose: street,
    })),
  )
  const hasOlder = found.some(({ whose }) => isOlder(whose))
  const able = found.filter(({ whose }) => {
    const isOver = under(whose).length > 0 || (hasOlder && isBetween(whose.before.borders, one.center))
    return isOlder(whose) || !isOver || isOtherHalf(whose, under(whose), home)
  })
  const least = Math.min(...able.map(({ distance }) => distance))
  return able.filter(({ distance }) => distance < least + SAME).map(({ whose, ...edge }) => edge)
}

/** Whether the street ends in this one from another side than those halves. */
function isOtherHalf(street: Street, halves: readonly Street[], home: Course): boolean {
  const sideOf = ({ before: { axis } }: Street) => {
    const ends = [0, axis.getLength()].map((at) => axis.getPointAtLength(at))
    const far = ends.filter((end) => !isBetween(home.borders, end))
    return far.length === 1 ? Math.sign(home.axis.getOffsetsToPoint(far[0])!.normal) : 0
  }
  return halves.length > 0 && halves.every((half) => sideOf(half) * sideOf(street) < 0)
}

export const nearestOn = (path: GeomPolyArc, point: GeomPoint) =>
  path.getPointAtLength(path.getOffsetsToPoint(point)?.fromStart ?? 0)

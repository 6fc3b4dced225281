import type { GeomLine } from '../../utility/GeomLine'
import { commonPoints } from './crossingPoints'
import type { CurbReturn, NetStreet, StreetNet } from './net'
import { areJoined, bordersOf, goesOn } from './net'
import { boxesMeet, endLines, isInStreet, outlineOf, outwardOf } from './outline'
import { pathOf, pointOnPath } from './paths'
import { stripeName } from './places'

/** Where a border goes in under the end of another street, and in which direction along it. */
interface EndAcross {
  at: number
  direction: number
}

const known = new WeakMap<readonly NetStreet[], Map<number, EndAcross[]>>()

function endsAcross(streets: readonly NetStreet[]): Map<number, EndAcross[]> {
  let found = known.get(streets)
  if (!found) {
    found = findEnds(streets)
    known.set(streets, found)
  }
  return found
}

/** At a joint the road goes on. */
function freeEnds(street: NetStreet): GeomLine[] {
  if (street.isClosed) return []
  const joints = goesOn(street)
  return endLines(street).filter((_, i) => !joints[i])
}

function findEnds(streets: readonly NetStreet[]): Map<number, EndAcross[]> {
  const found = new Map<number, EndAcross[]>()
  const boxes = streets.map((street) => outlineOf(street).box)
  for (const other of streets) {
    for (const line of freeEnds(other).map(pathOf)) {
      const box = line.getBoundingBox()!
      const near = streets.filter(
        (street, i) => boxesMeet(boxes[i], box) && street !== other && !areJoined(street, other),
      )
      for (const street of near) {
        for (const { key, path } of bordersOf(street)) {
          const inward = -outwardOf(street, path)
          const ends = commonPoints(line, path).flatMap(({ offset1: at }) =>
            [1, -1]
              .filter((direction) => isInStreet(other, pointOnPath(path, at + direction, inward)))
              .map((direction) => ({ at, direction })),
          )
          const name = stripeName(street.key, key)
          if (ends.length > 0) found.set(name, [...(found.get(name) ?? []), ...ends])
        }
      }
    }
  }
  return found
}

/** How far a curb line may reach along the border: where another street's end lies over that, its edge begins. */
export function roomBeforeEnds(
  { streets }: StreetNet,
  [streetKey, stripeKey]: readonly [number, number],
  from: number,
  direction: number,
): number {
  const ends = endsAcross(streets).get(stripeName(streetKey, stripeKey)) ?? []
  const ahead = ends
    .filter((end) => end.direction === direction)
    .map(({ at }) => direction * (at - from))
    .filter((distance) => distance > 0)
  return Math.min(...ahead)
}

/** Whether such an end has come over the curb line, or may have gone. */
export function isCutByEnds(net: StreetNet, { stripes }: CurbReturn): boolean {
  return stripes.some(({ keyStreet, keyStripe, apexOffset, setbackOffset, setbackPref }) => {
    const reach = Math.abs(setbackOffset - apexOffset)
    const direction = Math.sign(setbackOffset - apexOffset)
    return (
      reach < setbackPref - 1 || roomBeforeEnds(net, [keyStreet, keyStripe], apexOffset, direction) < reach
    )
  })
}

import { GeomLine } from '../../utility/GeomLine'
import type { GeomPolyArc } from '../../utility/GeomPolyArc'
import { cosDeg } from '../../utility/UtilityMath'
import { commonPoints } from './crossingPoints'
import { bordersOf, type Crossing, type NetStreet, type NetStripe, type PavedBorder } from './net'
import { pathOf, pointOnPath } from './paths'

/**
 * A street that runs along a ring may end beside it, some feet farther out. Its border goes over into the
 * ring's by a corner with its apex ahead of the street, so that the curb line begins where the border ends.
 */
export function findRingEnds(streets: readonly NetStreet[], setback: number): Crossing[] {
  return streets.flatMap((street) =>
    (street.paved ?? []).flatMap(({ rings }, i) =>
      rings.flatMap((ring, end) => {
        const isKnown = ring && streets.includes(ring)
        return isKnown ? (cornerWith(ring, street, bordersOf(street)[i], end === 0, setback) ?? []) : []
      }),
    ),
  )
}

function cornerWith(
  ring: NetStreet,
  street: NetStreet,
  stripe: NetStripe,
  atStart: boolean,
  setback: number,
): Crossing | undefined {
  const offset = atStart ? -setback : stripe.length + setback
  const pt = pointOnPath(stripe.path, offset)
  const [first, last] = street.paved!.map((border) => endOf(border, atStart))
  const [nearest] = bordersOf(ring)
    .flatMap((border) =>
      commonPoints(border.path, pathOf(new GeomLine(first, last))).map((one) => ({ ...one, border })),
    )
    .sort((a, b) => a.pt.distance(pt) - b.pt.distance(pt))
  if (!nearest) return undefined
  const { border, offset0 } = nearest
  const along = directionAt(border.path, offset0) - directionAt(stripe.path, atStart ? 0 : stripe.length)
  return {
    pt,
    sides: [
      { street, stripe, offset, leadsAway: atStart },
      { street: ring, stripe: border, offset: offset0, leadsAway: cosDeg(along) > 0 !== atStart },
    ],
  }
}

function directionAt(path: GeomPolyArc, distance: number): number {
  return path.getAlignmentAtLength(distance)!.rotateDeg
}

function endOf({ path }: PavedBorder, atStart: boolean) {
  return atStart ? path.getPointStart()! : path.getPointStop()!
}

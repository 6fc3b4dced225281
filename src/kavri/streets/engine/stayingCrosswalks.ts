import type { StripeSetback } from '../records'
import type { NetStripe, StreetNet } from './net'

/** Inches between the middle of a crosswalk and the lane lines that end there. */
const NEAR = 60
/** Inches from the edge of a junction to the crosswalks that belong to it. Those of a map may lie a little within. */
const belongs = (distance: number) => distance > -144 && distance < 720
/** Inches by which an edit moves the edge of a junction at least. */
const MOVED = 1

/**
 * Some crosswalks stay where they are when the edge of their junction moves. Lane lines that ended at one go on ending
 * there, and those before a junction that comes to it begin to. Answers the distance from the edge, which the line
 * crosses at `edge`; nothing where such crosswalks don't tell it. `ends` are the former ones of all lines;
 * there are none in a new area.
 */
export function setbackToCrosswalk(
  { crosswalks = [], settings }: StreetNet,
  stripe: NetStripe,
  edge: number,
  direction: 1 | -1,
  ends: ReadonlyMap<NetStripe, StripeSetback> | undefined,
): number | undefined {
  if (!ends) return undefined
  const placesOn = ({ path }: NetStripe) =>
    crosswalks.map((crosswalk) => path.getIntersection(crosswalk)[0]?.offset0 ?? Number.NaN)
  const distances = () => placesOn(stripe).map((place) => direction * (place - edge))
  const last = ends.get(stripe)
  if (!last) {
    // A new line ends at the crosswalk of the others. Where there were none, it is the first again.
    const misses = [...ends].map(([other, { fromStart = Number.NaN }]) =>
      placesOn(other).map((place) => Math.abs(place - fromStart)),
    )
    const isTheirs = (i: number) => ends.size === 0 || misses.some((miss) => miss[i] < NEAR)
    return distances().find((distance, i) => belongs(distance) && isTheirs(i))
  }
  const moved = direction * (edge - (last.fromStart ?? Number.NaN)) + last.offset
  if (!(Math.abs(moved) > MOVED)) return undefined
  const isOwn = (distance: number) => Math.abs(distance + moved - last.offset) < NEAR
  const all = distances()
    .filter(Number.isFinite)
    .sort((a, b) => a - b)
  const next = all.find((one) => belongs(one) && (isOwn(one) || !belongs(one + moved)))
  return next ?? (all.some(isOwn) ? settings.interiorStripeSetback : undefined)
}

import { nls, pointLabel } from '../nls'
import type { GeomPoint } from '../utility/GeomPoint'
import { parseToGeomPoint } from '../utility/Utility'
import { getCircleIntersections } from '../utility/UtilityGeom'
import { storedNumber } from './lengths'

export interface ReferenceEntry {
  /** Two numbers joined by a comma. */
  ptRef: string
  key: number
  refPtLabel: string
}

/** A point by its distances, in inches, from two reference points, which go by their labels. */
export interface TriangulatedPoint {
  id?: string | number
  description?: string
  pt1: string
  pt2: string
  distance1: number
  distance2: number
  direction: string
}

export interface NetworkRecord {
  referencePts: ReferenceEntry[]
  measurementPts: TriangulatedPoint[]
}

/** The shaded side lies to the right of the way from the lower label to the higher one. */
export const UNSHADED = '1'
export const SHADED = '2'

export const referenceLabel = (index: number) => pointLabel(index, nls.nlsLetters)

export function pointsByLabel(references: readonly ReferenceEntry[]): Map<string, GeomPoint | undefined> {
  return new Map(references.map(({ refPtLabel, ptRef }) => [refPtLabel, parseToGeomPoint(ptRef)]))
}

/** The same point with its pair in the order of texts, where "AA" comes before "B". */
export function inLabelOrder(entry: TriangulatedPoint): TriangulatedPoint {
  const { pt1, pt2, distance1, distance2 } = entry
  return pt1 > pt2 ? { ...entry, pt1: pt2, pt2: pt1, distance1: distance2, distance2: distance1 } : entry
}

/** Nothing when the circles don't meet, or a reference point or a distance is missing. */
export function solve(
  { pt1, pt2, distance1, distance2, direction }: TriangulatedPoint,
  points: ReturnType<typeof pointsByLabel>,
): GeomPoint | undefined {
  const [first, second] = [points.get(pt1), points.get(pt2)]
  if (!first || !second) return undefined
  const solutions = getCircleIntersections(first, storedNumber(distance1), second, storedNumber(distance2))
  return solutions?.[direction === UNSHADED ? 1 : 0]
}

/** The network without a reference point and what was measured from it, lettered anew. No point moves. */
export function withoutReference(
  { referencePts, measurementPts }: NetworkRecord,
  key: number,
): NetworkRecord {
  const gone = referencePts.find((entry) => entry.key === key)?.refPtLabel
  const kept = referencePts.filter((entry) => entry.key !== key)
  const labels = new Map(kept.map(({ refPtLabel }, index) => [refPtLabel, referenceLabel(index)]))
  const relabel = (entry: TriangulatedPoint) => {
    const renamed = {
      ...entry,
      pt1: labels.get(entry.pt1) ?? entry.pt1,
      pt2: labels.get(entry.pt2) ?? entry.pt2,
    }
    const ordered = inLabelOrder(renamed)
    if (ordered === renamed) return renamed
    return { ...ordered, direction: entry.direction === UNSHADED ? SHADED : UNSHADED }
  }
  return {
    referencePts: kept.map((entry, index) => ({
      ...entry,
      key: index + 1,
      refPtLabel: referenceLabel(index),
    })),
    measurementPts: measurementPts.filter(({ pt1, pt2 }) => pt1 !== gone && pt2 !== gone).map(relabel),
  }
}

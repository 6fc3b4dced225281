import type { PointLike } from '../utility/GeomPoint'
import { toDegrees, toRadians } from '../utility/UtilityMath'

/** Degrees. */
export interface GeoPosition {
  latitude: number
  longitude: number
}

export interface GeoLocation extends GeoPosition {
  description?: string
  /** Degrees by which the map lies turned in the drawing, counter-clockwise; without it north is up. */
  rotation?: number
}

/** Metres. The earth counts as a sphere: the maps of stored diagrams rely on that. */
const RADIUS = 6378137

export function isPosition(value: unknown): value is GeoPosition {
  const { latitude, longitude } = (value ?? {}) as Partial<GeoPosition>
  return Number.isFinite(latitude) && Number.isFinite(longitude)
}

/** Degrees: the same longitude, counted on beyond the date line where that is nearer to the other one. */
export const longitudeNear = (longitude: number, other: number) =>
  longitude + 360 * Math.round((other - longitude) / 360)

export function offsetPosition(
  latitude: number,
  longitude: number,
  northMeters: number,
  eastMeters: number,
): GeoPosition {
  return {
    latitude: latitude + toDegrees(northMeters / RADIUS),
    longitude: longitude + toDegrees(eastMeters / (RADIUS * Math.cos(toRadians(latitude)))),
  }
}

/** Metres to the east and to the north, from the first position to the second. */
export function getOffsetBetweenPositions(
  latitude1: number,
  longitude1: number,
  latitude2: number,
  longitude2: number,
): PointLike {
  return {
    x: toRadians(longitude2 - longitude1) * Math.cos(toRadians((latitude1 + latitude2) / 2)) * RADIUS,
    y: toRadians(latitude2 - latitude1) * RADIUS,
  }
}

import { kavri } from '../../kavri'
import '../config'

// All sizes are device pixels.

export function getHandleRadius(): number {
  return 3
}

export function getHandleTouchRadius(): number {
  return kavri.config.touchMode ? 12 : 6
}

export function getSelectionLineWidthPixels(): number {
  return kavri.config.touchMode ? 30 : 20
}

export function getSnapHighlightRadiusPixels(): number {
  return kavri.config.touchMode ? 30 : 15
}

/** Typographic points to diagram units, by way of whole pixels. */
export function convertPointsToUserUnits(
  points: number,
  userUnitsPerPixel: number,
  pixelsPerPoint: number,
  minimumPixels = 0,
): number {
  return Math.max(Math.round(points * pixelsPerPoint), minimumPixels) * userUnitsPerPixel
}

export function convertUserUnitsToPoints(
  userUnits: number,
  userUnitsPerPixel: number,
  pixelsPerPoint: number,
): number {
  return Math.round(userUnits / userUnitsPerPixel / pixelsPerPoint)
}

/** Whether a page element takes up room; SVG elements don't count. */
export function isVisible(element: unknown): boolean {
  const { offsetWidth, offsetHeight } = (element ?? {}) as Partial<HTMLElement>
  return Boolean(offsetWidth && offsetHeight)
}

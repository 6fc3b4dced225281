import { kavri } from '../kavri'
import './config'

/** How near, in device pixels, a point must be to be aligned with another. */
export function getSnapPixels(): number {
  return kavri.config.touchMode ? 12 : 4
}

/** How near to an axis a direction must be to be aligned with it. */
export function getSnapDegrees(): number {
  return kavri.config.touchMode ? 1 : 0.5
}

import { kavri } from '../kavri'
import type { GeomPoint, PointLike } from './GeomPoint'
import type { GeomRect } from './GeomRect'

/** What the geometry asks of the open drawing. */
interface Drawing {
  rCanvasLimits: GeomRect
  userPtToDevicePt(point: PointLike): GeomPoint
}

interface Screen {
  diagramManager: Drawing
  config?: { touchMode?: boolean }
}

const screen = kavri as unknown as Screen

export function drawing(): Drawing {
  return screen.diagramManager
}

/** How near, in device pixels, a point must be to be aligned with another. */
export function getSnapPixels(): number {
  return screen.config?.touchMode ? 12 : 4
}

/** How near to an axis a direction must be to be aligned with it. */
export function getSnapDegrees(): number {
  return screen.config?.touchMode ? 1 : 0.5
}

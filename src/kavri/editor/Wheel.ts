import { zoomPan } from '../tenum'

/** A turn of a wheel scrolls at least so far; a touchpad sends many shorter steps. */
const NOTCH_PIXELS = 50
const PAUSE_MS = 150

/** How far the wheel or the touchpad zooms. */
export class Wheel {
  private last?: { time: number; sign: number }

  /** A notch is one step; fingers that move on zoom by their way, not by the number of events. */
  readZoom({ deltaY, timeStamp }: WheelEvent): number {
    const { wheelZoomPercent } = zoomPan
    const sign = -Math.sign(deltaY)
    const way = Math.abs(deltaY)
    const goesOn = this.last?.sign === sign && timeStamp - this.last.time < PAUSE_MS
    this.last = { time: timeStamp, sign }
    if (goesOn) return sign * wheelZoomPercent * Math.min(1, way / NOTCH_PIXELS)
    return sign * (way < 1 ? wheelZoomPercent / 2 : wheelZoomPercent)
  }
}

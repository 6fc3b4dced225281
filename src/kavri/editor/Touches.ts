import { zoomPan } from '../tenum'
import type { PointLike } from '../utility/GeomPoint'

/** The fingers on the drawing. Two of them zoom by their distance. */
export class Touches {
  private readonly points = new Map<number, PointLike>()
  private distance?: number
  /** From the second finger on, until the last one is lifted. */
  isPinch = false

  /** Takes note of a finger that has come down or moved. */
  set({ pointerId, pointerType, clientX, clientY }: PointerEvent): void {
    if (pointerType !== 'touch') return
    this.points.set(pointerId, { x: clientX, y: clientY })
    if (this.points.size < 2) return
    this.isPinch = true
    this.distance ??= this.measure()
  }

  has({ pointerId }: PointerEvent): boolean {
    return this.points.has(pointerId)
  }

  lift({ pointerId }: PointerEvent): void {
    this.points.delete(pointerId)
    this.distance = this.measure()
    if (this.points.size === 0) this.isPinch = false
  }

  private measure(): number | undefined {
    const [a, b, ...others] = this.points.values()
    return a && b && !others.length ? Math.hypot(a.x - b.x, a.y - b.y) : undefined
  }

  /** By how much the distance has changed since the last zoom, once that is enough to see. */
  readZoom(): { ratio: number; center: PointLike } | undefined {
    const now = this.measure()
    if (!now || !this.distance) return undefined
    const ratio = (now - this.distance) / this.distance
    if (Math.abs(ratio) <= zoomPan.pinchZoomThresholdPercent) return undefined
    this.distance = now
    const [a, b] = [...this.points.values()] as [PointLike, PointLike]
    return { ratio, center: { x: (a.x + b.x) / 2, y: (a.y + b.y) / 2 } }
  }
}

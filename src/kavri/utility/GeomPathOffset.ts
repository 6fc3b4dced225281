import { kavri } from '../kavri'
import type { GeomAlign } from './GeomAlign'
import type { GeomPoint } from './GeomPoint'

/** What the offsets ask of the path that they were measured on. */
interface PathLike {
  getPointStart(): GeomPoint | null
  getPointStop(): GeomPoint | null
  getPointAtLength(length: number): GeomPoint
  getAlignmentAtLength(length: number, normal: number): GeomAlign | null | undefined
}

interface PathElement {
  kavriAgent(): PathLike
}

/** Where a point lies beside a path: how far along it, and how far to its left. */
export class GeomPathOffset {
  fromStart: number
  /** Distance as a fraction of the path's length; outside 0 to 1 the point lies before or beyond the path. */
  fromStartPercent: number
  normal: number
  /** Set by `proximityTest` when the point is near. */
  declare proximity?: number
  declare ptClosest?: GeomPoint

  constructor(offsets?: { fromStart?: number; fromStartPercent?: number; normal?: number })
  constructor(fromStart: number, fromStartPercent: number, normal: number)
  constructor(first?: number | Partial<GeomPathOffset>, fromStartPercent?: number, normal?: number) {
    if (typeof first === 'object') {
      this.fromStart = first.fromStart || 0
      this.fromStartPercent = first.fromStartPercent || 0
      this.normal = first.normal || 0
    } else {
      const complete = normal !== undefined
      this.fromStart = (complete && first) || 0
      this.fromStartPercent = (complete && fromStartPercent) || 0
      this.normal = normal || 0
    }
  }

  get declaredClass() {
    return 'kavri.GeomPathOffset' as const
  }

  clone(): GeomPathOffset {
    return new GeomPathOffset(this.fromStart, this.fromStartPercent, this.normal)
  }

  /** From the described point to the path. */
  distance(path: PathElement): number {
    if (this.fromStartPercent >= 0 && this.fromStartPercent <= 1) return Math.abs(this.normal)
    const point = path.kavriAgent().getAlignmentAtLength(this.fromStart, this.normal)?.ptAlign
    const end = this.getPointClosest(path)
    return point && end ? point.distance(end) : Number.NaN
  }

  getPointClosest(path: PathElement): GeomPoint | null {
    const agent = path.kavriAgent()
    if (this.fromStartPercent <= 0) return agent.getPointStart()
    if (this.fromStartPercent >= 1) return agent.getPointStop()
    return agent.getPointAtLength(this.fromStart)
  }

  proximityTest(path: PathElement, tolerance: number): boolean {
    const distance = this.distance(path)
    if (!(distance <= tolerance)) return false
    this.proximity = distance
    this.ptClosest = this.getPointClosest(path) ?? undefined
    return true
  }
}

declare module '../kavri' {
  interface Kavri {
    GeomPathOffset: typeof GeomPathOffset
  }
}
kavri.GeomPathOffset = GeomPathOffset

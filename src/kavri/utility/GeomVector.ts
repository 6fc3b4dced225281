/*
 * Provides plane vector arithmetic in which sums, differences and normals are new vectors. Only
 * scaling changes the vector itself, so clone first when the old value is still needed.
 */
import { kavri } from '../kavri'
import type { PointLike } from './GeomPoint'

/** A direction with a magnitude. */
export class GeomVector {
  vx: number
  vy: number

  constructor(point?: Partial<PointLike>)
  constructor(vx: number, vy: number)
  constructor(first?: number | Partial<PointLike>, vy?: number) {
    // Two numbers are stored as given, even NaN. A lone number is ignored and gives the zero
    // vector, as do missing coordinates of a point.
    if (typeof first === 'number' && vy !== undefined) {
      this.vx = first
      this.vy = vy
    } else {
      const point = typeof first === 'object' ? first : undefined
      this.vx = point?.x || 0
      this.vy = point?.y || 0
    }
  }

  get declaredClass() {
    return 'kavri.GeomVector' as const
  }

  clone(): GeomVector {
    return new GeomVector(this.vx, this.vy)
  }

  isEqual(other: GeomVector): boolean {
    return this.vx === other.vx && this.vy === other.vy
  }

  dot(other: GeomVector): number {
    return this.vx * other.vx + this.vy * other.vy
  }

  /** Positive when the other vector lies counter-clockwise of this one. */
  cross(other: GeomVector): number {
    // With y up, 1,0 against 0,1 gives 1, the reverse order gives -1, and parallel vectors give 0.
    return this.vx * other.vy - other.vx * this.vy
  }

  add(other: GeomVector): GeomVector {
    return new GeomVector(this.vx + other.vx, this.vy + other.vy)
  }

  subtract(other: GeomVector): GeomVector {
    return new GeomVector(this.vx - other.vx, this.vy - other.vy)
  }

  square(): number {
    return this.dot(this)
  }

  magnitude(): number {
    return Math.sqrt(this.square())
  }

  /** This vector turned a quarter turn to its left. */
  normal(): GeomVector {
    // For example, 1,0 becomes 0,1; the magnitude stays the same.
    return new GeomVector(-this.vy, this.vx)
  }

  scale(factor: number): void {
    this.vx *= factor
    this.vy *= factor
  }
}

declare module '../kavri' {
  interface Kavri {
    GeomVector: typeof GeomVector
  }
}
kavri.GeomVector = GeomVector

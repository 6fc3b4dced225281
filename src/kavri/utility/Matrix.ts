import type { PointLike } from './GeomPoint'
import { GeomPoint } from './GeomPoint'
import { cosDeg, sinDeg, toRadians } from './UtilityMath'

/** x' = a·x + c·y + e, y' = b·x + d·y + f. Also the shape of the page's own matrices. */
export interface AffineMatrix {
  a: number
  b: number
  c: number
  d: number
  e: number
  f: number
}

/** Blanks before an item belong to the one before it: two places for them would be tried in all combinations. */
const TRANSFORM = /(?:,\s*)?([a-zA-Z]+)\s*\(([^()]*)\)\s*/y
const NUMBER = /[-+]?(?:\d+\.?\d*|\.\d+)(?:[eE][-+]?\d+)?/g

/** An affine transform in doubles. It never changes: every operation returns a new one. */
export class Matrix implements AffineMatrix {
  static readonly identity = new Matrix()

  constructor(
    readonly a = 1,
    readonly b = 0,
    readonly c = 0,
    readonly d = 1,
    readonly e = 0,
    readonly f = 0,
  ) {}

  static from({ a, b, c, d, e, f }: AffineMatrix): Matrix {
    return new Matrix(a, b, c, d, e, f)
  }

  static translation(dx: number, dy: number): Matrix {
    return new Matrix(1, 0, 0, 1, dx, dy)
  }

  static scaling(sx: number, sy = sx): Matrix {
    return new Matrix(sx, 0, 0, sy)
  }

  /** Counter-clockwise about the point, the origin when there is none. */
  static rotation(degrees: number, center?: PointLike): Matrix {
    const cos = cosDeg(degrees)
    const sin = sinDeg(degrees)
    const { x, y } = center ?? { x: 0, y: 0 }
    return new Matrix(cos, sin, -sin, cos, x - cos * x + sin * y, y - sin * x - cos * y)
  }

  /** Reads a transform attribute: all its items as one matrix. Like the page, ignores a malformed text. */
  static parse(text: string | null | undefined): Matrix {
    if (!text) return Matrix.identity
    let result = Matrix.identity
    for (const item of parseTransformItems(text)) {
      const matrix = matrixOf(item)
      if (!matrix) return Matrix.identity
      result = result.multiply(matrix)
    }
    return result
  }

  /** The transform that applies the other one first. */
  multiply(m: AffineMatrix): Matrix {
    const { a, b, c, d, e, f } = this
    return new Matrix(
      a * m.a + c * m.b,
      b * m.a + d * m.b,
      a * m.c + c * m.d,
      b * m.c + d * m.d,
      a * m.e + c * m.f + e,
      b * m.e + d * m.f + f,
    )
  }

  get determinant(): number {
    return this.a * this.d - this.b * this.c
  }

  /** Throws when the transform flattens the plane and can't be undone. */
  inverse(): Matrix {
    const { a, b, c, d, e, f, determinant } = this
    if (!determinant) throw new Error(`${this} has no inverse`)
    return new Matrix(
      d / determinant,
      -b / determinant,
      -c / determinant,
      a / determinant,
      (c * f - d * e) / determinant,
      (b * e - a * f) / determinant,
    )
  }

  translate(dx: number, dy: number): Matrix {
    return this.multiply(Matrix.translation(dx, dy))
  }

  scale(sx: number, sy = sx): Matrix {
    return this.multiply(Matrix.scaling(sx, sy))
  }

  rotate(degrees: number, center?: PointLike): Matrix {
    return this.multiply(Matrix.rotation(degrees, center))
  }

  /** A new point; `GeomPoint.transform` changes one in place. */
  apply(point: PointLike): GeomPoint {
    const result = new GeomPoint(point.x, point.y)
    result.transform(this)
    return result
  }

  isEqual(m: AffineMatrix): boolean {
    return (
      this.a === m.a && this.b === m.b && this.c === m.c && this.d === m.d && this.e === m.e && this.f === m.f
    )
  }

  /** Transform attribute text that reads back to the same matrix. */
  toString(): string {
    return `matrix(${this.a},${this.b},${this.c},${this.d},${this.e},${this.f})`
  }
}

interface TransformItem {
  name: string
  values: number[]
}

/** The items of a transform attribute, in order; none when any of it can't be read. */
export function parseTransformItems(text: string | null | undefined): TransformItem[] {
  const plain = text?.replace(/px/gi, '').trim() ?? ''
  const items: TransformItem[] = []
  TRANSFORM.lastIndex = 0
  while (TRANSFORM.lastIndex < plain.length) {
    const item = TRANSFORM.exec(plain)
    if (!item || /[^\s,]/.test(item[2].replace(NUMBER, ''))) return []
    items.push({ name: item[1], values: (item[2].match(NUMBER) ?? []).map(Number) })
  }
  return items
}

function matrixOf({ name, values: n }: TransformItem): Matrix | undefined {
  switch (`${name} ${n.length}`) {
    case 'matrix 6':
      return new Matrix(...n)
    case 'translate 1':
    case 'translate 2':
      return Matrix.translation(n[0], n[1] ?? 0)
    case 'scale 1':
    case 'scale 2':
      return Matrix.scaling(n[0], n[1])
    case 'rotate 1':
      return Matrix.rotation(n[0])
    case 'rotate 3':
      return Matrix.rotation(n[0], { x: n[1], y: n[2] })
    case 'skewX 1':
      return new Matrix(1, 0, Math.tan(toRadians(n[0])), 1)
    case 'skewY 1':
      return new Matrix(1, Math.tan(toRadians(n[0])))
    default:
      return undefined
  }
}

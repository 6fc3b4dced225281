import type { GeomPolyArc } from '../../../utility/GeomPolyArc'
import { type AffineMatrix, Matrix } from '../../../utility/Matrix'
import { cosDeg, sinDeg } from '../../../utility/UtilityMath'

/** An arc that is stretched is measured in so many pieces. */
const PIECES = 64

/** Lengths along a path as they are seen under a transform: those of a group that was widened, for example. */
export class SeenPath {
  /** Distances from the start of the path to the ends of its pieces. */
  private readonly ends = [{ own: 0, seen: 0 }]

  constructor({ arrSegments }: GeomPolyArc, matrix: AffineMatrix) {
    for (const segment of arrSegments) {
      const count = segment.declaredClass === 'kavri.GeomLine' ? 1 : PIECES
      const length = segment.getLength() / count
      const stretch = (piece: number) =>
        stretchAlong(matrix, segment.getAlignmentAtLength(piece * length).rotateDeg)
      for (let i = 0; i < count; i++) {
        const { own, seen } = this.last
        // Simpson's rule.
        const mean = (stretch(i) + 4 * stretch(i + 0.5) + stretch(i + 1)) / 6
        this.ends.push({ own: own + length, seen: seen + mean * length })
      }
    }
  }
  private get last() {
    return this.ends[this.ends.length - 1]
  }

  getLength(): number {
    return this.last.seen
  }
  /** Where on the path itself the place is that is seen at this distance from its start. */
  toOwn(distance: number): number {
    const next = this.ends.findIndex(({ seen }) => seen > distance)
    if (next < 1) return this.last.own
    const [from, to] = [this.ends[next - 1], this.ends[next]]
    return from.own + ((distance - from.seen) / (to.seen - from.seen)) * (to.own - from.own)
  }
}

function stretchAlong({ a, b, c, d }: AffineMatrix, degrees: number): number {
  const [x, y] = [cosDeg(degrees), sinDeg(degrees)]
  return Math.hypot(a * x + c * y, b * x + d * y)
}

/** How much wider the transform makes what lies along the path. */
export function scaleAcross(path: GeomPolyArc, matrix: AffineMatrix): number {
  const length = new SeenPath(path, matrix).getLength()
  return length ? (Math.abs(Matrix.from(matrix).determinant) * path.getLength()) / length : 1
}

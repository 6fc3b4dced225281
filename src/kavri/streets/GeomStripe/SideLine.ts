import type { GeomPolyArc } from '../../utility/GeomPolyArc'

/** One of the two lines of a double stripe. */
export class SideLine {
  readonly path: GeomPolyArc
  private readonly ownLengths: number[]
  private readonly lengths: number[]

  /** A positive distance moves it to the left of the stripe's own line. */
  constructor(
    private readonly own: GeomPolyArc,
    distance: number,
  ) {
    this.path = own.clone()
    this.path.offsetNormal(distance)
    this.ownLengths = own.arrSegments.map((segment) => segment.getLength())
    this.lengths = this.path.arrSegments.map((segment) => segment.getLength())
  }

  /** The distance along this line that lies opposite a distance along the own line. */
  opposite(distance: number): number {
    const last = this.ownLengths.length - 1
    let index = 0
    let rest = distance
    while (index < last && rest > this.ownLengths[index]) rest -= this.ownLengths[index++]
    let before = 0
    for (const [i, segment] of this.path.arrSegments.entries()) {
      const source = segment._sourceIdx ?? -1
      // An arc that was too tight has no counterpart: its neighbour begins there.
      if (source > index) return before
      if (source === index) {
        const point = this.own.arrSegments[index].getPointAtLength(rest)
        return before + segment.getOffsetsToPoint(point).fromStart
      }
      before += this.lengths[i]
    }
    return before
  }
}

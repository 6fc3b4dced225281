import { GeomArc } from '../../../utility/GeomArc'
import type { GeomSegment } from '../../../utility/GeomIntersect'
import { GeomLine } from '../../../utility/GeomLine'
import type { GeomPoint } from '../../../utility/GeomPoint'

/** Corners are rounded again until nothing short is left, at most this often. */
const MAX_PASSES = 15
/** Of the shorter segment at a corner, this part is given to the arc that rounds it. */
const FILLET = 0.33
/** Inches. At the closing joint of a loop shorter segments are merged. */
const SHORT_AT_CLOSING = 120
/** Inches. Shorter segments are merged with the next one, unless the whole path is short. */
const SHORTEST = 240
/** How far the lines across two segments are followed to find where they meet. */
const FAR = 1_000_000

/** Arcs instead of corners, and one arc instead of several short or nearly straight pieces. */
export function smoothSegments(segments: GeomSegment[], isClosed: boolean): GeomSegment[] {
  let result = segments
  for (let pass = 0; pass < MAX_PASSES; pass++) {
    const smoothing = new Smoothing(result)
    result = smoothing.run(isClosed)
    if (!smoothing.hasShort(result)) break
  }
  return result
}

class Smoothing {
  private readonly shortest: number
  /** Arcs that this pass made; they may be short. */
  private readonly made = new Set<GeomSegment>()

  constructor(private readonly segments: GeomSegment[]) {
    const length = segments.reduce((sum, segment) => sum + segment.getLength(), 0)
    this.shortest = Math.min(length / 10, SHORTEST)
  }

  hasShort(segments: GeomSegment[]): boolean {
    return segments.some((segment) => segment.getLength() < this.shortest && !this.made.has(segment))
  }

  run(isClosed: boolean): GeomSegment[] {
    const segments = this.segments.map((segment) => segment.clone())
    const first = isClosed && segments.length > 2 ? this.roundClosing(segments) : []
    return this.roundCorners(this.mergeAndRound(segments, first))
  }

  /** Treats the joint from the last segment to the first; returns the arc that rounds it, if any. */
  private roundClosing(segments: GeomSegment[]): GeomSegment[] {
    const last = segments[segments.length - 1]
    const first = segments[0]
    if (turnBetween(last, first) < 3) return []
    if (first.getLength() < SHORT_AT_CLOSING) {
      segments[0] = this.join(last, first)
      segments.pop()
      return []
    }
    if (last.getLength() < SHORT_AT_CLOSING) {
      segments[segments.length - 1] = this.join(last, first)
      segments.shift()
      return []
    }
    return this.fillet(last, first)
  }

  private mergeAndRound(segments: GeomSegment[], result: GeomSegment[]): GeomSegment[] {
    for (let i = 0; i < segments.length - 1; i++) {
      const [a, b] = [segments[i], segments[i + 1]]
      const turn = turnBetween(a, b)
      const bothLines = a.declaredClass === 'kavri.GeomLine' && b.declaredClass === 'kavri.GeomLine'
      if (a.getLength() < this.shortest || (turn > 1 && turn < 50 && bothLines))
        segments[i + 1] = this.join(a, b)
      else if (turn < 90) result.push(a)
      else result.push(a, ...this.fillet(a, b))
    }
    return [...result, ...segments.slice(-1)]
  }

  private roundCorners(segments: GeomSegment[]): GeomSegment[] {
    return segments.flatMap((a, i) => {
      const b = segments[i + 1]
      return b && turnBetween(a, b) >= 3 ? [a, ...this.fillet(a, b)] : [a]
    })
  }

  /** Shortens both segments and returns the arc between them; nothing where none fits. */
  private fillet(a: GeomSegment, b: GeomSegment): GeomSegment[] {
    const gap = FILLET * Math.min(a.getLength(), b.getLength())
    const from = a.getPointAtLength(a.getLength() - gap)
    const to = b.getPointAtLength(gap)
    const center = meetAcross(a, a.getLength() - gap, b, gap)
    if (!center) return []
    const sweepFlag = a.getOffsetsToPoint(center).normal > 0
    a.trim(0, gap)
    b.trim(gap, 0)
    return [this.makeArc(from, to, center, sweepFlag)]
  }

  /** One segment in place of two: an arc past the vertex between them, or a straight line. */
  private join(a: GeomSegment, b: GeomSegment): GeomSegment {
    const center = meetAcross(a, 0, b, b.getLength())
    if (!center) return new GeomLine(a.ptStart, b.ptStop)
    const arc = this.makeArc(a.ptStart, b.ptStop, center, a.getOffsetsToPoint(center).normal > 0)
    arc.setMidPoint(a.ptStop)
    return arc
  }

  private makeArc(ptStart: GeomPoint, ptStop: GeomPoint, center: GeomPoint, sweepFlag: boolean): GeomArc {
    const arc = new GeomArc({ ptStart, ptStop, r: center.distance(ptStop), largeArcFlag: false, sweepFlag })
    this.made.add(arc)
    return arc
  }
}

/** By how many degrees the path turns from one segment to the next. */
function turnBetween(a: GeomSegment, b: GeomSegment): number {
  const before = a.getAlignmentAtLength(a.getLength()).rotateDeg
  const turn = Math.abs(before - b.getAlignmentAtLength(0).rotateDeg)
  return Math.min(turn, 360 - turn)
}

/** Where the lines across two segments meet, each at a distance along its segment. */
function meetAcross(a: GeomSegment, alongA: number, b: GeomSegment, alongB: number): GeomPoint | undefined {
  return lineAcross(a, alongA).getPointInflateAndIntersect(lineAcross(b, alongB), FAR)
}

function lineAcross(segment: GeomSegment, along: number): GeomLine {
  return new GeomLine(segment.getPointAtLength(along), segment.getAlignmentAtLength(along, 1).ptAlign)
}

import type { GeomSegment } from './GeomIntersect'

/** How far apart boxes may lie when a crossing is looked for: arcs are allowed some rounding. */
const SLACK = 0.01

/** Whether box i of the one list and box j of the other touch. */
export function edgesMeet(a: Float64Array, i: number, b: Float64Array, j: number): boolean {
  const p = i * 4
  const q = j * 4
  return (
    a[p] - b[q + 2] <= SLACK &&
    b[q] - a[p + 2] <= SLACK &&
    a[p + 1] - b[q + 3] <= SLACK &&
    b[q + 1] - a[p + 3] <= SLACK
  )
}

/** Room for the boxes of two paths, used again for every pair. */
const rooms = [new Float64Array(400), new Float64Array(400)]

/** Left, bottom, right, top of each segment, and last of them all. */
export function edgesOf(segments: readonly GeomSegment[], room: 0 | 1): Float64Array {
  const last = segments.length * 4
  if (rooms[room].length < last + 4) rooms[room] = new Float64Array(2 * last)
  const edges = rooms[room]
  edges[last] = edges[last + 1] = Number.POSITIVE_INFINITY
  edges[last + 2] = edges[last + 3] = Number.NEGATIVE_INFINITY
  for (let i = 0; i < segments.length; i++) {
    const segment = segments[i]
    const at = i * 4
    if (segment.declaredClass === 'kavri.GeomArc') {
      const box = segment.getBoundingBox()
      edges[at] = box.left
      edges[at + 1] = box.bottom
      edges[at + 2] = box.right
      edges[at + 3] = box.top
    } else {
      const { ptStart: a, ptStop: b } = segment
      edges[at] = Math.min(a.x, b.x)
      edges[at + 1] = Math.min(a.y, b.y)
      edges[at + 2] = Math.max(a.x, b.x)
      edges[at + 3] = Math.max(a.y, b.y)
    }
    edges[last] = Math.min(edges[last], edges[at])
    edges[last + 1] = Math.min(edges[last + 1], edges[at + 1])
    edges[last + 2] = Math.max(edges[last + 2], edges[at + 2])
    edges[last + 3] = Math.max(edges[last + 3], edges[at + 3])
  }
  return edges
}

import { agentName, Color, type TerminatorStyle, terminatorStyle } from '../../../tenum'
import { GeomPoint, type PointLike } from '../../../utility/GeomPoint'
import { createSvgElement } from '../../../utility/UtilitySvg'
import { writeAttributes } from '../../elements'
import { createSegment } from '../line/create'

/** An arrowhead one wide that points along +x, with its tip at the origin. */
interface Head {
  outline: (readonly [x: number, y: number])[]
  /** From the tip back to where the line of the arrow ends. */
  length: number
  hasCrossLine?: boolean
}

/** Files may name a style that isn't here: it draws nothing. */
const HEADS = new Map<string | undefined, Head>([
  [terminatorStyle.arrowSimple, { outline: triangle(1.5), length: 1.5 }],
  [terminatorStyle.arrowTriangleLine, { outline: triangle(0.5), length: 0.5, hasCrossLine: true }],
  [terminatorStyle.arrowFancy, { outline: triangle(1.5, 1), length: 1 }],
])

/** With a notch, the middle of the base lies nearer to the tip. */
function triangle(depth: number, notch?: number): Head['outline'] {
  const base = notch ? [[-notch, 0] as const] : []
  return [[0, 0], [-depth, 0.5], ...base, [-depth, -0.5], [0, 0]]
}

/** The widest arrowhead that fits on a line of that length. */
export function getMaximumWidth(length: number, style: TerminatorStyle | undefined): number {
  const head = HEADS.get(style)
  return head ? length / Math.max(...head.outline.map(([x]) => -x)) : 0
}

export interface TerminatorOptions {
  tip: PointLike
  /** Radians: the way to the tip from as far behind it as the arrowhead is long. */
  angleAt(length: number): number
  width: number
  style: TerminatorStyle | undefined
  lineWidth: number
  color?: string | null
  role?: string
}

/** A new arrowhead, and how far it reaches back along its line. */
export function createTerminator(options: TerminatorOptions): { terminator: SVGGElement; length: number } {
  const { style, width, lineWidth, color, role } = options
  const terminator = createSvgElement('g', role, agentName.terminator)
  const paint = color ?? Color.black
  writeAttributes(terminator, { stroke: paint, fill: paint, 'stroke-dasharray': 'none' })
  const head = HEADS.get(style)
  if (!head) return { terminator, length: 0 }

  const length = head.length * width
  const angle = options.angleAt(length)
  const place = ([x, y]: readonly [number, number]) => {
    const point = new GeomPoint(x * width, y * width)
    point.rotateRad(angle)
    point.offset(options.tip.x, options.tip.y)
    return point
  }
  const outline = createSvgElement('path')
  const d = `M${head.outline.map((point) => place(point).toString(true)).join(' L')}`
  writeAttributes(outline, { 'stroke-width': 0, d })
  terminator.append(outline)
  if (head.hasCrossLine) {
    const cross = createSegment(place([0, 0.5]), place([0, -0.5]))
    writeAttributes(cross, { 'stroke-width': lineWidth / 3 })
    terminator.append(cross)
  }
  return { terminator, length }
}

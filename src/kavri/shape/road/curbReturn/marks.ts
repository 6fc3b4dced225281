/*
 * Builds the SVG that is laid over a curb return: a cross at the apex, the curb line with its
 * chord, dimension lines for the two setbacks, and orange lines for debugging. Lengths held in
 * pixels are multiplied by the user units per pixel, so they look the same at any zoom, while the
 * separate apex marker is sized in inches and grows with the drawing. The finished elements are
 * handed back or appended to a given group.
 */
import type { Corner } from '../../../streets/curbReturn/corner'
import { getStripeNormalSegments } from '../../../streets/curbReturn/curve'
import { Color, NoColor, role, svgAttr } from '../../../tenum'
import { GeomLine } from '../../../utility/GeomLine'
import type { GeomPoint, PointLike } from '../../../utility/GeomPoint'
import { GeomRect } from '../../../utility/GeomRect'
import { isCounterClockwise } from '../../../utility/UtilityMath'
import { createSvgElement } from '../../../utility/UtilitySvg'
import { agentOf } from '../../agents'
import { Axial } from '../../basic/axial'
import { createAxialShape } from '../../basic/axial/create'
import { writeAttributes } from '../../elements'
import { kavri } from '../../engine'

/** Pixels. */
const SHORTEST_DIMENSION = 25
/**
 * Pixels between a setback and its dimension line; converted to user units when the line is
 * offset.
 */
const DIMENSION_ASIDE = 18
/**
 * Pixels from the apex to the tip of an arm of the cross, unlike MARKER.reach, which is not
 * converted.
 */
const CROSS_REACH = 5
/** Inches. */
const MARKER = { reach: 4.8, strokeWidth: 0.667 }

/** Where the borders cross, for users who ask for it. */
export function createApexMarker(apex: PointLike): SVGElement {
  const marker = createSvgElement('path', role.apex)
  const d = crossAt(apex, MARKER.reach)
  writeAttributes(marker, { d, stroke: Color.dodgerBlue, [svgAttr.strokeWidth]: MARKER.strokeWidth })
  return marker
}

/**
 * The bisectors of a square cross in its centre, so the square is laid evenly around the point:
 * (10, 10) with a reach of 5 gives one from (5, 5), 10 wide and high.
 */
function crossAt({ x, y }: PointLike, reach: number): string {
  const box = { x: x - reach, y: y - reach, width: 2 * reach, height: 2 * reach }
  return new GeomRect(box).getBisectorsSvgPathData().trim()
}

/** The curb line and its chord; beside them how long the setbacks are, where there is room for it. */
export function createMarks(curve: string, apex: GeomPoint, start: GeomPoint, stop: GeomPoint): SVGElement {
  const marks = createSvgElement('g')
  addPath(marks, curve)
  addPath(marks, `M${start} L${stop}`)
  // Both dimensions run outward from the apex, so they need opposite flags to lie on matching
  // sides of the corner; with equal flags one would fall inside the angle and the other outside.
  const isLeft = isCounterClockwise(apex, start, stop)
  const toStart = createDimension(apex, start, !isLeft)
  if (!toStart) return marks
  const toStop = createDimension(apex, stop, isLeft)
  marks.append(...(toStop ? [toStart, toStop] : [toStart]))
  const reach = CROSS_REACH * kavri.diagramManager.getUserUnitsPerPixel()
  addPath(marks, crossAt(apex, reach), { stroke: Color.dodgerBlue, 'stroke-dasharray': 'none' })
  return marks
}

/** For developers: the lines on which the centre of an arc is looked for. */
export function appendDebugAids(marks: SVGElement, corner: Corner): void {
  for (const normal of getStripeNormalSegments(corner))
    addPath(marks, normal.getSvgPathData(), { stroke: Color.orange })
}

function addPath(marks: SVGElement, d: string, attributes = {}): void {
  const path = createSvgElement('path')
  // The attributes are spread last, so a caller can replace the defaults.
  writeAttributes(path, { d, fill: NoColor, ...attributes })
  marks.append(path)
}

function createDimension(apex: GeomPoint, setback: GeomPoint, toLeft: boolean): SVGElement | undefined {
  const pixel = kavri.diagramManager.getUserUnitsPerPixel()
  // At 2 user units per pixel, a setback of 50 or less gets no dimension.
  if (apex.distance(setback) <= SHORTEST_DIMENSION * pixel) return undefined
  const line = new GeomLine(apex, setback)
  line.offsetNormal((toLeft ? DIMENSION_ASIDE : -DIMENSION_ASIDE) * pixel)
  const dimension = createAxialShape('line', line.ptStart, line.ptStop)
  agentOf(dimension, Axial).configureShapeDimensionLine(toLeft ? 1 : 4)
  return dimension
}

import { agentName, cursor, customColor, HandleBehavior, svgAttr } from '../../tenum'
import type { GeomAlignRect } from '../../utility/GeomAlignRect'
import type { PointLike } from '../../utility/GeomPoint'
import { getHandleRadius } from '../../utility/Utility'
import { createSvgElement } from '../../utility/UtilitySvg'
import { kavri } from '../engine'
import type { DragHandleFields } from './fields'

type Attributes = Record<string, string | number>
type Glyph = (at: PointLike, handle: DragHandleFields) => SVGElement | undefined

const CROSSHAIR = { cursor: 'crosshair' }
/** Fully see-through, but still met by the pointer. */
const HIT_AREA = { fill: 'transparent', 'stroke-opacity': 0, 'stroke-width': 0 }

const GLYPHS = new Map<number | undefined, Glyph>([
  [HandleBehavior.rotate, circle],
  [HandleBehavior.arcCurve, diamond],
  [HandleBehavior.offset, diamond],
  [HandleBehavior.borderWidthPos, diamond],
  [HandleBehavior.borderWidthNeg, diamond],
  [HandleBehavior.segmentStretchStart, diamond],
  [HandleBehavior.segmentStretchStop, diamond],
  [HandleBehavior.offsetArcPathStart, diamond],
  [HandleBehavior.offsetArcPathStop, diamond],
  [HandleBehavior.offsetArcPathTransition, diamond],
  [HandleBehavior.offsetArcTransitionRadius, diamond],
  [HandleBehavior.shapeDrag, outline],
  [HandleBehavior.streetName, outline],
  [HandleBehavior.patternBreak, bars],
  [HandleBehavior.cropProportional, cropCorner],
  [HandleBehavior.cropNonProportional, cropEdge],
  [HandleBehavior.stripeSetback, triangle],
])

/** The picture of a handle at the point, all in device pixels. */
export function drawGlyph(at: PointLike, handle: DragHandleFields): SVGElement | undefined {
  const glyph = (GLYPHS.get(handle.behavior) ?? square)(at, handle)
  if (glyph && handle.rotationDeg !== undefined) {
    const degrees = Math.sign(handle.rotationDeg) * Math.round(Math.abs(handle.rotationDeg))
    glyph.setAttribute(svgAttr.transform, `rotate(${degrees},${at.x},${at.y})`)
  }
  return glyph
}

/** The area around the handle that the pointer may miss it by. */
export function drawTouchCircle(at: PointLike, r: number): SVGElement {
  return make('circle', { cx: at.x, cy: at.y, r, ...HIT_AREA })
}

function make(tag: 'g' | 'rect' | 'circle' | 'path', attributes: Attributes, agent?: string): SVGElement {
  const element = createSvgElement(tag, null, agent)
  for (const [name, value] of Object.entries(attributes)) element.setAttribute(name, String(value))
  return element
}

function polygon(points: [x: number, y: number][]): string {
  return `M${points.map(([x, y]) => `${x},${y}`).join('L')}`
}

function square({ x, y }: PointLike): SVGElement {
  const r = getHandleRadius()
  return make('rect', { x: x - r, y: y - r, width: 2 * r, height: 2 * r, ...CROSSHAIR })
}

function circle({ x, y }: PointLike): SVGElement {
  const glyph = make('circle', { cx: x, cy: y, r: getHandleRadius() })
  glyph.style.cursor = `${cursor.rotate} 12 12, crosshair`
  return glyph
}

function diamond({ x, y }: PointLike): SVGElement {
  const w = 1.7 * getHandleRadius()
  const h = 0.7 * w
  const d = polygon([
    [x, y - h],
    [x - w, y],
    [x, y + h],
    [x + w, y],
    [x, y - h],
  ])
  const colors = { stroke: customColor.curveHandleStroke, fill: customColor.curveHandleFill }
  return make('path', { d, ...colors, ...CROSSHAIR }, agentName.polyArc)
}

function triangle({ x, y }: PointLike): SVGElement {
  const s = 1.2 * getHandleRadius()
  const d = polygon([
    [x - s, y - s],
    [x - s, y + s],
    [x + s, y],
    [x - s, y - s],
  ])
  return make('path', { d, ...CROSSHAIR }, agentName.polyArc)
}

function bars({ x, y }: PointLike): SVGElement {
  const a = 0.75 * getHandleRadius()
  const b = 2 * getHandleRadius()
  const glyph = make('g', CROSSHAIR)
  const d = `M${x - a},${y - b}L${x - a},${y + b}M${x + a},${y - b}L${x + a},${y + b}`
  glyph.append(
    make('rect', { x: x - a, y: y - b, width: 2 * a, height: 2 * b, ...HIT_AREA }),
    make('path', { d, stroke: customColor.doubleBarHandle, 'stroke-width': 3 }),
  )
  return glyph
}

/** Two arms that point into the picture. */
function cropCorner({ x, y }: PointLike, { idHandle = '' }: DragHandleFields): SVGElement {
  const length = 5 * getHandleRadius()
  const dx = /r[tb]$/.test(idHandle) ? -length : length
  const dy = /[lr]b$/.test(idHandle) ? -length : length
  return cropGlyph(`M${x},${y}L${x + dx},${y}M${x},${y}L${x},${y + dy}`, 6)
}

function cropEdge({ x, y }: PointLike, { idHandle = '' }: DragHandleFields): SVGElement {
  const half = 2.5 * getHandleRadius()
  const dx = /m[tb]$/.test(idHandle) ? half : 0
  const dy = /m[lr]$/.test(idHandle) ? half : 0
  return cropGlyph(`M${x - dx},${y - dy}L${x + dx},${y + dy}`, 7)
}

/** Dark on a light border, to be seen on any picture. */
function cropGlyph(d: string, width: number): SVGElement {
  const glyph = make('g', CROSSHAIR)
  const line = { d, 'stroke-linecap': 'round' }
  glyph.append(
    make('path', { ...line, stroke: 'yellow', 'stroke-width': width }),
    make('path', { ...line, stroke: '#222', 'stroke-width': width - 1 }),
  )
  return glyph
}

function outline(_at: PointLike, { largeHandleAlign }: DragHandleFields): SVGElement | undefined {
  const corners = largeHandleAlign && outlineCorners(largeHandleAlign)
  return corners && make('path', { d: `M${corners.join('L')}Z`, cursor: 'move', ...HIT_AREA })
}

export function outlineCorners(align: GeomAlignRect) {
  return align.getPolygonVertices().map((vertex) => kavri.diagramManager.userPtToDevicePt(vertex))
}

/*
 * Builds the visible group of a crosswalk from a band, a style and colours, without reading or
 * changing the shape. The background goes in first and the painted parts over it, all in level
 * coordinates, and one rotation on the group brings them into the direction of the street. Slanted
 * backgrounds and dashed stripes each bring a clip path along, which they refer to by its id.
 */
import type { Band } from '../../../streets/crosswalk/band'
import {
  type Box,
  background,
  type CrosswalkStyle,
  type Painted,
  paint,
  slantOf,
} from '../../../streets/crosswalk/paint'
import { role, strokePattern, svgAttr } from '../../../tenum'
import type { GeomPoint } from '../../../utility/GeomPoint'
import {
  createSvgElement,
  getStrokePattern,
  setSelfHashId,
  setShapeStrokeNone,
} from '../../../utility/UtilitySvg'
import { writeAttributes } from '../../elements'

const DASH_MASK = 'crosswalk-dash-mask'

export interface StripeColors {
  stripes: string
  /** 0 to 1, of what lies under the stripes. */
  backgroundOpacity: string | null
}

/** What is seen of a crosswalk. All of it is drawn level and then turned. */
export function createStripes(band: Band, style: CrosswalkStyle, colors: StripeColors): SVGGElement {
  const group = createSvgElement('g', role.crosswalkStripes)
  // Set on the group, so the parts themselves need no angle.
  writeAttributes(group, { [svgAttr.transform]: turnOf(band) })
  group.append(
    ...createBackground(band, style, colors.backgroundOpacity),
    ...paint(band, style).flatMap((part) => createPart(part, colors.stripes)),
  )
  return group
}

/** First a rectangle: readers take the transparency from it. */
export function createBackground(band: Band, style: CrosswalkStyle, opacity: string | null): SVGElement[] {
  const under = createRect(background(band, style.outsideWidth))
  setShapeStrokeNone(under)
  // Without a slant all four are undefined, so the rectangle gets neither matrix nor mask.
  const { stretch, lean, shift, outline } = slantOf(band, style) ?? {}
  const mask = outline && createMask(outline)
  // The matrix keeps y and moves x to stretch * x + lean * y + shift. With stretch 1, lean 0.5 and
  // shift -5 the point 40,20 goes to 45,20.
  writeAttributes(under, {
    [svgAttr.transform]: stretch && `matrix(${stretch},0,${lean},1,${shift},0)`,
    [svgAttr.clipPath]: mask && `url(#${mask.id})`,
    [svgAttr.fillOpacity]: opacity,
  })
  return mask ? [under, mask] : [under]
}

function turnOf({ line }: Band): string | undefined {
  const degrees = line.getAlignmentAtLength(0).rotateDeg
  const { x, y } = line.getMidPoint()
  // A level band gets no transform. Otherwise it turns about the middle of its line, as in
  // rotate(30.00,100,50).
  return degrees === 0 ? undefined : `rotate(${degrees.toFixed(2)},${x},${y})`
}

function createRect(box: Box): SVGElement {
  const rect = createSvgElement('rect')
  // The fields of the box become attributes under their own names, so each must be a valid one for
  // a rectangle.
  writeAttributes(rect, { ...box })
  return rect
}

function createArea(points: readonly GeomPoint[]): SVGElement {
  const path = createSvgElement('path')
  // Gives for instance M0,0 L10,0 L10,5. The path stays open, which is enough for a fill, and lets
  // two points serve as a plain line for the dashes.
  path.setAttribute(svgAttr.d, `M${points.map(({ x, y }) => `${x},${y}`).join(' L')}`)
  return path
}

function createPart(part: Painted, color: string): SVGElement[] {
  if (part.kind === 'dashes') return createDashes(part, color)
  // The kind is split off so that it isn't written as an attribute of the rectangle.
  const { kind, ...shape } = part
  const element = 'points' in shape ? createArea(shape.points) : createRect(shape)
  element.setAttribute(svgAttr.fill, color)
  setShapeStrokeNone(element)
  return [element]
}

/** The mask cuts the outermost dashes along the borders of the street. */
function createDashes({ outline, line, width }: Painted & { kind: 'dashes' }, color: string): SVGElement[] {
  const mask = createMask(outline)
  const dashes = createArea([line.ptStart, line.ptStop])
  // The dash pattern is made for this width, so both must come from the same value. Square caps
  // add half the width at both ends of a dash, 6 for a width of 12.
  writeAttributes(dashes, {
    [svgAttr.strokeWidth]: width,
    [svgAttr.strokeLineCap]: 'square',
    [svgAttr.clipPath]: `url(#${mask.id})`,
    [svgAttr.stroke]: color,
    [svgAttr.strokeDashArray]: getStrokePattern(strokePattern.dots, width),
  })
  return [mask, dashes]
}

function createMask(outline: readonly GeomPoint[]): SVGElement {
  const mask = createSvgElement('clipPath')
  const shape = createArea(outline)
  setShapeStrokeNone(shape)
  mask.append(shape)
  // Called once the outline is inside. Callers read the id straight afterwards for their url.
  setSelfHashId(DASH_MASK, mask)
  return mask
}

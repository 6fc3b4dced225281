/*
 * Lays the visible drawing of a symbol along its axis and measures it afterwards. conformToAxis
 * throws out what an earlier run made, then lets each wrapper of the hidden template append its
 * part: a parallel line, one path that holds the copies of figures, or a group of whole shapes.
 * What the wrappers report back decides the rest: a fill between paired edges, or else transparent
 * lines that take the hits, put below the laid parts. boxOfPart tells the parts apart by the roles
 * given here and shares a map of boxes with addFigures.
 */
import {
  boxOfPath,
  type Figure,
  fillBetween,
  layFigures,
  placeShapes,
  repeats,
} from '../../../symbols/linear'
import { agentName, CSS, kvrAttr, role, svgAttr, TransparentColor } from '../../../tenum'
import type { GeomPolyArc } from '../../../utility/GeomPolyArc'
import type { GeomRect } from '../../../utility/GeomRect'
import { Matrix } from '../../../utility/Matrix'
import { parsePath, readPath } from '../../../utility/pathData'
import { parseBoolean } from '../../../utility/Utility'
import { createSvgElement } from '../../../utility/UtilitySvg'
import { agentClassName, agentOf, childAgents, shapesIn } from '../../agents'
import { writeAttributes } from '../../elements'
import { PathCore } from '../../pathCore'
import type { ShapeAgent } from '../../types'
import { isBent, repetitionOf, SOURCE, wrapperRole, wrappersIn } from './template'

// Makes what is seen of a linear symbol from its template and its axis.

const KEPT: unknown[] = [SOURCE, role.core, role.text]
const REPEAT = 'repeat'
const STROKE = ['stroke', 'stroke-width', 'stroke-opacity']

/** Parts are replaced, never changed. */
const boxesOfCopies = new WeakMap<Element, GeomRect>()

export interface Band {
  /** How far the drawing reaches to the left of the axis, and to the right. */
  extentPos: number
  /**
   * Both extents are distances from the axis, not signed positions: with 6 and 2 the drawing spans
   * 8, from 6 on the left to 2 on the right.
   */
  extentNeg: number
  /** The axis is a line of the drawing, not the place where it is hit. */
  drawAxis: boolean
}

/** What one wrapper has added. */
interface Laid {
  /**
   * Summed over the wrappers; a sum of 0 means that nothing was laid, and the axis then doesn't
   * get its transparent stroke.
   */
  count: number
  /** Its path data, and the side of the axis on which it lies. */
  edge?: readonly [pathData: string, side: number]
}

/**
 * Can be run again at will: the parts of the last run go first, so an unchanged axis and template
 * give the same children in the same order. Without a source nothing is laid, and the hit lines go
 * right after the axis.
 */
export function conformToAxis(
  shape: SVGElement,
  axis: PathCore,
  source: SVGElement | undefined,
  band: Band,
): void {
  for (const part of shapesIn(shape)) if (!KEPT.includes(part.getAttribute(kvrAttr.role))) part.remove()
  source?.setAttribute(svgAttr.display, 'none')
  const path = axis.getGeomPolyArc()
  const edges = { left: [] as string[], right: [] as string[] }
  let total = 0
  for (const wrapper of wrappersIn(source)) {
    const { count, edge } = lay(shape, wrapper, axis, path)
    total += count
    // An edge at offset 0 lies on neither side and is left out, so offsets 0 and -2 give no fill.
    if (edge?.[1] && parseBoolean(wrapper.getMetadata('fillBoundary')))
      edges[edge[1] > 0 ? 'left' : 'right'].push(edge[0])
  }
  if (!band.drawAxis) axis.setStrokeColor(total ? TransparentColor : undefined)
  // Edges must pair up: 6 with -2 is filled, while 6 and 3 against -2 is not and gets hit lines
  // instead.
  const isFilled = edges.left.length > 0 && edges.left.length === edges.right.length
  // Placed straight after the template, thus before the parts that lay has appended, so that these
  // are painted on top.
  const below = isFilled ? createFill(fillBetween(edges.left, edges.right)) : createHitLines(axis, path, band)
  ;(source ?? axis.node).after(...below)
}

function lay(shape: SVGElement, wrapper: ShapeAgent, axis: PathCore, path: GeomPolyArc): Laid {
  if (wrapper.getRole() === wrapperRole.shadow) return addShadow(shape, wrapper, axis, path)
  return (wrapper.getRole() === wrapperRole.figures ? addFigures : addShapes)(shape, wrapper, path)
}

/**
 * The offset is applied to a clone, because the same path goes on to the other wrappers and to the
 * hit lines.
 */
function createLineBeside(path: GeomPolyArc, offset: number, line: SVGElement): SVGElement {
  const beside = path.clone()
  beside.offsetNormal(offset)
  if (!line.hasAttribute(svgAttr.fill)) line.setAttribute(svgAttr.fill, 'none')
  if (line.localName === 'path') line.setAttribute(svgAttr.d, beside.getSvgPathData())
  else agentOf(line, PathCore).setPath(beside.arrSegments)
  return line
}

function addShadow(shape: SVGElement, wrapper: ShapeAgent, axis: PathCore, path: GeomPolyArc): Laid {
  const [model] = childAgents(wrapper.node)
  if (!model) return { count: 0 }
  // The template's own line is cloned only if it is of the axis's class and the axis is no group.
  // Otherwise a plain polyArc path is made, which can hold whatever segments the axis has.
  const isLikeAxis = agentClassName(model.node) === agentClassName(axis.node) && axis.node.localName !== 'g'
  const line = isLikeAxis ? model.clone() : createSvgElement('path', 'shadow', agentName.polyArc)
  for (const name of [...STROKE, 'stroke-dasharray']) model.copyAttributeTo(line, name)
  // A role in KEPT would save the line from the clearing at the start of conformToAxis, and one
  // more line would pile up at every run.
  if (KEPT.includes(line.getAttribute(kvrAttr.role))) line.setAttribute(kvrAttr.role, 'shadow')
  const { normalOffset } = repetitionOf(wrapper)
  shape.append(createLineBeside(path, normalOffset, line))
  return { count: 1, edge: [agentOf(line, PathCore).getSvgPathData(), normalOffset] }
}

/**
 * A figure that has no path counts as an empty one, so the other figures of its wrapper are still
 * laid.
 */
function readFigure(figure: ShapeAgent): Figure {
  if ('getSvgPathData' in figure)
    return { path: readPath((figure as PathCore).getSvgPathData()), isBent: isBent(figure.node) }
  console.log('Linear symbol shape had no getSvgPathData function')
  return { path: [], isBent: false }
}

/** One path in one style, however many copies it holds: a later figure's look prevails. */
function addFigures(shape: SVGElement, wrapper: ShapeAgent, path: GeomPolyArc): Laid {
  const figures = childAgents(wrapper.node)
  const rule = repetitionOf(wrapper)
  const { pathData, box, count, side } = layFigures(path, figures.map(readFigure), rule)
  const copies = createSvgElement('path', REPEAT)
  boxesOfCopies.set(copies, box)
  writeAttributes(copies, { d: pathData, 'fill-rule': 'nonzero' })
  for (const figure of figures) {
    // Repeated bent figures give only their stroke, and the fill is set to none; any other figure
    // hands on its fill and dashes too.
    const bends = repeats(rule) && isBent(figure.node)
    for (const name of bends ? STROKE : [...STROKE, 'fill', 'stroke-dasharray'])
      figure.copyAttributeTo(copies, name)
    if (bends) copies.setAttribute(svgAttr.fill, 'none')
  }
  shape.append(copies)
  return { count, edge: [pathData, side] }
}

function addShapes(shape: SVGElement, wrapper: ShapeAgent, path: GeomPolyArc): Laid {
  const group = createSvgElement('g', 'msw')
  const models = childAgents(wrapper.node).map((model) => model.clone())
  // The template is hidden, and has no boxes.
  shape.append(group)
  // The clones stand in the shown group only to be measured: their centres are what placeShapes
  // lines up. The group is emptied before the copies go in, or the models would be seen as well.
  group.append(...models)
  const centers = models.map((model) => agentOf(model).getBoundingBox()?.Center() ?? { x: 0, y: 0 })
  const places = placeShapes(path, centers, repetitionOf(wrapper))
  group.replaceChildren()
  for (const { index, matrix } of places) {
    const copy = createSvgElement('g')
    copy.setAttribute(svgAttr.transform, matrix.toString())
    // Cloned once more, since several places can name the same model and a node has only one
    // parent.
    copy.append(models[index].cloneNode(true))
    group.append(copy)
  }
  // No edge is returned, so whole shapes never bound a fill.
  return { count: places.length }
}

function createFill(d: string | undefined): SVGElement[] {
  if (!d) return []
  const fill = createSvgElement('path', role.interior)
  writeAttributes(fill, { d, stroke: TransparentColor })
  return [fill]
}

/** Unseen: one as wide as the drawing, and one that stays wide enough on the screen at any zoom. */
function createHitLines(
  axis: PathCore,
  path: GeomPolyArc,
  { extentPos, extentNeg, drawAxis }: Band,
): SVGElement[] {
  const create = (look: Record<string, string | number>) => {
    const line = createSvgElement('path', role.selectable, agentName.polyArc)
    writeAttributes(line, { ...look, 'stroke-linecap': 'butt', stroke: TransparentColor })
    // Shifts the line to the middle of the drawing: extents 6 and 2 give an offset of 2 and a
    // width of 8, which covers 6 down to -2.
    return createLineBeside(path, (extentPos - extentNeg) / 2, line)
  }
  const thin = create({ class: CSS.selectionLineClass })
  const wide = { 'stroke-width': extentPos + extentNeg }
  // With equal extents the middle of the band is the axis itself, so the axis takes the width and
  // no second line is needed. An axis that is drawn must keep its own width.
  if (drawAxis || extentPos !== extentNeg) return [create(wide), thin]
  writeAttributes(axis.node, { ...wide, 'stroke-linecap': 'butt' })
  return [thin]
}

/** The box that a child adds to its symbol; for copies of figures, without asking the page. */
export function boxOfPart(part: SVGElement): GeomRect | undefined {
  const name = part.getAttribute(kvrAttr.role)
  if (name === SOURCE || name === role.interior) return undefined
  // A group that holds no copies has nothing to measure.
  if (name === 'msw' && !shapesIn(part).length) return undefined
  if (name !== REPEAT) return agentOf(part).getBoundingBox()
  const d = part.getAttribute(svgAttr.d)
  if (!d) return undefined
  // Copies that addFigures didn't make in this session of the page have no stored box; theirs is
  // worked out from the path data once and then kept.
  const box = boxesOfCopies.get(part) ?? boxOfPath(parsePath(d))
  boxesOfCopies.set(part, box)
  return box.getTransformedBoundingBox(Matrix.parse(part.getAttribute(svgAttr.transform)))
}

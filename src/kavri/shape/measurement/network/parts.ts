/*
 * Draws the pieces that the network is put together from: crosses, labels, the shade beside a pair
 * of points, dimension lines and the drop area. The place functions write to elements that exist,
 * while the create functions build new ones. Sizes come from the caller's conversion or from the
 * current zoom, so they hold until the zoom changes and the caller draws again.
 */
import { Color, CSS, id, kvrAttr, role, Topic } from '../../../tenum'
import { publish } from '../../../topic'
import { GeomLine } from '../../../utility/GeomLine'
import type { GeomPoint, PointLike } from '../../../utility/GeomPoint'
import { ParentChildTarget } from '../../../utility/ParentChildTarget'
import { toFixed } from '../../../utility/UtilityMath'
import { createSvgElement, setShapeStrokeNone } from '../../../utility/UtilitySvg'
import { constructDimensionLineGroup, measuredLine } from '../../dimensionLines'
import { writeAttributes } from '../../elements'
import { kavri } from '../../engine'
import { movedBy } from '../../movedBy'
import type { PointsToUnits } from '../../ShapeBase'

export function placeCrosshair(path: Element, point: GeomPoint, reach: number): void {
  // Both strokes are twice the reach long. Around (10, 20) with a reach of 3 they run from (10,
  // 23) to (10, 17) and from (7, 20) to (13, 20).
  const at = (dx: number, dy: number) => movedBy(point, dx * reach, dy * reach)
  writeAttributes(path, { d: `M${at(0, 1)} L${at(0, -1)} M${at(-1, 0)} L${at(1, 0)} Z` })
}

/**
 * The flip sets letters upright on a canvas whose y runs upwards. It mirrors the position too,
 * which placeLabel makes up for by negating y.
 */
export function createLabel(partRole?: string): SVGTextElement {
  const label = createSvgElement('text', partRole)
  writeAttributes(label, {
    fill: Color.black,
    stroke: Color.black,
    transform: 'scale(1, -1)',
    direction: 'ltr',
  })
  setShapeStrokeNone(label)
  return label
}

export function placeLabel(label: Element, text: string, { x, y }: PointLike): void {
  // A label at y 50 gets the attribute -50, which the flip of createLabel turns back into 50.
  writeAttributes(label, { x: toFixed(x), y: toFixed(-y) })
  if (label.textContent !== text) label.textContent = text
}

/** A cross and its label for each point; the elements that are there are used again. */
export function drawMeasuredPoints(
  group: SVGElement,
  points: readonly { text: string; point: GeomPoint }[],
  toUserUnits: PointsToUnits,
): void {
  // A copy, because the children of a group are a live collection that would shift while elements
  // are removed.
  const known = Array.from(group.children)
  const add = () => {
    const label = createLabel()
    label.setAttribute('text-anchor', 'start')
    const made = group.appendChild(createSvgElement('g'))
    made.append(createSvgElement('path'), label)
    return made
  }
  // Reuse goes by place, not by point: of five elements for three points, the first three stay and
  // two are removed. An element without exactly two children is replaced, as the loop below needs
  // a path and a label.
  const whole = known.filter((element) => element.childElementCount === 2).slice(0, points.length)
  const kept = new Set(whole)
  for (const element of known) if (!kept.has(element)) element.remove()
  points.forEach(({ text, point }, index) => {
    const [crosshair, label] = (whole[index] ?? add()).children
    placeCrosshair(crosshair, point, toUserUnits(3))
    placeLabel(label, text, movedBy(point, toUserUnits(6), toUserUnits(1.5)))
  })
}

/** Covers all that is visible to the right of the way from the one point to the other. */
export function createShade(from: GeomPoint, to: GeomPoint): SVGElement | undefined {
  const visible = kavri.diagramManager.getConstrainedVisibleCanvasRect()
  const diagonal = Math.hypot(visible.Width(), visible.Height())
  const length = from.distance(to)
  // Without a length there is no direction and the division below would fail; without a visible
  // area there is nothing to cover.
  if (!diagonal || !length) return undefined
  // The direction, stretched to the diagonal of the visible area. From (100, 50) to (220, 50) with
  // a diagonal of 500 it is (500, 0), the strip runs from x -900 to 1220, and its far side lies at
  // y -450. With y upwards, (uy, -ux) points to the right of the way.
  const [ux, uy] = [(to.x - from.x) / length, (to.y - from.y) / length].map((part) => part * diagonal)
  const [start, stop] = [movedBy(from, -2 * ux, -2 * uy), movedBy(to, 2 * ux, 2 * uy)]
  const corners = [start, stop, movedBy(stop, uy, -ux), movedBy(start, uy, -ux)]
  const shade = createSvgElement('path')
  writeAttributes(shade, {
    id: id.measurementLayerShadeShape,
    d: `M ${corners.map(({ x, y }) => `${toFixed(x)} ${toFixed(y)}`).join(' L ')} Z`,
    fill: 'rgb(0,255,0)',
    stroke: 'rgb(0,255,0)',
    'stroke-opacity': '.5',
    'fill-opacity': 0.15,
    'clip-path': `url(#${id.measurementLayerClipPath})`,
  })
  return shade
}

/** From one reference point to each of the others; they keep clear of the circles. */
export function createDimensionLines(from: GeomPoint, others: readonly GeomPoint[]): SVGElement | undefined {
  const pixel = kavri.diagramManager.getUserUnitsPerPixel()
  const gap = 8 * pixel
  // Others may include the point itself, which its distance of 0 removes. With half a unit per
  // pixel the gap is 4: points up to 8 away get no line, and a line of 100 is drawn from 4 to 96.
  const lines = others
    .filter((to) => from.distance(to) > 2 * gap)
    .map((to) => {
      const line = new GeomLine(from, to)
      const [ptStart, ptStop] = [gap, line.getLength() - gap].map((along) => line.getPointAtLength(along))
      // The shortened ends come after the spread, so they win over any that measuredLine gives.
      return { ...measuredLine(from, to), ptStart, ptStop }
    })
  return constructDimensionLineGroup(9 * pixel, lines, [from])
}

/** An area that takes reference points, and symbols, while they are dragged out of the library. */
export function createDropTarget(accept: readonly string[]): SVGElement {
  const group = createSvgElement('g', role.measurementLayerDropTarget)
  writeAttributes(group, {
    id: id.measurementLayerDropTarget,
    class: CSS.dropTargetClass,
    [kvrAttr.serialize]: 'false',
  })
  // A transparent fill still catches the pointer, which a fill of none wouldn't. The rectangle
  // gets its size from updateDropTarget.
  writeAttributes(group.appendChild(createSvgElement('rect', role.core)), {
    fill: 'transparent',
    stroke: 'none',
  })
  const target = new ParentChildTarget(group, { accept })
  target.onDraggingOver = () => publish(Topic.activateDragDrop)
  target.onDraggingOut = () => publish(Topic.activateReady)
  target.onDrop = (source, nodes, copy) => publish(Topic.onDropCommand, source, nodes, copy)
  return group
}

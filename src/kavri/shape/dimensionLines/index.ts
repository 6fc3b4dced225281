import { Color, customColor } from '../../tenum'
import { GeomLine } from '../../utility/GeomLine'
import { GeomPoint, type LineLike, type PointLike } from '../../utility/GeomPoint'
import { GeomRect } from '../../utility/GeomRect'
import { Matrix } from '../../utility/Matrix'
import { convertFromStandardUnits, format } from '../../utility/Measurement'
import { getHandleRadius } from '../../utility/Utility'
import { normalizeAngleDeg, toDegrees, toFixed } from '../../utility/UtilityMath'
import { createSvgElement } from '../../utility/UtilitySvg'
import { getComputedTextLength } from '../../utility/UtilityText/measure'
import { writeAttributes } from '../elements'
import { kavri } from '../engine'
import { applyPinned, type TransformValues } from '../mixins/pinnedTransform'
import { createWrapper } from '../symbol/cluster/create'
import { placeLabel } from './labels'

/** A line with the text that stands on its left. */
export interface MeasuredLine extends LineLike {
  measurement: string
}

/** Height of the labels on the screen. */
export const DIMENSION_TEXT_PIXELS = 13

/** The line with its length in the current unit. */
export function measuredLine(ptStart: GeomPoint, ptStop: GeomPoint): MeasuredLine {
  return { ptStart, ptStop, measurement: format(convertFromStandardUnits(ptStart.distance(ptStop))) }
}

/**
 * The lines as arrows with upright labels, as one shape; lines whose label finds no room are left out,
 * and nothing is answered when none is left. The lines are given before the transform, the obstacles
 * and the extent after it. For an output the extent grows to hold what is drawn.
 */
export function constructDimensionLineGroup(
  ...lines: Parameters<DimensionLineGroup['update']>
): SVGElement | undefined {
  return new DimensionLineGroup().update(...lines)
}

/** The same for lines that are shown again and again: those that stay keep their elements. */
export class DimensionLineGroup {
  private readonly texts = createSvgElement('g')
  private readonly group = createSvgElement('g')
  private shape?: SVGElement
  private shown = new Map<string, SVGElement[]>()

  constructor() {
    // In a page that reads from right to left, the feet would come last.
    this.texts.setAttribute('direction', 'ltr')
    this.group.append(this.texts)
  }

  update(
    textHeight: number,
    lines: readonly MeasuredLine[],
    obstacles: readonly (PointLike | null | undefined)[] = [],
    extent?: GeomRect,
    transform: TransformValues = { angleDeg: 0 },
    isOutput = false,
  ): SVGElement | undefined {
    const { texts, group, shown: before } = this
    this.shown = new Map()
    // On the screen a light edge keeps the labels readable on whatever they cover.
    const edge = isOutput ? undefined : { stroke: Color.white, 'paint-order': 'stroke' }
    const edgeWidth = isOutput ? 0 : textHeight / 4
    writeAttributes(texts, {
      transform: 'scale(1,-1)',
      'stroke-width': edgeWidth,
      'font-size': textHeight,
      ...edge,
    })
    const taken = obstacles.flatMap((point) => (point ? roomOfHandle(point) : []))
    for (const { ptStart, ptStop, measurement } of lines) {
      const line = new GeomLine(ptStart, ptStop)
      const turn = normalizeAngleDeg(transform.angleDeg + directionOf(line))
      applyPinned(transform, [line.ptStart, line.ptStop])
      const place = placeLabel(line, textHeight * lengthOfText(measurement), textHeight, taken)
      if (!place) continue
      taken.push(place.room)
      const [length, middle] = [line.getLength(), line.getMidPoint()]
      const key = [
        measurement,
        ...[place.anchor.x, place.anchor.y, middle.x, middle.y, length, turn, textHeight].map(coarse),
      ].join()
      this.shown.set(
        key,
        before.get(key) ?? [
          texts.appendChild(createLabel(measurement, place.anchor)),
          group.appendChild(createArrow(arrowheads(length, textHeight), middle, turn)),
        ],
      )
      before.delete(key)
      if (!isOutput || !extent) continue
      extent.AccumRect(place.room)
      const placement = Matrix.translation(middle.x, middle.y).rotate(turn)
      for (const corner of arrowheads(length, textHeight).flat()) extent.IncludePoint(placement.apply(corner))
    }
    for (const element of [...before.values()].flat()) element.remove()
    return this.shown.size ? this.wrap(textHeight) : undefined
  }

  private wrap(textHeight: number): SVGElement {
    this.shape ??= createWrapper(this.group)
    const { dimensionLine: stroke, dimensionText: fill } = customColor
    writeAttributes(this.shape, {
      'stroke-width': strokeWidth(textHeight),
      stroke,
      fill,
      'stroke-dasharray': 'none',
    })
    return this.shape
  }
}

/** Of a label: the arrows follow the group of all labels, in the same order. */
export function findArrow(label: Element): SVGPathElement | undefined {
  const labels = label.parentElement!
  const arrows = labels.parentElement!.querySelectorAll<SVGPathElement>(':scope > path')
  return arrows[Array.from(labels.children).indexOf(label)]
}

/** Quicker to turn into text than a fraction. */
const coarse = (value: number) => Math.round(value * 1000)

let ruler: SVGElement | undefined

/** In text heights. */
function lengthOfText(text: string): number {
  if (!ruler) {
    ruler = createSvgElement('text')
    ruler.setAttribute('font-size', '1')
  }
  return getComputedTextLength(text, ruler)
}

const strokeWidth = (textHeight: number) => textHeight / 13

function roomOfHandle(point: PointLike): GeomRect {
  const reach = 2 * getHandleRadius() * kavri.diagramManager.getUserUnitsPerPixel()
  return new GeomRect(point).InflateRect(reach, reach)
}

function directionOf(line: GeomLine): number {
  return line.isVertical() ? 90 : toDegrees(line.ptStart.AngleFromHorizontal(line.ptStop))
}

/** Of a line centred on the origin along x; the tip is the middle point. */
function arrowheads(length: number, textHeight: number): GeomPoint[][] {
  const size = textHeight / 3
  const tip = length / 2 - 1.5 * strokeWidth(textHeight)
  return [-1, 1].map((side) => [
    new GeomPoint(side * (tip - size), -size / 2),
    new GeomPoint(side * tip, 0),
    new GeomPoint(side * (tip - size), size / 2),
  ])
}

function createArrow(heads: GeomPoint[][], middle: GeomPoint, turn: number): SVGElement {
  const arrow = createSvgElement('path')
  const outlines = heads.map((head) => `M${head.join(' L')} Z`)
  const place = [(middle.x || middle.y) && `translate(${middle})`, turn && `rotate(${turn})`]
  writeAttributes(arrow, {
    d: `M${heads[0][1]} L${heads[1][1]} ${outlines.join(' ')}`,
    transform: place.filter(Boolean).join(' ') || undefined,
  })
  return arrow
}

function createLabel(text: string, { x, y }: PointLike): SVGElement {
  const label = createSvgElement('text')
  writeAttributes(label, { 'text-anchor': 'middle', x: toFixed(x), y: toFixed(-y) })
  label.textContent = text
  return label
}

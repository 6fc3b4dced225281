import { role, svgAttr } from '../../tenum'
import { GeomPoint, type PointLike } from '../../utility/GeomPoint'
import { GeomRect } from '../../utility/GeomRect'
import { Matrix } from '../../utility/Matrix'
import { toFixed } from '../../utility/UtilityMath'
import { createSvgElement, getComponent } from '../../utility/UtilitySvg'
import { nonBreakingSpace } from '../../utility/UtilityText'
import { readNumber, writeAttributes } from '../elements'

export const MARKERS_ROLE = 'markers'
/** From a point to its label, and from the label's middle to its baseline, in text sizes. */
const [DISTANCE, BASELINE] = [2 / 3, 1 / 3]
/** They come before those of the points. */
const ARM_LABEL = ':nth-child(-n + 4)'

/** A text that stands beside a point, on the side away from another one. */
export interface Label {
  text: string
  anchor: GeomPoint
  awayFrom: GeomPoint
}

/** The labels of markers stand above them, to the right. */
export function markerLabel(text: string, anchor: GeomPoint): Label {
  return { text, anchor, awayFrom: new GeomPoint(anchor.x - 1, anchor.y - 1) }
}

/** One text for each label. The group is drawn through a vertical flip; further texts copy its first. */
export function drawLabels(group: SVGElement, labels: readonly Label[], fontSize: number): void {
  const texts = Array.from(group.querySelectorAll('text'))
  const addText = () => {
    const text = texts[0] ? (texts[0].cloneNode() as SVGTextElement) : createSvgElement('text')
    text.setAttribute(svgAttr.textAnchor, 'start')
    return (texts[0]?.parentNode ?? group).appendChild(text)
  }
  labels.forEach(({ text, anchor, awayFrom }, index) => {
    const element = texts[index] ?? addText()
    const at = anchor.clone()
    at.offsetToward(awayFrom, -DISTANCE * fontSize)
    writeAttributes(element, { x: toFixed(at.x), y: toFixed(BASELINE * fontSize - at.y) })
    const shown = text || nonBreakingSpace
    if (element.textContent !== shown) element.textContent = shown
  })
  for (const text of texts.slice(labels.length)) text.remove()
}

/** An upright cross at each point, beneath the labels. */
export function drawCrosses(shape: SVGElement, points: readonly GeomPoint[], halfWidth: number): void {
  const known = getComponent(shape, MARKERS_ROLE)
  if (!points.length) {
    known?.remove()
    return
  }
  const cross = (point: GeomPoint) =>
    new GeomRect(point).InflateRect(halfWidth, halfWidth).getBisectorsSvgPathData()
  const path =
    known ?? shape.insertBefore(createSvgElement('path', MARKERS_ROLE), getComponent(shape, role.text))
  writeAttributes(path, { d: points.map(cross).join('') })
}

/**
 * The point on the page that the label of a measurement names. Its cross stands right before the label, or among
 * those of all markers.
 */
export function findNamedPoint(label: SVGTextElement): PointLike | undefined {
  const toPage = (element: SVGGraphicsElement, point: PointLike) =>
    Matrix.from(element.getScreenCTM()!).apply(point)
  const cross = label.previousElementSibling
  if (cross instanceof SVGPathElement) return toPage(cross, new GeomRect(cross.getBBox()).Center())
  if (!getComponent(label.parentElement!.parentElement!, MARKERS_ROLE) || label.matches(ARM_LABEL))
    return undefined
  const fontSize = Number.parseFloat(getComputedStyle(label).fontSize)
  const [x, y] = ['x', 'y'].map((name) => readNumber(label, name))
  const away = (DISTANCE * fontSize) / Math.SQRT2
  return toPage(label, { x: x - away, y: y + away - BASELINE * fontSize })
}

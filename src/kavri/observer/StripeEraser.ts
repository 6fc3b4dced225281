/*
 * Lets the user wipe out part of a street's stripe by dragging along it. Until a press lands on a
 * stripe, moving the pointer shows a mark across the stripe beneath it. The press fixes the start
 * point and the stripe's line, later moves draw a preview from there, and the release hands both
 * ends to the transactor, which paints between them with the invisible pattern. The stored start
 * tells these phases apart, and deactivation clears it together with the marks and the preview.
 */
import { kavri } from '../kavri'
import { writeAttributes } from '../shape/elements'
import { px, type StreetCommon } from '../shape/road/common'
import { asStreetOrTransition } from '../shape/road/roles'
import { playing } from '../shape/roles'
import type { StripePart } from '../streets/records'
import { Color, stripePattern, svgAttr, Topic } from '../tenum'
import { publish } from '../topic'
import { readSegments } from '../utility/GeomPath'
import type { GeomPoint } from '../utility/GeomPoint'
import { GeomPolyArc } from '../utility/GeomPolyArc'
import { getHandleRadius } from '../utility/Utility'
import { createSvgElement, getTopLevelShape } from '../utility/UtilitySvg'
import { _ObserverBase, setCursor, type UserEvent } from './_ObserverBase'
import { streetsAt } from './streetsAt'

const MARK = 'stripeeraser'

/** A place on a stripe. */
interface StripePoint {
  /**
   * The street is kept by id and looked up again when needed, so one that has gone by the release
   * is simply not painted.
   */
  idStreet: string
  key: number
  part: StripePart
  /**
   * Taken at the press and kept for the whole drag, so the preview and the final stretch are
   * measured on the same geometry.
   */
  line: GeomPolyArc
  point: GeomPoint
}

/** Hides the stretch of a stripe between press and release. */
export class StripeEraser extends _ObserverBase {
  protected override readonly closePropertiesUIWhenActivated = true
  shapeKey: string | null = null
  private start: StripePoint | null = null

  startup(shapeKey: string): void {
    this.shapeKey = shapeKey
    setCursor('crosshair')
  }

  override onMouseDown(event: UserEvent): void {
    // A second press during a drag must not replace the start point.
    if (this.start) return
    this.start = findStripe(event)
    this.removeMarks()
    // A press beside any stripe ends the tool instead of waiting for a better one.
    if (!this.start) this.cancel()
  }

  override onMouseMove(event: UserEvent): void {
    if (this.start) this.preview(event.kavriUserPt)
    else this.markStripe(event)
  }

  /** A short line across the stripe shows where erasing would start. */
  private markStripe(event: UserEvent): void {
    this.removeMarks()
    const found = findStripe(event)
    if (!found) return
    const { line, point } = found
    const radius = px(getHandleRadius())
    // The ends lie two radii to either side of the stripe, so the mark is four radii long and one
    // radius thick.
    const [left, right] = [2, -2].map((side) => line.pointOffsetNormal(point, side * radius))
    const mark = createSvgElement('path')
    writeAttributes(mark, {
      id: `${MARK}-mark`,
      d: `M${left}L${right}`,
      [svgAttr.strokeDashArray]: 'none',
      [svgAttr.strokeWidth]: radius,
    })
    kavri.diagramManager.shapeSelectionMarksAdd(mark)
  }

  private preview(point: GeomPoint): void {
    const { start } = this
    const street = kavri.diagramManager.findById(start?.idStreet)
    if (!start || !street) return
    // The old stretch is found by its id, so it has to go before another with the same id is
    // added.
    this.removePreview()
    const stretch = createSvgElement('path')
    writeAttributes(stretch, {
      id: MARK,
      d: start.line.cutBetweenPoints(start.point, start.line.getPointClosest(point)!)?.getSvgPathData(),
      fill: 'none',
      stroke: Color.green,
      [svgAttr.strokeLineCap]: 'butt',
      [svgAttr.strokeWidth]: px(2 * getHandleRadius()),
    })
    street.append(stretch)
  }

  override onMouseUp({ kavriUserPt }: UserEvent): void {
    const { start } = this
    if (!start) return
    // The preview hangs inside the street's element, so it is taken out before the transactor
    // works on that street.
    this.removePreview()
    const street = kavri.diagramManager.findById(start.idStreet)
    const stop = start.line.getPointClosest(kavriUserPt)
    // Both ends lie on the stripe's line, however far the pointer strayed from it. A release at
    // the start point paints nothing, yet the tool still ends.
    if (street && stop?.isNotEqual(start.point)) {
      const { key, part, point } = start
      kavri.transactor.stripePaintPartial(street, key, part, stripePattern.invisible, point, stop)
    }
    publish(Topic.terminateDraw)
  }

  private removeMarks(): void {
    kavri.diagramManager.selectionMarksDeleteByShapeId(MARK)
  }

  private removePreview(): void {
    kavri.diagramManager.findById(MARK)?.remove()
  }

  cancel(): void {
    publish(Topic.terminateDraw)
    kavri.diagramManager.updateEmptyDiagramInfoVisibility()
  }

  override deactivate(): void {
    this.removeMarks()
    this.removePreview()
    setCursor()
    // The topic carries the shape key, so the key may be cleared only afterwards.
    publish(Topic.drawEnd, `draw_${this.shapeKey}`)
    this.shapeKey = this.start = null
  }
}

function findStripe({ target, kavriUserPt }: UserEvent): StripePoint | null {
  const shape = target instanceof Element && getTopLevelShape(target)
  if (!shape) return null
  const reach = 2 * kavri.diagramManager.getStripeSelectionWidth()
  // The first street that reports a hit wins, in the order streetsAt gives them.
  for (const street of playing(asStreetOrTransition, streetsAt(shape, kavriUserPt))) {
    const hit = street.getStripeInProximity(kavriUserPt, reach)
    if (hit) return stripePoint(street, hit.stripe.key, hit.part, kavriUserPt)
  }
  return null
}

function stripePoint(street: StreetCommon, key: number, part: StripePart, at: GeomPoint): StripePoint | null {
  const pathData = part === 'axis' ? street.getStripePathDataAxis(key) : street.getStripePathDataPrimary(key)
  const line = new GeomPolyArc(readSegments(pathData ?? ''), street.hasClosedShapeProfile())
  const point = line.getPointClosest(at)
  // Without a closest point the result is null, and the caller treats the press as a miss.
  return point && { idStreet: street.getId(), key, part, line, point }
}

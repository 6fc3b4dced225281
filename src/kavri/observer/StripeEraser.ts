import { agentOf, type ShapeAgent } from '../diagram/agents'
import { kavri } from '../kavri'
import type { PathCore } from '../shape/pathCore'
import { agentName, Topic } from '../tenum'
import { publish } from '../topic'
import type { GeomPoint } from '../utility/GeomPoint'
import { getHandleRadius } from '../utility/Utility'
import { createSvgElement, getTopLevelShape } from '../utility/UtilitySvg'
import { _ObserverBase, setCursor, type UserEvent } from './_ObserverBase'
import { streetsAt } from './streetsAt'

const MARK = 'stripeeraser'
const ERASED_COLOR = '#008000'

/** What streets answer about their stripes. */
interface StripedShape extends ShapeAgent {
  getStripeInProximity?(
    point: GeomPoint,
    reach: number,
  ): { stripe: { key: unknown }; part: string } | undefined
  getStripePathDataPrimary?(key: unknown): string | undefined
  getStripePathDataAxis?(key: unknown): string | undefined
}

/** A place on a stripe. */
interface StripePoint {
  idStreet: string
  key: unknown
  part: string
  /** The line of the stripe, not in the drawing. */
  profile: PathCore
  point: GeomPoint
  /** Inches from the start of the profile. */
  distance: number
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
    if (this.start) return
    this.start = findStripe(event)
    this.removeMarks()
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
    const { x, y } = found.point
    const [tangent = 0] = found.profile.getTangentsAtPoints([found.point])
    const radius = getHandleRadius() * kavri.diagramManager.getUserUnitsPerPixel()
    const mark = createSvgElement('line')
    const attributes = {
      id: `${MARK}-mark`,
      x1: x - 2 * radius,
      y1: y,
      x2: x + 2 * radius,
      y2: y,
      transform: `rotate(${90 + tangent},${x},${y})`,
      'stroke-dasharray': 'none',
      'stroke-width': radius,
    }
    for (const [name, value] of Object.entries(attributes)) mark.setAttribute(name, String(value))
    kavri.diagramManager.shapeSelectionMarksAdd(mark)
  }

  private preview(point: GeomPoint): void {
    const { start } = this
    const street = kavri.diagramManager.findById(start?.idStreet)
    if (!start || !street) return
    this.removePreview()
    const stretch = start.profile.copyPartialShape(start.distance, distanceAt(start.profile, point))
    if (!stretch) return
    stretch.id = MARK
    stretch.setAttribute('stroke', ERASED_COLOR)
    stretch.setAttribute('stroke-linecap', 'butt')
    const width = 2 * getHandleRadius() * kavri.diagramManager.getUserUnitsPerPixel()
    stretch.setAttribute('stroke-width', String(width))
    street.append(stretch)
  }

  override onMouseUp({ kavriUserPt }: UserEvent): void {
    const { start } = this
    if (!start) return
    this.removePreview()
    const street = kavri.diagramManager.findById(start.idStreet)
    const stop = start.profile.getPointClosest(kavriUserPt)
    if (street && stop?.isNotEqual(start.point)) {
      const { key, part, point } = start
      kavri.transactor.stripePaintPartial(street, key, part, 'invisible', point, stop)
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
    publish(Topic.drawEnd, `draw_${this.shapeKey}`)
    this.shapeKey = this.start = null
  }
}

function findStripe({ target, kavriUserPt }: UserEvent): StripePoint | null {
  const shape = target instanceof Element && getTopLevelShape(target)
  if (!shape) return null
  const reach = 2 * kavri.diagramManager.getStripeSelectionWidth()
  // A stripe that belongs to no street is hit itself.
  for (const street of [...streetsAt(shape, kavriUserPt), shape]) {
    const agent: StripedShape = agentOf(street)
    const hit = agent.getStripeInProximity?.(kavriUserPt, reach)
    if (hit) return stripePoint(agent, hit.stripe.key, hit.part, kavriUserPt)
  }
  return null
}

function stripePoint(street: StripedShape, key: unknown, part: string, at: GeomPoint): StripePoint | null {
  const read = part === 'axis' ? street.getStripePathDataAxis : street.getStripePathDataPrimary
  const pathData = read?.call(street, key)
  if (!pathData) return null
  const path = createSvgElement('path', null, agentName.polyArc)
  path.setAttribute('d', pathData)
  const profile = agentOf(path) as object as PathCore
  const point = profile.getPointClosest(at)
  return (
    point && { idStreet: street.getId(), key, part, profile, point, distance: distanceAt(profile, point) }
  )
}

function distanceAt(profile: PathCore, point: GeomPoint): number {
  return profile.getOffsetsToPoint(point)?.fromStart ?? 0
}

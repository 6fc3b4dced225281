/*
 * Provides the translucent circle that is dragged out to place a roundabout. Releasing the pointer
 * either cancels a circle that is too small or goes on as for an ordinary circle, and once drawing
 * is complete the guide is converted to a street.
 */
import { agentName, type DrawResult, DrawStatus, role, svgAttr } from '../../../../tenum'
import type { GeomPoint, PointLike } from '../../../../utility/GeomPoint'
import { createSvgElement } from '../../../../utility/UtilitySvg'
import { registerShape } from '../../../agents'
import { Circle } from '../../../basic/closed/circle'
import { createCircle } from '../../../basic/closed/create'
import { laneWidth } from '../../../basic/closed/laneWidth'
import { writeAttributes } from '../../../elements'
import type { DrawEvent } from '../../../types'
import { convertToStreet } from './convert'

/** The guide of a roundabout: a circle between the press and the pointer. */
export class StreetRoundabout extends Circle {
  override drawOnMouseUp(ptStart: GeomPoint, event: DrawEvent): DrawResult {
    // The distance from press to pointer is the diameter. With lanes of 144, 287 cancels and 288
    // is accepted: the radius is then one lane, so the band just reaches the center.
    if (ptStart.distance(event.kavriUserPt) < 2 * laneWidth()) return DrawStatus.CANCEL
    return super.drawOnMouseUp(ptStart, event)
  }
  override drawComplete(): void {
    super.drawComplete()
    // Comes after the circle's own completion, because the conversion works on the finished,
    // selected guide.
    convertToStreet()
  }
}

/**
 * The stroke is centered on the circle, so the band reaches one lane width to either side of it.
 * The parameter hides the imported role in here.
 */
export function createStreetRoundaboutShape(center: PointLike, diameter: number, role?: string): SVGElement {
  const circle = createCircle(center, diameter, role, agentName.streetRoundabout)
  writeAttributes(circle, {
    [svgAttr.strokeWidth]: 2 * laneWidth(),
    stroke: 'green',
    opacity: 0.2,
    [svgAttr.strokeLineCap]: 'butt',
  })
  return circle
}

/** The guide to be drawn from the point. */
export function createRoundaboutGuide(point: PointLike): SVGElement {
  const cluster = createSvgElement('g', null, agentName.cluster)
  // The circle starts with diameter 0 and plays the core of the cluster; drawing gives it its
  // size.
  cluster.append(createStreetRoundaboutShape(point, 0, role.core))
  return cluster
}

registerShape(agentName.streetRoundabout, StreetRoundabout)

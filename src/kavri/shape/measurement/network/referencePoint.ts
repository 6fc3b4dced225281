/*
 * Draws one reference point as a circle, a crosshair and a label in a group that carries its key.
 * Creation and placing are separate steps: the network appends the new group and then calls
 * refresh on its agent, at first and after each change.
 */
import type { ReferenceEntry } from '../../../measuring/triangulation'
import { agentName, kvrAttr, role } from '../../../tenum'
import type { GeomPoint } from '../../../utility/GeomPoint'
import { createSvgElement } from '../../../utility/UtilitySvg'
import { registerShape } from '../../agents'
import { writeAttributes } from '../../elements'
import { movedBy } from '../../movedBy'
import { _ShapeBase, type PointsToUnits } from '../../ShapeBase'
import { createLabel, placeCrosshair, placeLabel } from './parts'

const PARTS = role.referencePoint

/** The lettered mark of a reference point. Only its network makes and changes it. */
export class ReferencePoint extends _ShapeBase {
  getKey(): number {
    // Without the attribute the result is NaN, which is equal to no key.
    return Number.parseInt(this.node.getAttribute(kvrAttr.key) ?? '', 10)
  }

  refresh(point: GeomPoint, label: string, toUserUnits: PointsToUnits): void {
    // The parts are found by their order, so createReferencePoint has to append them as circle,
    // crosshair and label.
    const [circle, crosshair, text] = this.node.children
    writeAttributes(circle, { cx: point.x, cy: point.y, r: toUserUnits(7) })
    placeCrosshair(crosshair, point, toUserUnits(3.5))
    placeLabel(text, label, movedBy(point, toUserUnits(9), toUserUnits(9)))
  }
}

/** It has no place until it is refreshed. */
export function createReferencePoint({ key }: ReferenceEntry): SVGElement {
  const marker = createSvgElement('g', null, agentName.referencePoint)
  writeAttributes(marker, { id: `kvr-ref-pt-${key}`, [kvrAttr.key]: key })
  marker.append(
    createSvgElement('circle', PARTS.circle),
    createSvgElement('path', PARTS.crosshair),
    createLabel(PARTS.text),
  )
  return marker
}

registerShape(agentName.referencePoint, ReferencePoint)

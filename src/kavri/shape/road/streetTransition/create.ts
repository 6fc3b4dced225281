import { noStatus } from '../../../streets/transition/records'
import { agentName, role, svgAttr } from '../../../tenum'
import type { GeomPoint } from '../../../utility/GeomPoint'
import { UserSettings } from '../../../utility/UserSettings'
import { createSvgElement, setShapeStrokeSelectionLine } from '../../../utility/UtilitySvg'
import { agentOf } from '../../agents'
import { createPolyLine } from '../../basic/polyArc/create'
import { writeAttributes } from '../../elements'
import { StreetTransition } from '.'
import { META, TRANSITION_AREA } from './names'

/** Two ends of streets that a transition joins; `End` is true for the start of the street. */
export interface TransitionRequest {
  startStreetKey: number
  startPoint: GeomPoint
  startEnd: boolean
  stopStreetKey: number
  stopPoint: GeomPoint
  stopEnd: boolean
}

/** A transition between two ends of streets, not in the document yet: there it finds out what it joins. */
export function createStreetTransitionShape(request: TransitionRequest): SVGElement {
  const { startStreetKey, startPoint, startEnd, stopStreetKey, stopPoint, stopEnd } = request
  const shape = createSvgElement('g', null, agentName.streetTransition)
  const core = createPolyLine([startPoint, stopPoint], role.core)!
  setShapeStrokeSelectionLine(core)
  const area = createSvgElement('g', TRANSITION_AREA)
  writeAttributes(area, {
    [svgAttr.strokeLineCap]: 'butt',
    [svgAttr.strokeWidth]: UserSettings.getSettingInStdU('stripeWidth'),
  })
  shape.append(core, area)
  const agent = agentOf(shape, StreetTransition)
  agent.beginMetaDataTransaction()
  agent.setMetadata(META.streetStart, startStreetKey)
  agent.setMetadata(META.streetStop, stopStreetKey)
  agent.setMetadata(META.streetStartEnd, startEnd)
  agent.setMetadata(META.streetStopEnd, stopEnd)
  agent.setMetadata(META.stripes, [])
  agent.storeConnections([], noStatus())
  agent.endMetaDataTransaction()
  return shape
}

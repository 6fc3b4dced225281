import { lanesOf } from '../../../streets/components'
import { newCrossSection } from '../../../streets/newStreet'
import { defaultDirection } from '../../../streets/regions'
import type { StreetHints } from '../../../streets/StreetLike'
import {
  agentName,
  kvrAttr,
  kvrMeta,
  type SurfaceType,
  strokePattern,
  surfaceType,
  svgAttr,
} from '../../../tenum'
import { readSegments } from '../../../utility/GeomPath'
import type { GeomPolyArc } from '../../../utility/GeomPolyArc'
import { UserSettings } from '../../../utility/UserSettings'
import { createSvgElement } from '../../../utility/UtilitySvg'
import { agentOf } from '../../agents'
import {
  createClosedPolyArcFromCircleShape,
  createClosedPolyArcFromEllipseShape,
} from '../../basic/closedPolyArc/create'
import { createPolyArcOf } from '../../basic/polyArc/create'
import { PathCore } from '../../pathCore'
import { Street } from '.'
import { dressAxis } from './dressAxis'

const LANES = 2

/** A street that map data describe. */
export interface StreetInfo {
  gpaAxis: GeomPolyArc
  laneCount?: number
  surfaceType?: SurfaceType
  hints?: StreetHints
  name?: string
}

/** A street of two lanes along the shape, as the user's settings have it; not in the document yet. */
export function createStreetShapeWithAxis(shape: SVGElement, surface: SurfaceType): SVGElement {
  const street = createStreetWithLanes(axisOf(shape), { surfaceType: surface })
  const agent = agentOf(street, Street)
  agent.changeComponents((components) => {
    for (const lane of lanesOf(components)) lane.travelDir = defaultDirection()
  })
  return street
}

function axisOf(shape: SVGElement): SVGElement {
  const name = shape.getAttribute(kvrAttr.agent) ?? shape.localName
  if (name === agentName.circle || name === agentName.streetRoundabout)
    return createClosedPolyArcFromCircleShape(shape)
  if (name === 'ellipse') return createClosedPolyArcFromEllipseShape(shape)
  const axis = agentOf(shape).clone()
  // A loop may be turned by its transform, which an axis hasn't got.
  const loop = name === agentName.closedPolyArc && agentOf(shape, PathCore).getSvgPathData()
  if (loop) agentOf(axis, PathCore).setPath(readSegments(loop))
  return axis
}

export function createStreetShapeWithInfo(info: StreetInfo): SVGElement {
  return createStreetWithLanes(createPolyArcOf(info.gpaAxis.arrSegments), info)
}

/** The axis element becomes that of the new street. */
export function createStreetWithLanes(axis: SVGElement, info: Omit<StreetInfo, 'gpaAxis'>): SVGElement {
  const street = createSvgElement('g', null, agentName.street)
  street.setAttribute(svgAttr.strokeLineCap, 'butt')
  street.setAttribute(svgAttr.strokeWidth, String(UserSettings.getSettingInStdU('stripeWidth') ?? 0))
  street.append(dressAxis(axis))
  const agent = agentOf(street, Street)
  const lanes = typeof info.laneCount === 'number' ? Math.max(1, Math.round(info.laneCount)) : LANES
  agent.beginMetaDataTransaction()
  agent.setComponents(newCrossSection(lanes, agent.getAxisPath(), info.hints))
  agent.setMetadata(kvrMeta.surfaceType, info.surfaceType ?? surfaceType.paved)
  agent.setMetadata(kvrMeta.strokePattern, strokePattern.solid)
  agent.setMetadata(kvrMeta.laneWidth, UserSettings.getSettingInStdU('laneWidth'))
  if (info.hints) agent.setMetadata('hints', info.hints)
  agent.alignComponentsToStreetAxis()
  agent.endMetaDataTransaction()
  return street
}

/** Runs in a page: makes the shapes that are ordered, with the editor's own code. */
import '../../src/kavri/theme/kavri.css'
import '../../src/kavri/shape/allShapes'
import { openTestDrawing } from '../../src/kavri/diagram/drawing.testing'
import { kavri } from '../../src/kavri/kavri'
import { agentOf } from '../../src/kavri/shape/agents'
import { createCalloutShape } from '../../src/kavri/shape/basic/callout/create'
import { createCircle, createEllipse, createRectangle } from '../../src/kavri/shape/basic/closed/create'
import { createLoop } from '../../src/kavri/shape/basic/closedPolyArc/create'
import { createPolyArcOf } from '../../src/kavri/shape/basic/polyArc/create'
import type { WithCore } from '../../src/kavri/shape/mixins/_MixinCore'
import type { Crosswalk } from '../../src/kavri/shape/road/crosswalk'
import { createCrosswalkShape } from '../../src/kavri/shape/road/crosswalk/create'
import type { ParkingStalls } from '../../src/kavri/shape/road/parkingStalls'
import { createParkingStallsShape } from '../../src/kavri/shape/road/parkingStalls/create'
import type { Street } from '../../src/kavri/shape/road/street'
import { createStreetWithLanes } from '../../src/kavri/shape/road/street/create'
import { createCounterTopShape } from '../../src/kavri/shape/structure/counterTop/create'
import { createStairsShape } from '../../src/kavri/shape/structure/stairs/create'
import { createWrapper } from '../../src/kavri/shape/symbol/cluster/create'
import type { ShapeAgent } from '../../src/kavri/shape/types'
import { kvrAttr, kvrMeta, role } from '../../src/kavri/tenum'
import { readSegments } from '../../src/kavri/utility/GeomPath'
import { GeomPoint } from '../../src/kavri/utility/GeomPoint'
import { parseSvg } from '../../src/kavri/utility/parseSvg'
import type { Order } from './orders'

const SVG = 'xmlns="http://www.w3.org/2000/svg"'
const ORIGIN = new GeomPoint(0, 0)

const ALONG_A_PATH = {
  parkingStalls: createParkingStallsShape,
  crosswalk: createCrosswalkShape,
  stairs: createStairsShape,
  counterTop: createCounterTopShape,
}

const FRAMES = {
  callout: () => createCalloutShape(ORIGIN, new GeomPoint(48, 16)),
  circle: () => createWrapper(createCircle(ORIGIN, 40)),
  ellipse: () => createWrapper(createEllipse(ORIGIN, 60, 40)),
  rectangle: () => createWrapper(createRectangle(new GeomPoint(-30, -20), 60, 40)),
}

function make(order: Order): SVGElement {
  if (order.kind === 'bare')
    return parseSvg(`<svg ${SVG}>${order.markup}</svg>`)!.firstElementChild as SVGElement
  if (order.kind === 'number') {
    const shape = FRAMES[order.frame]()
    agentOf(shape).setMetadata(kvrMeta.autoNumber, true)
    return shape
  }
  const segments = readSegments(order.axis)
  if (order.kind !== 'street') {
    const shape = ALONG_A_PATH[order.kind](segments[0].ptStart, segments.at(-1)!.ptStop)
    shape.querySelector(`path[${kvrAttr.role}="${role.core}"]`)?.setAttribute('d', order.axis)
    // Dropped on a street, it turns across it.
    if (order.kind === 'crosswalk') agentOf(shape).setMetadata(kvrMeta.rotateExtra, 90)
    return shape
  }
  const hints = order.isOneWay ? { oneway: true } : undefined
  const axis = order.axis.endsWith('Z') ? createLoop(segments) : createPolyArcOf(segments)
  return createStreetWithLanes(axis, {
    laneCount: order.lanes,
    surfaceType: order.surface,
    hints,
  })
}

function finish(street: Street, order: Extract<Order, { kind: 'street' }>): void {
  const { divider, centreLine, atBothSides } = order
  if (divider) street.addDividerAtPoint(divider, ORIGIN)
  if (centreLine) street.setStripePatternAtPoint(centreLine, ORIGIN)
  if (atBothSides === 'bikeLane') for (const y of [-1e4, 1e4]) street.addBikeLane(new GeomPoint(0, y))
  if (atBothSides === 'shoulder') street.addShoulders()
}

function layStalls(row: ParkingStalls, { type, angle }: Extract<Order, { kind: 'parkingStalls' }>): void {
  if (type) row.setStallType(type)
  if (angle) row.setStallAngle(angle)
}

/** The shape as it is stored, in a document whose view box is the shape's own. */
export function record(source: string, order: Order): string {
  openTestDrawing()
  const shape = make(order)
  kavri.diagramManager.shapeAddOrdered(shape)
  const agent = agentOf<ShapeAgent & Partial<WithCore>>(shape)
  agent.notifyAdded(true)
  if (order.kind === 'street') finish(agentOf<Street>(shape), order)
  if (order.kind === 'crosswalk' && order.type) agentOf<Crosswalk>(shape).setStripeType(order.type)
  if (order.kind === 'parkingStalls') layStalls(agentOf<ParkingStalls>(shape), order)
  agent.refreshNonCoreElements?.()
  agent.setMetadata(kvrMeta.source, source)
  agent.saveMetadata()
  for (const passing of shape.querySelectorAll('[data-kvr-serialize="false"]')) passing.remove()
  shape.removeAttribute('id')
  const { x, y, width, height } = (shape as SVGGElement).getBBox()
  const markup = new XMLSerializer().serializeToString(shape).replace(` ${SVG}`, '')
  const short = (number: string | number) => String(Number(Number(number).toFixed(4)))
  return `<svg ${SVG} viewBox="${[x, y, width, height].map(short).join(' ')}">${markup.replace(/\d+\.\d{9,}/g, short)}</svg>\n`
}

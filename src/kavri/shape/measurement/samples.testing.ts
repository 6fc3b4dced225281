/*
 * Puts measurements into the drawing for tests, by way of the transactor. The add functions parse
 * library markup and place the shape at a point, while the network is looked up in its layer and
 * gets its points by drops. The samples at the end build on both and return the node of the shape.
 */
import { kavri } from '../../kavri'
import { angleMeasurementMarkup, stationLineMarkup, xyMeasurementMarkup } from '../../measuring/libraryShapes'
import type { Compass, StationMarker, XYMarker } from '../../measuring/markers'
import { layerName, Namespace, role, TransactionType } from '../../tenum'
import { GeomPoint } from '../../utility/GeomPoint'
import { parseSvg } from '../../utility/parseSvg'
import { agentOf } from '../agents'
import type { AttributeName } from '../attributes'
import type { AngleMeasurement } from './angle'
import type { TriangulationNetwork } from './network'
import type { StationLine } from './stationLine'
import type { XYMeasurement } from './xy'

/** For tests: a shape of the library, placed in one step with its zero point at (x, y). */
function place<Agent extends object>(
  markup: string,
  x: number,
  y: number,
  prepare?: (shape: Agent) => void,
): Agent {
  // The namespace on the wrapper makes the parser create SVG elements from the bare markup. The
  // wrapper itself is dropped; just its first child is used.
  const shape = parseSvg(`<svg xmlns="${Namespace.svg}">${markup}</svg>`)!.firstElementChild as SVGElement
  // Runs before the shape is added, so what it sets is part of that one step.
  prepare?.(agentOf<Agent>(shape))
  kavri.transactor.shapeAddOrdered(shape, x, y)
  return agentOf<Agent>(shape)
}

export const addXY = (x = 0, y = 0) => place<XYMeasurement>(xyMeasurementMarkup(), x, y)
export const addStationLine = (head: Compass = 'N', x = 0, y = 0) =>
  place<StationLine>(stationLineMarkup(head), x, y)
export const addAngle = (x = 0, y = 0) => place<AngleMeasurement>(angleMeasurementMarkup(), x, y)

/** Sets an attribute as the property pages do. */
export function change<Agent extends { node: SVGElement }>(
  shape: Agent,
  attributeName: AttributeName,
  value: unknown,
): Agent {
  kavri.transactor.changeAttributeShapes([shape.node], {
    attributeName,
    value: value as never,
    isMergeable: false,
  })
  return shape
}

/**
 * Counts on the measurement layer already holding a network, and asks for it anew at each call.
 */
export function findNetwork(): TriangulationNetwork {
  return agentOf(
    kavri.diagramManager.getMeasurementLayer().getComponent(role.triangulationNetwork.baseShape)!,
  )
}

/** Drops reference points, which needs the measurement layer to be the active one. */
export function addReferencePoints(...points: [x: number, y: number][]): TriangulationNetwork {
  kavri.transactor.changeLayer(layerName.measurement)
  for (const [x, y] of points)
    kavri.transactor.onDropCommand(findNetwork().node, 'measurementCmd', 'addRefPt', new GeomPoint(x, y))
  return findNetwork()
}

const XY: XYMarker[] = [{ markerId: '1', description: 'Shoe', x: 120, y: 60 }]
const STATIONS: StationMarker[] = [{ markerId: '1', description: 'Gouge', station: 1350, offset: -36 }]
/**
 * A and B stand for the two points that addNetwork drops. Taken in canvas units, circles of 100
 * around (100, 50) and (220, 50) meet at x 160, with y 130 or -30, so the entry has a solution.
 */
const TRIANGULATED = [
  { id: 1, description: '', pt1: 'A', pt2: 'B', distance1: 100, distance2: 100, direction: '1' },
]

/** All in one undo step. */
function addNetwork(): SVGElement {
  kavri.transactor.run(TransactionType.streetMod, () => {
    const network = addReferencePoints([100, 50], [220, 50])
    // The method is given by name, and the change is executed here before it is handed to the
    // transaction. If it fails, false is returned in place of the list. setMeasurements clones its
    // argument, so the shared constant stays unchanged.
    const change = new kavri.command.ShapeChange({
      idShape: network.getId(),
      action: 'setMeasurements',
      args: [TRIANGULATED],
    })
    return change.execute() && [change]
  })
  return findNetwork().node
}

function addDividedLine(): SVGElement {
  return place<StationLine>(stationLineMarkup('E'), 100, 50, (line) => {
    // The increment goes up from 0, so setStationLength converts no stations and 1350 is stored as
    // given.
    line.setStationLength(600)
    line.setMarkers({ markers: STATIONS })
  }).node
}

/** For tests: one of each kind of measurement that no tool draws. */
export const measurementSamples: Record<string, () => SVGElement> = {
  'X-Y measurement': () =>
    place<XYMeasurement>(xyMeasurementMarkup(), 100, 50, (xy) => xy.setMarkers({ markers: XY })).node,
  'station line': addDividedLine,
  angle: () =>
    place<AngleMeasurement>(angleMeasurementMarkup(), 100, 50, (angle) => angle.setAngleMeasurementAngle(130))
      .node,
  network: addNetwork,
}

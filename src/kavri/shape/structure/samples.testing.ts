import { kavri } from '../../kavri'
import { GeomPoint } from '../../utility/GeomPoint'
import { openingKinds } from '../../walls/openings'
import { agentOf } from '../agents'
import { Structure } from './building'
import { createStructureShapeFromPerimeterPoints } from './building/create'

/** Walls from point to point, given as "0,0 120,0 …", in the active layer. */
export function addBuilding(points: string): Structure {
  const corners = points.split(' ').map((point) => new GeomPoint(...point.split(',').map(Number)))
  const shape = createStructureShapeFromPerimeterPoints(corners)!
  kavri.transactor.shapeAddOrdered(shape)
  return agentOf(shape, Structure)
}

export const openingItem = (kind: string, length = '30 in') =>
  `{'wallOpeningClass': '${kind}', 'openingLength': '${length}'}`

/** Commands with their arguments. */
export const STRUCTURE_ITEMS = [
  ...openingKinds.map((kind) => ['addWallOpening', openingItem(kind)]),
  ...[0, 90, 30].map((angle) => ['addWall', `{'angle': ${angle}, 'depth': 4.5, 'strokeColor': '#FF0000'}`]),
]

/** Of a building, and of the part of it that is picked. */
export const STRUCTURE_ATTRIBUTES: Readonly<Record<string, readonly unknown[]>> = {
  Width: [4.5, 6, 48],
  NewWallWidth: [4],
  StrokeColor: ['#FF0000', '#000000'],
  InteriorLength: [12, 102.5, 400],
  ExteriorLength: [12, 250],
  OpeningPosition: [true, false],
  Height: [12, 500],
  ShowOverhead: [0, 1],
  OutputExteriorDimensionLines: [true],
}

/** A point of the diagram on one of the building's walls; both numbers lie between 0 and 1. */
export function samplePart(shape: SVGElement, which: number, where: number): GeomPoint {
  const core = agentOf(shape, Structure).coreOfWalls
  const { axis } = core.plan.walls[Math.floor(which * core.plan.walls.length)]
  return core.getTransformMatrix().apply(axis.getPointAtPercent(where))
}

/** In one undo step. */
function addHouse(): SVGElement {
  const house = addBuilding('0,0 480,0 480,240 0,240 0,0')
  openingKinds.forEach((kind, i) => {
    house.onDropCommand('addWallOpening', openingItem(kind), new GeomPoint(60 + 60 * i, 0))
  })
  house.onDropCommand('addWall', "{'angle': 0}", new GeomPoint(100, 150))
  house.setSelectedComponent()
  return house.node
}

export const structureSamples = { 'house with all openings': addHouse }

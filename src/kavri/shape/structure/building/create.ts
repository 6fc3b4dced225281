import { agentName, Color, role } from '../../../tenum'
import type { PointLike } from '../../../utility/GeomPoint'
import { createSvgElement } from '../../../utility/UtilitySvg'
import { DEFAULT_WALL_DEPTH, Plan } from '../../../walls/Plan'
import { wallsAlong } from '../../../walls/perimeter'
import { agentOf } from '../../agents'
import { writeAttributes } from '../../elements'
import { Structure } from '.'

/** A building without walls. */
export function createStructureShape(): SVGGElement {
  const structure = createSvgElement('g', null, agentName.structure)
  writeAttributes(structure.appendChild(createSvgElement('g', role.core, agentName.structureCore)), {
    stroke: Color.black,
    'stroke-width': DEFAULT_WALL_DEPTH,
    'stroke-linecap': 'butt',
    fill: 'none',
    transform: 'translate(0,0)',
  })
  return structure
}

/** The same; while it is drawn, the length of each wall is asked for. */
export function createStructureMeasuredShape(): SVGGElement {
  const structure = createStructureShape()
  agentOf(structure, Structure).measured = true
  return structure
}

/** A building with walls from point to point of the diagram; nothing when they give none. */
export function createStructureShapeFromPerimeterPoints(
  points: readonly PointLike[],
): SVGGElement | undefined {
  const { axes, turn } = wallsAlong(points)
  if (!axes.length) return undefined
  const shape = createStructureShape()
  const structure = agentOf(shape, Structure)
  const look = { depth: DEFAULT_WALL_DEPTH, color: Color.black }
  if (turn) structure.coreOfWalls.setTransformValues(turn)
  structure.placeWalls(new Plan(axes.map((axis, i) => ({ key: i + 1, axis, ...look }))))
  return shape
}

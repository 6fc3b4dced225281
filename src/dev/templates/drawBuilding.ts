import { kavri } from '../../kavri/kavri'
import { agentOf } from '../../kavri/shape/agents'
import { Structure } from '../../kavri/shape/structure/building'
import { createStructureShape } from '../../kavri/shape/structure/building/create'
import { CounterTop } from '../../kavri/shape/structure/counterTop'
import { createCounterTopShape } from '../../kavri/shape/structure/counterTop/create'
import { Stairs } from '../../kavri/shape/structure/stairs'
import { createStairsShape } from '../../kavri/shape/structure/stairs/create'
import { agentName, Color, kvrMeta } from '../../kavri/tenum'
import { GeomPoint } from '../../kavri/utility/GeomPoint'
import { initialDoorState } from '../../kavri/walls/doors'
import type { DoorState, Opening, OpeningKind } from '../../kavri/walls/openings'
import { DEFAULT_WALL_DEPTH, Plan, type Wall } from '../../kavri/walls/Plan'
import type { BuiltInTemplate } from './builtIn'
import { wallsAround } from './rooms'

const FOOT = 12

const KINDS: Readonly<Record<string, OpeningKind>> = {
  doorway: agentName.structureWallOpening,
  door: agentName.structureDoorStandard,
  french: agentName.structureDoorFrench,
  sliding: agentName.structureDoorSliding,
  garage: agentName.structureDoorGarage,
  window: agentName.structureWindowStandard,
}

const COMPASS: Readonly<Record<string, readonly [x: number, y: number]>> = {
  N: [0, 1],
  E: [1, 0],
  S: [0, -1],
  W: [-1, 0],
}

const pointAt = (feet: string) => new GeomPoint(...feet.split(',').map((value) => FOOT * Number(value)))

export function addBuilding({
  rooms = [],
  openings = [],
  counters = [],
  stairs = [],
}: Partial<BuiltInTemplate>): void {
  const axes = wallsAround(rooms)
  if (axes.length) {
    const look = { depth: DEFAULT_WALL_DEPTH, color: Color.black }
    const walls = new Plan(axes.map((axis, i) => ({ key: i + 1, axis, ...look })))
    const building = add(createStructureShape())
    const made = openings.map((text, i) => openingIn(walls, text, axes.length + 1 + i))
    agentOf(building, Structure).placeWalls(new Plan(walls.walls, made, walls.joints))
  }
  for (const text of counters) addCounter(text)
  for (const flight of stairs) addStairs(flight)
}

function add(shape: SVGElement): SVGElement {
  kavri.transactor.shapeAddOrdered(shape)
  return shape
}

/** Reads "door 36 12,4 SE". */
function openingIn(plan: Plan, text: string, key: number): Opening {
  const [name, inches, place, sides = ''] = text.split(' ')
  const [kind, point] = [KINDS[name], pointAt(place)]
  const wall = plan.closestWall(point)!
  const positionPct = wall.axis.getOffsetsToPoint(point).fromStartPercent
  const state = { ...initialDoorState(kind, {}, wall), ...swingTo(wall, sides) }
  return { key, kind, parentWallKey: wall.key, positionPct, length: Number(inches), ...state }
}

/** By the sides of the hinge and to which the door opens; one with two leaves has only the second. */
function swingTo({ axis }: Wall, sides: string): DoorState {
  if (!sides) return {}
  const [dx, dy] = [axis.ptStop.x - axis.ptStart.x, axis.ptStop.y - axis.ptStart.y]
  const [x, y] = COMPASS[sides.at(-1)!]
  const degrees = dx * y - dy * x > 0 ? 90 : -90
  if (sides.length < 2) return { openAtStart: degrees, openAtStop: degrees }
  const [hingeX, hingeY] = COMPASS[sides[0]]
  const isAtStart = dx * hingeX + dy * hingeY < 0
  return isAtStart ? { openAtStart: degrees, openAtStop: 0 } : { openAtStart: 0, openAtStop: -degrees }
}

/** Reads "1,0 1,7 8,7", and after a bar how many inches it is deep. */
function addCounter(text: string): void {
  const [way, width] = text.split(' | ')
  const points = way.split(' ').map(pointAt)
  const counter = agentOf(add(createCounterTopShape(points[0], points.at(-1))), CounterTop)
  counter.core.setAttribute('d', `M${points.join(' L')}`)
  if (width)
    counter.setMetadata(
      kvrMeta.counterSegments,
      points.slice(1).map(() => ({ width: Number(width) })),
    )
  counter.refreshNonCoreElements()
}

function addStairs([x1, y1, x2, y2, width]: number[]): void {
  const flight = add(createStairsShape({ x: FOOT * x1, y: FOOT * y1 }, { x: FOOT * x2, y: FOOT * y2 }))
  agentOf(flight, Stairs).setTreadWidth(FOOT * width)
}

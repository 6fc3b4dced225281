import { VectorTile } from '@mapbox/vector-tile'
import { gunzipSync } from 'fflate'
import { PbfReader } from 'pbf'
import { GeomLine } from '../utility/GeomLine'
import type { GeomPoint } from '../utility/GeomPoint'
import { isNonEmptyString } from '../utility/Utility/values'
import { sinDeg } from '../utility/UtilityMath'
import { fromTiles, getResolution, TILE_SIZE, type TileId } from './mercator'
import { crop, lastOf, type Polyline } from './polyline'
import { type ItemLists, listsOf } from './record'

/** The data for one square: from its own tile or, where there is none, from a larger one. */
export interface TileData {
  square: TileId
  tile: TileId
  bytes: Uint8Array
}

/** Lines are worked on in these units for each side of a square, counted from the first square. */
const SIDE = 4096
/** Of a tile's units: ends that are so near on a border are one line. */
const SEAM = 2
/** Less than any unit: what runs exactly along a border falls on one side of it. */
const HAIR = 0.01
/** Metres between a street and the line of its name, and between the places where one is looked for. */
const NAME_REACH = 4
const NAME_STEP = 10
const NAME_BEND_DEGREES = 25

/** By the class of road: motorway, highway, then ramps and roundabouts between ever lesser roads. */
const LANES = [3, 2, 1, 2, 1, 2, 1, 2]
/** Classes of the labels that are the names of streets; others are shields and further names. */
const NAME_CLASSES = [0, 2, 4, 5]
const HIDDEN = 3

type Properties = Readonly<Record<string, unknown>>

type Kind =
  | { is: 'street'; roadClass: number; isTunnel: boolean }
  | { is: 'name'; name: string; isTunnel: boolean }
  | { is: 'building' | 'railroad' }

const street = (isTunnel: boolean) => (properties: Properties) => {
  const roadClass = Number(properties._symbol)
  return LANES[roadClass] ? ({ is: 'street', roadClass, isTunnel } as const) : undefined
}

const streetName = (isTunnel: boolean, highways: number) => (properties: Properties) => {
  const name = [properties._name_global, properties._name].find(isNonEmptyString)
  const isName = [...NAME_CLASSES, highways].includes(Number(properties._label_class))
  return name && isName ? ({ is: 'name', name, isTunnel } as const) : undefined
}

/** What the features of each layer are; nothing for those that aren't drawn. */
const LAYERS: Readonly<Record<string, (properties: Properties) => Kind | undefined>> = {
  Road: street(false),
  'Road tunnel': street(true),
  'Road/label': streetName(false, 75),
  'Road tunnel/label': streetName(true, 7),
  Building: () => ({ is: 'building' }),
  Railroad: () => ({ is: 'railroad' }),
}

interface Piece {
  kind: Kind
  line: Polyline
  square: TileId
  /** One unit of the tile that it came from. */
  unit: number
}

/** What the tiles of a base map are in a diagram. The squares are of one zoom. */
export function readVectorTiles(tiles: readonly TileData[]): ItemLists {
  const lists = listsOf({})
  if (tiles.length === 0) return lists
  const origin = tiles[0].square
  const toPath = (line: Polyline) =>
    line.map(({ x, y }) => {
      const { latitude, longitude } = fromTiles({ x: origin.x + x / SIDE, y: origin.y + y / SIDE }, origin.z)
      return { lat: latitude, lon: longitude }
    })
  const meter = SIDE / (TILE_SIZE * getResolution(fromTiles(origin, origin.z).latitude, origin.z))
  const pieces = tiles.flatMap((data) => readPieces(data, origin))
  const names = pieces.flatMap(({ kind, line }) =>
    kind.is === 'name' ? segmentsOf(line).map((segment) => ({ ...kind, segment })) : [],
  )
  for (const { kind, line } of joinAtBorders(pieces.filter(({ kind }) => kind.is !== 'name'))) {
    if (kind.is === 'building') lists.structures.push({ outerWallPath: toPath(line) })
    if (kind.is === 'railroad')
      lists.linearSymbols.push({ symbolName: 'Railroad_Tracks', path: toPath(line) })
    if (kind.is !== 'street') continue
    const beneath = names.filter(({ isTunnel }) => isTunnel === kind.isTunnel)
    const about = {
      surfaceType: 'paved',
      laneCount: LANES[kind.roadClass],
      hints: kind.isTunnel ? { tunnel: true } : {},
    }
    for (const run of splitByName(line, beneath, meter))
      lists.streets.push({ ...about, name: run.name, path: toPath(run.line) })
  }
  return lists
}

function readPieces({ square, tile, bytes }: TileData, origin: TileId): Piece[] {
  const isZipped = bytes[0] === 0x1f && bytes[1] === 0x8b
  const { layers } = new VectorTile(new PbfReader(isZipped ? gunzipSync(bytes) : bytes))
  const scale = 2 ** (square.z - tile.z)
  const [tileX, tileY] = [(tile.x * scale - origin.x) * SIDE, (tile.y * scale - origin.y) * SIDE]
  const [x, y] = [(square.x - origin.x) * SIDE, (square.y - origin.y) * SIDE]
  const pieces: Piece[] = []
  for (const [name, kindOf] of Object.entries(LAYERS)) {
    for (let i = 0; i < (layers[name]?.length ?? 0); i++) {
      const feature = layers[name].feature(i)
      const kind = feature.properties.Viz === HIDDEN ? undefined : kindOf(feature.properties)
      if (!kind) continue
      const unit = (SIDE * scale) / feature.extent
      // Where a tile cuts a building, the cut is no wall.
      const inset = kind.is === 'building' ? HAIR : -HAIR
      const frame = { left: x + inset, bottom: y + inset, right: x + SIDE - HAIR, top: y + SIDE - HAIR }
      for (const points of feature.loadGeometry()) {
        const placed = points.map((point) => ({ x: tileX + point.x * unit, y: tileY + point.y * unit }))
        for (const line of crop(placed, frame)) pieces.push({ kind, line, square, unit })
      }
    }
  }
  return pieces
}

interface End {
  piece: Piece
  isStart: boolean
  point: GeomPoint
}

/** Makes whole what the borders of tiles have cut. */
function joinAtBorders(pieces: readonly Piece[]): Pick<Piece, 'kind' | 'line'>[] {
  const endsOf = new Map(
    pieces.map((piece) => [
      piece,
      [true, false].map((isStart) => ({
        piece,
        isStart,
        point: isStart ? piece.line[0] : lastOf(piece.line),
      })),
    ]),
  )
  const partners = pairEnds([...endsOf.values()].flat().filter(isOnBorder))
  const left = new Set(pieces)
  /** The line with all that follows its last end. */
  const extend = (start: Polyline, last: End): Polyline => {
    let line = start
    for (
      let next = partners.get(last);
      next;
      next = partners.get(endsOf.get(next.piece)![next.isStart ? 1 : 0])
    ) {
      const { piece, isStart } = next
      if (!left.delete(piece)) break
      line = weld(line, isStart ? piece.line : piece.line.toReversed(), piece.unit)
    }
    return line
  }
  return pieces.flatMap((piece) => {
    if (!left.delete(piece)) return []
    const [start, stop] = endsOf.get(piece)!
    const line = extend(extend(piece.line, stop).toReversed(), start).toReversed()
    const isRing =
      partners.has(start) && line.length > 3 && line[0].distance(lastOf(line)) <= SEAM * piece.unit
    return { kind: piece.kind, line: isRing ? closeRing(line, piece.unit) : line }
  })
}

function isOnBorder({ point, piece }: End): boolean {
  const isNear = (at: number) => Math.abs(at - Math.round(at / SIDE) * SIDE) <= SEAM * piece.unit
  return isNear(point.x) || isNear(point.y)
}

/** The nearest first. */
function pairEnds(ends: readonly End[]): Map<End, End> {
  const kinds = ends.map(({ piece }) => JSON.stringify(piece.kind))
  const pairs = ends.flatMap((a, i) =>
    ends.flatMap((b, j) => {
      if (j <= i || kinds[i] !== kinds[j] || a.piece.square === b.piece.square) return []
      const gap = a.point.distance(b.point)
      return gap <= SEAM * Math.max(a.piece.unit, b.piece.unit) ? { a, b, gap } : []
    }),
  )
  const partners = new Map<End, End>()
  for (const { a, b } of pairs.sort((first, second) => first.gap - second.gap))
    if (!partners.has(a) && !partners.has(b)) partners.set(a, b).set(b, a)
  return partners
}

/** The point on the border stays only when it is a corner. */
function weld(first: Polyline, second: Polyline, unit: number): Polyline {
  const [before, joint, after] = [first[first.length - 2], lastOf(first).MidPoint(second[0]), second[1]]
  const isCorner = new GeomLine(before, after).getPointClosest(joint).distance(joint) > unit
  return [...first.slice(0, -1), ...(isCorner ? [joint] : []), ...second.slice(1)]
}

function closeRing(line: Polyline, unit: number): Polyline {
  return weld(line.slice(1), line.slice(0, 2), unit)
}

function segmentsOf(line: Polyline): GeomLine[] {
  return line.slice(1).map((point, i) => new GeomLine(line[i], point))
}

interface NameLine {
  name: string
  segment: GeomLine
}

/** A name holds until another begins. */
function splitByName(line: Polyline, names: readonly NameLine[], meter: number) {
  const runs: { name: string | undefined; line: GeomPoint[] }[] = [{ name: undefined, line: [line[0]] }]
  for (const segment of segmentsOf(line)) {
    const name = findName(segment, names, meter)
    const run = runs[runs.length - 1]
    run.name ??= name
    if (name && name !== run.name) runs.push({ name, line: [segment.ptStart, segment.ptStop] })
    else run.line.push(segment.ptStop)
  }
  return runs
}

/** The name that lies along most of the segment. */
function findName(segment: GeomLine, names: readonly NameLine[], meter: number): string | undefined {
  const direction = ({ ptStart, ptStop }: GeomLine) => ptStart.getInclineAngle(ptStop)
  const mostSine = sinDeg(NAME_BEND_DEGREES)
  const alongside = names.filter(
    (other) => Math.abs(Math.sin(direction(other.segment) - direction(segment))) < mostSine,
  )
  const count = Math.ceil(segment.getLength() / (NAME_STEP * meter))
  const votes = new Map<string, number>()
  for (let i = 0; i < count; i++) {
    const point = segment.getPointAtPercent((i + 0.5) / count)
    let [nearest, name] = [NAME_REACH * meter, '']
    for (const other of alongside) {
      const distance = other.segment.getPointClosest(point).distance(point)
      if (distance < nearest) [nearest, name] = [distance, other.name]
    }
    if (name) votes.set(name, (votes.get(name) ?? 0) + 1)
  }
  return [...votes].sort((a, b) => b[1] - a[1])[0]?.[0]
}

import { agentName, Color, role, TransparentColor } from '../tenum'
import type { GeomSegment } from '../utility/GeomIntersect'
import type { GeomLine } from '../utility/GeomLine'
import { readPolyArc } from '../utility/GeomPath'
import type { GeomPoint } from '../utility/GeomPoint'
import { GeomRect } from '../utility/GeomRect'
import { cornerFills } from './corners'
import { interiorSide } from './faces'
import { openingAngle, type Swing, swing } from './hingedDoors'
import { clamp, moved, type Offset } from './lines'
import { type DoorState, gapOf, type Opening, type OpeningKind, pieceOf, type Span, spanOf } from './openings'
import { DEFAULT_WALL_DEPTH, type Plan, type Wall } from './Plan'

// What each kind of opening looks like, and what its handles do. Inches.

/** One line of an opening's picture. */
export interface OpeningPart {
  d: string
  width: number
  /** In place of the opening's own. */
  color?: string
  isUnseen?: boolean
  isDashed?: boolean
}

/** An opening in its wall. */
interface Setting {
  plan: Plan
  opening: Opening
  wall: Wall
  span: Span
  leafDepth: number
}

/** What the item from which an opening is made says about it. */
export interface DoorOptions {
  align?: unknown
  isClone?: unknown
  doorHeight?: unknown
  showOverhead?: unknown
}

interface Kind {
  role: string
  initial?(options: DoorOptions, wall: Wall): DoorState
  /** What a copy of it takes over. */
  options?(opening: Opening): DoorOptions
  /** By role, the lowest first. */
  parts(setting: Setting): Record<string, OpeningPart | undefined>
  /** The rectangle that shows it to be selected: a stretch of the wall, and how far it reaches to the left. */
  marks?(setting: Setting): [along: Span, across: Span]
  handles?(setting: Setting): GeomPoint[]
  /** The first handle has the index 0. */
  drag?(setting: Setting, index: number, offset: Offset): DoorState
}

const LEAF_DEPTH = 2
/** By which each sliding panel reaches beyond the middle. */
const OVERLAP = 0.5
/** A panel never hides quite behind the other. */
const WIDEST_SLIDE = 0.967
const GARAGE_HEIGHT = 84
const LOWEST_GARAGE = 12
const OVERHEAD_LINE = 0.5

const { door } = role.structureDoor

const line = (segment: GeomSegment, width: number, look?: Partial<OpeningPart>): OpeningPart => ({
  d: segment.getSvgPathData(),
  width,
  ...look,
})
const inset = ([from, to]: Span, by: number): Span => [from + by, to - by]
const middleOf = ([from, to]: Span) => (from + to) / 2

/** Makes the whole gap answer to the pointer. */
const unseenGap = ({ opening, wall }: Setting) =>
  line(pieceOf(wall, gapOf(opening, wall)), wall.depth, { isUnseen: true })

const whiteGap = ({ wall, span }: Setting) =>
  line(pieceOf(wall, inset(span, wall.depth / 12)), wall.depth, { color: Color.white })

const doorway: Kind = {
  role: role.structureWallOpening.doorway,
  parts: (setting) => ({ opening: unseenGap(setting) }),
}

const standardWindow: Kind = {
  role: role.structureWindow.window,
  parts: (setting) => ({
    render: line(pieceOf(setting.wall, setting.span), (setting.wall.depth * 7) / 6),
    opening: whiteGap(setting),
  }),
  marks: ({ span, wall: { depth } }) => [
    inset(span, depth / 24),
    inset([-depth / 2, depth / 2], -depth / 24),
  ],
}

// ── Hinged doors

/** The leaf runs with the wall, wherever it is hinged. */
function hinged({ wall, leafDepth }: Setting, span: Span, atStop: boolean, degrees: number): Swing {
  const closed = pieceOf(wall, span)
  const { leaf, sweep } = swing(atStop ? closed.reverse() : closed, degrees, leafDepth, wall.depth)
  return { leaf: atStop ? leaf.reverse() : leaf, sweep }
}

function leafParts({ leaf, sweep }: Swing, { leafDepth }: Setting) {
  return [line(leaf, leafDepth), sweep && line(sweep, leafDepth / 4)]
}

const leafSpan = ({ span, leafDepth }: Setting) => inset(span, leafDepth / 4)

function singleLeaf(setting: Setting): Swing {
  const { openAtStart, openAtStop } = setting.opening
  return hinged(setting, leafSpan(setting), !openAtStart, openAtStart || openAtStop || 0)
}

const standard: Kind = {
  role: door,
  initial: () => ({ openAtStart: 90, openAtStop: 0 }),
  parts(setting) {
    const [render, sweep] = leafParts(singleLeaf(setting), setting)
    return { opening: unseenGap(setting), render, sweep }
  },
  handles(setting) {
    const { leaf } = singleLeaf(setting)
    return [leaf.ptStart, leaf.ptStop]
  },
  /** The end that is dragged becomes the free one. */
  drag(setting, index, offset) {
    const closed = pieceOf(setting.wall, leafSpan(setting))
    const point = moved(this.handles!(setting)[index], offset)
    const degrees = openingAngle(index ? closed : closed.reverse(), point, setting.leafDepth)
    return index ? { openAtStart: degrees, openAtStop: 0 } : { openAtStart: 0, openAtStop: degrees }
  },
}

function twoLeaves(setting: Setting): Swing[] {
  const { openAtStart = 0, openAtStop = 0 } = setting.opening
  const [from, to] = leafSpan(setting)
  const [middle, slit] = [middleOf(setting.span), setting.leafDepth / 8]
  return [
    hinged(setting, [from, middle - slit], false, openAtStart),
    hinged(setting, [middle + slit, to], true, -openAtStop),
  ]
}

const french: Kind = {
  role: door,
  initial: () => ({ openAtStart: 90, openAtStop: 90 }),
  parts(setting) {
    const [door1, sweep1, door2, sweep2] = twoLeaves(setting).flatMap((leaf) => leafParts(leaf, setting))
    return { opening: unseenGap(setting), door1, sweep1, door2, sweep2 }
  },
  handles(setting) {
    const [first, second] = twoLeaves(setting)
    return [first.leaf.ptStop, second.leaf.ptStart]
  },
  drag(setting, index, offset) {
    const closed = pieceOf(setting.wall, [leafSpan(setting)[index], middleOf(setting.span)])
    const degrees = openingAngle(closed, moved(this.handles!(setting)[index], offset), setting.leafDepth)
    return index ? { openAtStop: 0 - degrees } : { openAtStart: degrees }
  },
}

// ── Doors that slide

function panels({ opening, wall, span: [from, to], leafDepth }: Setting): GeomLine[] {
  const length = opening.length / 2 + OVERLAP
  const start = from + length * (opening.pctOpenDoor1 ?? 0)
  const stop = to - length * (opening.pctOpenDoor2 ?? 0)
  return [
    pieceOf(wall, [start, start + length], leafDepth / 2),
    pieceOf(wall, [stop - length, stop], -leafDepth / 2),
  ]
}

const sliding: Kind = {
  role: door,
  initial: () => ({ pctOpenDoor1: 0, pctOpenDoor2: 0 }),
  parts(setting) {
    const [door1, door2] = panels(setting).map((panel) => line(panel, setting.leafDepth))
    return { opening: unseenGap(setting), door1, door2 }
  },
  handles(setting) {
    const [first, second] = panels(setting)
    return [first.ptStart, second.ptStop]
  },
  drag(setting, index, offset) {
    const half = setting.opening.length / 2
    const { fromStart } = setting.wall.axis.getOffsetsToPoint(
      moved(panels(setting)[index].getMidPoint(), offset),
    )
    const slid = (fromStart - middleOf(setting.span)) * (index ? -1 : 1) + half / 2
    const part = clamp(slid / half, 0, WIDEST_SLIDE)
    return index ? { pctOpenDoor2: part } : { pctOpenDoor1: part }
  },
}

function pocketLeaf({ opening, wall, span }: Setting): GeomLine {
  const half = opening.length / 2
  const start = span[0] + half * (opening.doorPositionPct ?? 0.5)
  return pieceOf(wall, [start, start + half])
}

const pocket: Kind = {
  role: door,
  /** "Left" is the left end as the user sees it, or the upper one. A copy keeps the side of its wall. */
  initial({ align, isClone }, { axis }) {
    const { ptStart, ptStop } = axis
    const runsBack = axis.isVertical() ? ptStart.y < ptStop.y : ptStart.x > ptStop.x
    return { wallOpeningAtStart: (align !== 'right') !== (runsBack && !isClone), doorPositionPct: 0.5 }
  },
  options: ({ wallOpeningAtStart }) => ({ align: wallOpeningAtStart ? 'left' : 'right', isClone: true }),
  parts(setting) {
    const { opening, wall, leafDepth } = setting
    const otherHalf = gapOf({ ...opening, wallOpeningAtStart: !opening.wallOpeningAtStart }, wall)
    return {
      opening: unseenGap(setting),
      pocket: line(pieceOf(wall, otherHalf), 1.5 * leafDepth, { color: Color.white }),
      render: line(pocketLeaf(setting), leafDepth),
    }
  },
  handles: (setting) => [pocketLeaf(setting)[setting.opening.wallOpeningAtStart ? 'ptStart' : 'ptStop']],
  drag(setting, _index, offset) {
    const { fromStart } = setting.wall.axis.getOffsetsToPoint(moved(pocketLeaf(setting).ptStart, offset))
    return { doorPositionPct: clamp((fromStart - setting.span[0]) / (setting.opening.length / 2), 0, 1) }
  },
}

/** The pocket changes sides; a door that was shut stays shut. */
export function flippedPocket(opening: Opening, wallOpeningAtStart: boolean): Opening {
  if (wallOpeningAtStart === Boolean(opening.wallOpeningAtStart)) return opening
  return {
    ...opening,
    wallOpeningAtStart,
    doorPositionPct: clamp(1 - (opening.doorPositionPct ?? 0.5), 0, 1),
  }
}

// ── Garage doors

export const garageHeight = (opening: Opening) => opening.height ?? GARAGE_HEIGHT

export const showsOverhead = (opening: Opening) => opening.showOverhead !== false

/** How far the raised door reaches to the left of the wall. */
const overheadReach = ({ plan, opening, wall }: Setting) => interiorSide(plan, wall) * garageHeight(opening)

function overheadParts(setting: Setting) {
  const { wall, span } = setting
  const reach = overheadReach(setting)
  const { ptStart: q1, ptStop: q4 } = pieceOf(wall, span)
  const { ptStart: q2, ptStop: q3 } = pieceOf(wall, span, reach)
  const d = `M${q1} L${q2} L${q3} L${q4} M${q4} L${q2} M${q1} L${q3}`
  return {
    overheadFill: line(pieceOf(wall, span, reach / 2), Math.abs(reach), { color: TransparentColor }),
    overheadVisual: { d, width: OVERHEAD_LINE, isDashed: true },
  }
}

const garage: Kind = {
  role: door,
  initial: ({ doorHeight, showOverhead = true }) => ({
    height:
      Number.isFinite(Number(doorHeight)) && Number(doorHeight) > 0 ? Number(doorHeight) : GARAGE_HEIGHT,
    showOverhead: Boolean(showOverhead),
  }),
  options: (opening) => ({ doorHeight: garageHeight(opening), showOverhead: Number(showsOverhead(opening)) }),
  parts: (setting) => ({
    opening: whiteGap(setting),
    door: line(pieceOf(setting.wall, setting.span), 3),
    overheadFill: undefined,
    overheadVisual: undefined,
    ...(showsOverhead(setting.opening) && overheadParts(setting)),
  }),
  marks(setting) {
    const half = setting.wall.depth / 2
    const reach = showsOverhead(setting.opening) ? overheadReach(setting) : half
    return [setting.span, reach > 0 ? [-half, reach] : [reach, half]]
  },
}

/** No higher than the room in front of it lets it be raised. */
export function withHeight(plan: Plan, opening: Opening, height: number): Opening {
  const wall = plan.wallOf(opening)
  const box = plan.box!
  const { cx, cy } = wall.axis.ptStop.subtract(wall.axis.ptStart)
  const half = wall.depth / 2
  const side = interiorSide(plan, wall)
  const inward = box.getVertices().map((corner) => side * wall.axis.getOffsetsToPoint(corner).normal)
  const extent = Math.abs(cy) > Math.abs(cx) ? box.Width() : box.Height()
  const room = wall.axis.isVerticalOrHorizontal() ? Math.max(...inward) + half : extent
  const limit = room - half - OVERHEAD_LINE - DEFAULT_WALL_DEPTH
  return { ...opening, height: Math.min(height, Math.max(limit, LOWEST_GARAGE)) }
}

// ── For all kinds

const KINDS: Readonly<Record<OpeningKind, Kind>> = {
  [agentName.structureWallOpening]: doorway,
  [agentName.structureDoorStandard]: standard,
  [agentName.structureDoorFrench]: french,
  [agentName.structureDoorPocket]: pocket,
  [agentName.structureDoorSliding]: sliding,
  [agentName.structureDoorGarage]: garage,
  [agentName.structureWindowStandard]: standardWindow,
}

function settingOf(plan: Plan, opening: Opening): Setting {
  const wall = plan.wallOf(opening)
  return { plan, opening, wall, span: spanOf(opening, wall), leafDepth: opening.depth ?? LEAF_DEPTH }
}

export const roleOfOpening = (kind: OpeningKind) => KINDS[kind].role

export function initialDoorState(kind: OpeningKind, options: DoorOptions, wall: Wall): DoorState {
  return KINDS[kind].initial?.(options, wall) ?? {}
}

export function optionsOfCopy(opening: Opening): DoorOptions {
  return KINDS[opening.kind].options?.(opening) ?? {}
}

export function openingParts(plan: Plan, opening: Opening): Record<string, OpeningPart | undefined> {
  return KINDS[opening.kind].parts(settingOf(plan, opening))
}

/** Around its lines, whatever their width. */
export function openingBox(plan: Plan, opening: Opening): GeomRect {
  const wall = plan.wallOf(opening)
  const { ptStart, ptStop } = pieceOf(wall, spanOf(opening, wall))
  return Object.values(openingParts(plan, opening))
    .flatMap((part) => (part && readPolyArc(part.d).getBoundingBox()) ?? [])
    .reduce((all, box) => all.IncludeRect(box), new GeomRect(ptStart, ptStop))
}

const extents = new WeakMap<Plan, GeomRect>()

/** Around the walls, their corners and their doors; nothing without walls. */
export function extentOf(plan: Plan): GeomRect | undefined {
  const extent = extents.get(plan) ?? plan.box
  if (!extent || extents.has(plan)) return extent?.clone()
  for (const wall of plan.walls) {
    for (const point of cornerFills(plan, wall).flatMap((fill) => fill?.points ?? []))
      extent.IncludePoint(point)
  }
  for (const opening of plan.openings) extent.IncludeRect(openingBox(plan, opening))
  extents.set(plan, extent)
  return extent.clone()
}

/** The corners of the rectangle that shows it to be selected. */
export function openingOutline(plan: Plan, opening: Opening): GeomPoint[] {
  const setting = settingOf(plan, opening)
  const { span, wall } = setting
  const [along, across] = KINDS[opening.kind].marks?.(setting) ?? [span, [-wall.depth / 2, wall.depth / 2]]
  const [right, left] = across.map((distance) => pieceOf(wall, along, distance))
  return [right.ptStart, right.ptStop, left.ptStop, left.ptStart]
}

export function openingHandles(plan: Plan, opening: Opening): GeomPoint[] {
  return KINDS[opening.kind].handles?.(settingOf(plan, opening)) ?? []
}

export function dragOpeningHandle(plan: Plan, opening: Opening, index: number, offset: Offset): Opening {
  return { ...opening, ...KINDS[opening.kind].drag?.(settingOf(plan, opening), index, offset) }
}

import type { GeomAlign } from '../utility/GeomAlign'
import { arcOf, itemsOf, segmentsOf } from '../utility/GeomPath'
import type { PointLike } from '../utility/GeomPoint'
import type { GeomPolyArc } from '../utility/GeomPolyArc'
import { GeomRect } from '../utility/GeomRect'
import { Matrix } from '../utility/Matrix'
import { type ArcItem, type PathItem, parsePath, writePath } from '../utility/pathData'
import { round } from '../utility/UtilityMath'

// How the figures of a linear symbol are laid along its axis. Inches; a positive offset is to the left.

const MIN_SPACING = 0.1
const MAX_COPIES = 20_000
/** A copy that belongs at the very end isn't lost to rounding. */
const SLACK = 1e-6
const DECIMALS = 5

type Path = readonly Readonly<PathItem>[]

/** How the content of one wrapper follows the axis. */
export interface Repetition {
  normalOffset: number
  /** From one copy to the next. */
  repeatOffset: number
  distFromStart: number
  /** Where there is no spacing: "once", "terminatorOne" or "terminatorBoth". */
  repeatRule?: string
}

export interface Figure {
  /** Empty for one that has no outline to give: it counts all the same. */
  path: Path
  /** It follows the curves of the axis; any other is turned as a whole. */
  isBent: boolean
}

interface Station {
  distance: number
  isMirrored?: boolean
}

export const repeats = ({ repeatOffset }: Repetition): boolean => repeatOffset >= MIN_SPACING

function stations(first: number, spacing: number, last: number, most: number): Station[] {
  const length = Math.min(Math.floor((last - first + SLACK) / spacing) + 1, most)
  return Array.from({ length }, (_, n) => ({ distance: first + n * spacing }))
}

function stationsByRule(rule: string | undefined, once: number, first: number, last: number): Station[] {
  if (rule === 'once') return [{ distance: once }]
  if (rule === 'terminatorOne') return [{ distance: last }]
  return rule === 'terminatorBoth' ? [{ distance: first }, { distance: last, isMirrored: true }] : []
}

/** Takes the centre of something to its place beside the axis, and turns it the way that runs. */
function placing({ ptAlign, rotateDeg }: GeomAlign, center: PointLike, isMirrored = false): Matrix {
  return Matrix.translation(ptAlign.x, ptAlign.y)
    .rotate(rotateDeg)
    .scale(isMirrored ? -1 : 1, 1)
    .translate(-center.x, -center.y)
}

/** Where the copies of whole shapes with these centres go. Of those that repeat, the first fills the axis. */
export function placeShapes(
  axis: GeomPolyArc,
  centers: readonly PointLike[],
  rule: Repetition,
): { index: number; matrix: Matrix }[] {
  const length = axis.getLength()
  if (!(length > 0)) return []
  const places = repeats(rule)
    ? stations(rule.distFromStart, rule.repeatOffset, length, MAX_COPIES)
    : stationsByRule(rule.repeatRule, rule.distFromStart, 0, length)
  const copied = repeats(rule) ? centers.slice(0, 1) : centers
  return places.flatMap(({ distance, isMirrored }) => {
    const align = axis.getAlignmentAtLength(distance, rule.normalOffset)!
    return copied.map((center, index) => ({ index, matrix: placing(align, center, isMirrored) }))
  })
}

export interface LaidFigures {
  pathData: string
  box: GeomRect
  count: number
  /** Which edge of a fill they would be: 1 the left, -1 the right, 0 neither. */
  side: number
}

/** All copies of the figures of one wrapper, as one path. */
export function layFigures(axis: GeomPolyArc, figures: readonly Figure[], rule: Repetition): LaidFigures {
  const { normalOffset: offset, repeatOffset: spacing, distFromStart: start } = rule
  const length = axis.getLength()
  const firstBent = figures.find(({ isBent }) => isBent)
  const frame = boxOfPath((repeats(rule) ? (firstBent ?? figures[0]) : figures.at(-1))?.path ?? [])
  const copies: Path[] = []
  let next = 0
  for (const figure of length > 0 ? figures : []) {
    const bends = figure.isBent && repeats(rule)
    const first = bends ? next : start
    const last = bends && figure === firstBent ? length - frame.Width() / 2 : length
    const places = repeats(rule)
      ? stations(first, spacing, last, MAX_COPIES - copies.length)
      : stationsByRule(rule.repeatRule, 0, start, length - start)
    next = first + places.length * spacing
    const center = (bends ? frame : boxOfPath(figure.path)).Center()
    for (const { distance, isMirrored } of places) {
      const onAxis = ({ x, y }: PointLike) =>
        axis.getAlignmentAtLength(distance + x - frame.left, offset + y - center.y)!.ptAlign
      if (bends) copies.push(bend(figure.path, onAxis))
      else
        copies.push(
          turn(figure.path, placing(axis.getAlignmentAtLength(distance, offset)!, center, isMirrored)),
        )
    }
  }
  const side = frame.Height() + offset > Math.abs(offset) ? 1 : -Number(offset < 0)
  const path = copies.flat()
  return { pathData: writePath(path), box: boxOfPath(path), count: copies.length, side: side || 0 }
}

export function boxOfPath(path: Path): GeomRect {
  const points = path.filter((item) => item.type !== 'Z')
  const box = new GeomRect({ x: points[0]?.x ?? 0, y: points[0]?.y ?? 0 })
  for (const [at, item] of points.entries()) {
    if (item.type === 'A' && at > 0) box.IncludeRect(arcOf(points[at - 1], item).getBoundingBox())
    else box.IncludePoint(item)
  }
  return box
}

type Mapping = (point: PointLike) => PointLike

function moved(item: Readonly<PathItem>, map: Mapping): PathItem {
  if (item.type === 'Z') return item
  const place = (x: number, y: number) => {
    const point = map({ x, y })
    return [round(point.x, DECIMALS), round(point.y, DECIMALS)]
  }
  const copy = { ...item }
  ;[copy.x, copy.y] = place(item.x, item.y)
  if ('x1' in copy) [copy.x1, copy.y1] = place(copy.x1, copy.y1)
  if ('x2' in copy) [copy.x2, copy.y2] = place(copy.x2, copy.y2)
  return copy
}

/** For a matrix that keeps sizes. */
function turn(path: Path, matrix: Matrix): PathItem[] {
  const mirrors = matrix.determinant < 0
  return path.map((item) => {
    const copy = moved(item, (point) => matrix.apply(point))
    return copy.type === 'A' && mirrors ? { ...copy, sweepFlag: !copy.sweepFlag } : copy
  })
}

/** Lines stay straight between their ends; arcs pass through where their middle goes. */
export function bend(path: Path, map: Mapping): PathItem[] {
  return path.map((item, at) => {
    const copy = moved(item, map)
    const from = path[at - 1]
    if (item.type !== 'A' || !from || from.type === 'Z') return copy
    return arcThrough(map(from), map(arcOf(from, item).getMidPoint()), copy as ArcItem)
  })
}

function arcThrough(start: PointLike, middle: PointLike, { x, y }: PointLike): PathItem {
  const [ax, ay, bx, by] = [middle.x - start.x, middle.y - start.y, x - middle.x, y - middle.y]
  const cross = ax * by - ay * bx
  if (Math.abs(cross) < SLACK) return { type: 'L', x, y }
  const sides = Math.hypot(ax, ay) * Math.hypot(bx, by) * Math.hypot(ax + bx, ay + by)
  const r = round(sides / Math.abs(2 * cross), DECIMALS)
  return {
    type: 'A',
    r1: r,
    r2: r,
    angle: 0,
    largeArcFlag: ax * bx + ay * by < 0,
    sweepFlag: cross > 0,
    x,
    y,
  }
}

/** The area between edges that all run the way of the axis; nothing when there is no left one to begin with. */
export function fillBetween(left: readonly string[], right: readonly string[]): string | undefined {
  const there = left.flatMap((edge) => joined(parsePath(edge)))
  const back = right.toReversed().flatMap((edge) => {
    const segments = segmentsOf(joined(parsePath(edge))).reverse()
    for (const segment of segments) segment.reverse()
    return itemsOf(segments).map(asLine)
  })
  return there.length ? writePath([...there, ...back, { type: 'Z' }]) : undefined
}

const asLine = (item: PathItem): PathItem => (item.type === 'M' ? { ...item, type: 'L' } : item)

const joined = (path: PathItem[]) => path.map((item, at) => (at ? asLine(item) : item))

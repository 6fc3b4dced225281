import { agentName } from '../../../tenum'
import type { GeomPoint } from '../../../utility/GeomPoint'
import { getTopLevelShape } from '../../../utility/UtilitySvg'
import { agentOf, registerShape } from '../../agents'
import { segmentMenuItem } from '../../segmentMenu'
import type { ActionButtonDefs, Dimensions, MenuItem } from '../../types'
import * as arcSize from './arcSize'
import { EditedPath } from './editing'
import type { PathItems } from './vertices'

/** An open path of lines and arcs. */
export class PolyArc extends EditedPath {
  override propertyUI = 'ArcPropertyUI'

  /** Only a single segment has properties. */
  override getPropertyUI(): string | undefined {
    return arcSize.isOneSegment(this.getItems()) ? this.propertyUI : undefined
  }

  /** A path of several lines is straight too: it has no arcs. */
  isStraight(): boolean {
    return this.readPath().arrSegments.every((segment) => segment.declaredClass === 'kavri.GeomLine')
  }
  /** Of a path that is one arc. */
  getCircleCenter(): GeomPoint | undefined {
    const [segment, another] = this.readPath().arrSegments
    return !another && segment?.declaredClass === 'kavri.GeomArc' ? segment.getCircleCenter() : undefined
  }

  getChord(): number | undefined {
    return this.readSize(arcSize.getChord)
  }
  setChord(chord: number): void {
    this.changeSize((items) => arcSize.setChord(items, chord))
  }
  getMiddleOrdinate(): number | undefined {
    return this.readSize(arcSize.getMiddleOrdinate)
  }
  setMiddleOrdinate(ordinate: number): void {
    this.changeSize((items) => arcSize.setMiddleOrdinate(items, ordinate))
  }
  getRadius(): number | undefined {
    return this.readSize(arcSize.getRadius)
  }
  setRadius(radius: number): void {
    this.changeSize((items) => arcSize.setRadius(items, radius))
  }
  private readSize(read: (items: PathItems) => number): number | undefined {
    const items = this.getItems()
    return arcSize.isOneSegment(items) ? read(items) : undefined
  }
  private changeSize(change: (items: PathItems) => void): void {
    if (arcSize.isOneSegment(this.getItems())) this.changeItems(change)
  }
  override getDimensions(): Dimensions | undefined {
    if (!arcSize.isOneSegment(this.getItems())) return undefined
    return {
      chord: [() => this.getChord() ?? 0, (chord) => this.setChord(chord)],
      ordinate: [() => this.getMiddleOrdinate() ?? 0, (ordinate) => this.setMiddleOrdinate(ordinate)],
      radius: [() => this.getRadius() ?? 0, (radius) => this.setRadius(radius)],
    }
  }

  override getActionButtonDefs(): ActionButtonDefs | undefined {
    const [start, stop] = [this.getPointStart(), this.getPointStop()]
    if (!start || !stop) return undefined
    const middle = this.getMidPoint()
    const [atStart, atStop] =
      stop.x < start.x
        ? stop.y < start.y
          ? (['tr', 'bl'] as const)
          : (['br', 'tl'] as const)
        : stop.y < start.y
          ? (['tl', 'br'] as const)
          : (['bl', 'tr'] as const)
    return { [atStart]: start, [atStop]: stop, mr: middle, ml: middle }
  }

  override addCustomSegmentMenus(items: MenuItem[], point: GeomPoint): void {
    const { arrSegments } = this.readPath()
    const several = arrSegments.length > 1
    const vertex = this.getNearestVertex(point)
    const isInner = vertex > 0 && vertex < arrSegments.length
    if (several) items.push(segmentMenuItem(isInner ? 'segmentMerge' : 'segmentDelete', vertex))
    items.push(segmentMenuItem('segmentSplit', this.getIndexOfSegmentClosestToPt(arrSegments, point)))
    if (several) items.push(segmentMenuItem('smoothPath'))
    const isClosed = /z\s*$/i.test(this.getSvgPathData())
    if (several && !isClosed && this.getTopLevelAgent().canSetClosedPathProfile())
      items.push(segmentMenuItem('closePath'))
  }
  /** The first of several that are equally near. */
  protected getNearestVertex(point: GeomPoint): number {
    const { arrSegments } = this.readPath()
    const vertices = [
      ...arrSegments.map((segment) => segment.ptStart),
      ...arrSegments.slice(-1).map((s) => s.ptStop),
    ]
    const distances = vertices.map((vertex) => vertex.distanceSquared(point))
    return Math.max(0, distances.indexOf(Math.min(...distances)))
  }
  private getTopLevelAgent() {
    return agentOf(getTopLevelShape(this.node) ?? this.node)
  }
}

registerShape(agentName.polyArc, PolyArc)

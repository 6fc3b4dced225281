/*
 * Keeps a path in the `d` attribute of its node and in no field here, so each reader parses that
 * text anew. Edits take one route: the text becomes a list of items, a callback changes the list,
 * and the list is written back as text. Whole-path moves work on the vertices of that list. The
 * transformed copy and the centre of the box go through geometric segments instead.
 */
import { type _PosnBase, PosnPath } from '../../../position'
import { svgAttr } from '../../../tenum'
import type { GeomSegment } from '../../../utility/GeomIntersect'
import { itemsOf, readPolyArc } from '../../../utility/GeomPath'
import type { GeomPoint, PointLike } from '../../../utility/GeomPoint'
import type { GeomPolyArc } from '../../../utility/GeomPolyArc'
import type { BoxLike } from '../../../utility/GeomRect'
import type { AffineMatrix } from '../../../utility/Matrix'
import { readPath, writePath } from '../../../utility/pathData'
import { agentOf } from '../../agents'
import { PathCore } from '../../pathCore'
import { createPolyArcOf } from './create'
import { type PathItems, shiftVertex, vertexAt } from './vertices'

/** A path element: its data as items, and what moves it as a whole. */
export abstract class PathElement extends PathCore {
  /** The text of the path, with every digit. */
  override getSvgPathData(): string {
    return this.node.getAttribute(svgAttr.d) ?? ''
  }
  setSvgPathData(pathData: string): void {
    this.node.setAttribute(svgAttr.d, pathData)
  }
  protected override readPath(): GeomPolyArc {
    return readPolyArc(this.node.getAttribute(svgAttr.d) ?? '')
  }
  /** A list that may be changed and given back to `setItems`. */
  protected getItems(): PathItems {
    return [...readPath(this.node.getAttribute(svgAttr.d) ?? '')]
  }
  protected setItems(items: PathItems): void {
    this.setSvgPathData(writePath(items))
  }
  /**
   * `change` must edit the list in place, since its return value is ignored. Nothing reaches the
   * node until the list is written back, so a callback that throws leaves the path as it was.
   */
  protected changeItems(change: (items: PathItems) => void): void {
    const items = this.getItems()
    change(items)
    this.setItems(items)
  }

  override setPath(segments: readonly GeomSegment[]): void {
    // An empty list would leave no start point to write, so the old path data stays.
    if (segments.length) this.setItems(itemsOf(segments))
  }
  protected override createPart(segments: readonly GeomSegment[], role?: string | null): SVGElement {
    return createPolyArcOf(segments, role)
  }

  override getPointStart(): GeomPoint | null {
    return vertexAt(this.getItems(), 0) ?? null
  }
  override getPointStop(): GeomPoint | null {
    const items = this.getItems()
    // A closing `Z` carries no x and y of its own, so a closed path stops at its first vertex.
    return vertexAt(items, items.length - 1) ?? vertexAt(items, 0) ?? null
  }
  setPointStart(point: PointLike): void {
    this.changeItems((items) => placeVertex(items, 0, point))
  }
  setPointStop(point: PointLike): void {
    this.changeItems((items) => placeVertex(items, items.length - 1, point))
  }

  /** While only the start is drawn, the box is that point. */
  override getUntransformedBoundingBox(): BoxLike | undefined {
    const start = this.getPointStart()
    return (
      super.getUntransformedBoundingBox() ??
      (start ? { x: start.x, y: start.y, width: 0, height: 0 } : undefined)
    )
  }

  override getPosition(): PosnPath {
    return new PosnPath({ pathData: this.node.getAttribute(svgAttr.d) ?? '' })
  }
  /**
   * The cast holds only for records like those from `getPosition`, which carry the whole path
   * text.
   */
  override setPosition(record: _PosnBase): void {
    this.setSvgPathData((record as PosnPath).pathData)
  }

  override offset(dx: number, dy: number): void {
    this.changeItems((items) => {
      for (const k of items.keys()) shiftVertex(items, k, dx, dy)
    })
  }
  override rotate(angleDeg: number, ptPivot?: GeomPoint): void {
    this.rotatePoints(angleDeg, ptPivot)
  }
  /** Turns the path itself; without a pivot, about the centre of its box. */
  rotatePoints(angleDeg: number, ptPivot?: PointLike): void {
    // The pivot is fixed before any vertex moves, so all of them turn about the same point. Arcs
    // need no other change: their radii and flags survive a turn.
    const center = ptPivot ?? this.getBoxCenter()
    this.changeItems((items) => {
      for (const k of items.keys()) {
        const point = vertexAt(items, k)
        point?.rotateDeg(angleDeg, center)
        if (point) placeVertex(items, k, point)
      }
    })
  }
  /** In the coordinates of the path data. */
  protected getBoxCenter(): GeomPoint {
    return this.readPath().getBoundingBox()?.Center() ?? this.getBoundingBoxCenter()
  }

  /**
   * Works on segments because a matrix can change radii as well as vertices: scaling by 2 turns a
   * radius of 50 into 100.
   */
  override cloneTransformed(matrix: AffineMatrix): SVGElement {
    const copy = this.clone()
    const segments = this.readPath().arrSegments.map((segment) => segment.cloneTransformed(matrix))
    agentOf<PathElement>(copy).setPath(segments)
    return copy
  }
  override getSelectionMarksShape(): SVGElement {
    return this.cloneShape()
  }
}

/**
 * Copies the item with new coordinates, so an arc keeps its radius and flags. A `Z` or an index
 * outside the list changes nothing.
 */
function placeVertex(items: PathItems, k: number, { x, y }: PointLike): void {
  const item = items[k]
  if (item && item.type !== 'Z') items[k] = { ...item, x, y }
}

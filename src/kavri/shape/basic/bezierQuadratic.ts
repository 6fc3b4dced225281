/*
 * Lets stored quadratic curves be measured as a poly-arc by turning Q items into short lines just
 * before the path is read. The items themselves keep their Q, and the end point comes straight
 * from them. Flipping, rotating, drag handles and segment menus are switched off, and loading the
 * module registers the class.
 */
import { agentName } from '../../tenum'
import { readPolyArc } from '../../utility/GeomPath'
import type { GeomPoint } from '../../utility/GeomPoint'
import type { GeomPolyArc } from '../../utility/GeomPolyArc'
import { type PathItem, writePath } from '../../utility/pathData'
import { registerShape } from '../agents'
import type { DragHandleDef } from '../DragHandleDef'
import { PolyArc } from './polyArc'
import { vertexAt } from './polyArc/vertices'

/** Lengths and places along a curve are those of so many straight pieces. */
const PIECES = 32

/** A curve of quadratic segments. Stored drawings may hold some; the editor draws none, and reshapes none. */
export class BezierQuadratic extends PolyArc {
  override version = 1
  override propertyUI = 'GenericPropertyUI'

  protected override readPath(): GeomPolyArc {
    const items = this.getItems()
    // The item before is looked up in the unflattened list, because its end is where the curve
    // starts.
    return readPolyArc(writePath(items.flatMap((item, k) => straightened(items[k - 1], item))))
  }

  override getPointStop(): GeomPoint | null {
    const items = this.getItems().filter(({ type }) => type !== 'Z')
    return vertexAt(items, items.length - 1) ?? null
  }

  override canFlip(): boolean {
    return false
  }
  override rotate(): void {}
  override getDragHandleDefs(): DragHandleDef[] {
    return []
  }
  override addCustomSegmentMenus(): void {}
}

function straightened(from: PathItem | undefined, item: PathItem): PathItem[] {
  if (item.type !== 'Q' || !from || from.type === 'Z') return [item]
  return Array.from({ length: PIECES }, (_, piece) => {
    // Runs from 1/32 to 1, so the start is not repeated and the last line ends exactly on the
    // stop. From 0 by control 10 to 20, piece 15 has t = 1/2 and gives 0 + 5 + 5 = 10.
    const t = (piece + 1) / PIECES
    const at = (start: number, control: number, stop: number) =>
      (1 - t) ** 2 * start + 2 * (1 - t) * t * control + t ** 2 * stop
    return { type: 'L', x: at(from.x, item.x1, item.x), y: at(from.y, item.y1, item.y) }
  })
}

registerShape(agentName.bezierQuadratic, BezierQuadratic)

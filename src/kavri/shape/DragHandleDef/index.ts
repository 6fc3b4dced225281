import { customColor, HandleBehavior, kvrMeta, svgAttr } from '../../tenum'
import { GeomPoint } from '../../utility/GeomPoint'
import type { GeomPolyArc } from '../../utility/GeomPolyArc'
import { readPath } from '../../utility/pathData'
import { getHandleTouchRadius } from '../../utility/Utility'
import { round } from '../../utility/UtilityMath'
import { serializeMetadata } from '../../utility/UtilitySerialize'
import { createSvgElement } from '../../utility/UtilitySvg'
import { agentOf } from '../agents'
import { kavri } from '../engine'
import { constrain, constraintPath, moveRecord } from './constraint'
import type { DragHandleFields, HandleRecord } from './fields'
import { drawGlyph, drawTouchCircle, outlineCorners } from './glyphs'

export type { DragHandleFields, HandleRecord } from './fields'

/** A handle in the drawing knows the definition that it shows. */
export interface HandleElement extends SVGElement {
  _kavriHandleDef?: DragHandleDef
}

const Fields = class {
  constructor(fields: DragHandleFields) {
    Object.assign(this, fields)
  }
} as new (
  fields: DragHandleFields,
) => DragHandleFields

export class DragHandleDef extends Fields {
  private constraint?: GeomPolyArc

  /** A copy of the point moved along with the handle, and aligned with the anchor. */
  dragSnapCorresponding(point: GeomPoint, dx: number, dy: number, anchor: GeomPoint): GeomPoint {
    const moved = new GeomPoint(point.x + dx, point.y + dy)
    if (!this.dragConstraintPathData) moved.SnapPoint(anchor)
    return moved
  }

  /** The handle as an element in device pixels; nothing when it has no glyph. */
  dragHandleCreate(): HandleElement | undefined {
    const at = this.getDevicePoint()
    const glyph = drawGlyph(at, this)
    if (!glyph) return undefined
    const touch = drawTouchCircle(at, getHandleTouchRadius())
    const cursor = glyph.getAttribute('cursor')
    if (cursor) touch.setAttribute('cursor', cursor)
    touch.id = `t-${this.idHandle}`
    glyph.id = `h-${this.idHandle}`
    const group: HandleElement = createSvgElement('g')
    group.append(touch, glyph)
    this.dress(group)
    return group
  }

  private dress(group: HandleElement): void {
    group.id = this.idHandle ?? ''
    group._kavriHandleDef = this
    const metadata = { ownerShapeId: this.idShape, handleIndex: String(this.index ?? 0) }
    serializeMetadata(group, metadata)
    if (this.behavior === HandleBehavior.shapeDrag) return
    group.setAttribute(svgAttr.stroke, customColor.defaultHandleStroke)
    group.setAttribute(svgAttr.strokeWidth, '1')
    group.setAttribute(svgAttr.strokeOpacity, '1')
    group.setAttribute(svgAttr.fill, customColor.defaultHandleFill)
  }

  private getDevicePoint(): GeomPoint {
    return kavri.diagramManager.userPtToDevicePt(this.ptUser ?? new GeomPoint(0, 0))
  }

  isMatchingHandleShape(element: SVGElement): boolean {
    if (element.id !== this.idHandle) return false
    return this.behavior !== HandleBehavior.shapeDrag || this.isMatchingShapeDragHandleSize(element)
  }

  /** Whether the outline that the element shows has only moved. */
  isMatchingShapeDragHandleSize(element: SVGElement): boolean {
    const shown = readPath(findPart(element, 'h')?.getAttribute(svgAttr.d) ?? '')
    const corners = this.largeHandleAlign ? outlineCorners(this.largeHandleAlign) : []
    if (corners.length === 0 || shown.length !== corners.length + 1) return false
    const moves = corners.map((corner, i) => {
      const item = shown[i]
      return item.type === 'Z' ? '' : `${round(item.x - corner.x, 1)},${round(item.y - corner.y, 1)}`
    })
    return moves.every((move) => move === moves[0])
  }

  /** Brings an existing handle up to date without replacing what the pointer may hold. */
  dragHandleRefresh(element: HandleElement): void {
    element._kavriHandleDef = this
    const at = this.getDevicePoint()
    const touch = findPart(element, 't')
    touch?.setAttribute(svgAttr.cx, String(at.x))
    touch?.setAttribute(svgAttr.cy, String(at.y))
    const shown = findPart(element, 'h')
    if (!shown) return
    const glyph = drawGlyph(at, this)
    if (glyph) copyAttributes(glyph, shown)
    this.refreshDragEffect(element)
  }

  private refreshDragEffect(element: SVGElement): void {
    const shown = findPart(element, 'de')
    if (!this.dragEffectPathData || !this.dragEffectTransform) {
      shown?.remove()
      return
    }
    const outline = shown ?? element.appendChild(this.createDragEffect())
    outline.setAttribute(svgAttr.d, this.dragEffectPathData)
    outline.setAttribute(svgAttr.transform, this.dragEffectTransform)
  }
  private createDragEffect(): SVGElement {
    const outline = createSvgElement('path')
    outline.id = `de-${this.idHandle}`
    outline.setAttribute(svgAttr.stroke, customColor.dragEffectHandle)
    outline.setAttribute(svgAttr.strokeWidth, String(kavri.diagramManager.getUserUnitsPerPixel()))
    outline.setAttribute(svgAttr.fill, 'none')
    return outline
  }

  /** Where a drag with the pointer at the point takes the handle; its record in the owner follows. */
  dragTo(point: GeomPoint): GeomPoint {
    if (!this.dragConstraintPathData) return point.clone()
    const path = (this.constraint ??= constraintPath(this.dragConstraintPathData))
    const to = constrain(path, point, this)
    this.updateRecord(path, point, to)
    return to
  }
  private updateRecord(path: GeomPolyArc, pointer: GeomPoint, to: GeomPoint): void {
    const shape = kavri.diagramManager.findById(this.idShape)
    const owner = shape && agentOf(shape)
    const records = owner?.getMetadata<HandleRecord[]>(kvrMeta.handles)
    const index = this.handleDefIndex
    if (!owner || index === undefined || !records?.[index]) return
    records[index] = moveRecord(records[index], path, pointer, to)
    owner.setMetadata(kvrMeta.handles, records)
  }
}

/** The touch circle "t", the glyph "h" or the drag effect "de" of a handle. */
function findPart(handle: Element, prefix: 't' | 'h' | 'de'): SVGElement | undefined {
  const id = `${prefix}-${handle.id}`
  return Array.from(handle.children).find((child) => child.id === id) as SVGElement | undefined
}

function copyAttributes(from: Element, to: Element): void {
  for (const { name, value } of from.attributes) {
    if (to.getAttribute(name) !== value) to.setAttribute(name, value)
  }
  Array.from(from.children).forEach((child, i) => {
    if (to.children[i]) copyAttributes(child, to.children[i])
  })
}

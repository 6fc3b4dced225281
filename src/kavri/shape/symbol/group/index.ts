import {
  agentName,
  clusterTextPosition,
  kvrMeta,
  resizeHandleType,
  role,
  symbolClass,
  type TxtRotRule,
} from '../../../tenum'
import { GeomAlignRect } from '../../../utility/GeomAlignRect'
import { GeomRect } from '../../../utility/GeomRect'
import { Matrix } from '../../../utility/Matrix'
import { round } from '../../../utility/UtilityMath'
import { getTopLevelShape, isLayer } from '../../../utility/UtilitySvg'
import { agentOf, childAgents, hasAgent, registerShape } from '../../agents'
import type { DragHandleDef } from '../../DragHandleDef'
import { compose, hasMixin } from '../../mixin'
import { _MixinText } from '../../mixins/_MixinText'
import type { Divisible } from '../../roles'
import type { ShapeAgent } from '../../types'
import { createWrapper } from '../cluster/create'
import { Body } from './body'
import { readableTextMatrix, verticalScale } from './textMatrix'

/** Several shapes that behave as one rigid body. The agent of every `g` that names none. */
export class Group extends compose(Body, _MixinText) implements Divisible {
  override getPropertyUI(): string {
    const shape = getTopLevelShape(this.node)
    const isUnit = shape && agentOf(shape).getMetadata(kvrMeta.symbolClass) === symbolClass.unit
    if (isUnit) return 'GroupUnitPropertyUI'
    return this.getComponent(role.textPlacement) ? 'GroupCenterTextPropertyUI' : 'GroupPropertyUI'
  }

  /** The shape around the group says which sizing handles it shows. */
  override getDragHandleDefs(): DragHandleDef[] {
    const around = this.node.parentElement
    const owner = hasAgent(around) && !isLayer(around) ? agentOf(around) : undefined
    const type =
      owner?.getShowResizeHandles() === false ? resizeHandleType.none : owner?.getResizeHandleType()
    const defs = this.getDragHandleDefsRect(type !== resizeHandleType.proportional, true)
    return type === resizeHandleType.none ? defs.slice(-1) : defs
  }

  override wrap(): SVGElement {
    return createWrapper(this.node)
  }

  override getSupportedTextPositions(): number[] {
    const { topPosition, rightPosition, bottomPosition, leftPosition, centerPosition } = clusterTextPosition
    const outside = [topPosition, rightPosition, bottomPosition, leftPosition]
    return this.getComponent(role.textPlacement) ? [...outside, centerPosition] : outside
  }
  override getTextPlacementRect(size: number, length: number, rule?: string): GeomAlignRect | undefined {
    const area = this.getComponentAgent(role.textPlacement)
    if (!area) return super.getTextPlacementRect(size, length, rule)
    const rAlign = new GeomRect(area.getUntransformedBoundingBox())
    const textRule = rule || area.getMetadata<TxtRotRule>(kvrMeta.txtRotRule)
    const matrix = readableTextMatrix(this.getTransformMatrix(), rAlign.Center(), textRule)
    return new GeomAlignRect({ rAlign, matrix })
  }

  override canUngroup(): boolean {
    return true
  }
  cloneChildShapes(outer = Matrix.identity): SVGElement[] {
    const matrix = outer.multiply(this.getTransformMatrix())
    return childAgents(this.node)
      .filter((part) => part.getRole() !== role.textPlacement)
      .flatMap((part) => {
        const copy = part.cloneAsTopLevelShape(matrix)
        if (copy) scaleOuterText(part, agentOf(copy), matrix)
        return copy ?? []
      })
  }
}

/** A label beside the part becomes as large as it was seen in the group. */
function scaleOuterText(part: ShapeAgent, copy: ShapeAgent, matrix: Matrix): void {
  if (!hasMixin(part, _MixinText) || !hasMixin(copy, _MixinText) || !part.hasTextContent()) return
  const text = part.getTextAgent()
  if (!text || part.getTextPosition() === clusterTextPosition.centerPosition) return
  const factor = round(verticalScale(matrix) / verticalScale(text.getTransformMatrix()), 3)
  if (factor !== 1) copy.setTextSizeNoRefresh(factor * text.getTextSize())
}

registerShape(agentName.group, Group)

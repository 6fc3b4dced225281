/*
 * Keeps the rectangle of a multi-part symbol in the attributes of one rect element, and enlarges
 * it while parts are stretched. The first followStretch saves the rectangle as metadata and later
 * calls measure from that copy, so that repeated refreshes don't add up. endStretch writes the
 * copy back, while a rectangle that comes in through refreshCoreRect throws it away.
 */
import { agentName, role, type SymbolAlignInfo, symbolAlignInfo } from '../../../tenum'
import { type BoxLike, GeomRect } from '../../../utility/GeomRect'
import { parseToGeomRect } from '../../../utility/Utility'
import { createSvgElement } from '../../../utility/UtilitySvg'
import { registerShape } from '../../agents'
import { toBox } from '../../base/box'
import { readNumber, writeAttributes } from '../../elements'
import { compose } from '../../mixin'
import { _MixinLifeCycle } from '../../mixins/_MixinLifeCycle'
import { Body } from '../group/body'

/** Its rectangle from before parts were stretched: left, bottom, right and top. */
const UNSTRETCHED = 'unstretched'

/** The unseen rectangle whose transform places, turns and scales a multi-part symbol. */
export class ControllingBox extends compose(Body, _MixinLifeCycle) {
  override version = 1
  /** The symbol chooses it whenever it shows its handles. */
  rotationHandlePlacement: SymbolAlignInfo = symbolAlignInfo.right

  override getUntransformedBoundingBox(): BoxLike {
    const rect = this.getComponent(role.core)
    // Until the rect element exists, all four values are 0.
    const [x, y, width, height] = ['x', 'y', 'width', 'height'].map((name) =>
      rect ? readNumber(rect, name) : 0,
    )
    return { x, y, width, height }
  }
  refreshCoreRect(rect: GeomRect): void {
    if (this.getMetadata(UNSTRETCHED)) this.removeMetadata(UNSTRETCHED)
    this.writeRect(rect)
  }
  /** Makes it as much larger than it was drawn as the parts, laid straight, are now. */
  followStretch(drawn: GeomRect, straight: GeomRect): void {
    // Each edge moves by as much as the same edge of the parts has moved. With a saved right of
    // 10, a drawn right of 8 and a straight right of 11, the new right is 13, however often this
    // runs.
    const { left, bottom, right, top } = this.getUnstretched() ?? this.getControllingRect()
    if (!this.getUnstretched()) this.setMetadata(UNSTRETCHED, [left, bottom, right, top].join(','))
    this.writeRect(
      new GeomRect(
        { x: left + straight.left - drawn.left, y: bottom + straight.bottom - drawn.bottom },
        { x: right + straight.right - drawn.right, y: top + straight.top - drawn.top },
      ),
    )
  }
  endStretch(): void {
    // Without a saved rectangle the box stays as it is, so this may be called at each refresh.
    const drawn = this.getUnstretched()
    if (drawn) this.refreshCoreRect(drawn)
  }
  private getUnstretched(): GeomRect | undefined {
    return parseToGeomRect(this.getMetadata(UNSTRETCHED))
  }
  private writeRect(rect: GeomRect): void {
    const element = this.getComponent(role.core) ?? this.node.appendChild(createSvgElement('rect', role.core))
    writeAttributes(element, { ...toBox(rect) })
  }

  override getRotationHandlePlacement(): SymbolAlignInfo {
    return this.rotationHandlePlacement
  }
  override getSelectionMarksShape(): SVGElement {
    const corners = this.getCorners()
    const marks = createSvgElement('path', null, agentName.polyArc)
    // The first corner is repeated to bring the line back to its start, as the path has no closing
    // command.
    marks.setAttribute('d', `M${[...corners, corners[0]].join(' L')}`)
    return marks
  }
}

registerShape(agentName.articulatingCore, ControllingBox)

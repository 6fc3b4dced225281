import { agentName, role, svgAttr, Topic, TransparentColor } from '../../../tenum'
import { publish } from '../../../topic'
import { agentOf, registerShape } from '../../agents'
import { kavri } from '../../engine'
import { compose } from '../../mixin'
import type { WithLineStyle } from '../../mixins/_MixinLineStyle'
import type { WithText } from '../../mixins/_MixinText'
import { _MixinTransparency } from '../../mixins/_MixinTransparency'
import { asLabelled } from '../../roles'
import type { ShapeAgent } from '../../types'
import { Rect } from './rect'

type Wrapper = ShapeAgent & WithLineStyle & WithText

/** Holds text; its outline shows only while it is drawn. */
export class TextBox extends compose(Rect, _MixinTransparency) {
  override version = 1
  override propertyUI = 'TextBoxPropertyUI'

  override mustSelectAfterDraw(): boolean {
    return true
  }

  override drawStart(): void {
    const wrapper = this.getWrapper()
    wrapper?.setFillColor(TransparentColor)
    wrapper?.setLineWidth(kavri.diagramManager.getUserUnitsPerPixel())
  }

  /** The text is asked for at once. Drawing and typing are one undo step. */
  override drawComplete(): void {
    const wrapper = this.getWrapper()
    if (!wrapper) return
    wrapper.setLineWidth(1)
    wrapper.node.setAttribute(svgAttr.stroke, TransparentColor)
    const id = wrapper.getId()
    kavri.diagramManager.shapeSelectById(id)
    kavri.transactor.setUnfinishedShape(id)
    publish(Topic.cmdTextEdit, () => completeText(id))
  }

  private getWrapper(): Wrapper | undefined {
    const parent = this.node.parentElement
    return parent ? agentOf<Wrapper>(parent) : undefined
  }
}

/** A text box that stayed empty leaves neither a shape nor an undo step. */
function completeText(id: string): void {
  const { diagramManager, transactor } = kavri
  transactor.setUnfinishedShape()
  const wrapper = diagramManager.findById(id)
  // In a diagram that was loaded meanwhile, the id names another shape.
  const isTextBox = wrapper && agentOf(wrapper).getComponentAgent(role.core) instanceof TextBox
  if (isTextBox && !asLabelled(wrapper)?.hasTextContent()) transactor.shapeDrawCancel(id)
}

registerShape(agentName.textBox, TextBox)

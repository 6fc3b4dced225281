/*
 * Matches a cap to its street through the key that createMedianEndcap stored, and hides or shows
 * it through the opacity attribute, which show writes and isHidden reads back.
 */
import { agentName } from '../../../tenum'
import { registerShape } from '../../agents'
import { _ShapeBase } from '../../ShapeBase'
import { OWNER_KEY } from './create'

/** Closes a median where an intersection interrupts it. Made anew whenever streets are joined. */
export class MedianEndcap extends _ShapeBase {
  override propertyUI = 'StripePropertyUI'

  isConnectedToStreet(key: number): boolean {
    return this.getMetadata(OWNER_KEY) === key
  }
  show(visible: boolean): void {
    this.setShapeAttr('opacity', visible ? undefined : 0)
  }
  isHidden(): boolean {
    // Number(null) is 0, so without the first test a cap that has no opacity attribute would count
    // as hidden.
    return this.node.hasAttribute('opacity') && Number(this.node.getAttribute('opacity')) === 0
  }
  override canBeInsideStructure(): boolean {
    return false
  }
}

registerShape(agentName.medianEndcap, MedianEndcap)

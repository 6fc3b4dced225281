import { agentName } from '../../tenum'
import { registerShape } from '../agents'
import { AxialBase } from './base'

/** An open line that the user draws: straight, bent or connected, with what stands on it. */
export class Axial extends AxialBase {
  override propertyUI = 'AxialPropertyUI'

  override getPropertyUI(): string {
    return this.path.getPropertyUI() ?? this.propertyUI
  }

  override hasViewVisibility(): boolean {
    return true
  }
  override isGroupable(): boolean {
    return true
  }
  override supportsMeasurementPointSnap(): boolean {
    return true
  }
  override canSetProfile(): boolean {
    return true
  }
  override canConvertToStreet(): boolean {
    return true
  }
  override canSetClosedPathProfile(): boolean {
    return true
  }
}

registerShape(agentName.axial, Axial)

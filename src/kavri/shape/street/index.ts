import { agentName, role } from '../../tenum'
import { registerShape } from '../agents'
import { StreetNaming } from './naming'

export class Street extends StreetNaming {
  override version = 6
  override propertyUI = 'StreetPropertyUI'

  override initStart(): boolean {
    const axis = this.getComponent(role.axis)
    if (axis) this.axis = axis
    return !!axis
  }
}

registerShape(agentName.street, Street)

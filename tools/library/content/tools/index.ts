/** Tools that lie at a scene, or are used there. */
import { folder } from '../../catalog'
import { handTools } from './handTools'
import { machines, sceneEquipment } from './machines'

export const tools = folder('Tools', { collection: 'ObjectsTools' }, handTools, machines, sceneEquipment)

/** Tools that lie at a scene, or are used there. */
import { folder } from '../../catalog'

export const tools = folder('Tools', {})

/** What inspectors of buildings mark. */
import { folder } from '../../catalog'

export const inspection = folder('Inspection', {})

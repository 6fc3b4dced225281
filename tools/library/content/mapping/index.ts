/** Map symbols of emergencies, of a building's fire protection, and the marks that crews leave on buildings. */
import { folder } from '../../catalog'
import { buildingMarks } from './buildingMarks'
import { command } from './command'
import { incidents, infrastructure, operations } from './emergency'
import { fireService } from './fireService'
import { wildland } from './wildland'

export const mapping = folder(
  'Mapping',
  {},
  incidents,
  operations,
  infrastructure,
  command,
  buildingMarks,
  wildland,
  fireService,
)

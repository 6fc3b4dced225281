/** Dangerous goods: the plates that name them, what they are kept in, and the work where they got out. */
import { folder } from '../../catalog'
import { containers } from './containers'
import { marks } from './marks'
import { placards } from './placards'
import { radiationTools } from './radiation'
import { response } from './response'

export const hazmat = folder(
  'Hazmat',
  { collection: 'InvestigationHazmatPlacards' },
  containers,
  placards,
  marks,
  response,
  radiationTools,
)

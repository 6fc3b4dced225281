/** What inspectors of buildings mark. */
import { folder } from '../../catalog'
import { access, alarms, shutoffs } from './building'
import { connections } from './connections'
import { defects, homeSystems } from './home'
import { pests } from './pests'
import { roofFeatures, roofs } from './roofs'

/**
 * Puts the folders of five modules under one parent in the order listed here; the parent itself
 * sets no options.
 */
export const inspection = folder(
  'Inspection',
  {},
  alarms,
  access,
  homeSystems,
  defects,
  shutoffs,
  connections,
  roofs,
  roofFeatures,
  pests,
)

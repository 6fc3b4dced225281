/** Evidence, true to size. */
import { folder } from '../../catalog'
import { bloodstains } from './bloodstains'
import { drugs } from './drugs'
import { objects, personalEffects, restraints } from './effects'
import { bombDisposal, explosions } from './explosives'
import { evidence, markers, moreMarkers } from './markers'
import { prints } from './prints'
import { ammunition, weapons } from './weapons'

export const crimeScene = folder(
  'Crime Scene',
  {},
  markers,
  ...moreMarkers,
  evidence,
  weapons,
  ammunition,
  bloodstains,
  prints,
  drugs,
  personalEffects,
  objects,
  restraints,
  explosions,
  bombDisposal,
)

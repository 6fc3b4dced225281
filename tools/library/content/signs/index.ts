import { folder } from '../../catalog'
import { international } from './international'
import { arabCountries, greatBritain, taiwan } from './national'
import { railroad } from './railroad'
import { regulatory, speedLimits } from './regulatory'
import { routes } from './routes'
import { conditions, curves, roadWork, warnings } from './warnings'

/** Where signs of several countries are shown, those of a single one come before the common ones. */
export const signs = folder(
  'Signs',
  { collection: 'RoadwaySigns', region: 'US', keywords: 'sign' },
  regulatory,
  speedLimits,
  warnings,
  curves,
  conditions,
  roadWork,
  greatBritain,
  arabCountries,
  taiwan,
  international,
  routes,
  railroad,
)

/** Fire: its safety plan, what it leaves, what starts it and what is used against it. */
import { folder } from '../../catalog'
import { ignitionSources } from './ignition'
import { burnPatterns, charMarks, origin } from './patterns'
import { classes, equipmentSigns, escapeSigns } from './safety'
import { rescueShoring } from './shoring'
import { extinguishers, hoses, pumps } from './suppression'

export const fireSafety = folder(
  'Fire',
  {},
  escapeSigns,
  equipmentSigns,
  extinguishers,
  hoses,
  pumps,
  origin,
  burnPatterns,
  charMarks,
  ignitionSources,
  classes,
  rescueShoring,
)

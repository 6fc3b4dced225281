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
  origin,
  ignitionSources,
  burnPatterns,
  charMarks,
  extinguishers,
  hoses,
  pumps,
  escapeSigns,
  equipmentSigns,
  classes,
  rescueShoring,
)

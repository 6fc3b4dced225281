/*
 * Joins the folders that the neighbouring modules build into the single Road folder, without
 * drawing anything itself.
 */
import { complete, folder } from '../../catalog'
import { barriers } from './barriers'
import { laneMarkers, surfaceMarkings } from './markings'
import { conditions, pavement } from './pavement'
import { plants } from './plants'
import { streetFurniture, structures } from './roadside'
import { pedestrianSignals, signals } from './signals'
import { terrain } from './terrain'
import { utilities } from './utilities'
import { workZone } from './workZone'

/**
 * Surface markings and conditions sit one level deeper, each passed through complete first; the
 * others are direct children.
 */
export const road = folder(
  'Road',
  {},
  signals,
  pedestrianSignals,
  workZone,
  barriers,
  structures,
  streetFurniture,
  utilities,
  laneMarkers,
  pavement,
  folder('Road Surface', {}, complete(surfaceMarkings), complete(conditions)),
  plants,
  terrain,
)

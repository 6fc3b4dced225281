/** The things of rooms, yards and buildings. */
import { folder } from '../../catalog'
import { buildingParts, fitted, stairs } from './builtIn'
import { home } from './home'
import { outdoor } from './outdoor'
import { shop } from './shop'
import { cleaning, medicalAndGarage, office } from './work'

/**
 * Gathers the rooms, buildings and yards under one folder and gives it the indoor collection; home
 * is an array of folders, the others are passed singly.
 */
export const furniture = folder(
  'Furniture',
  { collection: 'IndoorFurnishings' },
  home,
  office,
  shop,
  medicalAndGarage,
  cleaning,
  stairs,
  buildingParts,
  fitted,
  outdoor,
)

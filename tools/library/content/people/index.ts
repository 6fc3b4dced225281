import { folder } from '../../catalog'
import { animals } from './animals'
import { bodies } from './bodies'
import { bodyCharts } from './bodyCharts'
import { clothes } from './clothing'
import { injuries } from './injuries'
import { people as figures } from './people'
import { postures } from './postures'
import { bodyPartsFound } from './remains'
import { skeleton } from './skeleton'

export const people = folder(
  'People/Animals',
  {},
  figures,
  bodies,
  postures,
  animals,
  clothes,
  injuries,
  bodyPartsFound,
  skeleton,
  bodyCharts,
)

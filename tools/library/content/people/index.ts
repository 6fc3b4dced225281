import { folder } from '../../catalog'
import { animals } from './animals'
import { bodyCharts } from './bodyCharts'
import { clothes } from './clothing'
import { people as figures } from './people'
import { postures } from './postures'

export const people = folder('People/Animals', {}, figures, animals, postures, clothes, bodyCharts)

import { expect, test } from 'vitest'
import { dimensionsOf } from '../../kavri/walls/dimensions'
import { Plan } from '../../kavri/walls/Plan'
import { builtInTemplates } from './builtIn'
import { wallsAround } from './rooms'

const planOf = (...rooms: string[]) =>
  new Plan(wallsAround(rooms).map((axis, i) => ({ key: i + 1, axis, depth: 6, color: '#000000' })))

test('neighbours share a wall; where walls cross, one of them is in two pieces', () => {
  const { walls } = planOf('0,0 4,4', '4.5,0 8,4', '0,4.5 4,8', '4.5,4.5 8,8')
  expect(walls.map(({ axis: { ptStart, ptStop } }) => `${ptStart} ${ptStop}`).sort()).toEqual([
    '-3,-3 -3,99',
    '-3,-3 99,-3',
    '-3,51 99,51',
    '-3,99 99,99',
    '51,-3 51,51',
    '51,51 51,99',
    '99,-3 99,99',
  ])
})

test.each(builtInTemplates.filter(({ rooms }) => rooms))(
  '$name has rooms of whole feet',
  ({ rooms = [] }) => {
    const plan = planOf(...rooms)
    const shown = { textSize: 6, corner: plan.box!.Center(), interior: true, exterior: false }
    const inches = dimensionsOf(plan, shown).map(({ line }) => line.getLength())
    expect(inches.filter((length) => length % 12)).toEqual([])
  },
)

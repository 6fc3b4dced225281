import { expect, test } from 'vitest'
import { items } from '../../../../tools/library'
import { isLaneMarking } from './besideAreasMarkings'

test('of the symbols that turn to a lane, only those that are painted on it stay beside an intersection', () => {
  const onLanes = items.filter((item) => 'align' in item && item.align === 'lane' && !('aspect' in item))
  const others = onLanes.map(({ file }) => file).filter((file) => !isLaneMarking(file))
  expect(others.sort()).toEqual([
    'Direction_of_Travel',
    'Headlight_Beams',
    'Points_Left',
    'Points_Right',
    'Station_Platform',
  ])
})

import { describe, expect, test } from 'vitest'
import {
  dragOpeningHandle,
  flippedPocket,
  openingHandles,
  openingOutline,
  openingParts,
  withHeight,
} from './doors'
import { droppedColor, droppedOpening, openingCopyOptions, readDropOptions } from './drops'
import { gapOf, movedOpening, type Opening, wallPathData, withWidth } from './openings'
import type { Plan } from './Plan'
import { at, openingOf, planOf, ROOM } from './plans.testing'

const room = planOf(ROOM)
const [bottom] = room.walls

function drop(argument: string, x = 60, plan = room): Opening | undefined {
  const options = readDropOptions(argument)
  return options && droppedOpening(plan, plan.walls[0], at(x, 0), options, 50)
}
const item = (kind: string, length: string, more = '') =>
  `{'wallOpeningClass': 'structure${kind}', 'openingLength': '${length}'${more}}`

/** Path data and width by role. */
const picture = (opening: Opening, plan = room) =>
  Object.fromEntries(
    Object.entries(openingParts(plan, opening)).flatMap(([role, part]) =>
      part ? [[role, `${part.d} / ${part.width}`]] : [],
    ),
  )

test.each([
  [
    'two gaps',
    [
      [15, 45],
      [75, 105],
    ],
    'M0,0 L15,0 M45,0 L75,0 M105,0 L120,0',
  ],
  [
    'a gap within another',
    [
      [10, 100],
      [50, 60],
    ],
    'M0,0 L10,0 M100,0 L120,0',
  ],
  ['a gap as long as itself', [[0, 120]], ''],
  [
    'gaps beyond its ends',
    [
      [-10, 5],
      [130, 140],
    ],
    'M5,0 L120,0',
  ],
] as const)('a wall with %s', (_, gaps, expected) => {
  expect(wallPathData(bottom, gaps)).toBe(expected)
})

describe('a drop', () => {
  test('keeps clear of the walls at the ends', () => {
    expect(gapOf(drop(item('DoorStandard', '30 in'), 12)!, bottom)).toEqual([3, 33])
  })

  test.each([
    ['', 36],
    [item('WallOpening', '1026 mm'), 40],
    [item('WallOpening', 'wide'), 36],
    [item('WallOpening', '120 in'), undefined],
    [item('Wall', '30 in'), undefined],
    ["{'openingLength': '30 in'}", undefined],
    ["{'wallOpeningClass", undefined],
    ['null', undefined],
  ])('of %j is %s inches long', (argument, length) => {
    expect(drop(argument)?.length).toBe(length)
  })

  test('takes only plain colours', () => {
    const colors = ['#FF0000', 'red', 'url(http://example.com/a)', 5].map((strokeColor) =>
      droppedColor({ strokeColor }),
    )
    expect(colors).toEqual(['#FF0000', 'red', undefined, undefined])
  })
})

test.each([
  [130, 0.2, 114, 0.5],
  [113, 0.2, 113, 0.5],
  [60, 0.2, 60, 0.275],
])('a width of %s at %s becomes %s at %s', (width, positionPct, length, expected) => {
  expect(withWidth(room, openingOf({ positionPct }), width)).toMatchObject({
    length,
    positionPct: expect.closeTo(expected),
  })
})

test('an opening moves only along its wall, and stays in it', () => {
  expect(movedOpening(room, openingOf(), { cx: 12, cy: 70 }).positionPct).toBeCloseTo(0.6)
  expect(movedOpening(room, openingOf(), { cx: 500, cy: 0 }).positionPct).toBeCloseTo(0.85)
})

describe('hinged doors', () => {
  const door = drop(item('DoorStandard', '30 in'))!
  const dragTo = (opening: Opening, index: number, x: number, y: number) =>
    dragOpeningHandle(room, opening, index, at(x, y).subtract(openingHandles(room, opening)[index]))

  test('a new one stands open to the left, hinged at the start', () => {
    expect(picture(door)).toEqual({
      opening: 'M45,0 L75,0 / 6',
      render: 'M46.5,1 L46.5,30 / 2',
      sweep: 'M74.345,3.9947 A29 29 0 0 1 49.4873,29.7246 / 0.5',
    })
  })

  test.each([
    ['shuts it', 1, 74, 1, 0, 0],
    ['snaps to a right angle on the other side', 1, 46.5, -30, -90, 0],
    ['hinges it at the other end', 0, 74.5, 31, 0, -90],
    ['folds it back', 1, 10, 0.5, 180, 0],
  ])('a drag %s', (_, index, x, y, openAtStart, openAtStop) => {
    expect(dragTo(door, index, x, y)).toMatchObject({ openAtStart, openAtStop })
  })

  test('a door that is nearly shut has no sweep', () => {
    expect(picture({ ...door, openAtStart: 14 }).sweep).toBeUndefined()
    expect(picture({ ...door, openAtStart: 0, depth: 3 }).render).toBe('M45.75,0 L74.25,0 / 3')
  })

  test('both leaves of a French door open to one side, and each can be swung', () => {
    const french = drop(item('DoorFrench', '48 in'))!
    expect(picture(french)).toMatchObject({
      door1: 'M37.5,1 L37.5,24.25 / 2',
      door2: 'M82.5,24.25 L82.5,1 / 2',
    })
    expect(dragTo(french, 1, 83.5, -30)).toMatchObject({ openAtStart: 90, openAtStop: -90 })
  })
})

test('sliding panels overlap by an inch, and never hide each other', () => {
  const door = drop(item('DoorSliding', '60 in'))!
  expect(picture(door)).toMatchObject({ door1: 'M30,1 L60.5,1 / 2', door2: 'M59.5,-1 L90,-1 / 2' })
  expect(dragOpeningHandle(room, door, 0, { cx: -9, cy: 0 }).pctOpenDoor1).toBe(0)
  expect(dragOpeningHandle(room, door, 0, { cx: 14.75, cy: 3 }).pctOpenDoor1).toBeCloseTo(0.5)
  expect(dragOpeningHandle(room, door, 1, { cx: -99, cy: 0 }).pctOpenDoor2).toBe(0.967)
})

describe('a pocket door', () => {
  const right = item('DoorPocket', '60 in', ", 'align': 'right'")
  const door = drop(right)!

  test('opens on the side that its item names, whichever way the wall runs; a copy keeps its end', () => {
    expect(picture(door)).toEqual({
      opening: 'M60,0 L90,0 / 6',
      pocket: 'M30,0 L60,0 / 3',
      render: 'M45,0 L75,0 / 2',
    })
    const back = planOf('120,0 0,0')
    expect(drop(right, 60, back)?.wallOpeningAtStart).toBe(true)
    expect(drop(openingCopyOptions(door, '#808080'), 60, back)?.wallOpeningAtStart).toBe(false)
  })

  test('stays shut when it is flipped, and its width is that of its gap', () => {
    const shut = dragOpeningHandle(room, door, 0, { cx: 99, cy: 0 })
    expect(picture(flippedPocket(shut, true))).toMatchObject({
      opening: 'M30,0 L60,0 / 6',
      render: 'M30,0 L60,0 / 2',
    })
    expect(gapOf(withWidth(room, door, 36), bottom)).toEqual([60, 96])
  })
})

describe('a garage door', () => {
  const door = drop(item('DoorGarage', '108 in'))!

  test('is raised into the building', () => {
    expect(picture(door).overheadVisual).toBe('M6,0 L6,84 L114,84 L114,0 M114,0 L6,84 M6,0 L114,84 / 0.5')
    expect(openingOutline(room, door).join(' ')).toBe('6,-3 114,-3 114,84 6,84')
    expect(Object.keys(picture({ ...door, showOverhead: false }))).toEqual(['opening', 'door'])
  })

  const wing = '100,50 300,50 300,200 0,200 0,0 100,0 100,50'
  test.each<[string, Plan, number]>([
    ['the room', room, 92.5],
    ['what lies in front of a wall that is set back', planOf(wing), 146.5],
    ['the same drawn the other way', planOf('300,50 100,50 100,0 0,0 0,200 300,200 300,50'), 146.5],
    ['a foot where there is no room', planOf('0,0 120,0'), 12],
  ])('is as high as %s', (_, plan, height) => {
    expect(withHeight(plan, door, 1000).height).toBe(height)
  })

  test('gives its height and its look to a copy', () => {
    const low = { ...door, height: 60, showOverhead: false }
    expect(drop(openingCopyOptions(low, undefined))).toEqual(low)
  })
})

test('a window is a white bar in a frame', () => {
  const pane = drop(item('WindowStandard', '24 in'))!
  expect(picture(pane)).toEqual({ render: 'M48,0 L72,0 / 7', opening: 'M48.5,0 L71.5,0 / 6' })
  expect(openingOutline(room, pane).join(' ')).toBe('48.25,-3.25 71.75,-3.25 71.75,3.25 48.25,3.25')
})

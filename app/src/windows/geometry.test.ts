import { expect, test } from 'vitest'
import { bringOntoDisplay, centreOn, fitOnto, readBounds } from './geometry'

const box = (x: number, y: number, width: number, height: number) => ({ x, y, width, height })
const screen = box(0, 0, 1920, 1080)
const left = box(-1280, 0, 1280, 1024)

test.each([
  ['inside', box(100, 100, 1200, 900), [screen], box(100, 100, 1200, 900)],
  ['filling the display', screen, [screen], screen],
  ['off to the right', box(3000, 100, 1200, 900), [screen], box(360, 90, 1200, 900)],
  ['larger than the display', box(0, 0, 2500, 1500), [screen], box(192, 108, 1536, 864)],
  ['over an edge', box(-100, 0, 800, 600), [screen], box(560, 240, 800, 600)],
  ['across two displays', box(-700, 100, 1000, 600), [screen, left], box(-1140, 212, 1000, 600)],
  [
    'on a display that was unplugged, to the left',
    box(-3000, 0, 800, 600),
    [screen, left],
    box(-1040, 212, 800, 600),
  ],
])('a window saved %s', (_, saved, displays, expected) => {
  expect(bringOntoDisplay(saved, displays)).toEqual(expected)
})

test.each([
  [{ x: '10', y: 20.4, width: 800.5, height: 600 }, box(10, 20, 801, 600)],
  [{ x: 10, width: 800, height: 600 }, undefined],
  [{ x: null, y: 0, width: 800, height: 600 }, undefined],
  [box(0, 0, 0, -4), undefined],
  [box(1e12, 0, 800, 600), undefined],
  [null, undefined],
])('saved bounds %j', (saved, expected) => {
  expect(readBounds(saved)).toEqual(expected)
})

test('a window without a place opens in the middle of its parent', () => {
  expect(centreOn(box(100, 100, 1024, 768), { width: 648, height: 400 })).toEqual(box(288, 284, 648, 400))
})

test.each([
  ['the options on 1366 x 768', box(282, -46, 802, 860), box(0, 0, 1366, 768), box(282, 40, 802, 728)],
  ['the editor beside a panel', box(128, -24, 1024, 768), box(0, 0, 1280, 693), box(128, 40, 1024, 653)],
  ['a box at the edge', box(-20, 700, 460, 150), box(0, 0, 1366, 768), box(0, 618, 460, 150)],
  ['what fits', box(288, 284, 648, 400), screen, box(288, 284, 648, 400)],
])('no new window is larger than the screen: %s', (_, wanted, display, expected) => {
  expect(fitOnto(wanted, [display])).toEqual(expected)
})

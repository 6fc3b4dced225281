import { afterEach, expect, test, vi } from 'vitest'
import { choosePictureSize, getResolution, getZoomLevel, tileAddress, tilesOfView } from './mercator'
import { RequestQueue } from './RequestQueue'
import { getOffsetBetweenPositions, offsetPosition } from './UtilityGis'

afterEach(() => void vi.useRealTimers())

test('a degree of the equator is two of longitude at 60°', () => {
  const degree = (6378137 * Math.PI) / 180
  expect(offsetPosition(0, 0, degree, 0)).toEqual({ latitude: expect.closeTo(1, 9), longitude: 0 })
  expect(offsetPosition(60, 0, 0, degree).longitude).toBeCloseTo(2, 9)
  expect(getOffsetBetweenPositions(59, 0, 61, 2)).toEqual({
    x: expect.closeTo(degree),
    y: expect.closeTo(2 * degree),
  })
})

test('resolution and zoom', () => {
  expect([getResolution(0, 0), getResolution(60, 20.9)]).toEqual([156543.04, expect.closeTo(0.0746, 4)])
  expect([getZoomLevel(0, 1e9), getZoomLevel(0, 1)]).toEqual([0, 18])
})

test.each([
  [100, 0.01, { zoom: 20, widthPx: 670, heightPx: 168 }],
  [4000, 2, { zoom: 16, widthPx: 1675, heightPx: 419 }],
  [80_000, 2, undefined],
])('%d m at %d m a pixel', (width, metersPerPixel, expected) => {
  const limits = {
    minWidthPx: 80,
    minHeightPx: 80,
    maxWidthPx: 2000,
    maxHeightPx: 1500,
    minZoomLevel: 12,
    maxZoomLevel: 20,
  }
  expect(choosePictureSize(0, width, width / 4, metersPerPixel, limits)).toEqual(expected)
})

test('only the tiles in view are wanted; they wrap at the date line', () => {
  const tiles = tilesOfView({ latitude: 0, longitude: 180, widthPx: 512, heightPx: 100, zoom: 2 })
  expect(
    tiles.map((tile) => `${tileAddress('{z}/{x}/{y}{r}/{-y}', tile)} at ${tile.left},${tile.top}`),
  ).toEqual(['2/3/1/2 at 0,-206', '2/0/1/2 at 256,-206', '2/3/2/1 at 0,50', '2/0/2/1 at 256,50'])
})

function watchQueue() {
  vi.useFakeTimers()
  const log: string[] = []
  const answer: Record<string, () => void> = {}
  const queue = new RequestQueue({ onBegin: () => log.push('('), onEnd: () => log.push(')') })
  const add = (name: string) =>
    queue.add((finish) => {
      log.push(name)
      answer[name] = () => finish(() => log.push(name.toUpperCase()))
    })
  return { queue, add, answer, told: () => log.join('') }
}

test('a view that keeps changing is asked for once it has rested for 750 ms', () => {
  const { add, answer, told } = watchQueue()
  for (const name of 'abcde') {
    vi.advanceTimersByTime(700)
    add(name)
  }
  vi.advanceTimersByTime(749)
  expect(told()).toBe('')
  vi.advanceTimersByTime(1)
  answer.e()
  expect(told()).toBe('(eE)')
})

test('a change during a request makes its answer void, and the newest follows at once', () => {
  const { add, answer, told } = watchQueue()
  add('a')
  vi.advanceTimersByTime(750)
  add('b')
  add('c')
  answer.a()
  answer.c()
  expect(told()).toBe('(a)(cC)')
})

test('a silent service holds up the next for a minute; its late answer ends no other request', () => {
  const { queue, add, answer, told } = watchQueue()
  add('a')
  vi.advanceTimersByTime(750)
  add('b')
  vi.advanceTimersByTime(60_000)
  answer.a()
  expect(told()).toBe('(a)(b')
  vi.advanceTimersByTime(60_000)
  answer.b()
  add('c')
  vi.advanceTimersByTime(750)
  queue.cancel()
  answer.c()
  expect(told()).toBe('(a)(b)B(c)')
})

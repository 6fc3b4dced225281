import { expect, test } from 'vitest'
import { fromUtm, readCameraPosition, readGroundPicture } from './geography'

const utm17 = [1, 1, 0, 2, 1024, 0, 1, 1, 3072, 0, 1, 32617]
const degrees = [1, 1, 0, 1, 1024, 0, 1, 2]

test.each([
  [38, 444140.54, 3684706.36, 33.3, 44.4],
  [33, 500000, 0, 0, 15],
])('zone %i, %i east, %i north', (zone, east, north, latitude, longitude) => {
  const position = fromUtm(zone, east, north)
  expect(position.latitude).toBeCloseTo(latitude, 6)
  expect(position.longitude).toBeCloseTo(longitude, 6)
})

test('a ground picture in meters knows its size, its middle and which way its edge runs', () => {
  const tags = { t33550: [0.05, 0.05, 0], t33922: [0, 0, 0, 630000, 4833500, 0], t34735: utm17 }
  const { scaleInfo, locationInfo } = readGroundPicture(tags, 2000, 1000)
  expect(scaleInfo).toMatchObject({ xScale: 0.05, yScale: 0.05 })
  expect(scaleInfo!.realWidth).toBeCloseTo(3937.008, 3)
  expect(scaleInfo!.realHeight).toBeCloseTo(1968.504, 3)
  expect(locationInfo).toMatchObject(fromUtm(17, 630050, 4833475))
  expect(locationInfo!.zeroLocation).toEqual(fromUtm(17, 630000, 4833500))
  expect(locationInfo!.oppositeLocation).toEqual(fromUtm(17, 630100, 4833500))
})

test('one in degrees is as wide as the earth is there', () => {
  const tags = { t33550: [0.001, 0.001, 0], t33922: [0, 0, 0, 10, 60.05, 0], t34735: degrees }
  const { scaleInfo, locationInfo } = readGroundPicture(tags, 100, 100)
  expect(locationInfo).toMatchObject({ latitude: 60, longitude: 10.05 })
  expect(scaleInfo!.xScale).toBeCloseTo(55.8, 1)
  expect(scaleInfo!.yScale).toBeCloseTo(111.41, 1)
})

test('feet are no meters, and an unknown grid has no place', () => {
  const stateplane = [1, 1, 0, 3, 1024, 0, 1, 1, 3072, 0, 1, 2277, 3076, 0, 1, 9003]
  const tags = { t33550: [1, 1, 0], t33922: [0, 0, 0, 1, 1, 0], t34735: stateplane }
  const { scaleInfo, locationInfo } = readGroundPicture(tags, 100, 100)
  expect(scaleInfo!.realWidth).toBeCloseTo(1200.0024, 4)
  expect(locationInfo).toBeUndefined()
  expect(readGroundPicture({}, 100, 100)).toEqual({})
})

test('where a camera was', () => {
  const gps = {
    t1: ['S'],
    t2: [
      [33, 1],
      [30, 1],
      [3600, 100],
    ],
    t3: ['E'],
    t4: [
      [18, 1],
      [15, 1],
      [0, 1],
    ],
  }
  expect(readCameraPosition(gps).locationInfo).toEqual({ latitude: -33.51, longitude: 18.25 })
  expect(readCameraPosition({ t1: ['S'] })).toEqual({})
  expect(readCameraPosition(undefined)).toEqual({})
})

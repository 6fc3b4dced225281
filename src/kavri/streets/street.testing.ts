import { readPolyArc } from '../utility/GeomPath'
import type { GeomPolyArc } from '../utility/GeomPolyArc'
import { crossSectionOf, isStripe, largestKey } from './components'
import type { CrossSection } from './crossSection'
import { newCrossSection } from './newStreet'

/** A street for tests, 12 ft lanes, solid borders and dashes between. */
export function testStreet(lanes = 2, path = 'M0,0L1000,0', isClosed = false): CrossSection {
  const axis = readPolyArc(path).clone()
  axis.isClosed = isClosed
  const components = newCrossSection(lanes, axis)
  let key = largestKey(components)
  return { components, axis, laneWidth: 144, newKey: () => ++key }
}

/** Each record as "key place width pattern"; the place is that of its line, left of the axis. */
export function describe({ components, axis }: CrossSection): string[] {
  return crossSectionOf(components).map((record) => {
    const profile = isStripe(record) ? record.primary.profile : record.profile
    const place = offsetOf(axis, readPolyArc(profile))
    return isStripe(record)
      ? `${record.key} ${place} ${record.primary.patterns.map(({ pattern }) => pattern)}`
      : `${record.key} ${place} ${record.__serializedType} ${record.width}`
  })
}

const offsetOf = (axis: GeomPolyArc, line: GeomPolyArc) =>
  Math.round(axis.getOffsetsToPoint(line.getPointStart()!)?.normal ?? Number.NaN)

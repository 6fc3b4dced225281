/*
 * Builds small street nets from path data, with stripes and lanes but without areas or recomputed
 * junctions. `netOf` numbers its sketches from 1, `sketchStreet` turns each into a street whose
 * stripes are offset from the centre line, and `withStreets` indexes the streets and adds fixed
 * settings. Callers that change streets or have curb returns go to `withStreets` directly.
 */
import { type SurfaceType, surfaceType } from '../../tenum'
import { readPolyArc } from '../../utility/GeomPath'
import { GeomPolyArc } from '../../utility/GeomPolyArc'
import type { LaneRecord, StripeRecord } from '../records'
import type { CurbReturn, NetStreet, NetStripe, StreetNet, StreetSettings } from './net'

export const testSettings: StreetSettings = {
  curbReturnSetback: { paved: 60, gravel: 30, dirt: 30 },
  interiorStripeSetback: 48,
  interiorStripeSegmentMin: 96,
}

export interface StreetSketch {
  /** Path data of the centre line; a Z at its end makes a loop. */
  axis: string
  lanes?: number
  laneWidth?: number
  surface?: SurfaceType
}

/** Streets with lanes of 12 ft and the keys 1, 2, 3 and so on. */
export function netOf(...sketches: (string | StreetSketch)[]): StreetNet {
  return withStreets(sketches.map((sketch, i) => sketchStreet(sketch, i + 1)))
}

export function withStreets(streets: NetStreet[], curbReturns: CurbReturn[] = []): StreetNet {
  const byKey = new Map(streets.map((street) => [street.key, street]))
  // Streets and curb returns draw their keys from the same numbers, so the next one must lie above
  // both. The 0 makes an empty net begin at 1.
  const keys = [...byKey.keys(), ...curbReturns.map(({ key }) => key)]
  return {
    surface: surfaceType.paved,
    streets,
    byKey,
    curbReturns,
    lastOutlines: new Map(),
    nextKey: Math.max(0, ...keys) + 1,
    settings: testSettings,
  }
}

export function sketchStreet(sketch: string | StreetSketch, key: number): NetStreet {
  const given = typeof sketch === 'string' ? { axis: sketch } : sketch
  const { axis: pathData, lanes = 2, laneWidth = 144, surface = surfaceType.paved } = given
  const isClosed = /z\s*$/i.test(pathData)
  const axis = new GeomPolyArc(readPolyArc(pathData).arrSegments, isClosed)
  const width = lanes * laneWidth
  // Stripes take the odd keys and lanes the even ones between them. Two lanes of 144 in give
  // stripes 1, 3 and 5 at offsets 144, 0 and -144, lanes 2 and 4, and 6 as the next free key.
  const stripes = Array.from({ length: lanes + 1 }, (_, i) => {
    return sketchStripe(axis, width / 2 - i * laneWidth, 2 * i + 1, i === 0 || i === lanes)
  })
  const regions = stripes.slice(1).map((_, i): LaneRecord => {
    const fields = {
      key: 2 * i + 2,
      width: laneWidth,
      travelDir: 'normal',
      profile: '',
      laneType: 0,
    } as const
    return { __serializedType: 'lane', ...fields }
  })
  return {
    kind: 'street',
    id: `street${key}`,
    key,
    surface,
    axis,
    isClosed,
    stripes,
    regions,
    width,
    laneWidthDefault: laneWidth,
    areas: [],
    nextComponentKey: 2 * lanes + 2,
    connected: [],
  }
}

function sketchStripe(axis: GeomPolyArc, offset: number, key: number, isBorder: boolean): NetStripe {
  const side = axis.clone()
  side.offsetNormal(offset)
  const profile = side.getSvgPathData()
  // The path is read back from the text of the record, so that both describe the same line,
  // including any rounding in the text.
  const path = new GeomPolyArc(readPolyArc(profile).arrSegments, axis.isClosed)
  const pattern = isBorder ? 'singlesolid' : 'singledash'
  const record: StripeRecord = {
    __serializedType: 'stripe',
    key,
    primary: { profile, patterns: [{ pattern, startPct: 0 }] },
  }
  const box = path.getBoundingBox()!
  return { key, record, path, length: path.getLength(), box, strokeWidth: 4, stroke: '#ffffff' }
}

import { type DividerTypeCode, type SurfaceType, streetLaneType, surfaceType } from '../../tenum'
import { readPolyArc } from '../../utility/GeomPath'
import { GeomPolyArc } from '../../utility/GeomPolyArc'
import { storedArea } from '../areas'
import type { RegionRecord, StripeRecord } from '../records'
import type { CurbReturn, NetStreet, NetStripe, StreetNet, StreetPlan, StreetSettings } from './net'
import { pavementOf, withSlantedEnds } from './slantedEnds'

const testSettings: StreetSettings = {
  curbReturnSetback: { paved: 60, gravel: 30, dirt: 30 },
  interiorStripeSetback: 48,
  interiorStripeSegmentMin: 96,
}

export interface StreetSketch {
  /** Path data of the centre line; a Z at its end makes a loop. */
  axis: string
  lanes?: number
  /** A median in the middle, 6 ft wide. */
  divider?: DividerTypeCode
  surface?: SurfaceType
  oneWay?: 1 | -1
}

const LANE = 144
const MEDIAN = 72

/** Streets with lanes of 12 ft and the keys 1, 2, 3 and so on. */
export function netOf(...sketches: (string | StreetSketch)[]): StreetNet {
  return withStreets(sketches.map((sketch, i) => sketchStreet(sketch, i + 1)))
}

export function withStreets(streets: NetStreet[], curbReturns: readonly CurbReturn[] = []): StreetNet {
  const byKey = new Map(streets.map((street) => [street.key, street]))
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
  const { axis: pathData, surface = surfaceType.paved, oneWay } = given
  const isClosed = /z\s*$/i.test(pathData)
  const axis = new GeomPolyArc(readPolyArc(pathData).arrSegments, isClosed)
  const regions = sketchRegions(given)
  const width = regions.reduce((sum, region) => sum + region.width, 0)
  const offsets = [width / 2]
  for (const region of regions) offsets.push(offsets.at(-1)! - region.width)
  return {
    kind: 'street',
    key,
    surface,
    axis,
    isClosed,
    stripes: offsets.map((offset, i) =>
      sketchStripe(axis, offset, 2 * i + 1, Math.abs(offset) === width / 2),
    ),
    regions,
    width,
    laneWidthDefault: LANE,
    areas: [],
    nextComponentKey: 2 * offsets.length,
    connected: [],
    oneWay,
  }
}

function sketchRegions({ lanes = 2, divider }: StreetSketch): RegionRecord[] {
  const fields = (i: number, width: number) =>
    ({ key: 2 * i + 2, width, travelDir: 'normal', profile: '' }) as const
  const count = divider === undefined ? lanes : lanes + 1
  return Array.from({ length: count }, (_, i) =>
    divider !== undefined && i === Math.floor(lanes / 2)
      ? { __serializedType: 'divider', ...fields(i, MEDIAN), divider }
      : { __serializedType: 'lane', ...fields(i, LANE), laneType: streetLaneType.travel },
  )
}

function sketchStripe(axis: GeomPolyArc, offset: number, key: number, isBorder: boolean): NetStripe {
  const side = axis.clone()
  side.offsetNormal(offset)
  const profile = side.getSvgPathData()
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

/** The net as it is once the plan is written. */
export function applied(net: StreetNet, { curbReturns, streets, nextKey }: StreetPlan): StreetNet {
  const { added, changed, deleted } = curbReturns
  const gone = new Set(deleted.map(({ key }) => key))
  const changedByKey = new Map(changed.map((one) => [one.key, one]))
  const kept = net.curbReturns.filter(({ key }) => !gone.has(key))
  const plans = new Map(streets.map((entry) => [entry.street.key, entry]))
  const next = withStreets(
    net.streets.map((street) => {
      const plan = plans.get(street.key)
      if (!plan) return street
      const { areas, nextComponentKey } = plan
      const stripes = street.stripes.map((stripe, i) => {
        return { ...stripe, record: { ...stripe.record, hiddenSegments: plan.stripes[i].hidden } }
      })
      return { ...street, areas: areas.map(storedArea), nextComponentKey, stripes }
    }),
    [...kept.map((one) => changedByKey.get(one.key) ?? one), ...added],
  )
  const outlines = withSlantedEnds(next).streets.map((street) => [street.key, pavementOf(street)] as const)
  return { ...next, lastOutlines: new Map(outlines), nextKey }
}

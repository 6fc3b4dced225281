import { DividerType, streetRegionType } from '../tenum'
import type {
  DividerRecord,
  IntersectionAreaRecord,
  LaneRecord,
  RegionRecord,
  StreetComponent,
  StripeRecord,
} from './records'

/** A record of the cross-section: a stripe, or what lies between two stripes. */
export type SectionRecord = StripeRecord | RegionRecord

type Components = readonly StreetComponent[]

export const isArea = (record?: StreetComponent): record is IntersectionAreaRecord =>
  record?.__serializedType === 'isectarea'
export const isStripe = (record?: StreetComponent): record is StripeRecord =>
  record?.__serializedType === 'stripe'
export const isRegion = (record?: StreetComponent): record is RegionRecord =>
  !!record && record.__serializedType in streetRegionType
export const isLane = (record?: StreetComponent): record is LaneRecord =>
  record?.__serializedType === streetRegionType.lane
export const isDivider = (record?: StreetComponent): record is DividerRecord =>
  record?.__serializedType === streetRegionType.divider
export const isShoulder = (record?: StreetComponent) => record?.__serializedType === streetRegionType.shoulder

/** The cross-section from left to right, without the intersection areas that follow it. */
export const crossSectionOf = (components: Components) =>
  components.filter((record): record is SectionRecord => !isArea(record))
export const areasOf = (components: Components) => components.filter(isArea)
export const stripesOf = (components: Components) => components.filter(isStripe)
export const regionsOf = (components: Components) => components.filter(isRegion)
export const lanesOf = (components: Components) => components.filter(isLane)

/** In inches. */
export const widthOf = (components: Components) =>
  regionsOf(components).reduce((total, { width }) => total + (Number(width) || 0), 0)

export const dividerTypeOf = (components: Components) =>
  components.find(isDivider)?.divider ?? DividerType.noDivider

export function findByKey(components: Components, key: unknown): StreetComponent | undefined {
  return typeof key === 'number' ? components.find((record) => record.key === key) : undefined
}

/** The records before and after the one with that key; the cross-section ends at the border stripes. */
export function neighboursOf(components: Components, key: number): [SectionRecord?, SectionRecord?] {
  const section = crossSectionOf(components)
  const index = section.findIndex((record) => record.key === key)
  return index < 0 ? [] : [section[index - 1], section[index + 1]]
}

export const largestKey = (components: readonly { key: number }[]) =>
  components.reduce((largest, { key }) => Math.max(largest, Number(key) || 0), 0)

/** Border stripes are the first and the last. */
export function isBorder(components: Components, key: number): boolean {
  const stripes = stripesOf(components)
  return stripes[0]?.key === key || stripes.at(-1)?.key === key
}

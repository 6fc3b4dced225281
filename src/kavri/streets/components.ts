import { DividerType, streetRegionType } from '../tenum'
import type { RegionRecord, StreetComponent, StripeRecord } from './records'

/** A record of the cross-section: a stripe, or what lies between two stripes. */
export type SectionRecord = StripeRecord | RegionRecord

type Components = readonly StreetComponent[]

/** Tells whether a record is of that kind. What may be changed in a list may be changed in what is found there. */
const isOf =
  <Name extends StreetComponent['__serializedType']>(...names: readonly Name[]) =>
  <Kind extends StreetComponent>(record?: Kind): record is Extract<Kind, { __serializedType: Name }> =>
    names.some((name) => name === record?.__serializedType)

const { lane, divider, shoulder } = streetRegionType
export const isArea = isOf('isectarea')
export const isStripe = isOf('stripe')
export const isRegion = isOf(lane, divider, shoulder)
export const isLane = isOf(lane)
export const isDivider = isOf(divider)
export const isShoulder = isOf(shoulder)

type OfSection<Kind> = Exclude<Kind, { __serializedType: 'isectarea' }>

/** The cross-section from left to right, without the intersection areas that follow it. */
export const crossSectionOf = <Kind extends StreetComponent>(components: readonly Kind[]) =>
  components.filter((record): record is OfSection<Kind> => !isArea(record))
export const areasOf = <Kind extends StreetComponent>(components: readonly Kind[]) =>
  components.filter((record) => isArea(record))
export const stripesOf = <Kind extends StreetComponent>(components: readonly Kind[]) =>
  components.filter((record) => isStripe(record))
export const regionsOf = <Kind extends StreetComponent>(components: readonly Kind[]) =>
  components.filter((record) => isRegion(record))
export const lanesOf = <Kind extends StreetComponent>(components: readonly Kind[]) =>
  components.filter((record) => isLane(record))

/** In inches. */
export const widthOf = (components: Components) =>
  regionsOf(components).reduce((total, { width }) => total + (Number(width) || 0), 0)

export const dividerTypeOf = (components: Components) =>
  components.find(isDivider)?.divider ?? DividerType.noDivider

export function findByKey<Kind extends StreetComponent>(
  components: readonly Kind[],
  key: unknown,
): Kind | undefined {
  return typeof key === 'number' ? components.find((record) => record.key === key) : undefined
}

/** The records before and after the one with that key; the cross-section ends at the border stripes. */
export function neighboursOf<Kind extends StreetComponent>(
  components: readonly Kind[],
  key: number,
): [OfSection<Kind>?, OfSection<Kind>?] {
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

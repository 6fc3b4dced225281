import { readPolyArc } from '../../utility/GeomPath'
import type { CurbReturn, StreetNet } from '../engine/net'
import { onLoop } from '../engine/paths'
import { isBeyondApex, type Side, sideOf } from './corner'

/** Two corners on one stripe, or on stripes that go on into each other. */
export interface Meeting {
  one: End
  other: End
  /** Between distances along the other's stripe and the same places as distances along the one's. */
  toOne: Mapping
  toOther: Mapping
}

/** One side of a curb return. */
export interface End {
  curbReturn: CurbReturn
  index: number
  side: Side
}

type Mapping = (distance: number) => number

export function meetingsOf(net: StreetNet, one: CurbReturn, other: CurbReturn): Meeting[] {
  const others = endsOf(net, other)
  return endsOf(net, one).flatMap((a) => others.flatMap((b) => meetings(a, b)))
}

function endsOf(net: StreetNet, curbReturn: CurbReturn): End[] {
  return curbReturn.stripes.flatMap((record, index) => {
    const side = sideOf(net, record)
    return side ? [{ curbReturn, index, side }] : []
  })
}

function meetings(one: End, other: End): Meeting[] {
  const { record, path } = one.side
  const theirs = other.side.record
  if (isOn(theirs, record.keyStreet, record.keyStripe)) {
    return shifts(one.side, other.side, path.isClosed ? path.getLength() : 0).map((shift) => ({
      one,
      other,
      toOne: (distance) => distance + shift,
      toOther: (distance) => distance - shift,
    }))
  }
  if (runsOnTo(one, other)) {
    const [toOne, toOther] = throughEnd(one.side)
    return [{ one, other, toOne, toOther }]
  }
  if (runsOnTo(other, one)) {
    const [toOther, toOne] = throughEnd(other.side)
    return [{ one, other, toOne, toOther }]
  }
  return []
}

function isOn(record: Side['record'], streetKey: number, stripeKey: number): boolean {
  return record.keyStreet === streetKey && record.keyStripe === stripeKey
}

function runsOnTo({ side }: End, other: End): boolean {
  const next = side.record.extendedInfo
  return !!next && isOn(other.side.record, next.streetKey, next.stripeKey)
}

/** On a loop each of two corners may reach the other across the loop's start. */
function shifts(one: Side, other: Side, loop: number): number[] {
  if (!loop) return [0]
  const a = one.record.apexOffset
  const b = other.record.apexOffset
  const [toOther, toOne] = [isBeyondApex(one.record) ? 1 : -1, isBeyondApex(other.record) ? 1 : -1]
  const places = [a + toOther * onLoop(toOther * (b - a), loop), a - toOne * onLoop(toOne * (a - b), loop)]
  return [...new Set(places.map((place) => Math.round((place - b) / loop) * loop))]
}

/** From distances along the connected stripe to those along the stripe that it continues, and back. */
function throughEnd({ record, path }: Side): [Mapping, Mapping] {
  const { backwards, stripePath } = record.extendedInfo!
  const next = readPolyArc(stripePath).getLength()
  const start = isBeyondApex(record) ? path.getLength() : -next
  return backwards
    ? [(distance) => start + next - distance, (distance) => start + next - distance]
    : [(distance) => start + distance, (distance) => distance - start]
}

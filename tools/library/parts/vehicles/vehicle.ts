/**
 * What all vehicles share. They are drawn as they are measured: x is the distance from the nose, and y
 * runs to their left, or up from the ground. Their documents have the nose along +x.
 */
import { fileOf, type Item, type Listing } from '../../catalog'
import {
  type Box,
  both,
  box,
  boxOf,
  circle,
  DARK,
  DETAIL,
  type Drawing,
  filled,
  flippedX,
  moved,
  pair,
  rect,
  STEEL,
  slab,
  TAIL_LAMP,
  turned,
} from '../../figures'
import type { Corner } from '../../outline'
import { PALETTE } from '../../palette'
import { jointed, type Look, partsDocument } from '../../symbols'

export const AMBER = filled(PALETTE.amber)

export interface Views {
  side?: Drawing
  front?: Drawing
  rear?: Drawing
  bottom?: Drawing
}

export interface Vehicle {
  length: number
  /** Without mirrors. */
  width: number
  top: Drawing
  /** Where the roof has room for a text: from, to, width. */
  roof?: readonly [number, number, number]
  /** Where a trailer hangs. */
  hitch?: number
  /** Its other sides. What is made from it by a change that they don't show has none. */
  views?: Views
}

export interface Trailer extends Vehicle {
  /** Where it hangs, and the axle that it follows. */
  pin: number
  axle: number
}

const across = (from: number, to: number, width: number): Box => ({
  left: -to,
  right: -from,
  bottom: -width / 2,
  top: width / 2,
})

function aspectsOf(file: string, { length, width, views }: Vehicle): Listing['aspects'] {
  if (!views) return undefined
  const aspect = (name: string, aspect: keyof Views, body: Partial<Box>) => {
    const view = views[aspect]
    if (!view) return []
    const source = `${file}_${name}`
    const document = () => {
      const drawing = flippedX(view)
      return partsDocument(source, [{ drawing }], {
        aspect,
        line: lineOf(width),
        body: { ...boxOf(drawing), ...body },
      })
    }
    return [[source, document] as const]
  }
  const end = { left: -width / 2, right: width / 2 }
  return Object.fromEntries([
    ...aspect('Side', 'side', { left: -length, right: 0 }),
    ...aspect('Front', 'front', end),
    ...aspect('Rear', 'rear', end),
    ...aspect('Underside', 'bottom', across(0, length, width)),
  ])
}

/** The full line would fill the tubes and handlebars of what is ridden, and vanish where a ship fits the page. */
function lineOf(width: number, length = 0): number {
  if (width < 40) return 1
  return width < 200 ? 1.5 : Math.max(1.5, length / 400)
}

function fromAbove({ length, width, roof }: Vehicle): Look {
  const text = roof && across(...roof)
  return { aspect: 'top', align: 'lane', line: lineOf(width, length), body: across(0, length, width), text }
}

export function vehicle(name: string, drawn: Vehicle, more: Look & Listing = {}): Item {
  const aspects = aspectsOf(fileOf(name, more), drawn)
  return jointed(name, [{ drawing: flippedX(drawn.top) }], { ...fromAbove(drawn), ...more, aspects })
}

/** With its nose up, for wings fill a thumbnail only when they lie along it. */
export function airplane(name: string, { length, width, top }: Vehicle, more: Look & Listing = {}): Item {
  const body = { left: -width / 2, right: width / 2, bottom: -length, top: 0 }
  const line = lineOf(width, length)
  return jointed(name, [{ drawing: turned(flippedX(top), 90) }], { aspect: 'top', line, body, ...more })
}

/** A vehicle with trailers, each turning at the hitch of the one before. */
export function train(
  name: string,
  first: Vehicle,
  trailers: Trailer[],
  listing: Look & Listing = {},
  views?: Views,
): Item {
  let [hitch, length, width] = [first.hitch!, first.length, first.width]
  const parts = trailers.map((trailer, parent) => {
    const front = hitch - trailer.pin
    const joint = {
      parent,
      pin: [-hitch, 0],
      handle: [-front - trailer.axle, 0],
      beyondPin: trailer.pin,
      beyondHandle: trailer.length - trailer.axle,
    } as const
    hitch = front + (trailer.hitch ?? 0)
    length = front + trailer.length
    width = Math.max(width, trailer.width)
    return { drawing: flippedX(moved(trailer.top, front)), joint }
  })
  // A hitch behind the vehicle needs its bar.
  const bar = first.hitch! > first.length && slab(first.length - 2, first.hitch!, 3, 0, DARK)
  const whole = { length, width, top: first.top, views }
  const aspects = aspectsOf(fileOf(name, listing), whole)
  return jointed(name, [{ drawing: flippedX([bar, first.top]) }, ...parts], {
    ...listing,
    ...fromAbove(whole),
    aspects,
  })
}

/** A vehicle that has turned that far towards its trailer. */
export function folded(name: string, first: Vehicle, trailer: Trailer, angle: number, listing: Listing = {}) {
  const { pin, axle, length, top } = trailer
  const joint = {
    parent: 0,
    pin: [0, 0],
    handle: [pin - axle, 0],
    beyondPin: pin,
    beyondHandle: length - axle,
  } as const
  const drawings = [turned(flippedX(moved(first.top, -first.hitch!)), angle), flippedX(moved(top, -pin))]
  return jointed(name, [{ drawing: drawings[0] }, { drawing: drawings[1], joint }], {
    ...listing,
    ...fromAbove(trailer),
    body: boxOf(drawings),
    text: undefined,
  })
}

/** Tyres from above that show an inch beyond the line of a body that wide. */
export const tyres = (axles: readonly number[], width: number, diameter: number, tread = 9) =>
  axles.map((x) => both(rect(x, width / 2 + 1.75 - tread / 2, diameter, tread, 2, DARK)))

/** Twin tyres in the open, that wide over all. */
export const twins = (axles: readonly number[], width: number, diameter: number) => [
  axles.map((x) => rect(x, 0, 6, width - 20, 0, DARK)),
  [5.5, 18].map((inset) => axles.map((x) => both(rect(x, width / 2 - inset, diameter, 11, 3, DARK)))),
]

/** From the side, on the ground. */
export const wheel = (x: number, diameter: number, rim = 0.62) => [
  circle(x, diameter / 2, diameter / 2, DARK),
  circle(x, diameter / 2, (diameter / 2) * rim, STEEL),
  circle(x, diameter / 2, diameter / 11, DETAIL),
]

/** The lower edge of a body over a wheel, from its rear to its front. */
export function arch(x: number, diameter: number, sill: number): Corner[] {
  const [radius, top] = [diameter / 2 + 2, diameter + 2]
  return [
    [x + radius, sill],
    [x + radius, top, radius],
    [x - radius, top, radius],
    [x - radius, sill],
  ]
}

/** Tyres from the front or the rear. */
export const treads = (width: number, diameter: number, tread: number, count = 1) =>
  [0, 1]
    .slice(0, count)
    .map((i) => pair(rect(width / 2 - tread / 2 - i * (tread + 1.5), diameter / 2, tread, diameter, 2, DARK)))

export const plate = (y: number) => rect(0, y, 12, 6, 0.6, STEEL)

/** An axle from below; a driven one has a differential. */
export const axle = (x: number, width: number, isDriven = false) => [
  rect(x, 0, 4, width - 16, 0, STEEL),
  isDriven && circle(x, 0, 7, STEEL),
]

/** Engine, gearbox and shaft from below. */
export const driveLine = (from: number, to: number) => [
  slab(from + 40, to, 3.5, 0, STEEL),
  slab(from + 26, from + 50, 13, 4, STEEL),
  slab(from, from + 30, 26, 3, STEEL),
  slab(from + 6, from + 24, 14, 2, DETAIL),
]

export const rails = (from: number, to: number, apart: number) =>
  both(box(from, apart / 2 - 3.5, to, apart / 2, 0, DARK))

export const BLUE_LAMP = filled('#1E5AC8')

/** Warning lights across a roof. */
export const lightBar = (x: number, width: number) => [
  rect(x, 0, 10, width, 3, STEEL),
  box(x - 5, 5, x + 5, width / 2, 2.5, TAIL_LAMP),
  box(x - 5, -5, x + 5, -width / 2, 2.5, BLUE_LAMP),
]

import type { LayerName, TransactionKind } from '../tenum'

export type { LayerName, TransactionKind }

export interface Point {
  x: number
  y: number
}

/** The visible part of the page, in client pixels. */
export interface ViewRect {
  l: number
  t: number
  w: number
  h: number
}

export interface GeoLocation {
  latitude: number
  longitude: number
  description?: string
}

/** Shapes that only the editor can make. `record.mjs` has it make them, and keeps them in `recorded/`. */
import { createHash } from 'node:crypto'
import { readFileSync } from 'node:fs'
import { fileOf, type Item, type Listing } from './catalog'
import { type Box, boxOf, box as boxShape, type Drawing } from './figures'
import { drawingMarkup, symbolDocument, thumbnailStyle } from './markup'
import type { Order } from './orders'

export interface Thumbnail {
  /** Shown beneath or beside the shape. */
  backdrop?: Drawing
  /** The piece that is shown, where the whole would be too small. */
  shown?: Box
}

const LINE = 1.5

/** A recording begins with it, and so shows which order it answers. */
export const stampOf = (order: Order) =>
  `<!--${createHash('sha256').update(JSON.stringify(order)).digest('hex').slice(0, 12)}-->`

function documentOf(file: string, order: Order, { backdrop, shown }: Thumbnail): string {
  const text = readFileSync(new URL(`./recorded/${file}.svg`, import.meta.url), 'utf8')
  if (!text.startsWith(stampOf(order))) throw new Error(`${file} has changed: run tools/library/record.mjs.`)
  const [, viewBox, shape] = /viewBox="(.*?)">(.*)<\/svg>/s.exec(text)!
  const [x, y, width, height] = viewBox.split(' ').map(Number)
  const all = shown ?? boxOf([boxShape(x, y, x + width, y + height), backdrop])
  return symbolDocument(shape, all, thumbnailStyle(LINE), drawingMarkup(backdrop, LINE))
}

export function recorded(name: string, order: Order, more: Listing & Thumbnail = {}): Item {
  const file = fileOf(name, more)
  return { ...more, name, file, order, document: () => documentOf(file, order, more) }
}

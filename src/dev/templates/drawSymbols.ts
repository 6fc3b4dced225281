import { symbolAddress } from '../../kavri/diagram/symbolAddress'
import { kavri } from '../../kavri/kavri'
import { agentOf } from '../../kavri/shape/agents'
import type { WithCore } from '../../kavri/shape/mixins/_MixinCore'
import type { WithText } from '../../kavri/shape/mixins/_MixinText'
import type { SymbolLinear } from '../../kavri/shape/symbol/linear'
import { createLinearSymbolWithAxis } from '../../kavri/shape/symbol/linear/create'
import type { ShapeAgent } from '../../kavri/shape/types'
import { readPolyArc } from '../../kavri/utility/GeomPath'
import { symbolTextToSvgShape } from '../../kavri/utility/UtilitySvg'
import { type BuiltInTemplate, symbolsIn } from './builtIn'

const FOOT = 12
/** Inches. */
const LABEL_SIZE = 6

type Symbols = ReadonlyMap<string, string>
type Places = Readonly<Record<string, string[]>>

/** The documents of the library that the templates use, by file name. */
export async function readSymbols(templates: readonly BuiltInTemplate[]): Promise<Symbols> {
  kavri.baseUrl = new URL('/editor/', location.href).href
  const names = new Set(templates.flatMap(symbolsIn))
  const read = async (name: string) => [name, await (await fetch(symbolAddress(name))).text()] as const
  return new Map(await Promise.all([...names].map(read)))
}

const create = (documents: Symbols, name: string) => symbolTextToSvgShape(documents.get(name)!)!

export function addLines(lines: Places, documents: Symbols): void {
  for (const [name, ways] of Object.entries(lines)) {
    for (const way of ways) {
      const [path, width] = way.split(' | ')
      const inches = path.replace(/-?[\d.]+,-?[\d.]+/g, (pair) =>
        String(pair.split(',').map((feet) => FOOT * Number(feet))),
      )
      const shape = createLinearSymbolWithAxis(readPolyArc(inches), create(documents, name))!
      kavri.transactor.shapeAddOrdered(shape)
      if (width) agentOf<SymbolLinear>(shape).setWidth(FOOT * Number(width))
    }
  }
}

export function addSymbols(symbols: Places, documents: Symbols): void {
  for (const [name, places] of Object.entries(symbols)) {
    for (const place of places) put(create(documents, name), place)
  }
}

const TURNS: Readonly<Record<string, number>> = { N: 0, W: 90, S: 180, E: 270 }

/**
 * Reads "3,8 N": the middle of its back, and the side to which that looks. "3,8 45" has its centre, and degrees to the left.
 * Then may come a width of its own, and after that, or after "-", a label.
 */
function put(shape: SVGElement, place: string): void {
  const [point, side, width, ...label] = place.split(' ')
  kavri.transactor.shapeAddOrdered(shape)
  const symbol = agentOf<ShapeAgent & Partial<WithCore & WithText>>(shape)
  if (Number(width)) symbol.setDimension?.('width', FOOT * Number(width))
  symbol.rotate(TURNS[side] ?? Number(side))
  const box = symbol.getBoundingBox()!
  const { x, y } = box.Center()
  const [halfWidth, halfHeight] = [box.Width() / 2, box.Height() / 2]
  const back = {
    N: [x, y + halfHeight],
    S: [x, y - halfHeight],
    W: [x - halfWidth, y],
    E: [x + halfWidth, y],
  }
  const [backX, backY] = back[side as keyof typeof back] ?? [x, y]
  const [toX, toY] = point.split(',').map((feet) => FOOT * Number(feet))
  symbol.offset(toX - backX, toY - backY)
  if (label.length) {
    symbol.setTextContent?.(label.join(' '))
    symbol.setTextSize?.(LABEL_SIZE)
  }
}

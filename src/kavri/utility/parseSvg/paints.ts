import { Matrix } from '../Matrix'
import { isAddress } from './allowed'
import { type Appearances, whileLaidOut } from './appearances'
import { readStyle } from './dashes'
import {
  countAround,
  countCorners,
  decoded,
  findNamed,
  findOriginal,
  largest,
  type Referring,
  readReferences,
  sum,
} from './expansion'
import { countFilterSteps } from './filterSteps'

/** Milliseconds, as all of these: for the whole drawing, and again for what lies over one place of it. */
const MOST_TIME = 3000
/** A gradient, a pattern, a clip path or a mask over the whole window. */
const LAYER = 3
/** Converters give each element the page as a clip path, often several times over. */
const RECTANGLE = 0.1
const PART = 0.01
/** Of a filter over the whole window; it takes one millisecond at least. */
const FILTER_STEP = 20
const STOP = 0.001
/** Of an outline: anywhere, and again where it goes over the whole window. */
const CORNER = 0.001
const WIDE_CORNER = 0.006
/** Groups with a clip path or a mask take as many times longer where they lie deeper in one another. */
const NESTED_LAYERS = 12
const USUAL_NESTING = 10
/** Places to look at. */
const PLACES = 100

const PAINT = /^(pattern|linearGradient|radialGradient|clipPath|mask)$/
const INHERITED = /fill|stroke/
const SHAPE = /^(path|line|rect|circle|ellipse|polyline|polygon|text|tspan|textPath)$/
const PAINTED_WITH = /url\(\s*["']?#([^"')]*)["']?\s*\)[^;]*/gi
const PLAIN = '#888'
const STRAIGHT = /^[^acqst]*$/i
const COLOR = /^([a-z]+|#\w+|rgba?\([\d.,%\s]+\))$/i

/** What something takes wherever it is painted, and what it takes by its size. */
interface Time {
  parts: number
  layer: number
}

/** A shape or a group, with one of the definitions that it is painted with. */
interface Painted {
  id: string
  box: DOMRect
  /** More than one where it takes longer. */
  layers: number
}

type Named = ReadonlyMap<string, Element[]>

/**
 * The browser goes through a pattern, a gradient, a clip path or a mask for each shape that is painted with it.
 * Those that would keep it busy give way to a plain colour, or to nothing.
 */
export function drawDearPaintsPlain(root: Element, referring: Referring): void {
  const named = findNamed(root)
  const timeOf = measureTimes(named, referring)
  const most = sum(referring, ([element, names]) => {
    const paints = names.filter((name) => !isAddress(name))
    const { parts, layer } = timeOfReferences(element, paints, timeOf)
    return (parts + layer) * (countAround(element, referring) > USUAL_NESTING ? NESTED_LAYERS : 1)
  })
  if (most <= MOST_TIME && !(root.querySelector('use') && mayBeCopied(referring))) return

  const painted = findPainted(root, named, referring)
  const dear = new Set<string>()
  const drop = (together: readonly Painted[], time: keyof Time) => {
    const times = new Map<string, number>()
    for (const { id, layers } of together)
      if (!dear.has(id))
        times.set(id, (times.get(id) ?? 0) + timeOf(id)[time] * (time === 'layer' ? layers : 1))
    let total = sum(times.values(), (each) => each)
    for (const [id, each] of [...times].sort(([, a], [, b]) => b - a)) {
      if (total <= MOST_TIME) return
      total -= each
      dear.add(id)
    }
  }
  drop(painted, 'parts')
  // However far the user zooms in, what lies at one place is seen together.
  for (let i = 0; i < painted.length; i += Math.ceil(painted.length / PLACES)) {
    const { x, y, width, height } = painted[i]!.box
    drop(
      painted.filter(({ box }) => covers(box, x + width / 2, y + height / 2)),
      'layer',
    )
  }
  if (dear.size === 0) return
  const plain = new Map(Array.from(dear, (id) => [id, colorOf(named.get(id)!.find(isPaint)!)]))
  for (const [element, names] of referring) drawPlain(element, names, plain)
}

function isPaint({ localName }: Element): boolean {
  return PAINT.test(localName)
}

function covers({ left, right, top, bottom }: DOMRect, x: number, y: number): boolean {
  return left <= x && x <= right && top <= y && y <= bottom
}

function measureTimes(named: Named, referring: Referring): (id: string) => Time {
  const times = new Map<string, Time>()
  const timeOf = (id: string): Time => {
    if (!times.has(id)) {
      times.set(id, { parts: 0, layer: 0 })
      const kinds = (named.get(id) ?? []).map((kind) => {
        const { parts, layer } = timeToDraw(kind)
        const steps = kind.localName === 'filter' ? countFilterSteps(kind) : 0
        const own = isRectangle(kind, named, referring) ? RECTANGLE : isPaint(kind) ? LAYER : 0
        return { parts: parts + steps, layer: layer + FILTER_STEP * steps + own }
      })
      times.set(id, {
        parts: largest(kinds, ({ parts }) => parts),
        layer: largest(kinds, ({ layer }) => layer),
      })
    }
    return times.get(id)!
  }
  const timeToDraw = (element: Element): Time => {
    const corners = countCorners(element)
    return add([
      {
        parts: (element.localName === 'stop' ? STOP : PART) + CORNER * corners,
        layer: WIDE_CORNER * corners,
      },
      timeOfReferences(element, referring.get(element) ?? [], timeOf),
      ...Array.from(element.children, timeToDraw),
    ])
  }
  return timeOf
}

/** A clip path that only cuts straight. */
function isRectangle(paint: Element, named: Named, referring: Referring): boolean {
  const [part, ...others] = paint.children
  if (paint.localName !== 'clipPath' || !part || others.length > 0) return false
  const shape = part.localName === 'use' ? findOriginal(part, named) : part
  const isClippedItself = (element: Element) => !(referring.get(element) ?? []).every(isAddress)
  if (!shape || [paint, part, shape].some(isClippedItself)) return false
  if (shape.localName === 'rect') return true
  const outline = shape.getAttribute('d') ?? shape.getAttribute('points')
  return outline !== null && STRAIGHT.test(outline) && countCorners(shape) <= 5
}

/** The shapes in a group have its pattern or gradient each for itself. */
function timeOfReferences(element: Element, names: readonly string[], timeOf: (id: string) => Time): Time {
  const times = names.flatMap((name) => {
    const count = isInherited(element, name) ? 1 + element.querySelectorAll('*').length : 1
    return readReferences(element, [name]).map((id) => {
      const { parts, layer } = timeOf(id)
      return { parts: parts * count, layer: layer * count }
    })
  })
  return add(times)
}

function isInherited(element: Element, name: string): boolean {
  return INHERITED.test(name === 'style' ? (element.getAttribute(name) ?? '') : name)
}

function mayBeCopied(referring: Referring): boolean {
  return Array.from(referring).some(([element, names]) =>
    names.some((name) => !isAddress(name) && (isInherited(element, name) || element.closest('[id]'))),
  )
}

function add(times: readonly Time[]): Time {
  return { parts: sum(times, ({ parts }) => parts), layer: sum(times, ({ layer }) => layer) }
}

function findPainted(root: Element, named: Named, referring: Referring): Painted[] {
  return whileLaidOut(root, (appearances) => {
    const { of } = appearances
    const elements = new Set<SVGGraphicsElement>()
    for (const [element, names] of referring) {
      if (names.every(isAddress)) continue
      const isGiven = names.some((name) => isInherited(element, name))
      for (const shown of of.get(element) ?? []) {
        elements.add(shown)
        if (isGiven) for (const inner of shown.querySelectorAll<SVGGraphicsElement>('*')) elements.add(inner)
      }
    }
    const layered = new Set<Element>()
    const clips = new Map<Element, string>()
    const painted = Array.from(elements).flatMap((element) => {
      const { fill, stroke, clipPath, mask } = getComputedStyle(element)
      const styles = SHAPE.test(element.localName) ? [fill, stroke, clipPath, mask] : [clipPath, mask]
      const ids = idsIn(styles.join(';'))
      const [clip] = idsIn(clipPath)
      if (clip !== undefined) clips.set(element, clip)
      if (ids.length > 0 && !SHAPE.test(element.localName)) layered.add(element)
      return ids.filter((id) => named.get(id)?.some(isPaint)).map((id) => ({ id, element }))
    })
    const seenOf = measureSeen(appearances, named, clips)
    return painted.map(({ id, element }) => ({
      id,
      box: boxOf(element, seenOf(element), sizeOfTile(named.get(id)!.find(isPaint)!, named)),
      layers: countAround(element, layered) > USUAL_NESTING ? NESTED_LAYERS : 1,
    }))
  })
}

function idsIn(style: string): string[] {
  return Array.from(style.matchAll(PAINTED_WITH), ([, id]) => decoded(id!))
}

/** Where an element is painted: what the clip paths on it and around it cut away takes no time. */
function measureSeen(
  { showDefinition }: Appearances,
  named: Named,
  clips: ReadonlyMap<Element, string>,
): (element: SVGGraphicsElement) => DOMRect {
  const openings = new Map<string, SVGGraphicsElement>()
  for (const id of clips.values()) {
    const clip = named.get(id)?.[0]
    if (clip?.localName === 'clipPath' && clip.getAttribute('clipPathUnits') !== 'objectBoundingBox')
      if (!openings.has(id)) openings.set(id, showDefinition(clip))
  }
  const openingOf = (element: Element): DOMRect | undefined => {
    const opening = openings.get(clips.get(element) ?? '')
    const scale = opening && (element as SVGGraphicsElement).getScreenCTM?.()
    if (!scale) return undefined
    const { p1, p2, p3, p4 } = DOMQuad.fromRect(opening.getBBox())
    const [a, b, c, d] = [p1, p2, p3, p4].map((point) => point.matrixTransform(scale))
    return new DOMQuad(a, b, c, d).getBounds()
  }
  const around = new Map<Element, DOMRect | undefined>()
  const openingAround = (element: Element): DOMRect | undefined => {
    if (!around.has(element)) {
      const outer = element.parentElement ? openingAround(element.parentElement) : undefined
      const own = openingOf(element)
      around.set(element, own && outer ? overlap(own, outer) : (own ?? outer))
    }
    return around.get(element)
  }
  return (element) => {
    const box = element.getBoundingClientRect()
    const opening = openingAround(element)
    return opening ? overlap(box, opening) : box
  }
}

function overlap(one: DOMRect, other: DOMRect): DOMRect {
  const [x, y] = [Math.max(one.left, other.left), Math.max(one.top, other.top)]
  const [right, bottom] = [Math.min(one.right, other.right), Math.min(one.bottom, other.bottom)]
  return new DOMRect(x, y, Math.max(0, right - x), Math.max(0, bottom - y))
}

/** One piece of a pattern is drawn whole, however small the shape is. */
function boxOf(
  element: SVGGraphicsElement,
  { x, y, width, height }: DOMRect,
  { size, isInShapes }: ReturnType<typeof sizeOfTile>,
): DOMRect {
  if (!size) return new DOMRect(x, y, width, height)
  const { a, b, c, d } = element.getScreenCTM?.() ?? new DOMMatrix()
  const side = size * Math.sqrt(isInShapes ? width * height : Math.abs(a * d - b * c))
  const [dx, dy] = [width, height].map((length) => Math.max(0, side - length) / 2) as [number, number]
  return new DOMRect(x - dx, y - dy, width + 2 * dx, height + 2 * dy)
}

/** Of the side of a square as large. A pattern takes what it doesn't say from the one it refers to. */
function sizeOfTile(paint: Element, named: Named): { size: number; isInShapes: boolean } {
  const sources = [paint]
  for (
    let next = findOriginal(paint, named);
    next && !sources.includes(next);
    next = findOriginal(next, named)
  )
    sources.push(next)
  const read = (name: string) => sources.map((source) => source.getAttribute(name)).find(Boolean) ?? ''
  const { a, b, c, d } = Matrix.parse(read('patternTransform'))
  const area = Number.parseFloat(read('width')) * Number.parseFloat(read('height')) * (a * d - b * c)
  const isPattern = paint.localName === 'pattern'
  return {
    size: (isPattern && Math.sqrt(Math.abs(area))) || 0,
    isInShapes: read('patternUnits') !== 'userSpaceOnUse',
  }
}

/** Wherever it is named: a gradient of one colour would take as long. */
function drawPlain(element: Element, names: readonly string[], plain: ReadonlyMap<string, string>): void {
  for (const name of names) {
    const value = element.getAttribute(name)!
    const plainer = value.replace(PAINTED_WITH, (text, id: string) => plain.get(decoded(id)) ?? text)
    if (plainer !== value) element.setAttribute(name, plainer)
  }
}

function colorOf(paint: Element): string {
  if (/^(clipPath|mask)$/.test(paint.localName)) return 'none'
  const stops = paint.querySelectorAll('stop')
  const stop = stops[stops.length >> 1]
  const color = stop ? readStyle(stop, 'stop-color') : ''
  return COLOR.test(color) ? color : PLAIN
}

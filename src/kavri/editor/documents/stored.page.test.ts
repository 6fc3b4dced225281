import { beforeEach, expect, test, vi } from 'vitest'
import { openTestDrawing, storedText } from '../../diagram/drawing.testing'
import { joinAll } from '../../diagram/streets/layouts.testing'
import { kavri } from '../../kavri'
import { agentClassName, agentOf, hasAgent, registeredShapes } from '../../shape/agents'
import { attributeSetter, readAttribute } from '../../shape/attributes'
import { readNumber } from '../../shape/elements'
import { Structure } from '../../shape/structure/building'
import type { ShapeAgent } from '../../shape/types'
import { agentName, Topic } from '../../tenum'
import { subscribe } from '../../topic'
import type { PointLike } from '../../utility/GeomPoint'
import { GeomSize } from '../../utility/GeomSize'
import { Matrix } from '../../utility/Matrix'
import { load } from './load'

/** What was stored once must always open. The files stay as they are, for users' files do too. */
const diagrams = import.meta.glob<string>('./stored/*.svg', { query: '?raw', import: 'default', eager: true })

const LAYERS = '#kvr-diagram > g[kvr-agent]:not([kvr-agent="gridLayer"])'
/** They are there only while a street is drawn. */
const NOT_STORED: readonly string[] = [agentName.streetLines, agentName.streetRoundabout]
const WIDTHS = ['Width', 'LaneWidthDefault', 'StallWidth', 'TreadWidth', 'LineWidth'] as const
/** What the user has typed, which isn't all painted. */
const TYPED = ['Name', 'Data', 'Markers', 'Measurements'] as const
/** Measurements are as large as the whole output asks for. */
const EVERYTHING = {
  includeFieldMeasurements: true,
  includeViews: true,
  zoomTo: { left: -1000, top: 1000, width: 3000, height: 2000 },
}

/** The drawing itself, a tag in each line. */
const linesOf = (text: string) => text.slice(text.indexOf('<g kvr-agent="mapLayer"')).split(/(?<=>)\s*(?=<)/)

function without(lines: readonly string[], others: readonly string[]): string[] {
  const left = [...others]
  return lines.filter((line) => {
    const index = left.indexOf(line)
    if (index >= 0) left.splice(index, 1)
    return index < 0
  })
}

const allShapes = () =>
  Array.from(document.querySelectorAll<SVGElement>(`${LAYERS} > [id^="kvr-s-"]`), (shape) =>
    agentOf<ShapeAgent>(shape),
  )

/** Widens each shape, and pulls a wall away: for that they have to understand all that was stored of them. */
function editAll(): void {
  for (const agent of allShapes()) {
    if (agent instanceof Structure) pullFirstWall(agent)
    const width = WIDTHS.find((name) => attributeSetter(agent, name))
    if (width) attributeSetter(agent, width)!.call(agent, 1.5 * Number(readAttribute(agent, width)))
  }
  joinAll()
}

function typed(): string[] {
  return allShapes().flatMap((agent) =>
    TYPED.map((name) => [name, readAttribute(agent, name)] as const)
      .filter(([, value]) => value)
      .map(([name, value]) => `${name}: ${JSON.stringify(value)}`),
  )
}

/** To one side: the walls that it is joined to follow. */
function pullFirstWall(building: Structure): void {
  const aside = new GeomSize(0, 24)
  building.setSelectedComponent(1)
  building.dragShape(aside, aside, building.getPosition(), true)
  building.setSelectedComponent()
}

/** Exact halves don't depend on the last digit of the page's numbers. */
const tenths = (value: number) => Math.round(value * 10 + 0.01) / 10

interface Paint {
  look: string
  length: number
  places: PointLike[]
}

/** What the eye sees, from the ground up: how each colour is used, how long its lines are, and where. */
function painted(): string[] {
  const toInches = Matrix.from(kavri.diagramManager.viewport.getScreenCTM()!).inverse()
  const paints: Paint[] = []
  for (const part of document.querySelectorAll<SVGGraphicsElement>(`${LAYERS} *`)) {
    const look = lookOf(part)
    if (!look) continue
    const matrix = toInches.multiply(part.getScreenCTM()!)
    if (paints.at(-1)?.look !== look) paints.push({ look, length: 0, places: [] })
    const paint = paints.at(-1)!
    if (part instanceof SVGGeometryElement)
      paint.length += part.getTotalLength() * Math.sqrt(Math.abs(matrix.a * matrix.d - matrix.b * matrix.c))
    paint.places.push(...cornersOf(part).map((corner) => matrix.apply(corner)))
  }
  return paints.map(({ look, length, places }) => {
    const [xs, ys] = [places.map(({ x }) => x), places.map(({ y }) => y)]
    const box = [Math.min(...xs), Math.min(...ys), Math.max(...xs), Math.max(...ys)].map(tenths)
    return [look, ...(length ? [`${tenths(length)} in long`] : []), `at ${box}`].join(', ')
  })
}

/** Of a text, where it begins: how far it reaches is up to the fonts of the machine. */
function cornersOf(part: SVGGraphicsElement): PointLike[] {
  if (part instanceof SVGTextElement)
    return [{ x: readNumber(part, 'x') ?? 0, y: readNumber(part, 'y') ?? 0 }]
  const { x, y, width, height } = part.getBBox()
  return [x, x + width].flatMap((x) => [y, y + height].map((y) => ({ x, y })))
}

function lookOf(part: SVGElement): string | undefined {
  const isShown = part.checkVisibility({ visibilityProperty: true, opacityProperty: true })
  if (!isShown || part.closest('defs, [data-kvr-serialize="false"]')) return undefined
  if (part instanceof SVGImageElement) return 'picture'
  const { fill, fillOpacity, stroke, strokeOpacity, strokeWidth, strokeDasharray } = getComputedStyle(part)
  if (part instanceof SVGTextElement) return part.textContent?.trim() && `"${part.textContent}" ${fill}`
  if (!(part instanceof SVGGeometryElement)) return undefined
  const isSeen = (color: string, opacity: string) => !/none|^rgba.*, 0\)/.test(color) && Number(opacity) > 0
  const width = Number.parseFloat(strokeWidth)
  const looks = [
    isSeen(fill, fillOpacity) && `fill ${fill}`,
    isSeen(stroke, strokeOpacity) && width > 0 && `line ${stroke} ${tenths(width)}`,
    strokeDasharray !== 'none' && 'dashed',
  ]
  return looks.filter(Boolean).join(' ')
}

// Letters are half as wide as high, whatever fonts the machine has.
vi.spyOn(CanvasRenderingContext2D.prototype, 'measureText').mockImplementation(
  (text) =>
    ({ width: 500 * text.length, fontBoundingBoxAscent: 900, fontBoundingBoxDescent: 200 }) as TextMetrics,
)

beforeEach(() => openTestDrawing())

test.each(Object.entries(diagrams))('%s', async (path, text) => {
  const reports: string[] = []
  subscribe(Topic.exceptionOccurred, (error) => void reports.push(String(error)))
  load(text, () => {})
  const [before, after] = [text, storedText(EVERYTHING)].map(linesOf)
  editAll()
  const outcome = [
    ...reports,
    'Stored again:',
    ...without(before, after).map((line) => `- ${line}`),
    ...without(after, before).map((line) => `+ ${line}`),
    '',
    'Painted after an edit of each shape:',
    ...painted(),
    ...typed(),
    '',
  ]
  await expect(outcome.join('\n')).toMatchFileSnapshot(path.replace('.svg', '.txt'))
})

test('every kind of shape is among them, also as it is stored now', () => {
  const kinds = new Set<string>()
  const [stored, now] = [new Set<string>(), new Set<string>()]
  for (const text of Object.values(diagrams)) {
    load(text, () => {})
    for (const part of document.querySelectorAll(`${LAYERS} *`))
      if (hasAgent(part)) kinds.add(agentClassName(part))
    for (const version of versionsIn(text)) stored.add(version)
    for (const version of versionsIn(storedText(EVERYTHING))) now.add(version)
  }
  const missing = registeredShapes().filter((name) => !kinds.has(`kavri.shape.${name}`))
  expect(missing.filter((name) => !NOT_STORED.includes(name))).toEqual([])
  expect([...now].filter((version) => !stored.has(version))).toEqual([])
})

/** Such as "axial 3". */
const versionsIn = (text: string) =>
  Array.from(
    text.matchAll(/ kvr-agent="(\w+)"[^>]*><metadata [^>]*nversion="(\d+)"/g),
    ([, agent, version]) => `${agent} ${version}`,
  )

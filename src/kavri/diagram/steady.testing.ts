import { EditorState } from '../EditorState'
import { store } from '../editor/documents/store'
import { kavri } from '../kavri'
import { agentOf } from '../shape/agents'
import { pictureIn } from '../shape/basic/image/role'
import type { HandleElement } from '../shape/DragHandleDef'
import type { Street } from '../shape/road/street'
import { lanesOf } from '../streets/components'
import { agentName, id, kvrAttr, kvrMeta, role, Topic } from '../tenum'
import { publish } from '../topic'
import { readPolyArc } from '../utility/GeomPath'
import { toRadians } from '../utility/UtilityMath'
import type { GeoPosition } from './MapLayer'

// What holds whatever a user does. Nothing here asks how the editor brings it about.

/** For tests: what the user is doing, which lasts however closely he looks meanwhile. */
export const occupation = () => ({
  mode: EditorState.activeObserverName ?? '',
  selection: kavri.diagramManager.idsSelectedShapes.join(),
})

/** With all that is to be seen, and what the next drag would do. */
function scene(): Record<string, string> {
  const handles = document.querySelectorAll<HandleElement>(`#${id.handlesGroup} > *`)
  return {
    ...occupation(),
    handles: Array.from(handles, (one) => `${one.outerHTML} ${one._kavriHandleDef?.behavior}`).join('\n'),
    drawing: kavri.diagramManager.svgroot.outerHTML,
  }
}

/** For tests: looks at the diagram as the desktop program does whenever its user rests. */
export function look(): void {
  const options = { keepDrawing: true, keepMap: true, includeFieldMeasurements: true }
  const fail = (error: unknown) => {
    throw error
  }
  store(options, () => {}, fail, true)
}

/** For tests: what a look has changed. */
export function lookAround(): string[] {
  const before = scene()
  look()
  const after = scene()
  return Object.keys(before)
    .filter((part) => before[part] !== after[part])
    .map((part) => `a look has changed the ${part}: ${difference(before[part], after[part])}`)
}

function difference(before: string, after: string): string {
  const at = Array.from(before).findIndex((letter, index) => letter !== after[index])
  const around = (text: string) => text.slice(Math.max(0, at - 100), at + 100)
  return `${around(before)}\nnow ${around(after)}`
}

interface AerialPlace extends GeoPosition {
  zeroLocation: GeoPosition
  oppositeLocation: GeoPosition
}

/** Of each picture the middle and the upper corners, by its id. */
type Ground = ReadonlyMap<string, readonly GeoPosition[]>

const POINTS = [
  [0.5, 0.5],
  [0, 0],
  [1, 0],
]

/** The pictures of the drawing. Those in groups count as one shape with the group. */
const pictures = () =>
  Array.from(
    kavri.diagramManager.viewport.querySelectorAll<SVGElement>(`:scope > g > g:has(> [kvr-agent=image])`),
  )

/** For tests: where on earth the pictures lie, cropped or not, by how the page shows them. */
export function readGround(): Ground {
  const toInches = kavri.diagramManager.viewport.getScreenCTM()!.inverse()
  return new Map(
    pictures().map((shape) => {
      const image = shape.querySelector('image')!
      const matrix = toInches.multiply(image.getScreenCTM()!)
      const [width, height] = [image.width.baseVal.value, image.height.baseVal.value]
      const places = POINTS.map(([right, down]) => {
        const point = new DOMPoint(right * width, down * height).matrixTransform(matrix)
        return kavri.diagramManager.getMapPosition(point)
      })
      return [shape.id, places.flatMap((place) => place ?? [])]
    }),
  )
}

/** For tests: where the selected pictures lie by their files. */
export function readFileGround(): Ground {
  const selected = pictures().filter(({ id }) => kavri.diagramManager.isShapeSelected(id))
  return new Map(
    selected.flatMap((shape) => {
      const place = pictureIn(agentOf(shape))!.getMetadata<AerialPlace>(kvrMeta.locationInfo)
      return place ? [[shape.id, [place, place.zeroLocation, place.oppositeLocation]]] : []
    }),
  )
}

const METERS_PER_DEGREE = 111_320

function metersBetween(a: GeoPosition, b: GeoPosition): number {
  const east = (b.longitude - a.longitude) * Math.cos(toRadians(a.latitude))
  return Math.hypot(b.latitude - a.latitude, east) * METERS_PER_DEGREE
}

/** For tests: the pictures that don't lie where they should, as far as those are there. */
export function movedGround(wanted: Ground): string[] {
  return [...readGround()].flatMap(([shape, places]) => {
    const right = wanted.get(shape)
    if (!right?.length || !places.length) return []
    const off = Math.max(...places.map((place, index) => metersBetween(place, right[index])))
    return off < 0.1 ? [] : `${shape} lies ${off.toFixed(1)} m beside its place`
  })
}

/** Whether the cars of each lane follow its line or come towards it. */
type Traffic = ReadonlyMap<string, boolean>

const ALONG = [0.1, 0.3, 0.5, 0.7, 0.9]

/**
 * For tests: how cars stand that are put on the lanes. Where a street lies on itself, or is too wide for its bends,
 * another lane may be nearer, or another stretch of the line between the directions.
 */
export function readTraffic(): Traffic {
  const streets = kavri.diagramManager.findShapesByAgentName(agentName.street)
  return new Map(
    streets.flatMap((shape) => {
      const street = agentOf<Street>(shape)
      const border = readPolyArc(street.getMetadata<string>(kvrMeta.travelDirBorder)!)
      return lanesOf(street.getComponents()).flatMap(({ key, profile }) => {
        const lane = readPolyArc(profile)
        const beside = border.getPointStart()!.distance(lane.getPointStart()!)
        const ways = ALONG.flatMap((part) => {
          const { ptAlign, rotateDeg } = lane.getAlignmentAtLength(part * lane.getLength())!
          const isOff = Math.abs(border.getPointClosest(ptAlign)!.distance(ptAlign) - beside) > 1
          if (isOff || street.getRegionClosest(ptAlign)?.key !== key) return []
          return Math.cos(toRadians(street.getAlignmentRotation(ptAlign) - rotateDeg)) > 0
        })
        return new Set(ways).size === 1 ? [[`${shape.id}, lane ${key}`, ways[0]] as const] : []
      })
    }),
  )
}

/** For tests: the lanes whose cars have turned round. */
export function turnedTraffic(before: Traffic): string[] {
  return [...readTraffic()].flatMap(([lane, way]) =>
    (before.get(lane) ?? way) === way ? [] : `the cars have turned round on ${lane}`,
  )
}

/** What a user does in one go, as a press or a move. */
type Part = () => unknown

/** What arrives once it was asked for, or somebody who looks on. */
export interface Visit {
  ask?: Part
  come: Part
}

const MAP_PICTURE = [role.map, role.attributionText].map((name) => `[${kvrAttr.role}="${name}"]`).join()
const BETWEEN = '\n\n'

/** The picture of the map isn't drawn: it comes whenever the view has rested. */
const drawn = () =>
  kavri.diagramManager.getStoredLayers().map((layer) => {
    const copy = layer.cloneNode(true) as SVGElement
    for (const part of copy.querySelectorAll(MAP_PICTURE)) part.remove()
    return copy.outerHTML
  })

/** Takes the steps back that were done since the given one: the drawing after each of them, the newest first. */
function takeBack(start: object | undefined): string {
  const { diagramManager, transactor } = kavri
  publish(Topic.terminateDraw)
  diagramManager.shapesUnselectAll()
  const texts = [drawn()]
  while (transactor.transactionHistory.getNewestApplied() !== start && transactor.getEnableUndo()) {
    transactor.transactionUndo()
    texts.push(drawn())
  }
  return withoutNumbers(texts.map((layers) => layers.join('\n')).join(BETWEEN))
}

/** For tests: a loaded or pasted shape spells out namespaces that a new one only has, at whatever place. */
export const withoutNamespaces = (text: string) => text.replace(/ xmlns(:\w+)?="[^"]*"/g, '')

/** What is drawn for the second time has other numbers and another time, and may be rounded otherwise. */
function withoutNumbers(text: string): string {
  const names = new Map<string, string>()
  return withoutNamespaces(text)
    .replace(/ sautoDrawSource="[^"]*"/g, '')
    .replace(/-?\d+\.\d{6,}(e-\d+)?/g, (inches) => String(Math.round(Number(inches) * 1e5) / 1e5))
    .replace(new RegExp(`${id.shapeRoot}\\d+`, 'g'), (name) => {
      if (!names.has(name)) names.set(name, `shape ${names.size}`)
      return names.get(name)!
    })
}

function tellSteps(expected: string, found: string): string {
  const [all, seen] = [expected.split(BETWEEN), found.split(BETWEEN)]
  if (all.length !== seen.length) return `it takes ${seen.length - 1} steps to undo, not ${all.length - 1}`
  const at = all.findIndex((text, index) => text !== seen[index])
  return `the drawing differs after ${at} times undo: ${difference(all[at], seen[at])}`
}

/**
 * For tests: what changes for a user to whom the visit comes after so many parts of his gesture. It is a step of
 * its own, as if it had come before or after all of them.
 */
export async function disturbed(gesture: readonly Part[], visit: Visit, after: number): Promise<string[]> {
  const { ask = () => {}, come } = visit
  const { transactor, diagramManager } = kavri
  const start = transactor.transactionHistory.getNewestApplied()
  const middle = diagramManager.getVisibleCanvasRect().Center()
  const stepsOf = async (...parts: readonly Part[]) => {
    diagramManager.shapesUnselectAll()
    // Whoever has pressed beside a shape has moved the view.
    diagramManager.panTo(middle)
    for (const part of parts) await part()
    return takeBack(start)
  }
  const modes: string[] = []
  const comeAndWatch = async () => {
    modes.push(occupation().mode)
    await come()
    modes.push(occupation().mode)
  }
  const found = await stepsOf(ask, ...gesture.slice(0, after), comeAndWatch, ...gesture.slice(after))
  const expected = await stepsOf(...gesture, ask, come)
  const isSame = found === expected || found === (await stepsOf(ask, come, ...gesture))
  while (transactor.getEnableRedo()) transactor.transactionRedo()
  const faults = isSame ? [] : [tellSteps(expected, found)]
  return modes[0] === modes[1] ? faults : [modes.join(' has become '), ...faults]
}

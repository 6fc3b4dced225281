import { beforeEach, expect, test } from 'vitest'
import { drag, move, openTestEditor, press, release, reported, undoSteps } from '../editor/editor.testing'
import { kavri } from '../kavri'
import { agentOf } from '../shape/agents'
import { createPolyLine } from '../shape/basic/polyArc/create'
import type { Street } from '../shape/road/street'
import { createStreetShapeWithAxis } from '../shape/road/street/create'
import { drawWith } from '../shape/samples.testing'
import { isRegion, isStripe } from '../streets/components'
import { type SurfaceType, surfaceType } from '../tenum'
import '../theme/kavri.css'
import { ItemSource } from '../ui'
import { GeomPoint } from '../utility/GeomPoint'
import { writeLibraryItem } from './libraryItem'

type Tool = readonly [type: string, command: string, argument: string]

const LANE: Tool = ['streetCmd', 'laneadd', 'travel']
const BIKE_LANE: Tool = ['streetCmd', 'laneadd', 'bike']
const SHOULDER: Tool = ['addShoulderCmd', 'laneadd', 'shoulder']
const SHOULDERS: Tool = ['addShouldersCmd', 'laneadd', 'shoulders']
const PAINTED: Tool = ['dividerCmd', 'divideradd', 'painted']
const REMOVE: Tool = ['deleteRegionCmd', 'regiondelete', '']
const SPLIT: Tool = ['stripeCmd', 'patternset', 'split']
const SOLID: Tool = ['stripeCmd', 'patternset', 'doublesolid']

const TOOL_AT = [870, 120] as const

/** A tool of the library, to the right of the drawing. */
function offer([type, command, argument]: Tool): void {
  document.getElementById('test-library')?.remove()
  const library = document.createElement('div')
  library.id = 'test-library'
  library.style.cssText = 'position:fixed;left:850px;top:100px'
  const tool = document.createElement('div')
  tool.style.cssText = 'width:50px;height:50px;background:#ddd'
  const item = { type: 'command', command, argument }
  writeLibraryItem(tool, item)
  library.append(tool)
  document.body.append(library)
  new ItemSource(library, () => tool).setItem(tool, { type: [type], data: item })
}

/** A street of two lanes of 12 feet through the middle of the drawing, at 2.5 inches per pixel. */
function draw(surface: SurfaceType = surfaceType.paved, y = 0): Street {
  const axis = createPolyLine([new GeomPoint(-600, y), new GeomPoint(600, y)])!
  const street = createStreetShapeWithAxis(axis, surface)
  kavri.transactor.shapeAddOrdered(street)
  return streetOf(street.id)
}
const streetOf = (id: string) => agentOf<Street>(kavri.diagramManager.findById(id)!)
const pixelOf = (y: number): [number, number] => [420, 300 - y / 2.5]

/** From the left border to the right one: the width of each lane and the like, the pattern of each stripe. */
const describeStreet = (street: Street) =>
  streetOf(street.getId())
    .getComponents()
    .flatMap((part) =>
      isRegion(part)
        ? `${part.__serializedType} ${part.width}`
        : isStripe(part)
          ? part.primary.patterns.map(({ pattern }) => pattern).join(' + ')
          : [],
    )
    .join(', ')

beforeEach(() => openTestEditor())

const TWO_LANES = 'singlesolid, lane 144, singledash, lane 144, singlesolid'

test.each<[Tool, number, string]>([
  [LANE, 100, 'singlesolid, lane 144, singledash, lane 144, singledash, lane 144, singlesolid'],
  [SHOULDER, -100, 'singlesolid, lane 144, singledash, lane 144, singlesolid, shoulder 72, singlesolid'],
  [PAINTED, 3, 'singlesolid, lane 144, doublesolid, divider 72, doublesolid, lane 144, singlesolid'],
  [REMOVE, 70, 'singlesolid, lane 144, singlesolid'],
  [SOLID, 4, 'singlesolid, lane 144, doublesolid, lane 144, singlesolid'],
  [SPLIT, 140, 'singlesolid + singlesolid, lane 144, singledash, lane 144, singlesolid'],
])('%s dropped at %d changes the street in one undo step', async (tool, y, expected) => {
  const street = draw()
  offer(tool)
  await press(TOOL_AT)
  await move([860, 130])
  await move(pixelOf(y))
  const highlights = () => document.querySelectorAll('[kvr-role=streetHighlights] > *').length
  expect(highlights()).toBeGreaterThan(0)
  await release(pixelOf(y))
  expect([describeStreet(street), undoSteps(), highlights(), reported]).toEqual([expected, 2, 0, []])
  kavri.transactor.transactionUndo()
  expect(describeStreet(street)).toBe(TWO_LANES)
})

test.each<[string, Tool, number, SurfaceType]>([
  ['a bike lane on gravel', BIKE_LANE, 50, surfaceType.gravel],
  ['shoulders on dirt', SHOULDERS, 50, surfaceType.dirt],
  ['a stripe tool far from every stripe', SOLID, 70, surfaceType.paved],
  ['a divider at the border', PAINTED, 143, surfaceType.paved],
])('%s changes nothing', async (_, tool, y, surface) => {
  const street = draw(surface)
  const before = describeStreet(street)
  offer(tool)
  await drag([TOOL_AT, [860, 130], pixelOf(y + 5), pixelOf(y)])
  expect([describeStreet(street), undoSteps(), reported]).toEqual([before, 1, []])
})

test('the last lane stays, but its shoulder can go', async () => {
  const street = draw()
  street.setLaneCount(1)
  street.addShoulderAtPoint(new GeomPoint(0, -100))
  offer(REMOVE)
  await drag([TOOL_AT, [860, 130], pixelOf(5), pixelOf(0)])
  expect(describeStreet(street)).toContain('lane 144')
  await drag([TOOL_AT, [860, 130], pixelOf(-100), pixelOf(-105)])
  expect(describeStreet(street)).toBe('singlesolid, lane 144, singlesolid')
})

test('of two streets at the point, the selected one takes the drop', async () => {
  const [below, above] = [draw(surfaceType.paved, 0), draw(surfaceType.paved, 30)]
  kavri.diagramManager.shapesUnselectAll()
  kavri.diagramManager.shapeSelectById(below.getId())
  offer(LANE)
  await drag([TOOL_AT, [860, 130], pixelOf(20), pixelOf(10)])
  expect([below, above].map((street) => streetOf(street.getId()).getLaneCount())).toEqual([3, 2])
})

test('a selected stripe without a street shows what a tool would paint', async () => {
  const { id } = drawWith('freeStripe')
  kavri.diagramManager.shapeSelectById(id)
  const marks = () => document.getElementById(`${id}-sel`)
  const highlighted = () => document.querySelectorAll('.kvr-stripe-drop-target > [stroke="#aaebaa"]').length
  offer(SOLID)
  await press(TOOL_AT)
  await move([860, 130])
  await move([464, 264])
  expect([marks(), highlighted()]).toEqual([null, 1])
  await release([464, 264])
  expect([!!marks(), highlighted(), undoSteps(), reported]).toEqual([true, 0, 2, []])
})

import { beforeEach, expect, test } from 'vitest'
import { drawStreets, findCorners, joinAll, picture } from '../diagram/streets/layouts.testing'
import { EditorState } from '../EditorState'
import { drag, openTestEditor, reported } from '../editor/editor.testing'
import { kavri } from '../kavri'
import { agentOf } from '../shape/agents'
import { createCrosswalkShape } from '../shape/road/crosswalk/create'
import type { Street } from '../shape/road/street'
import { areasOf } from '../streets/components'
import { agentName, Topic } from '../tenum'
import { publish } from '../topic'
import { GeomPoint } from '../utility/GeomPoint'

beforeEach(async () => {
  await openTestEditor()
  for (let i = 0; i < 3; i++) EditorState.executeCommand('zoomOut')
})

const idsOf = (name: string) => kavri.diagramManager.findShapesByAgentName(name).map(({ id }) => id)
const roadsAndWalks = () => [...idsOf(agentName.street), ...idsOf(agentName.crosswalk)]
const feet = (x: number, y: number) => new GeomPoint(12 * x, 12 * y)

/** A corner of 18 ft, a hidden one, lane lines that end 14 ft before each crossing, and a crosswalk on each street. */
function draw(axes: readonly string[], walks: readonly number[][]): void {
  const streets = drawStreets(...axes)
  const [wide, hidden] = findCorners()
  wide.setMetadata(
    'streetstripes',
    wide.getStripeRecords().map((record) => ({ ...record, setbackPref: 216 })),
  )
  hidden.setHidden(true)
  for (const street of streets)
    street.changeComponents((components) => {
      for (const { stripeSetbacksStart = [] } of areasOf(components))
        for (const setback of stripeSetbacksStart) setback.offset = 168
    })
  joinAll()
  for (const [x, y, toX, toY] of walks)
    kavri.transactor.shapeAddOrdered(createCrosswalkShape(feet(x, y), feet(toX, toY)))
}

function remove(ids: readonly string[]): void {
  kavri.diagramManager.shapesSelect([...ids])
  kavri.transactor.selectedShapesDelete()
}
function move(ids: readonly string[], dx: number, dy: number): void {
  kavri.diagramManager.shapesSelect([...ids])
  kavri.transactor.selectedShapesOffset(dx, dy)
}
/** Takes hold of the first street. */
async function dragCopies(ids: readonly string[], keys: readonly 'ctrl'[]): Promise<void> {
  kavri.diagramManager.shapesSelect([...ids])
  const axis = agentOf<Street>(kavri.diagramManager.findById(ids[0])!).getAxisPath()
  const { x, y } = kavri.diagramManager.userPtToDevicePt(axis.getPointAtLength(axis.getLength() - 24))
  const { left, top } = kavri.diagramManager.svgroot.getBoundingClientRect()
  await drag(
    [0, 0.1, 0.5, 1].map((part) => [x + left + part * 180, y + top - part * 90] as const),
    { keys },
  )
}

const WAYS: Record<string, (ids: string[]) => unknown> = {
  'dragged with Ctrl': (ids) => dragCopies(ids, ['ctrl']),
  'pasted and dragged': async (ids) => {
    kavri.diagramManager.shapesSelect(ids)
    publish(Topic.cmdCopy)
    publish(Topic.cmdPaste)
    await dragCopies([...kavri.diagramManager.idsSelectedShapes], [])
  },
  'pasted twice and moved': (ids) => {
    kavri.diagramManager.shapesSelect(ids)
    publish(Topic.cmdCopy)
    publish(Topic.cmdPaste)
    const first = [...kavri.diagramManager.idsSelectedShapes]
    publish(Topic.cmdPaste)
    const second = [...kavri.diagramManager.idsSelectedShapes]
    move(second, 1500, 800)
    remove(first)
  },
}

const SCENES: [string, string[], number[][]][] = [
  [
    'a crossing with a median',
    ['M-60,0 L60,0 | lanes 4 | grass', 'M0,-60 L0,60'],
    [
      [-14, 38, 14, 38],
      [-14, -38, 14, -38],
      [-42, -30, -42, 30],
    ],
  ],
  [
    'a slanted crossing',
    ['M-20,-60 L20,60', 'M-60,0 L60,0 | lanes 4 | grass'],
    [
      [-4, 42, 30, 32],
      [-30, -32, 4, -42],
      [42, -30, 42, 30],
    ],
  ],
  ['a side street', ['M60,0 L-60,0 | lanes 4 | raised', 'M40,60 L0,0'], [[14, 48, 38, 32]]],
]

test.each(
  SCENES.flatMap(([scene, ...rest]) => Object.keys(WAYS).map((way) => [scene, way, ...rest] as const)),
)(
  '%s, %s, is the same at its new place, and stays what it was at the old one',
  async (_, way, axes, walks) => {
    draw(axes, walks)
    const [originals, drawn] = [roadsAndWalks(), picture()]
    await WAYS[way](originals)
    const copies = roadsAndWalks().filter((id) => !originals.includes(id))
    expect(copies).toHaveLength(originals.length)
    remove(copies)
    expect(picture()).toEqual(drawn)
    kavri.transactor.transactionUndo()
    const places = [originals, copies].map(
      ([id]) => agentOf<Street>(kavri.diagramManager.findById(id)!).getAxisPath().getPointStart()!,
    )
    remove(originals)
    move(copies, places[0].x - places[1].x, places[0].y - places[1].y)
    expect(picture()).toEqual(drawn)
    expect(reported).toEqual([])
  },
)

import '../../shape/allShapes'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { _CommandBase } from '../../command/_CommandBase'
import { ShapeChange } from '../../command/ShapeChange'
import { kavri } from '../../kavri'
import { agentOf, registerShape } from '../../shape/agents'
import { _ShapeBase } from '../../shape/ShapeBase'
import { samples } from '../../shape/samples.testing'
import { Topic } from '../../tenum'
import { publish, subscribe } from '../../topic'
import { GeomPoint } from '../../utility/GeomPoint'
import { createSvgElement } from '../../utility/UtilitySvg'
import { openTestDrawing, steps, storedText } from '../drawing.testing'

beforeEach(() => openTestDrawing())
afterEach(() => vi.restoreAllMocks())

/** Writes down what it is told to change in itself; refuses "nothing". */
class Editable extends _ShapeBase {
  private note(...change: unknown[]): _CommandBase[] {
    if (change.includes('nothing')) return []
    const command = new ShapeChange({ idShape: this.getId(), action: 'setNote', args: [change.join()] })
    command.execute()
    return [command]
  }
  setNote(text: string): void {
    this.setMetadata('note', text)
  }
  override getUntransformedBoundingBox() {
    const x = this.getMetadata('note') === 'next' ? 200000 : 0
    return { x, y: 0, width: 10, height: 10 }
  }
  override canSetProfile() {
    return true
  }
  override getRingNextSymbolName(kind?: string): string {
    return kind === 'next' ? 'Car_Top' : '../Car'
  }
  ringNext(drawing: string, commands: _CommandBase[]) {
    commands.push(...this.note(drawing))
  }
  onProfileSet = (profile: string) => this.note('profile', profile)
  onInnerStripeVisibilityToggle = () => this.note('stripes')
  onOverpassToggle = () => this.note('overpass')
  inflate = (amount: number) => this.note('inflate', amount)
  splitStreet = (at: GeomPoint) => this.note('split', at)
  connectWithStreet = (other: SVGElement) => this.note('connect', other.id)
  deleteSelectedComponent = (commands: _CommandBase[]) => commands.push(...this.note('component'))
  onDropCommand = (command: string, argument: string) => this.note(command, argument)
  onStripePaintPartial = (...values: unknown[]) => this.note(...values.slice(0, 3))
  updateText = (name: string) => this.note('text', name)
}
registerShape('editable', Editable)

function select(count: number): SVGElement[] {
  const shapes = Array.from({ length: count }, () => createSvgElement('g', null, 'editable'))
  for (const shape of shapes) kavri.transactor.shapeAddOrdered(shape)
  kavri.diagramManager.shapesSelect(shapes.map((shape) => shape.id))
  return shapes
}

const notes = () =>
  ['kvr-s-1', 'kvr-s-2'].flatMap((idShape) => {
    const shape = kavri.diagramManager.findById(idShape)
    return (shape && agentOf(shape).getMetadata<string>('note')) ?? []
  })

const at = { x: 0, y: 0 }

test.each<[string, number, (t: typeof kavri.transactor, shape: SVGElement) => void, string[]]>([
  ['profile', 1, () => publish(Topic.cmdProfileSet, 'arc'), ['profile,arc']],
  ['profile of several', 2, () => publish(Topic.cmdProfileSet, 'arc'), []],
  ['refused profile', 1, () => publish(Topic.cmdProfileSet, 'nothing'), []],
  ['inner stripes', 1, () => publish(Topic.cmdInnerStripeVisibilityToggle), ['stripes']],
  ['overpass', 1, () => publish(Topic.cmdOverpassToggle), ['overpass']],
  ['wider streets', 2, (t) => t.selectedStreetsInflate(3), ['inflate,3', 'inflate,3']],
  ['split', 1, () => publish(Topic.cmdStreetSplit, new GeomPoint(5, 0)), ['split,5,0']],
  ['connect', 2, () => publish(Topic.cmdConnectStreets), ['connect,kvr-s-2']],
  ['connect one', 1, () => publish(Topic.cmdConnectStreets), []],
  ['part', 1, (t) => t.selectedShapeSelectedComponentDelete(), ['component']],
  ['street name', 2, (t, shape) => t.onLabelDropOnStreet(shape, 'A', at), ['text,A']],
  ['command', 2, (t, shape) => t.onDropCommand(shape, 'addLane', 'left', at), ['addLane,left']],
  [
    'stripe',
    2,
    (t, shape) => t.stripePaintPartial(shape, 1, 'axis', 'invisible', at, at),
    ['1,axis,invisible'],
  ],
  ['operation that the shape lacks', 1, () => publish(Topic.cmdSmoothPath), []],
])('%s', (_, count, edit, expected) => {
  const [shape] = select(count)
  const before = storedText()
  edit(kavri.transactor, shape)
  expect(notes()).toEqual(expected)
  expect(steps()).toBe(count + (expected.length ? 1 : 0))
  expect(kavri.diagramManager.idsSelectedShapes).toHaveLength(count)
  if (expected.length) kavri.transactor.transactionUndo()
  expect(storedText()).toBe(before)
})

test('lines are joined to closed shapes and split, smoothed and merged by their menu', () => {
  const line = samples['tool closedPolyArc']()
  kavri.diagramManager.shapesSelect([line.id])
  const texts = [storedText()]
  for (const command of [
    () => publish(Topic.cmdSegmentSplit, 0),
    () => publish(Topic.cmdSmoothPath),
    () => publish(Topic.cmdSegmentMerge, 1),
    () => publish(Topic.cmdSegmentDelete, 1),
  ]) {
    command()
    texts.push(storedText())
  }
  expect(new Set(texts).size).toBe(5)
  for (const text of texts.reverse()) {
    expect(storedText()).toBe(text)
    kavri.transactor.transactionUndo()
  }
})

test('selected symbols show their next side in one step', async () => {
  select(2)
  const fetched = vi.spyOn(globalThis, 'fetch').mockImplementation(async () => new Response('drawing'))
  publish(Topic.cmdNextAspect)
  await vi.waitFor(() => expect(notes()).toEqual(['drawing', 'drawing']))
  expect(String(fetched.mock.calls[0][0])).toContain('kavri/resource/symbols/svg/Car_Top.svg')
  expect(steps()).toBe(3)
})

test('the side that was asked for last stays, whichever answer comes last', async () => {
  select(1)
  vi.spyOn(Editable.prototype, 'getRingNextSymbolName').mockImplementation((kind) => `Car_${kind}`)
  const answers: ((response: Response) => void)[] = []
  vi.spyOn(globalThis, 'fetch').mockImplementation(() => new Promise((resolve) => answers.push(resolve)))
  publish(Topic.cmdNextAspect)
  publish(Topic.cmdPreviousAspect)
  await vi.waitFor(() => expect(answers).toHaveLength(2))
  for (const [index, text] of [
    [1, 'newer'],
    [0, 'older'],
  ] as const) {
    answers[index]!(new Response(text))
    await new Promise((resolve) => setTimeout(resolve))
  }
  await vi.waitFor(() => expect(notes()).toEqual(['newer']))
})

test('a side that lies off the canvas changes nothing, nor one that can’t be fetched', async () => {
  select(2)
  kavri.transactor.ringNextAllReady(
    new Map([
      ['kvr-s-1', 'drawing'],
      ['kvr-s-2', 'next'],
      ['gone', 'drawing'],
    ]),
  )
  expect(notes()).toEqual([])
  const heard = vi.fn()
  subscribe(Topic.exceptionOccurred, heard)
  vi.spyOn(globalThis, 'fetch').mockRejectedValue(new Error('offline'))
  publish(Topic.cmdNextAspect)
  publish(Topic.cmdPreviousAspect)
  await vi.waitFor(() => expect(heard).toHaveBeenCalledTimes(2))
  expect(heard.mock.calls[0].slice(1)).toEqual([1190, 'Failed to retrieve the next shape in the ring.'])
  expect(steps()).toBe(2)
})

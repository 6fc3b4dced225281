/*
 * Runs edits through the transactor on a test drawing and checks how they gather into undo steps.
 * Drawing a sample is a step itself, so many tests take a count after the set-up and compare only
 * what is added to it. Whether an undo or redo came out right is judged by comparing the markup or
 * the stored text as a whole. Merging depends on the clock, so tests about it freeze or move the
 * time.
 */
import '../shape/allShapes'
import { beforeEach, describe, expect, onTestFinished, test, vi } from 'vitest'
import { openTestDrawing, steps, storedText } from '../diagram/drawing.testing'
import { kavri } from '../kavri'
import { agentOf } from '../shape/agents'
import type { AttributeName } from '../shape/attributes'
import { createPolyLine } from '../shape/basic/polyArc/create'
import { createCrosswalkShape } from '../shape/road/crosswalk/create'
import { createStreetShapeWithAxis } from '../shape/road/street/create'
import { samples } from '../shape/samples.testing'
import { CAR, placeSymbol } from '../shape/symbol/samples.testing'
import type { ShapeAgent } from '../shape/types'
import { diagramDirtyState, Topic, TransactionType } from '../tenum'
import { subscribe } from '../topic'
import { GeomPoint } from '../utility/GeomPoint'
import { _CommandBase } from './_CommandBase'
import { ShapeChange } from './ShapeChange'
import { ShapeChangeAttribute } from './ShapeChangeAttribute'

beforeEach(() => openTestDrawing())

/** Does nothing but weigh. */
class Weight extends _CommandBase {
  constructor(private readonly weight: number) {
    super()
  }
  undo() {}
  redo() {}
  override getWeight() {
    return this.weight
  }
}

/**
 * When execute refuses, its falsy answer is passed on in place of the list of commands, and so the
 * transactor hears of the refusal.
 */
function setColor(idShape: string, value: string, isMergeable = true): void {
  const command = new ShapeChangeAttribute({ idShape, attributeName: 'PrimaryColor', value, isMergeable })
  kavri.transactor.run(TransactionType.shapeChange, () => command.execute() && [command])
}

// Times are in milliseconds. Changes 1400 apart merge and changes 1600 apart don't. The slider
// gives 21 changes from 0 to 4000, each just 200 after the one before, and still three steps come
// out: being close to the previous change does not keep a step open without end.
test.each([
  ['soon after each other', [0, 1400], 1],
  ['too far apart', [0, 1600], 2],
  ['a slider moved for four seconds', Array.from({ length: 21 }, (_, step) => step * 200), 3],
])('changes of one attribute, %s', (_, times, expected) => {
  vi.useFakeTimers()
  const { id } = samples['tool rect']()
  // Taken with the rectangle already drawn, because the undos below go back to this point and not
  // to the empty drawing.
  const before = kavri.diagramManager.viewport.outerHTML
  const drawn = steps()
  for (const [index, time] of times.entries()) {
    vi.setSystemTime(time)
    // The last digit runs from 0 to 9 and begins again, so two changes in a row never write the
    // same colour.
    setColor(id, `#00000${index % 10}`)
  }
  expect(steps() - drawn).toBe(expected)
  for (let step = 0; step < expected; step++) kavri.transactor.transactionUndo()
  expect(kavri.diagramManager.viewport.outerHTML).toBe(before)
  vi.useRealTimers()
})

test('changes of two shapes, or that must not merge, stay apart', () => {
  const [first, second] = [samples['tool rect'](), samples['tool circle']()]
  const drawn = steps()
  setColor(first.id, '#111111')
  setColor(second.id, '#111111')
  // Shape and attribute are those of the change before, so the flag alone makes this a third step.
  setColor(second.id, '#222222', false)
  expect(steps() - drawn).toBe(3)
})

describe('the same edit of the same shapes goes on as one step', () => {
  // Answers the edit instead of making it, so that the table can hold it and the test can run it
  // again on another selection.
  const set = (attributeName: AttributeName, values: unknown[]) => () => {
    for (const value of values)
      kavri.transactor.changeAttributeSelectedShapes({ attributeName, value: value as never })
  }
  // Text as it grows while someone types: three calls that have to end as one step.
  const write = () => {
    for (const text of ['P', 'Pa', 'Par']) kavri.transactor.selectedShapesUpdateText(text)
  }
  const grow = () => {
    for (const value of [50, 51, 52])
      kavri.transactor.changeDimensionSelectedShapes({ dimensionName: 'width', value })
  }
  const addCars = () =>
    ['Unit 1', 'Unit 2', ''].map((label, i) => {
      const car = placeSymbol(CAR, 300 * i)
      car.setTextContent(label)
      return car.node
    })
  const addMixed = () => [...addCars(), samples['tool rect'](), samples.label()]
  const street = (...ends: [number, number][]) =>
    createStreetShapeWithAxis(createPolyLine(ends.map(([x, y]) => new GeomPoint(x, y)))!, 'paved')
  // The second street goes from x 500 to x 600 while y goes from -900 to 900, so the two cross at
  // (550, 0).
  const addCrossing = () => {
    const streets = [street([0, 0], [900, 0]), street([500, -900], [600, 900])]
    for (const shape of streets) kavri.transactor.shapeAddOrdered(shape)
    return streets
  }
  const addStreets = () => {
    const streets = [0, 900].map((y) => street([0, y], [900, y]))
    // It lies across the first street, at x 400, and far from the second one at y 900. It is not
    // among the streets that are answered, so it is never selected, but the stored text that is
    // compared contains it.
    const crosswalk = createCrosswalkShape({ x: 400, y: -100 }, { x: 400, y: 100 })
    for (const shape of [...streets, crosswalk]) kavri.transactor.shapeAddOrdered(shape)
    return streets
  }

  test.each([
    ['cars are labelled', addCars, write],
    ['shapes of several kinds are labelled', addMixed, write],
    ['shapes of several kinds get wider', addMixed, grow],
    ['streets get wider lanes', addStreets, set('LaneWidthDefault', [121, 122, 123])],
    ['streets that cross get more lanes', addCrossing, set('LaneCount', [3, 4, 5, 6, 7])],
    ['one street with a crosswalk does', () => addStreets().slice(0, 1), set('LaneWidthDefault', [99, 98])],
  ])('%s', (_, add, edit) => {
    // Only the date is replaced, and it stands still unless it is set. However slow the run is,
    // time can't split the step, while real timers go on working.
    vi.useFakeTimers({ toFake: ['Date'] })
    onTestFinished(() => void vi.useRealTimers())
    const shapes = add()
    kavri.diagramManager.shapesSelect(shapes.map(({ id }) => id))
    const [count, before] = [steps(), storedText()]
    edit()
    expect(steps() - count).toBe(1)
    const after = storedText()
    expect(after).not.toBe(before)
    kavri.transactor.transactionUndo()
    expect(storedText()).toBe(before)
    kavri.transactor.transactionRedo()
    expect(storedText()).toBe(after)
    // With a single shape the selection below would be the same as before, so it could not show
    // that another selection begins another step.
    if (shapes.length === 1) return
    // Kind and values of the edit stay the same and the clock has not moved, so the smaller
    // selection is what begins the second step.
    kavri.diagramManager.shapesSelect([shapes.at(-1)!.id])
    edit()
    expect(steps() - count).toBe(2)
  })

  test.each([
    ['along itself', 10, 0],
    ['aside', 0, 10],
  ])('a held key moves a street %s, and its crosswalk stays on it', (_, dx, dy) => {
    const [{ id }] = addCrossing()
    // It stands across the first street, which runs along y 0, so its centre starts at y 0.
    const crosswalk = createCrosswalkShape({ x: 300, y: -100 }, { x: 300, y: 100 })
    kavri.transactor.shapeAddOrdered(crosswalk)
    kavri.diagramManager.shapesSelect([id])
    const [count, before] = [steps(), storedText()]
    for (let i = 0; i < 40; i++) {
      // The first move is a fresh key press, the 39 after it are repeats of the held key.
      kavri.transactor.setKeyHeld(i > 0)
      kavri.transactor.selectedShapesOffset(dx, dy)
      const { y } = agentOf(kavri.diagramManager.findById(crosswalk.id)!).getCenter()
      // After the third move aside, with i at 2, the centre has to be at y 30. Moves along the
      // street leave it at 0. It is checked after each move, so the crosswalk can't lag behind and
      // catch up at the end.
      expect(y).toBeCloseTo((i + 1) * dy, 1)
    }
    kavri.transactor.setKeyHeld(false)
    expect(steps() - count).toBe(1)
    const after = storedText()
    kavri.transactor.transactionUndo()
    expect(storedText()).toBe(before)
    kavri.transactor.transactionRedo()
    expect(storedText()).toBe(after)
  })
})

// Of 150 steps that weigh 1 each, 100 are left, so their number is the limit. Of 30 steps that
// weigh 1000 each, 25 are left with a total of 25000, so there the weight takes effect long before
// the number does.
test.each([
  ['by number', 1, 150, 100],
  ['by weight', 1000, 30, 25],
])('old steps are dropped %s', (_, weight, count, expected) => {
  for (let step = 0; step < count; step++) {
    kavri.transactor.run(TransactionType.shapeChange, () => [new Weight(weight)])
  }
  expect(steps()).toBe(expected)
  expect(kavri.transactor.transactionHistory.totalWeight).toBe(expected * weight)
})

test('an edit after undos makes redo impossible', () => {
  for (const tool of ['tool rect', 'tool circle', 'tool ellipse']) samples[tool]()
  kavri.transactor.transactionUndo()
  kavri.transactor.transactionUndo()
  expect(kavri.transactor.getEnableRedo()).toBe(true)
  samples['tool square']()
  expect(kavri.transactor.getEnableRedo()).toBe(false)
  // Three shapes less two undos leave one step, and the square adds the second.
  expect(steps()).toBe(2)
})

test('forced merging makes one step of several', () => {
  const { id } = samples['tool rect']()
  kavri.transactor.setForceMerge(true)
  kavri.transactor.run(TransactionType.shapeChange, () => [new Weight(1), new Weight(1), new Weight(1)])
  setColor(id, '#111111')
  kavri.transactor.setForceMerge(false)
  // The rectangle was drawn before merging was forced, yet its step is the only one: what comes
  // later joins the step that is there already.
  expect(steps()).toBe(1)
  kavri.transactor.transactionUndo()
  expect(kavri.diagramManager.isDiagramEmpty()).toBe(true)
})

test('however slowly a shape is drawn, it is one undo step', () => {
  const shape = samples['tool rect']().cloneNode(true) as SVGElement
  const count = steps()
  kavri.transactor.shapeDrawStart(shape)
  // The clock jumps a minute between start and completion. A new spy still passes calls on, so the
  // sum starts from the real time.
  vi.spyOn(Date, 'now').mockReturnValue(Date.now() + 60_000)
  onTestFinished(() => void vi.restoreAllMocks())
  kavri.transactor.shapeDrawComplete(shape)
  expect(steps() - count).toBe(1)
})

test('edits join the step that drew an unfinished shape only while they are its own', () => {
  const other = samples['tool rect']()
  const { id } = samples['tool circle']()
  kavri.transactor.setUnfinishedShape(id)
  setColor(id, '#111111')
  // The two drawings are the two steps, and the colour has gone into the one that drew the circle.
  expect(steps()).toBe(2)
  setColor(other.id, '#222222')
  // The colour of the other shape was a third step. It now lies between the circle and its
  // drawing, so this change can't join that one and becomes the fourth.
  setColor(id, '#333333')
  expect(steps()).toBe(4)
})

test('a drawing that is cancelled takes back its own step, not what was recorded since', () => {
  const { id } = samples['tool rect']()
  const other = samples['tool circle']()
  // The step to be taken back is not the newest: the circle was recorded after it and has to keep
  // its own step, which can still be undone.
  kavri.transactor.shapeDrawCancel(id)
  expect(kavri.diagramManager.findById(id)).toBeNull()
  expect(other.isConnected).toBe(true)
  expect([steps(), kavri.transactor.getEnableUndo(), kavri.transactor.getEnableRedo()]).toEqual([
    1,
    true,
    false,
  ])
  expect(kavri.diagramManager.isDiagramDirty()).toBe(true)
})

test('a step that can not be undone whole is not undone at all', () => {
  samples['tool rect']()
  const reports: unknown[] = []
  subscribe(Topic.exceptionOccurred, (error, errorNumber) => reports.push([String(error), errorNumber]))
  const broken = new Weight(1)
  // Damages the drawing before it fails, so that there is something half done to take back.
  broken.undo = () => {
    kavri.diagramManager.findById('kvr-s-1')?.remove()
    throw new Error('broken')
  }
  const move = () => {
    samples['tool circle']()
    return [broken, new Weight(1)]
  }
  kavri.transactor.run(TransactionType.shapeChange, move)
  const before = kavri.diagramManager.viewport.outerHTML
  kavri.transactor.transactionUndo()
  // The rectangle that the failing undo removed is back, and the circle that was drawn within the
  // step is still there.
  expect(kavri.diagramManager.viewport.outerHTML).toBe(before)
  expect(reports).toEqual([['Error: broken', 1160]])
  expect(kavri.transactor.getEnableRedo()).toBe(false)
})

test('a value that a refused edit has written is taken back, and can be written again', () => {
  samples['tool rect']()
  const shape = kavri.diagramManager.findById('kvr-s-1')!
  const write = (value: number) => agentOf(shape).setMetadata('count', value)
  const written = () => shape.querySelector('metadata')!.getAttribute('ncount')
  write(1)
  kavri.transactor.run(TransactionType.shapeChange, () => {
    write(2)
    return false
  })
  expect(written()).toBe('1')
  // Were the refused 2 still remembered as the present value, this write could pass for no change
  // and leave 1 in the element.
  write(2)
  expect(written()).toBe('2')
})

test('undo makes the diagram clean only when it is as it was stored', () => {
  const manager = kavri.diagramManager
  const dirty = () => manager.isDiagramDirty()
  samples['tool rect']()
  kavri.transactor.transactionUndo()
  expect(dirty()).toBe(false)

  samples['tool rect']()
  manager.setDirtyState(diagramDirtyState.clean)
  // The drawing has been stored with the rectangle in it. The step from before must no longer lead
  // to a clean diagram, since undoing it leaves what was stored.
  kavri.transactor.resetWasDirtyFlags()
  kavri.transactor.transactionUndo()
  expect(dirty()).toBe(true)

  manager.setDirtyState(diagramDirtyState.clean)
  samples['tool rect']()
  // This change belongs to no step, so undoing the circle can't take it back and the diagram stays
  // dirty.
  manager.setDirtyState(diagramDirtyState.dirtyAPI)
  kavri.transactor.transactionUndo()
  expect(dirty()).toBe(true)
})

test('a redo comes out as the change did, also when its action would not', () => {
  const { id } = samples['tool rect']()
  // Each run of the action uses up one colour. Running it again for the redo would give the second
  // one.
  const colors = ['#111111', '#222222']
  const action = function (this: ShapeAgent) {
    this.setPrimaryColor(colors.shift())
  }
  const command = new ShapeChange({ idShape: id, action })
  kavri.transactor.run(TransactionType.shapeChange, () => command.execute() && [command])
  kavri.transactor.transactionUndo()
  kavri.transactor.transactionRedo()
  expect(agentOf(command.getShape()!).getPrimaryColor()).toBe('#111111')
})

test('a deleted selection comes back selected and in its place', () => {
  const manager = kavri.diagramManager
  for (const tool of ['tool rect', 'tool circle', 'tool ellipse', 'tool square']) samples[tool]()
  manager.shapesUnselectAll()
  const drawing = manager.viewport.outerHTML
  // The two are neighbours: the place of kvr-s-2 is below a shape that goes in the same step, so
  // the order in which they come back matters.
  for (const id of ['kvr-s-2', 'kvr-s-3']) manager.shapeSelectById(id)
  kavri.transactor.run(TransactionType.shapeDelete, () => {
    const commands: _CommandBase[] = []
    for (const agent of manager.getSelectedAgents()) agent.deletionCommandsPrepare(commands as never)
    for (const command of commands) (command as ShapeChangeAttribute).execute()
    return commands
  })
  expect([manager.getLayer('base')!.childElementCount, manager.idsSelectedShapes]).toEqual([3, []])
  kavri.transactor.transactionUndo()
  expect(manager.viewport.outerHTML).toBe(drawing)
  expect(manager.idsSelectedShapes).toEqual(['kvr-s-2', 'kvr-s-3'])
})

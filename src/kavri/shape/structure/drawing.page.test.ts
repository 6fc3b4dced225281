/*
 * Drives the whole editor in a browser with clicks, drags, touches and keys, and checks what
 * becomes of buildings, counter tops and stairs. Each test starts with a new editor whose diagram
 * has a fixed place, so that diagram points can be turned into pointer places. Results are read as
 * wall axes, path data, stored text and the number of undo steps; comparing the last two before
 * and after shows whether an action was one step or none.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { userEvent } from 'vitest/browser'
import { storedText } from '../../diagram/drawing.testing'
import { EditorState } from '../../EditorState'
import { click, drag, move, openTestEditor, reported, touch, undoSteps } from '../../editor/editor.testing'
import { kavri } from '../../kavri'
import { id, Topic } from '../../tenum'
import { publish } from '../../topic'
import { at, axesOf, ROOM } from '../../walls/plans.testing'
import { agentOf } from '../agents'
import { Structure } from './building'
import { addBuilding, openingItem } from './samples.testing'

beforeEach(async () => {
  await openTestEditor()
  const { diagramManager } = kavri
  diagramManager.setActiveLayer('structures')
  // The y axis points up from here on: the diagram point (120,96) lies at 320,304 on the page. The
  // helper for pointer places repeats these numbers, so both must change together.
  diagramManager.findById(id.host)!.setAttribute('transform', 'matrix(1,0,0,-1,200,400)')
  // Comes after the transform, so that listeners find the new place of the diagram.
  publish(Topic.viewportChange)
  // Vitest runs the returned function after each test, so an error reported at any moment fails
  // the test that caused it.
  return () => expect(reported).toEqual([])
})

/** The place of the pointer over a point of the diagram. */
const on = (x: number, y: number) => [200 + x, 400 - y] as const
/**
 * Looked up anew on each call, because undo, cut and paste can put another element in its place.
 */
const building = () => agentOf(kavri.diagramManager.findStructureShapes()[0], Structure)
const axes = () => axesOf(building().coreOfWalls.plan)
/**
 * The field may not be there yet; the polls below therefore read it with a question mark.
 */
const field = (className: string) =>
  document.querySelector<HTMLInputElement>(`.${className} [role=spinbutton]`)!

async function typeLength(text: string): Promise<void> {
  // Typing before the dialog has the focus would send the keys elsewhere.
  await vi.waitUntil(() => document.activeElement?.closest(`#${id.wallLengthDialog}`))
  await userEvent.keyboard(`${text}{Enter}`)
  // The next click has to meet the diagram and not a dialog that is still open.
  await vi.waitUntil(() => !document.getElementById(id.wallLengthDialog)!.checkVisibility())
}

test('a room is drawn from typed lengths, in one step, and shows them all the while', async () => {
  const empty = storedText()
  EditorState.executeCommand('draw_structureMeasured')
  await click(on(0, 0))
  const walls = [
    [100, 0, '20 ft'],
    [237, -100, '12 ft 6 in'],
    [100, -156, '20 ft'],
    [-6, -50, '12 ft 6 in'],
  ] as const
  for (const [i, [x, y, length]] of walls.entries()) {
    await click(on(x, y))
    await typeLength(length)
    const labels = Array.from(document.querySelectorAll('#kvr-selmarks text'), (text) => text.textContent)
    // Other labels may be present while the room is open, so only the lengths typed so far are
    // required.
    expect(labels).toEqual(expect.arrayContaining(walls.slice(0, i + 1).map((wall) => wall[2])))
    // Once the room is closed, the outer lengths join the inner ones: 20 ft inside and 21 ft
    // outside leave 6 inches for each of two walls.
    if (i === 3) expect(labels.toSorted()).toEqual(['12 ft 6 in', '13 ft 6 in', '20 ft', '21 ft'])
  }
  await click(on(0, 0))
  // From -9 to 237 the axes are 246 apart, which is the typed 240 plus half a wall of 3 at both
  // ends. Likewise 156 is 150 plus 6.
  expect(axes()).toEqual(['-9,0 237,0', '237,0 237,-156', '237,-156 -9,-156', '-9,-156 -9,0'])
  await click(on(-9, -70))
  EditorState.executeCommand('editProperties')
  await expect.poll(() => field('kavriInteriorWallLengthSelector')?.value).toBe('12 ft 6 in')
  // A single undo has to remove all four walls.
  kavri.transactor.transactionUndo()
  expect(storedText()).toBe(empty)
})

test('a second room takes its typed width between the walls, and its last wall moves with the one it ends on', async () => {
  addBuilding(ROOM)
  EditorState.executeCommand('draw_structureMeasured')
  await click(on(120, 0))
  await click(on(220, 0))
  // Ten feet are 120 between the wall faces. With 3 for half a wall at each end, the axis runs
  // from 120 to 246; the 5 ft typed next give 66 in the same way.
  await typeLength('10 ft')
  await move(on(243, 40))
  await click(on(246, 50))
  await typeLength('5 ft')
  await move(on(200, 66))
  await click(on(120, 66))
  // The first four axes belong to the room that was there before.
  expect(axes()!.slice(4)).toEqual(['120,0 246,0', '246,0 246,66', '246,66 120,66'])
  await click(on(180, 1))
  EditorState.executeCommand('editProperties')
  await expect.poll(() => field('kavriInteriorWallLengthSelector')?.value).toBe('10 ft')
  // The drag moves the shared wall from 120 to 96, and the end of the last wall must follow it.
  await drag([on(120, 30), on(110, 30), on(96, 30)])
  expect(axes()!.at(-1)).toBe('246,66 96,66')
})

test('a drawing that is resumed is one step, also when it only lengthens a wall; given up, it is none', async () => {
  addBuilding('0,0 120,0')
  // Taken after the building was added, so that only the resumed drawing counts.
  const [before, count] = [storedText(), undoSteps()]
  const resume = async () => {
    EditorState.executeCommand('draw_structure')
    // Close to the end at (120,0) but not on it; the drawing still has to continue from that end.
    await click(on(118, 2))
    await move(on(200, 0))
  }
  await resume()
  await userEvent.keyboard('{Escape}')
  expect([storedText(), undoSteps()]).toEqual([before, count])
  await resume()
  await click(on(200, 0), { button: 'right' })
  // The wall became longer and no second one was added, yet this must count as a step.
  expect([axes(), undoSteps()]).toEqual([['0,0 200,0'], count + 1])
  kavri.transactor.transactionUndo()
  expect(storedText()).toBe(before)
})

test('a tap on a building leaves the tool in hand, and the next stroke draws a wall from there', async () => {
  addBuilding(ROOM)
  const count = undoSteps()
  EditorState.executeCommand('draw_structure')
  await touch('touchStart', [on(60, 96)])
  await touch('touchEnd', [])
  expect(axes()).toHaveLength(4)
  // The stroke begins at (60,140), but the wall has to start where the tap was, at (60,96).
  await touch('touchStart', [on(60, 140)])
  for (const y of [160, 180, 200]) await touch('touchMove', [on(60, y)])
  await touch('touchEnd', [])
  // A release counts a little later.
  await new Promise((resolve) => setTimeout(resolve, 70))
  expect(axes()!.slice(4)).toEqual(['60,96 60,195'])
  // Whoever takes another tool keeps what is drawn.
  EditorState.executeCommand('draw_rect')
  expect([axes()!.length, undoSteps()]).toEqual([5, count + 1])
})

test('a wall is dragged, and a door is copied to another wall with the Ctrl key', async () => {
  const { node } = addBuilding(ROOM)
  kavri.transactor.onDropCommand(node, 'addWallOpening', openingItem('structureDoorStandard'), at(60, 0))
  // Counted after the door was put in, so the two drags account for the two steps expected below.
  const count = undoSteps()
  await drag([on(120, 50), on(130, 50), on(180, 60)])
  expect(axes()).toEqual(['0,0 180,0', '180,0 180,96', '180,96 0,96', '0,96 0,0'])
  await drag([on(60, 0), on(60, 10), on(80, 60), on(90, 96)], { keys: ['ctrl'] })
  // The fraction times the wall length of 180 gives inches. The first door stays 60 from the start
  // of its wall although that wall grew from 120; the copy sits at 90 on the opposite wall.
  const doors = building().coreOfWalls.plan.openings.map((door) => [
    door.parentWallKey,
    door.positionPct * 180,
  ])
  expect([doors, undoSteps()]).toEqual([
    [
      [1, expect.closeTo(60)],
      [3, expect.closeTo(90)],
    ],
    count + 2,
  ])
})

test('a building is cut whole, also while its window is selected', async () => {
  const { node } = addBuilding(ROOM)
  kavri.transactor.onDropCommand(node, 'addWallOpening', openingItem('structureWindowStandard'), at(60, 0))
  const before = storedText()
  kavri.diagramManager.shapesUnselectAll()
  // The first click picks the building and the second the window in it.
  for (let i = 0; i < 2; i++) await click(on(60, 0))
  expect(building().getPropertyUI()).toBe('StructureWindowStandardPropertyUI')
  await userEvent.keyboard('{Control>}x{/Control}')
  expect(kavri.diagramManager.findStructureShapes()).toEqual([])
  await userEvent.keyboard('{Control>}v{/Control}')
  expect(kavri.diagramManager.findStructureShapes()).toHaveLength(1)
  expect(building().coreOfWalls.plan.openings).toHaveLength(1)
  // One undo for the paste and one for the cut.
  for (let i = 0; i < 2; i++) kavri.transactor.transactionUndo()
  expect(storedText()).toBe(before)
})

test('a copy of a wall keeps its direction in a building that is turned', async () => {
  const { coreOfWalls } = addBuilding(ROOM)
  building().rotate(90)
  // Takes points as they were before the turn. The matrix is read at each call, so it includes the
  // rotation above.
  const onPage = (x: number, y: number) => {
    const point = coreOfWalls.getTransformMatrix().apply(at(x, y))
    return on(point.x, point.y)
  }
  await drag([onPage(120, 50), onPage(110, 50), onPage(90, 50), onPage(80, 50)], { keys: ['ctrl'] })
  // The start stays at y 0 and the end at 96; a reversed copy would show them the other way round.
  expect(axes()!.slice(4)).toEqual(['80,0 80,96'])
})

test('a wall that is nudged or dragged along itself stays at its fraction, and leaves no undo step', async () => {
  addBuilding('0,0 108.5,0 108.5,96 0,96 0,0')
  const before = [storedText(), undoSteps()]
  await drag([on(108, 30), on(108, 40), on(108, 60)])
  await userEvent.keyboard('{ArrowUp}')
  // The wall runs upwards, so neither moving may round its 108.5 to a whole inch.
  expect([storedText(), undoSteps()]).toEqual(before)
  await userEvent.keyboard('{ArrowLeft}')
  // A nudge across the wall does move it, and to the whole inch 108 and not to 107.5.
  expect(axes()![1]).toBe('108,0 108,96')
})

test('a counter top snaps to steps, ends with a double click, and takes a rounded corner', async () => {
  EditorState.executeCommand('draw_counterTop')
  await click(on(0, 0))
  await click(on(120, 0))
  await click(on(126, 160))
  // The second click at the same place ends the drawing and must leave no extra segment.
  await click(on(126, 160))
  const [counter] = kavri.diagramManager.getSelectedShapes()
  const outline = () => counter.querySelector('[kvr-role="drawPath"]')!.getAttribute('d')
  // The pointer is 6 to the right and 160 up from (120,0), a distance of about 160.1124. Snapping
  // keeps that distance and makes the direction vertical, so the axis stays at x 120 and the band
  // reaches from 108 to 132.
  expect(outline()).toBe('M0,12 L108,12 L108,160.1124 L132,160.1124 L132,-12 L0,-12 Z')
  kavri.transactor.onDropCommand(counter, 'cornerset', 'rounded', at(128, -9))
  // The outer corner lies at (132,-12). Taking 8 off both edges gives (132,-4) and (124,-12), the
  // ends of the arc. Drawing and rounding are one step each.
  expect([outline(), undoSteps()]).toEqual([expect.stringContaining('L132,-4 A8,8 0 0,0 124,-12'), 2])
})

test('stairs have the treads that fit, and turn to a wall only once', async () => {
  EditorState.executeCommand('draw_stairs')
  await drag([on(0, 0), on(50, 0), on(105, 0)])
  const [stairs] = kavri.diagramManager.getSelectedAgents()
  // Ten treads of 10 fit into 105, so the outline ends at 100 with nine lines between the treads.
  expect(stairs.getComponent('drawPath')!.getAttribute('d')).toMatch(/^(M\d+,-18 L\d+,18 ){9}M0,18 L100,18 /)
  stairs.setMetadata('symbolAlignInfo', 'R')
  expect([stairs.setAlignmentRotation(0), stairs.setAlignmentRotation(0)]).toEqual([true, false])
  // The turn is about (52.5,0), the middle of the path and not of the treads: the corner (0,18)
  // goes to (70.5,52.5) and (100,18) to (70.5,-47.5).
  expect(stairs.getComponent('drawPath')!.getAttribute('d')).toContain('M70.5,52.5 L70.5,-47.5')
})

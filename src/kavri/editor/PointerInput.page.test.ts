import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest'
import type { EditorMain } from '../EditorMain'
import { EditorState } from '../EditorState'
import { kavri } from '../kavri'
import { Topic } from '../tenum'
import { subscribe } from '../topic'
import { boxes, click, drag, move, openTestEditor, press, release, touch, undoSteps } from './editor.testing'

let editor: EditorMain
beforeEach(async () => {
  editor = await openTestEditor()
  EditorState.executeCommand('draw_rect')
  await drag([
    [300, 200],
    [400, 280],
  ])
})

const userPoint = (x: number, y: number) => kavri.diagramManager.clientPtToUserPt({ x, y })
const selection = () => kavri.diagramManager.idsSelectedShapes

/** From now on, time passes only as the test says. */
const stopTime = () =>
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'setInterval', 'clearInterval'] })
afterEach(() => void vi.useRealTimers())

test('a double click counts once: its second release never comes', async () => {
  await click([600, 500])
  const heard: string[] = []
  subscribe(Topic.shapeSelectById, () => void heard.push('select'))
  subscribe(Topic.shapeNotifyMouseUp, () => void heard.push('click'))
  subscribe(Topic.shapeNotifyMouseDblClick, () => void heard.push('double click'))
  await click([350, 240])
  await click([350, 240], { clickCount: 2 })
  expect(heard).toEqual(['select', 'double click'])
})

test('a press that follows a release at once is a click of its own', async () => {
  await press([600, 500])
  void release([600, 500])
  await press([350, 240])
  await release([350, 240])
  expect(selection()).toEqual(['kvr-s-1'])
})

test('a click from which the pointer hurries away drags nothing', async () => {
  stopTime()
  await press([350, 240])
  await release([352, 240])
  await move([400, 240])
  vi.advanceTimersByTime(50)
  vi.useRealTimers()
  expect([boxes(), undoSteps()]).toEqual([[[-250, 50, 250, 200]], 1])
})

test('a drag that moves nothing, as with Shift, shows what it has selected', async () => {
  await click([600, 500])
  const path = [
    [350, 240],
    [380, 260],
  ] as const
  await drag(path, { keys: ['shift'] })
  expect(selection()).toEqual(['kvr-s-1'])
  expect(document.querySelectorAll('#kvr-s-1-sel, #kvr-s-1-hrot')).toHaveLength(2)
})

test('a pressed handle has nothing to drag once its shape is unselected', async () => {
  await click([350, 240])
  await press([400, 280])
  EditorState.executeCommand('copy')
  EditorState.executeCommand('paste')
  await move([440, 300])
  await release([440, 300])
  expect(selection()).toEqual(['kvr-s-2'])
  expect(document.querySelector('#kvr-s-2-sel')).not.toBeNull()
})

test('the wheel zooms about the pointer, but not while something is drawn', async () => {
  const turn = (deltaY: number) =>
    kavri.diagramManager.svgroot.dispatchEvent(
      new WheelEvent('wheel', { deltaY, clientX: 200, clientY: 150, cancelable: true }),
    )
  const before = userPoint(200, 150)
  turn(-100)
  expect(kavri.diagramManager.getUserUnitsPerPixel()).toBeCloseTo(2.5 / 1.15)
  turn(0.5)
  expect(kavri.diagramManager.getUserUnitsPerPixel()).toBeCloseTo((2.5 / 1.15) * 1.075)
  expect(userPoint(200, 150).distance(before)).toBeLessThan(1e-6)
  EditorState.executeCommand('draw_rect')
  turn(-100)
  expect(kavri.diagramManager.getUserUnitsPerPixel()).toBeCloseTo((2.5 / 1.15) * 1.075)
})

test('the zoom commands leave the walls of an unfinished building', async () => {
  kavri.diagramManager.setActiveLayer('structures')
  EditorState.executeCommand('draw_structure')
  await click([500, 400])
  await click([600, 400])
  await click([600, 500])
  for (const command of ['zoomOut', 'zoomIn', 'zoomToFit']) EditorState.executeCommand(command)
  expect(kavri.diagramManager.getUserUnitsPerPixel()).toBeLessThan(2)
  expect(kavri.diagramManager.findStructureShapes()).toHaveLength(1)
  expect(EditorState.activeObserverName).toBe('drawNew')
})

test('two fingers on a touchpad zoom by their way', () => {
  const before = kavri.diagramManager.getUserUnitsPerPixel()
  // An event's time is that of its making: so they follow close on each other, however busy the machine is.
  const turn = { deltaY: -4, clientX: 200, clientY: 150 }
  const turns = Array.from({ length: 60 }, () => new WheelEvent('wheel', turn))
  for (const event of turns) kavri.diagramManager.svgroot.dispatchEvent(event)
  expect(before / kavri.diagramManager.getUserUnitsPerPixel()).toBeCloseTo(2.325, 2)
})

test('a drag that ends beside the drawing ends all the same', async () => {
  await press([350, 240])
  await move([380, 240])
  await release([900, 240])
  expect(editor.getActiveObserverName()).toBe('ready')
  const [placed] = boxes()
  await move([200, 200])
  expect(boxes()).toEqual([placed])
})

test('a drag whose release went to another window ends where the button was last seen down', async () => {
  await press([350, 240])
  await move([390, 240])
  const swallow = (event: Event) => event.stopImmediatePropagation()
  window.addEventListener('pointerup', swallow, { capture: true, once: true })
  await release([390, 240])
  await move([500, 400])
  expect([boxes(), editor.getActiveObserverName()]).toEqual([[[-150, 50, 250, 200]], 'ready'])
})

test('the edge is where it is seen, also after the page has moved the drawing', async () => {
  stopTime()
  document.getElementById('test-editor')!.style.left = '100px'
  await press([450, 240])
  await move([820, 240])
  vi.advanceTimersByTime(100)
  await release([820, 240])
  expect(boxes()).toEqual([[-250 + 2.5 * 370, 50, 250, 200]])
})

test('near the edge the view follows a dragged shape', async () => {
  stopTime()
  await press([350, 240])
  await move([700, 240])
  await move([798, 240])
  vi.advanceTimersByTime(100)
  await release([798, 240])
  const [[left = 0] = []] = boxes()
  expect(left).toBeGreaterThan(-250 + 2.5 * 448 + 10)
  const { x } = kavri.diagramManager.userPtToDevicePt({ x: left, y: 0 })
  expect(Math.abs(x - 748)).toBeLessThan(6)
})

test('two fingers zoom by their distance and drag nothing', async () => {
  stopTime()
  await touch('touchStart', [[340, 240]])
  await touch('touchStart', [
    [340, 240],
    [440, 240],
  ])
  await touch('touchMove', [
    [320, 240],
    [460, 240],
  ])
  await touch('touchEnd', [])
  vi.advanceTimersByTime(80)
  expect(kavri.diagramManager.getUserUnitsPerPixel()).toBeCloseTo(2.5 / 1.4)
  expect([boxes(), editor.getActiveObserverName()]).toEqual([[[-250, 50, 250, 200]], 'ready'])
})

describe('a finger', () => {
  const menu = () => document.querySelector('#kavriContextMenu')
  beforeEach(async () => {
    await click([600, 500])
    stopTime()
  })

  test('that rests opens the menu of the shape', async () => {
    await touch('touchStart', [[350, 240]])
    await touch('touchMove', [[353, 242]])
    vi.advanceTimersByTime(550)
    expect([selection(), menu() !== null]).toEqual([['kvr-s-1'], true])
    await touch('touchEnd', [])
    vi.useRealTimers()
    await click([600, 500])
    expect([boxes(), menu()]).toEqual([[[-250, 50, 250, 200]], null])
  })

  test('that moves drags the shape', async () => {
    await touch('touchStart', [[350, 240]])
    await touch('touchMove', [[370, 240]])
    await touch('touchMove', [[390, 240]])
    vi.advanceTimersByTime(550)
    await touch('touchEnd', [])
    expect([boxes(), menu()]).toEqual([[[-150, 50, 250, 200]], null])
  })
})

import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { storedText } from '../diagram/drawing.testing'
import type { ParsedOutputOptions } from '../diagram/outputOptions'
import { boxes, drag, move, openTestEditor, press, release, reported } from '../editor/editor.testing'
import { kavri } from '../kavri'
import { agentOf } from '../shape/agents'
import { createRectangle } from '../shape/basic/closed/create'
import { createWrapper } from '../shape/symbol/cluster/create'
import { placeSymbol, TRUCK } from '../shape/symbol/samples.testing'
import { id, Topic } from '../tenum'
import { publish } from '../topic'

/** 500 rectangles of 40 by 30 inches, 50 inches apart; at the initial zoom, 16 by 12 pixels. */
beforeEach(async () => {
  await openTestEditor()
  for (let i = 0; i < 500; i++) {
    const corner = { x: -600 + 50 * (i % 25), y: -500 + 50 * Math.floor(i / 25) }
    const shape = createWrapper(createRectangle(corner, 40, 30))
    shape.id = kavri.diagramManager.getNextShapeId()
    kavri.diagramManager.getActiveLayer()!.append(shape)
  }
})

afterEach(() => void vi.useRealTimers())

const drawnTransform = () => kavri.diagramManager.findById(id.host)!.getAttribute('transform')

/** Where the shape is seen. */
function clientBox(idShape: string): number[] {
  const { x, y } = kavri.diagramManager.findById(idShape)!.getBoundingClientRect()
  return [x, y].map(Math.round)
}

function wheel(clientX: number, clientY: number): void {
  const event = new WheelEvent('wheel', { deltaY: -1, clientX, clientY, bubbles: true, cancelable: true })
  kavri.diagramManager.svgroot.dispatchEvent(event)
}

test('while the view is dragged only its picture moves; then the drawing takes the same place', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  publish(Topic.pan, 1, 0)
  const before = drawnTransform()
  const [x = 0, y = 0] = clientBox('kvr-s-1')
  await press([10, 10])
  await move([40, 10])
  await move([90, 60])
  expect([drawnTransform(), clientBox('kvr-s-1')]).toEqual([before, [x + 80, y + 50]])
  await release([90, 60])
  vi.advanceTimersByTime(200)
  expect(drawnTransform()).not.toBe(before)
  expect(clientBox('kvr-s-1')).toEqual([x + 80, y + 50])
})

test.each([300, 340])('a picture that is moved by %i pixels leaves no edge empty', async (pixels) => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  const { x } = kavri.diagramManager.domPosition
  const [left = 0, top = 0] = clientBox('kvr-s-1')
  kavri.diagramManager.findById('kvr-s-1')!.setAttribute('fill', '#ff0000')
  publish(Topic.pan, x - left - pixels, 0)
  publish(Topic.panNoRefresh, pixels, 0)
  const shot = await fetch(`data:image/png;base64,${await page.screenshot({ save: false })}`)
  const picture = await createImageBitmap(await shot.blob())
  const scale = picture.width / document.body.clientWidth
  const context = new OffscreenCanvas(1, 1).getContext('2d')!
  context.drawImage(picture, -Math.round((x + 8) * scale), -Math.round((top + 6) * scale))
  expect([...context.getImageData(0, 0, 1, 1).data]).toEqual([255, 0, 0, 255])
})

test('a long drag of the view brings in what lay far outside', async () => {
  const [x = 0, y = 0] = clientBox('kvr-s-1')
  await press([700, 10])
  for (const to of [600, 400, 200, 20]) await move([to, 10])
  expect(clientBox('kvr-s-1')).toEqual([x - 680, y])
  await release([20, 10])
})

test('a press right after a turn of the wheel finds the shape under the pointer', async () => {
  wheel(400, 300)
  wheel(400, 300)
  const [x = 0, y = 0] = clientBox('kvr-s-263')
  await drag([
    [x + 4, y + 4],
    [x + 5, y + 4],
  ])
  expect([kavri.diagramManager.idsSelectedShapes, reported]).toEqual([['kvr-s-263'], []])
})

test('a store in the middle of a zoom writes nothing of it', async () => {
  const storedRoot = () => {
    const options = kavri.diagramManager.parseOutputOptions({}) as ParsedOutputOptions
    let stored = ''
    kavri.diagramManager.diagramStore(options, (text) => (stored = text), reported.push)
    const root = new DOMParser().parseFromString(stored, 'image/svg+xml').documentElement
    return Object.fromEntries(Array.from(root.attributes, ({ name, value }) => [name, value]))
  }
  publish(Topic.pan, 1, 0)
  const before = drawnTransform()
  wheel(400, 300)
  const moving = storedRoot()
  expect(drawnTransform()).toBe(before)
  await vi.waitUntil(() => drawnTransform() !== before)
  expect(moving).toEqual(storedRoot())
  expect(moving).not.toHaveProperty('style')
})

test('a dragged shape is shown above the drawing and placed once, at the end', async () => {
  const shape = kavri.diagramManager.findById('kvr-s-263')!
  const before = boxes()[262]!
  const [x = 0, y = 0] = clientBox('kvr-s-263')
  await press([x + 8, y + 6])
  await move([x + 20, y + 6])
  await move([x + 48, y + 6])
  expect(boxes()[262]).toEqual(before)
  const picture = document.querySelector('#kavri-editor-main > svg:not([id]) rect')!
  expect(Math.round(picture.getBoundingClientRect().x)).toBe(x + 40)
  expect([getComputedStyle(shape).visibility, storedText().includes('visibility')]).toEqual(['hidden', false])
  await release([x + 48, y + 6])
  expect(boxes()[262]).toEqual([before[0]! + 100, ...before.slice(1)])
  expect([picture.isConnected, getComputedStyle(shape).visibility]).toEqual([false, 'visible'])
  kavri.transactor.transactionUndo()
  expect(boxes()[262]).toEqual(before)
  expect(agentOf(kavri.diagramManager.findById('kvr-s-263')!).isVisible()).toBe(true)
})

test('a trailer that is swung is seen above the drawing, and then in it', async () => {
  const truck = placeSymbol(TRUCK)
  truck.box.scaleUniform(5, -1)
  truck.refreshNonCoreElements()
  kavri.diagramManager.forceSelectionChange()
  const trailers = () =>
    Array.from(document.querySelectorAll('[kvr-key="2"] path'))
      .filter((path) => path.checkVisibility({ visibilityProperty: true }))
      .map((path) => path.getBoundingClientRect())
      .map(({ x, y, width, height }) => [x, y, width, height].map(Math.round))
  await press([328, 300])
  await move([360, 340])
  await move([400, 372])
  const whileHeld = trailers()
  expect([whileHeld, truck.node.querySelector('[nrotation]')]).toEqual([[[370, 288, 60, 96]], null])
  await release([400, 372])
  expect([trailers(), document.querySelectorAll('[kvr-key="2"]').length]).toEqual([whileHeld, 1])
})

test('a rectangle that is resized is seen above the drawing, and then in it', async () => {
  const before = boxes()[262]
  kavri.diagramManager.shapeSelectById('kvr-s-263')
  const { right, top } = document.querySelector('#kvr-s-263 rect')!.getBoundingClientRect()
  await press([right, top])
  await move([right + 8, top - 6])
  await move([right + 16, top - 12])
  const { width } = document.querySelector('#kavri-editor-main > svg:not([id]) rect')!.getBoundingClientRect()
  expect([boxes()[262], Math.round(width)]).toEqual([before, 32])
  await release([right + 16, top - 12])
  expect(boxes()[262].map(Math.round)).toEqual([before[0], before[1], 80, 60])
  kavri.transactor.transactionUndo()
  expect([boxes()[262], reported]).toEqual([before, []])
})

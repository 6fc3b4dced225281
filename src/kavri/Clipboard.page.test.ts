import { beforeEach, expect, test, vi } from 'vitest'
import type { DiagramEditorWeb } from './DiagramEditorWeb'
import { startEditor } from './editor/host.testing'
import { kavri } from './kavri'
import { shapesIn } from './shape/agents'
import { Topic } from './tenum'
import { publish } from './topic'
import { deserializeShapes } from './utility/UtilitySvg'

const DRAWING = `<svg xmlns="http://www.w3.org/2000/svg" diagramVersion="13" viewBox="0 0 9 9"><g>
  <g data-dojo-attach-point="viewport"><g kvr-agent="layer"><metadata slayer="base" nversion="2"/>
  <rect x="0" y="0" width="120" height="60" fill="red"/><rect x="300" y="0" width="120" height="60" fill="blue"/>
  </g></g></g></svg>`

let editor: DiagramEditorWeb
const shapes = () => [...kavri.diagramManager.viewport.querySelectorAll<SVGElement>('#kvr-layer-base > [id]')]
/** Left edges in pixels from where the first shape was. */
const places = () => {
  const unit = kavri.diagramManager.getUserUnitsPerPixel()
  return shapes().map((shape) => Math.round(kavri.diagramManager.getShapesBBox([shape]).left / unit))
}

beforeEach(() => {
  editor = startEditor()
  editor.load(DRAWING, () => {}, console.error)
  kavri.diagramManager.shapeSelectById(shapes()[0]!.id)
})

test('each paste of a copy lies further off, and is an undo step of its own', () => {
  const [first, second] = places() as [number, number]
  editor.executeCommand('copy')
  for (let i = 0; i < 3; i++) editor.executeCommand('paste')
  expect(places()).toEqual([first, second, ...[18, 36, 54].map((offset) => first + offset)])
  editor.executeCommand('undo')
  expect(shapes()).toHaveLength(4)
})

test('what was cut comes back where it was', () => {
  const [first] = places()
  editor.executeCommand('cut')
  expect(shapes()).toHaveLength(1)
  editor.executeCommand('paste')
  expect(places().at(-1)).toBe(first)
})

test('what the host fails to keep is not cut', () => {
  editor.on('exception', () => {})
  editor.on('setClipboardContent', () => {
    throw new Error('The clipboard is locked')
  })
  editor.executeCommand('cut')
  expect(shapes()).toHaveLength(2)
})

test('a host keeps the clipboard, and says when there is something to paste', () => {
  const states: unknown[] = []
  editor.on('commandEnable', (id: string, state: boolean) => void (id === 'paste' && states.push(state)))
  const content: { type: string; value: string }[] = []
  editor.on('setClipboardContent', (record: (typeof content)[number]) => void content.push(record))
  editor.executeCommand('copy')
  expect(content.map(({ type }) => type)).toEqual(['shapes'])
  expect(content[0]!.value).toContain('clipboard-diagram-version="13"')
  expect(deserializeShapes(content[0]!.value).map((shape) => shape.getAttribute('fill'))).toEqual(['red'])
  editor.executeCommand('paste')
  expect(shapes()).toHaveLength(2)

  editor.clipboardContentChanged(true)
  const ask = vi.fn()
  editor.on('getClipboardContent', ask)
  editor.executeCommand('paste')
  ask.mock.calls[0]![0](content[0])
  expect(shapes()).toHaveLength(3)
  editor.clipboardContentChanged(false)
  expect(states).toEqual([true, false])
})

test.each(['shapes', 'text'])('%s that the host is slow to give come to the layer of the paste', (type) => {
  const content: { value: string }[] = []
  editor.on('setClipboardContent', (record: { value: string }) => void content.push(record))
  editor.executeCommand('copy')
  editor.clipboardContentChanged(true)
  const ask = vi.fn()
  editor.on('getClipboardContent', ask)
  editor.executeCommand('paste')
  kavri.diagramManager.setActiveLayer('symbols')
  ask.mock.calls[0]![0]({ type, value: type === 'text' ? 'Witness' : content[0]!.value })
  const countIn = (layer: string) => shapesIn(kavri.diagramManager.getLayer(layer)!).length
  expect(['base', 'symbols'].map(countIn)).toEqual([3, 0])
})

test('nothing is copied from an editor that only shows, and nothing pasted into it', () => {
  editor = startEditor({ readOnlyMode: true })
  editor.load(DRAWING, () => {}, console.error)
  kavri.diagramManager.shapeSelectById(shapes()[0]!.id)
  const told = vi.fn()
  editor.on('setClipboardContent', told)
  for (const command of [Topic.cmdCut, Topic.cmdCopy, Topic.cmdPaste]) publish(command)
  expect(told).not.toHaveBeenCalled()
  expect(shapes()).toHaveLength(2)
})

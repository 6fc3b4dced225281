import '../theme/keptPicture.css'
import { cdp } from 'vitest/browser'
import { Clipboard } from '../Clipboard'
import { EditorMain } from '../EditorMain'
import { EditorState } from '../EditorState'
import { kavri } from '../kavri'
import { agentOf } from '../shape/agents'
import { layerName, Topic } from '../tenum'
import { releaseAll, subscribe } from '../topic'
import { registry, Widget } from '../ui'

const ROOT = 'test-editor'
let root: Widget | undefined

/** What the engine has reported since the editor was opened. */
export const reported: unknown[] = []

/** For tests: an editor of 800 by 600 pixels at the corner of the page, with "base" active. */
export async function openTestEditor(beforeStart?: (editor: EditorMain) => void): Promise<EditorMain> {
  closeTestEditor()
  reported.length = 0
  EditorState.initialize()
  Clipboard.initialize()
  subscribe(Topic.exceptionOccurred, (error) => void reported.push(error))
  subscribe(Topic.setDefaultLayer, (name) => kavri.diagramManager.setActiveLayer(name))
  root = new Widget({ id: ROOT, className: 'kavriEditor' })
  const content = root.own(new Widget({ id: 'kavriContent' })).placeAt(root)
  const editor = content.own(new EditorMain(ROOT)).placeAt(content)
  root.domNode.style.cssText = 'position:fixed;left:0;top:0;width:800px;height:600px'
  content.domNode.style.cssText = 'height:100%'
  editor.domNode.style.cssText += ';position:relative;width:100%;height:100%;overflow:hidden'
  root.placeAt(document.body)
  beforeStart?.(editor)
  editor.startup()
  editor.resize()
  editor.focus()
  return editor
}

function closeTestEditor(): void {
  if (!root) return
  root = undefined
  // Dialogs are made when they are first needed, and lie beside the editor.
  for (const widget of registry.all()) widget.destroy()
  releaseAll()
  EditorState.reset()
  Clipboard.reset()
}

type Point = readonly [x: number, y: number]

const MODIFIERS = { alt: 1, ctrl: 2, meta: 4, shift: 8 } as const
type Modifier = keyof typeof MODIFIERS

/** As an event has them in its `buttons`. */
const BUTTONS = { left: 1, right: 2, middle: 4, back: 8 } as const

interface Pointer {
  button?: keyof typeof BUTTONS
  keys?: readonly Modifier[]
  clickCount?: number
  /** In virtual machines and over remote desktops one pointer may move as a pen and press as a mouse. */
  movesAs?: 'mouse' | 'pen'
}

let isDown = false

/** Real time, also in a test that stops the editor's clock. */
const realTimeout = setTimeout

/** The tests run in a frame, which may be scaled; the browser counts pixels of the page around it. */
function inPage([x, y]: Point): { x: number; y: number } {
  const { left, top, width } = window.frameElement!.getBoundingClientRect()
  const scale = width / window.innerWidth
  return { x: left + x * scale, y: top + y * scale }
}

async function send(method: string, parameters: object): Promise<void> {
  await (cdp() as unknown as { send(method: string, parameters: object): Promise<unknown> }).send(
    `Input.${method}`,
    parameters,
  )
}

async function pointer(type: string, at: Point, options: Pointer) {
  const { button = 'left', keys = [], clickCount = 1, movesAs = 'mouse' } = options
  const held = type === 'mouseReleased' ? 0 : Number(isDown)
  await send('dispatchMouseEvent', {
    type,
    ...inPage(at),
    button: type === 'mouseMoved' && !isDown ? 'none' : button,
    buttons: held && BUTTONS[button],
    clickCount: type === 'mouseMoved' ? 0 : clickCount,
    pointerType: type === 'mouseMoved' ? movesAs : 'mouse',
    modifiers: keys.reduce((sum, key) => sum + MODIFIERS[key], 0),
  })
}

/** Tells where all fingers are; at the end, the first ones that are lifted, and nothing when all are. */
export async function touch(
  type: 'touchStart' | 'touchMove' | 'touchEnd' | 'touchCancel',
  fingers: Point[],
): Promise<void> {
  await send('dispatchTouchEvent', {
    type,
    touchPoints: fingers.map((finger, id) => ({ ...inPage(finger), id })),
  })
}

/** As an input method does: each text takes the place of the one before, until one is chosen. */
export async function compose(...texts: string[]): Promise<void> {
  for (const text of texts)
    await send('imeSetComposition', { text, selectionStart: text.length, selectionEnd: text.length })
}
export const choose = (text: string) => send('insertText', { text })

export async function move(to: Point, options: Pointer = {}): Promise<void> {
  await pointer('mouseMoved', to, options)
}

export async function press(at: Point, options: Pointer = {}): Promise<void> {
  await move(at, options)
  isDown = true
  await pointer('mousePressed', at, options)
}

/** A release counts a little later, for a double click to come first. */
export async function release(at: Point, options: Pointer = {}): Promise<void> {
  isDown = false
  await pointer('mouseReleased', at, options)
  await new Promise((resolve) => realTimeout(resolve, 70))
}

export async function click(at: Point, options: Pointer = {}): Promise<void> {
  await press(at, options)
  await release(at, options)
}

/** Presses at the first point and passes the others on the way to the last. */
export async function drag(points: readonly Point[], options: Pointer = {}): Promise<void> {
  await press(points[0]!, options)
  for (const point of points.slice(1)) await move(point, options)
  await release(points.at(-1)!, options)
}

/** Left, bottom, width and height of each shape in the base layer, in inches to the hundredth. */
export function boxes(): number[][] {
  const shapes = kavri.diagramManager.getLayer(layerName.base)!.querySelectorAll(':scope > :not(metadata)')
  return Array.from(shapes, (shape) => {
    const box = agentOf(shape).getBoundingBox()!
    return [box.left, box.bottom, box.Width(), box.Height()].map((value) => Math.round(value * 100) / 100)
  })
}

export const undoSteps = (): number => kavri.transactor.transactionHistory.transactions.length

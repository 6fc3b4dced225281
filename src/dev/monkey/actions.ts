/*
 * Acts on the editor at random, by pointer, keys, commands and published topics, and answers with
 * a text that tells what was done. Typically an action finds a shape, handle or control in the
 * page, takes a point on it and passes that to `click` or `gesture`. Actions share the page and
 * `kavri`, so an open window, a selection or a half-finished drawing that one leaves behind is
 * what the next one meets. Some also check: they throw if looking, exporting or loading changes
 * what it must not, or if an unfinished drawing would be lost.
 */
import { vi } from 'vitest'
import type { DiagramEditorWeb } from '../../kavri/DiagramEditorWeb'
import { aerialEdits } from '../../kavri/diagram/aerialEdits.testing'
import type { Chance } from '../../kavri/diagram/randomEdits.testing'
import { look, occupation } from '../../kavri/diagram/steady.testing'
import { EditorState } from '../../kavri/EditorState'
import { kavri } from '../../kavri/kavri'
import { nls } from '../../kavri/nls'
import { MOVING } from '../../kavri/observer/ZoomPan/MovingPicture'
import { accelerators, type CommandId } from '../../kavri/service/commands'
import { shapesIn } from '../../kavri/shape/agents'
import { guardrail } from '../../kavri/shape/symbol/linear/samples.testing'
import { CAR_ASPECTS, SIGNAL, TRUCK } from '../../kavri/shape/symbol/samples.testing'
import { directionOfTravel, Topic } from '../../kavri/tenum'
import { publish } from '../../kavri/topic'
import { parseSvg } from '../../kavri/utility/parseSvg'
import { click, key, move, type Point, press, release, wheel } from './input'
import { keepAnswers } from './keepAnswers'
import { beDisturbed } from './meanwhile'
import { firstDifference, load, outputs, stored, storedFor, withoutFrame } from './outputs'
import { around, inView, middleOf, pointOn, select, show, someShape, somewhere } from './places'
import { PICTURE } from './visits'

/** Does something to the editor as a user would, and answers what it was. */
export type Action = (chance: Chance, editor: DiagramEditorWeb) => Promise<string>

const TOOLS = [
  'line',
  'arc',
  'polyArc',
  'closedPolyArc',
  'rect',
  'square',
  'circle',
  'ellipse',
  'textBox',
  'callout',
  'dimensionLine',
  'measuringTape',
  'view',
]
/**
 * `streetStraight` stands here twice so that it is drawn more often than the others.
 */
const STREET_TOOLS = [
  'streetStraight',
  'streetStraight',
  'streetCurved',
  'streetRoundabout',
  'streetClosed',
  'freeStripe',
  'crosswalk',
  'parkingStalls',
  'stripeEraser',
]
/**
 * Number fields get signs, exponents, fractions and units to parse; text fields get markup
 * characters that have to survive being stored as SVG, and letters beyond ASCII.
 */
const TEXTS = [
  'Unit 1',
  '12',
  '-3',
  '1e9',
  '0',
  '5 ft 3 in',
  'ab<c>&"d',
  '',
  '90',
  '1/2',
  '4.25 m',
  'é 漢 🚗',
]
const KEYS = ['a', ' ', 'Backspace', 'Enter', 'Tab', 'Escape', 'Delete', 'ArrowLeft', 'ArrowUp']

/** What a user might do while the button is held, or between two clicks. */
const interruptions: readonly (readonly [string, (chance: Chance, at: Point) => Promise<void>])[] = [
  ['undo', () => key('ctrl+z')],
  ['redo', () => key('ctrl+y')],
  ['Escape', () => key('Escape')],
  ['Delete', () => key('Delete')],
  ['paste', () => key('ctrl+v')],
  ['cut', () => key('ctrl+x')],
  ['select all', () => key('ctrl+a')],
  ['an arrow key', () => key('ArrowRight')],
  ['a letter', () => key('b')],
  ['another tool', () => key('alt+r')],
  ['zoom in', () => key('ctrl++')],
  ['zoom to fit', () => key('ctrl+0')],
  ['wheel', (chance, at) => wheel(at, chance.of([1, -1, 2]))],
  ['store', async () => void (await stored())],
  ['a look', async () => look()],
  [
    'a picture that arrives',
    async () => {
      // Both steps are awaited here, so the answer is let go while the gesture is still waiting
      // with its button down.
      const letGo = await keepAnswers(() => kavri.transactor.imageImport(PICTURE))
      await letGo()
    },
  ],
  ['right button', (_, at) => click(at, { button: 'right' })],
]

/**
 * None of these may change the mode or the selection; `lookCloser` throws if one does.
 */
const looks: Readonly<Record<string, (chance: Chance) => Promise<void>>> = {
  'zoom in': () => key('ctrl++'),
  'zoom out': () => key('ctrl+-'),
  'zoom to fit': () => key('ctrl+0'),
  'press "Zoom In"': () => click(middleOf(document.querySelector('#kvr-tbar-btn-zoomIn')!)),
  'turn the wheel': (chance) => wheel(somewhere(chance), chance.of([1, -1, 2])),
  look: async () => look(),
}

/** After the wheel a large drawing is a moving picture for a moment, its handles included. */
export const settled = () => vi.waitUntil(() => !document.querySelector(`.${MOVING}`), 60_000)

/** Whatever the user is about to do waits while he looks closer, or away. */
async function lookCloser(chance: Chance): Promise<string> {
  const [name, act] = chance.of(Object.entries(looks))
  const before = occupation()
  await act(chance)
  // Handles belong to the moving picture after a wheel turn, so the comparison has to wait until
  // the drawing is real again.
  await settled()
  const after = occupation()
  if (before.mode !== after.mode || before.selection !== after.selection)
    throw new Error(`${name}: ${JSON.stringify(before)} has become ${JSON.stringify(after)}`)
  return name
}

/**
 * Presses at the first point, moves through the others and releases at the last. About one gesture
 * in five is interrupted once: after a random point has been reached, and with the button still
 * down, something else happens, such as an undo or a paste. The text names the interruption and
 * its point, so that a failure can be traced to it.
 */
async function gesture(points: readonly Point[], chance: Chance, keys: Held = []): Promise<string> {
  const interruption = chance.upTo(5) < 1 ? chance.of(interruptions) : undefined
  const after = Math.floor(chance.upTo(points.length))
  await press(points[0]!, { keys })
  let said = points.map(show).join(' ')
  for (const [index, point] of points.entries()) {
    if (index) await move(point, { keys })
    // The first point was already pressed, so it needs no move, but an interruption may follow it
    // as well.
    if (index !== after || !interruption) continue
    await interruption[1](chance, point)
    said += ` with ${interruption[0]} at ${show(point)}`
  }
  await release(points.at(-1)!, { keys })
  return keys.length ? `${said} holding ${keys.join('+')}` : said
}

type Held = readonly ('ctrl' | 'shift' | 'alt')[]

/**
 * Draws with a random tool: one press, drag and release, and for tools that take more corners some
 * clicks and a closing double click. About one time in four the user looks closer after choosing
 * the tool, which must stay chosen.
 */
async function draw(chance: Chance, editor: DiagramEditorWeb, tools = TOOLS): Promise<string> {
  const tool = chance.of(tools)
  // The symbol tool has to be told which symbol it draws along the line; the others take no
  // argument.
  editor.executeCommand(`draw_${tool}`, ...(tool === 'symbol' ? [guardrail(40)] : []))
  // Not every layer has all tools.
  if (EditorState.activeObserverName === 'ready') return `${tool} is off here`
  if (chance.upTo(4) < 1) await lookCloser(chance)
  const from = somewhere(chance)
  const said = await gesture([from, around(from, 150, chance), around(from, 150, chance)], chance)
  // Here end the tools for which one drag is the whole shape, such as `rect` or `crosswalk`.
  // `polyArc`, `streetClosed` or `counterTop` go on, and would stay unfinished without the double
  // click below.
  if (!/poly|Curved|Closed|symbol|structure|counter/i.test(tool)) return `draw ${tool} ${said}`
  // Rounded down, this gives no, one or two corners between the drag and the end.
  const corners = Array.from({ length: Math.floor(chance.upTo(3)) }, () => around(from, 150, chance))
  for (const corner of corners) await click(corner)
  const end = around(from, 150, chance)
  await doubleClick(end)
  return `draw ${tool} ${said} ${corners.map(show).join(' ')}, end at ${show(end)}`
}

async function doubleClick(at: Point): Promise<void> {
  await press(at)
  await release(at)
  // The count of 2 makes this pair the second half of a double click instead of another single
  // click.
  await press(at, { clickCount: 2 })
  await release(at, { clickCount: 2 })
}

/** Something to do with a shape that is there; without one, it is drawn. */
const onShape =
  (act: (shape: SVGElement, at: Point, chance: Chance) => Promise<string>): Action =>
  async (chance, editor) => {
    const shape = someShape(chance)
    if (!shape) return draw(chance, editor)
    const at = pointOn(shape, chance)
    return `${shape.id} at ${show(at)}: ${await act(shape, at, chance)}`
  }

async function dragHandle(chance: Chance, editor: DiagramEditorWeb): Promise<string> {
  // Without handles nothing can be pulled, so a shape is selected instead; the next call then
  // finds its handles. On an empty layer something is drawn first.
  const handle = chance.of(Array.from(document.querySelectorAll('#kvr-handles > *')))
  if (!handle) {
    const shape = someShape(chance)
    if (!shape) return draw(chance, editor)
    select([shape.id])
    return `select ${shape.id}`
  }
  const from = pointOn(handle, chance)
  const keys: Held = chance.upTo(6) < 1 ? ['ctrl'] : []
  const { id } = handle
  return `drag ${id} ${await gesture([from, around(from, 80, chance), around(from, 200, chance)], chance, keys)}`
}

/**
 * Besides elements that aren't rendered, this leaves out those with hidden visibility or an
 * opacity of 0, which a user couldn't aim at.
 */
const isShown = (element: Element) =>
  element.checkVisibility({ visibilityProperty: true, opacityProperty: true })

/** Things to press in what matches, by where they are. */
function controls(within: string, what: string): HTMLElement[] {
  // Where one matching part lies within another, a control is found twice and is more likely to be
  // chosen. Elements without a `disabled` property count as enabled.
  return Array.from(document.querySelectorAll(within))
    .flatMap((part) => Array.from(part.querySelectorAll<HTMLElement>(what)))
    .filter((control) => isShown(control) && !(control as HTMLButtonElement).disabled)
}

/**
 * Finds a readable name for the report: id, label or text, whichever comes first and isn't empty,
 * else the class. If the control lies within a selector, the name of that goes before it: from the
 * class "fontSelector open" comes `fontSelector`.
 */
function nameOf(control: HTMLElement): string {
  const own = control.id || control.getAttribute('aria-label') || control.textContent?.trim()
  const around = control.closest('[class*=Selector]')?.className.match(/\w*Selector\w*/)?.[0]
  return `${around ?? ''} ${own || control.className}`.trim()
}

const PRESSABLE =
  'button, [role=button], [role=tab], [role=menuitem], [role=option], [role=gridcell], [role=radio], input'
/**
 * What these open, such as a file dialog or the print window, lies beyond the page, where no
 * action could go on. Only ids are compared, so a control without an id is never left out.
 */
const LEADS_OUTSIDE = /loadDiagram|imageImport|kmlImport|saveDiagram|exportImage|printDiagram|help-dropdown/i

async function use(control: HTMLElement, chance: Chance): Promise<string> {
  await click(middleOf(control))
  if (!(control instanceof HTMLInputElement || control instanceof HTMLTextAreaElement)) return 'pressed'
  // Only a field that took the focus gets text; otherwise the keys would go to whatever has it,
  // for instance as accelerators.
  if (!document.activeElement || document.activeElement !== control) return 'pressed'
  const text = chance.of(TEXTS)
  const end = chance.of(['Tab', 'Enter', 'Escape', ''])
  // Selects what the field holds, so that the typed text replaces it instead of being added.
  await key('ctrl+a')
  // Goes by code points, so the car at the end of the last text is one key and not two halves.
  for (const letter of text) await key(letter)
  // With nothing to type, the selected text still has to be deleted.
  if (!text) await key('Backspace')
  if (end) await key(end)
  return `"${text}" ${end}`
}

const pressIn =
  (within: string): Action =>
  async (chance) => {
    // The controls are looked up at the moment of the action, since windows come and go between
    // actions.
    const control = chance.of(controls(within, PRESSABLE).filter(({ id }) => !LEADS_OUTSIDE.test(id)))
    if (!control) return 'nothing to press'
    const name = nameOf(control)
    return `${name}: ${await use(control, chance)}`
  }

const OPEN_WINDOWS = '.kavriDialog, .kvr-ui-popup, .kvr-ui-menu'

/** Opens the properties of a shape and plays with them. */
const changeProperties = onShape(async (shape, _, chance) => {
  // About one time in four the window is opened for a random set of shapes, which may also be
  // empty.
  select(chance.upTo(4) < 1 ? someShapes(chance) : [shape.id])
  kavri.diagramManager.host.executeCommand('editProperties')
  // The window needs a moment to open before its controls can be found.
  await pause(200)
  const said: string[] = []
  // `upTo` can give fractions: with 2.4 the count starts at 3.4 and the loop runs four times. It
  // runs at least once.
  for (let count = 1 + chance.upTo(6); count > 0; count--) {
    // An open popup or menu goes first, as it may cover the controls of the window beneath.
    const popups = controls('.kvr-ui-popup, .kvr-ui-menu', PRESSABLE)
    const control = chance.of(popups.length ? popups : controls(OPEN_WINDOWS, PRESSABLE))
    // Nothing is left to press once a control has closed the window.
    if (!control) break
    // The name is read before the press, which may remove the control or change its text.
    const name = nameOf(control)
    said.push(`${name}: ${await use(control, chance)}`)
  }
  return said.join('; ')
})

function someShapes(chance: Chance): string[] {
  const shapes = shapesIn(kavri.diagramManager.getActiveLayer()!)
  return shapes.filter(() => chance.upTo(2) < 1).map(({ id }) => id)
}

const pause = (milliseconds: number) => new Promise((resolve) => setTimeout(resolve, milliseconds))

/** Opens folders until one shows pictures, and drags one of them onto a shape or anywhere. */
async function dragFromLibrary(chance: Chance): Promise<string> {
  // A function, because each click on a folder can change which pictures are there.
  const pictures = () => controls('.symbol-thumb', '.symbol-thumb-svg').filter(inView)
  // The first pass opens a folder even if pictures are already shown. After that it stops as soon
  // as there are some, and after three folders in any case.
  for (let tries = 0; tries < 3 && !(tries && pictures().length); tries++) {
    const folder = chance.of(controls('.kavri-symbol-tree', 'span').filter(inView))
    if (folder) await click(middleOf(folder))
  }
  const picture = chance.of(pictures())
  if (!picture) return 'nothing to drag'
  // A picture still loading is waited for. If the list is rebuilt meanwhile, the old element may
  // keep its spinner, so the wait also ends when it leaves the page.
  while (picture.isConnected && picture.querySelector('.symbol-thumb-spinner')) await pause(20)
  const shape = someShape(chance)
  // About two times in three the picture goes onto a shape, if there is one.
  const to = shape && chance.upTo(3) > 1 ? pointOn(shape, chance) : somewhere(chance)
  const name = picture.parentElement!.textContent.trim()
  return `${name} ${await gesture([middleOf(picture), somewhere(chance), to], chance)}`
}

const GIF = 'data:image/gif;base64,R0lGODlhAQABAIAAAMDAwAAAACwAAAAAAQABAAACAkQBADs='
/**
 * Made once when the module loads, so that map tiles come from memory and no action needs the
 * network.
 */
const TILE = URL.createObjectURL(await (await fetch(GIF)).blob())

/** Commands that a page could give at any time. */
const COMMANDS: readonly (readonly [CommandId, ...unknown[]])[] = [
  ['undo'],
  ['redo'],
  ['flipVertical'],
  ['flipHorizontal'],
  ['rotate', 33],
  ['rotateLeft90'],
  ['align_Top'],
  ['align_Center'],
  ['bringToFront'],
  ['sendToBack'],
  ['group'],
  ['ungroup'],
  ['nextAspect'],
  ['previousAspect'],
  ['toggleStretching'],
  ['toggleResizing'],
  ['textLarger'],
  ['textSmaller'],
  ['editText'],
  ['editProperties'],
  ['zoomToFit'],
  ['zoomOut'],
  ['zoomOut'],
  ['enableGrid', true],
  ['enableGrid', false],
  ['delete'],
  ['abortCurrentDraw'],
  ['draw_selectRectangle'],
  ['draw_zoomToSelectRectangle'],
  ['move', 10, -20],
  ['pan', 30, 40],
  ['addView'],
  ['deactivateView'],
]

/** Whoever closes the editor in the middle of a drawing is asked; whatever takes the diagram out has its corners. */
async function breakDrawingOff(chance: Chance, editor: DiagramEditorWeb): Promise<string> {
  // The tools depend on the layer, because those for streets and lines don't serve for drawing
  // inside a building.
  const isInside = kavri.diagramManager.getActiveLayerName() === 'structures'
  const tool = chance.of(
    isInside ? ['structure', 'counterTop'] : ['polyArc', 'closedPolyArc', 'streetCurved', 'streetClosed'],
  )
  // Taken before the tool is chosen, as the state without the new corners.
  const before = await stored()
  editor.executeCommand(`draw_${tool}`)
  const from = somewhere(chance)
  const corners = [from, ...Array.from({ length: 3 }, () => around(from, 150, chance))]
  for (const corner of corners) {
    // A window may lie over the canvas. A click on it would press something there instead of
    // setting a corner, so the action gives up.
    if (!kavri.diagramManager.svgroot.contains(document.elementFromPoint(...corner))) return 'covered'
    await click(corner)
  }
  await move(around(from, 150, chance))
  // The clicks may have finished the drawing, or the tool may not have started at all. The two
  // checks below hold only while a drawing is still going on.
  const isDrawing = ['drawNew', 'drawResume'].includes(EditorState.activeObserverName!)
  // Any way of getting the diagram out will do; each has to contain the corners set so far.
  const [name, output] = chance.of(Object.entries(outputs))
  const said = `draw ${tool} ${corners.map(show).join(' ')}, then ${name}`
  if (isDrawing && !editor.isDiagramDirty()) throw new Error(`Nobody would ask: ${said}`)
  // The frame is taken off, as it is from `before`, so that a difference can only come from the
  // drawing.
  const text = withoutFrame(await output(editor))
  if (isDrawing && text === before) throw new Error(`The drawing is missing: ${said}`)
  return said
}

/** As a button does that nothing covers. */
const byCommand =
  (edit: (chance: Chance) => void): Action =>
  async (chance) => {
    // An edit should find finished shapes, so a drawing that is still going on is ended first.
    publish(Topic.terminateDraw)
    edit(chance)
    return ''
  }
const layPicture = byCommand(aerialEdits['lay an aerial picture'])

/** Begins to crop a picture, and pulls at its frame. Whoever pulls at handles afterwards goes on with it. */
async function crop(chance: Chance, editor: DiagramEditorWeb): Promise<string> {
  const pictures = shapesIn(kavri.diagramManager.getActiveLayer()!).filter((shape) =>
    shape.querySelector('[kvr-agent=image]'),
  )
  const picture = chance.of(pictures)
  // Without a picture there is nothing to crop, so one is laid for a later call to find.
  if (!picture) return `only laid one ${await layPicture(chance, editor)}`
  await click(pointOn(picture, chance), { button: 'right' })
  // The menu item is recognized by its text in the current language.
  const item = controls('#kavriContextMenu', '[role=menuitem]').find(({ textContent }) =>
    textContent?.includes(nls.core.cropImage),
  )
  if (!item) return 'covered'
  await click(middleOf(item))
  // Zooming or looking must not end the cropping; `lookCloser` compares the mode before and after.
  await lookCloser(chance)
  return dragHandle(chance, editor)
}

/** What can be on or off. */
async function turn(chance: Chance, editor: DiagramEditorWeb): Promise<string> {
  const isOn = chance.upTo(2) < 1
  // With -1 in the list there is a key to choose even when the diagram has no views.
  const key = chance.of([-1, ...kavri.diagramManager.getViewDefs().map((view) => view.key)])
  const layer = chance.of(['base', 'structures', 'symbols', 'measurement'])
  const setting = chance.of([
    'outlineOnly',
    'dimInactiveLayer',
    'showCurbReturnApex',
    'includeFieldMeasurements',
  ])
  // All pairs are put together first and one is chosen. Turning on and off are variants of the
  // same entry, so both come up about equally often.
  const [name, ...values] = chance.of<[CommandId | 'settings', ...unknown[]]>([
    [isOn ? 'showLayer' : 'hideLayer', layer],
    ['enableGrid', isOn],
    [isOn ? 'requestMap' : 'removeMap'],
    ['setMapOpacity', isOn ? 1 : 0.3],
    [isOn ? 'addView' : 'deactivateView'],
    ['activateView', key],
    ['setPrimaryView', key],
    ['setViewSuppressMap', key, isOn],
    ['settings', { [setting]: isOn }],
    ['settings', { dirOfTravel: isOn ? directionOfTravel.normal : directionOfTravel.notNormal }],
  ])
  // `settings` is no command but stands for a change to the user settings, of which only the
  // chosen one is passed.
  if (name === 'settings') editor.set('userSettings', values[0])
  else editor.executeCommand(name, ...values)
  return `${name} ${JSON.stringify(values)}`
}

/** Names count as often as they stand here. */
export const actions: Readonly<Record<string, Action>> = {
  draw,
  'draw again': draw,
  'draw a street': (chance, editor) => draw(chance, editor, STREET_TOOLS),
  'draw another street': (chance, editor) => draw(chance, editor, STREET_TOOLS),
  'draw in the structures layer': async (chance, editor) => {
    // The tools for buildings need their own layer. From another one, this call only changes to
    // it, and a later call draws.
    if (kavri.diagramManager.getActiveLayerName() === 'structures')
      return draw(chance, editor, ['structure', 'structureMeasured', 'stairs', 'counterTop'])
    kavri.transactor.changeLayer('structures')
    return 'only changed to it'
  },
  click: onShape(async (_, at, chance) => {
    const keys: Held = chance.upTo(3) < 1 ? ['shift'] : []
    await click(at, { keys })
    return `clicked ${keys}`
  }),
  drag: onShape(async (_, at, chance) => {
    // Three of the five choices are empty, so most drags go without a key.
    const keys: Held = chance.of([[], [], [], ['ctrl'], ['shift']])
    return `drag ${await gesture([at, around(at, 60, chance), around(at, 200, chance)], chance, keys)}`
  }),
  'drag a handle': dragHandle,
  'drag another handle': dragHandle,
  'drag a third handle': dragHandle,
  'double click': onShape(async (_, at) => {
    await doubleClick(at)
    return 'double click'
  }),
  'context menu': onShape(async (_, at, chance) => {
    await click(at, { button: 'right' })
    const item = chance.of(controls('#kavriContextMenu', '[role=menuitem]'))
    if (!item) return 'no menu'
    // Read before the click, which closes the menu and may remove the item.
    const name = item.textContent?.trim()
    await click(middleOf(item))
    return `menu ${name}`
  }),
  'change properties': changeProperties,
  'change other properties': changeProperties,
  'use a window': pressIn(OPEN_WINDOWS),
  'press a button': pressIn('#kavri-toolbar'),
  type: async (chance) => {
    const keys = Array.from({ length: 1 + Math.floor(chance.upTo(3)) }, () => chance.of(KEYS))
    for (const each of keys) await key(each)
    return keys.join(' ')
  },
  accelerator: async (chance) => {
    // Combinations with the meta key are left out, as `Held` has no such key.
    const keys = chance.of([...accelerators.keys()].filter((each) => !each.includes('meta')))
    // The table of accelerators has short names where the keyboard has long ones: `ctrl+left`
    // becomes `ctrl+ArrowLeft`, and `del` at the end becomes `Delete` by way of the fallback.
    await key(
      keys.replace(
        /left|right|del$/,
        (name) => ({ left: 'ArrowLeft', right: 'ArrowRight' })[name] ?? 'Delete',
      ),
    )
    return keys
  },
  command: async (chance, editor) => {
    const [id, ...values] = chance.of(COMMANDS)
    editor.executeCommand(id, ...values)
    return [id, ...values].join(' ')
  },
  'press on the canvas': async (chance) => {
    const at = somewhere(chance)
    return gesture(
      [at, around(at, 200, chance)],
      chance,
      chance.of([[], [], ['ctrl', 'shift'], ['alt', 'shift']]),
    )
  },
  'copy and paste': async () => {
    await key('ctrl+c')
    await key('ctrl+v')
    return ''
  },
  'paste a picture': async () => {
    kavri.transactor.pasteClipboardContent({ type: 'image', value: PICTURE }, 1)
    await pause(50)
    return ''
  },
  'export a picture': async (_, editor) => {
    // A window that closes may still complete a text.
    await pause(200)
    const before = await stored()
    await new Promise((resolve, reject) => editor.exportImage({ width: 50, height: 50 }, resolve, reject))
    // An export only reads, so the stored text must be the same before and after. The pause above
    // keeps a late change by a closing window from being blamed on it.
    if (before !== (await stored())) throw new Error('The export has changed the diagram')
    return ''
  },
  undo: async () => {
    await key('ctrl+z')
    return ''
  },
  redo: async () => {
    await key('ctrl+y')
    return ''
  },
  load: async (_, editor) => {
    // Stores the diagram, loads that text and stores it again. Both texts must agree once the
    // frame is taken off, else something is lost or altered on the way.
    const text = await storedFor(editor)
    await load(editor, text)
    const [before, after] = [withoutFrame(text), await stored()]
    if (before !== after)
      throw new Error(`Loading has changed the diagram: ${firstDifference(before, after)}`)
    return 'what is stored'
  },
  'break a drawing off': breakDrawingOff,
  'break another drawing off': breakDrawingOff,
  'draw a guardrail': (chance, editor) => draw(chance, editor, ['symbol']),
  'place a symbol': async (chance) => {
    const [name, text] = chance.of(Object.entries({ ...CAR_ASPECTS, TRUCK, SIGNAL }))
    // Ends a drawing that is going on, so that the symbol isn't dropped into the middle of it.
    publish(Topic.terminateDraw)
    publish(Topic.dropSymbolCenter, parseSvg(text)!)
    return name
  },
  'drag from the library': dragFromLibrary,
  'drag another item from the library': dragFromLibrary,
  'drag from the library of another layer': async (chance) => {
    // Changes to another layer's library if a button for it is shown; otherwise the drag starts
    // from the present one.
    const button = chance.of(controls('#kavriRight', '.navElem'))
    if (button) await click(middleOf(button))
    return `${button?.id} ${await dragFromLibrary(chance)}`
  },
  'get a map': async (chance, editor) => {
    // The scheme has to be known before the command asks for a map. Its tiles all come from
    // `TILE`.
    editor.set('gisConfiguration', { mapSchemes: [{ schemeId: 'Tiled', options: { layerUrl: TILE } }] })
    editor.executeCommand('getMap', { latitude: chance.around(0, 60), longitude: chance.around(0, 170) })
    return ''
  },
  crop,
  'crop again': crop,
  'be disturbed': beDisturbed,
  'be disturbed again': beDisturbed,
  'be disturbed once more': beDisturbed,
  'look closer': lookCloser,
  'turn on or off': turn,
  'turn another on or off': turn,
  'lay an aerial picture': layPicture,
  'align a picture to the map': byCommand(aerialEdits['align a picture to the map']),
  'align the map to a picture': byCommand(aerialEdits['align the map to a picture']),
  'change the layer': async (chance) => {
    // `base` stands here twice, so the tester comes back to it more often than to the others.
    const name = chance.of(['base', 'structures', 'symbols', 'measurement', 'base'] as const)
    kavri.transactor.changeLayer(name)
    return name
  },
}

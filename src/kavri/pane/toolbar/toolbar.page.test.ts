/*
 * Runs the whole toolbar in a real browser page and checks it from outside: by clicks, by
 * published topics and by the commands that reach the editor. The tests call start, which builds
 * the toolbar and begins to note commands in ran; they then compare ran, the visibility of nodes
 * or their ARIA state. EditorState, the topics and the kavri object are shared by the tests, so
 * the hooks set them up and clear them around each one.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { userEvent } from 'vitest/browser'
import type { DiagramManager } from '../../diagram/manager'
import { EditorState } from '../../EditorState'
import { kavri } from '../../kavri'
import type { ViewState } from '../../shape/roles'
import { Topic } from '../../tenum'
import { publish, releaseAll, subscribe } from '../../topic'
import { Menu, type MenuItem, registry, Widget } from '../../ui'
import '../../theme/kavri.css'
import { Toolbar } from '.'

let toolbar: Toolbar
let root: Widget
/**
 * The argument lists of the commands, in the order they were run; the first value of a list is the
 * command id.
 */
const ran: unknown[][] = []

const widget = (id: string) => registry.byId(id)!
const node = (id: string) => document.getElementById(id)!
/**
 * checkVisibility also looks at the ancestors, so a control inside a hidden strip or group counts
 * as not shown.
 */
const isShown = (id: string) => node(id).checkVisibility()
const isPressed = (id: string) => node(id).getAttribute('aria-pressed') === 'true'
const enable = (ids: string | string[], state = true) => publish(Topic.editorActionEnable, ids, state)

function start(config: object = {}): void {
  // The config is in place before the toolbar is built, and a test can override the two defaults
  // or add to them.
  kavri.config = { enableMaps: true, viewAreasEnabled: true, ...config }
  root = new Widget({ className: 'kavriEditor' }).placeAt(document.body)
  toolbar = new Toolbar({ editor: EditorState }).placeAt(root)
  toolbar.startup()
  // The real command is kept before the spy takes its place. Calling EditorState.executeCommand
  // inside the mock would call the mock again without end. Since the spy comes after startup, ran
  // holds nothing that the toolbar did while starting.
  const run = EditorState.executeCommand
  vi.spyOn(EditorState, 'executeCommand').mockImplementation((...values) => {
    ran.push(values)
    run(...values)
  })
}

beforeEach(() => {
  // Emptying the array in place keeps the constant that the spy writes to.
  ran.length = 0
  EditorState.initialize()
})

afterEach(() => {
  toolbar.destroy()
  root.destroy()
  EditorState.reset()
  releaseAll()
  vi.restoreAllMocks()
  // Some tests put a partial diagramManager on the shared kavri object; left there, it would be
  // picked up by the toolbar of the next test.
  Reflect.deleteProperty(kavri, 'diagramManager')
  document.documentElement.dir = ''
})

test('a tool stays pressed while it draws; pressed again, it is put away', async () => {
  start()
  await userEvent.click(node('kvr-tbar-selectRectangle'))
  expect(isPressed('kvr-tbar-btn-selectRectangle')).toBe(true)
  await userEvent.click(node('kvr-tbar-selectRectangle'))
  // The second click sends the abort and not a second draw command. zoomIn below acts at once, so
  // its button does not stay pressed.
  expect(ran).toEqual([['draw_selectRectangle'], ['abortCurrentDraw']])
  await userEvent.click(node('kvr-tbar-zoomIn'))
  expect(isPressed('kvr-tbar-btn-zoomIn')).toBe(false)
})

test('the words of a button press it', async () => {
  start()
  const words = (text: string) =>
    [...document.querySelectorAll('.kavriToolbarText')].find(({ textContent }) => textContent === text)!
  // Print is clicked while disabled, which is why the expected list starts with saveDiagram.
  enable('printDiagram', false)
  for (const text of ['Print', 'Save', 'Grid']) await userEvent.click(words(text))
  expect(ran.map(([id]) => id)).toEqual(['saveDiagram', 'enableGrid'])
  await userEvent.click(node('kvr-navTab-draw'))
  const states = []
  // The same words open the menu on the first click and close it on the second.
  for (const _ of [1, 2]) {
    await userEvent.click(words('Streets'))
    states.push(node('kvr-tbar-streetMenu').ariaExpanded)
  }
  expect(states).toEqual(['true', 'false'])
})

test('a drop-down shows the tool of its own that draws, whoever started it', () => {
  start()
  const icon = () => node('kvr-tbar-shapeMenu').querySelector('.kvr-ui-icon')!.className
  // The command is run directly and not through the menu, so the icon has to follow the editor's
  // state. When drawing ends, the general icon of the menu returns.
  EditorState.executeCommand('draw_line')
  expect(icon()).toContain('kavriEditorIcon-line')
  publish(Topic.drawEnd, 'draw_line')
  expect(icon()).toContain('kavriEditorIcon-draw')
})

test('a disabled command says why, runs nothing, and comes back also while a menu holds its key', async () => {
  start()
  enable(['undo', 'copy'], false)
  expect(widget('kvr-tbar-undo').tooltip).toBe('Undo (Ctrl/Cmd+Z)')
  node('kvr-tbar-undo').click()
  expect(ran).toEqual([])
  // This menu has an item with the same key as the toolbar's copy button. Enabling the key has to
  // reach both of them, not just the one that was created last.
  const contextMenu = new Menu({ items: [{ key: 'copy', label: 'Copy' }] })
  enable(['undo', 'copy'])
  expect([widget('kvr-tbar-copy').disabled, contextMenu.items[0]!.disabled]).toEqual([false, false])
  contextMenu.destroy()
  await userEvent.click(node('kvr-tbar-copy'))
  expect(ran).toEqual([['copy']])
  expect(isPressed('kvr-tbar-copy')).toBe(false)
})

test('the grid button follows the grid', () => {
  start()
  EditorState.executeCommand('enableGrid', true)
  expect(isPressed('kvr-tbar-btn-enableGrid')).toBe(true)
  // The second call passes no value; the button has to stay pressed, so it cannot simply flip at
  // every command.
  EditorState.executeCommand('enableGrid')
  expect(isPressed('kvr-tbar-btn-enableGrid')).toBe(true)
})

test('the same file can be opened twice', async () => {
  start()
  const files: unknown[] = []
  subscribe(Topic.cmdLoadDiagramFile, (file) => files.push((file as File).name))
  for (const _ of [1, 2]) {
    // The input is looked up again in each round, so the test holds whether the toolbar clears the
    // input or replaces it. A browser reports no change when an input that still holds a file is
    // given the same one.
    const input = node('kvr-tbar-loadDiagram').querySelector('input')!
    await userEvent.upload(input, new File(['<svg/>'], 'scene.svg'))
  }
  expect(files).toEqual(['scene.svg', 'scene.svg'])
})

test('a file that is no picture is refused with the types that are', async () => {
  start()
  await userEvent.click(node('kvr-navTab-draw'))
  const input = node('kvr-tbar-imageImport').querySelector('input')!
  // Without the accept filter the text file gets past the input itself, and the toolbar's own
  // check has to refuse it.
  input.accept = ''
  await userEvent.upload(input, new File(['x'], 'notes.txt', { type: 'text/plain' }))
  expect(ran).toEqual([])
  expect(node('kvr-image-format-dialog').textContent).toContain('.png')
  // afterEach destroys the toolbar and the root widget, so the dialog is taken away here.
  widget('kvr-image-format-dialog').destroy()
})

test('the host adds a menu in front; a wrong definition adds nothing', () => {
  start()
  const quickAccess = node('kvr-quick-access-toolbar')
  const before = quickAccess.childElementCount
  // The first entry is valid and the second has neither an action nor a menu. The unchanged child
  // count shows that the list is checked as a whole before anything is added.
  const wrong = [{ label: 'Good', onClick() {} }, { label: 'Useless' }]
  expect(() => toolbar.addMenu([])).toThrow(expect.objectContaining({ kavriErrNbr: 1220 }))
  expect(() => toolbar.addMenu(wrong)).toThrow(expect.objectContaining({ kavriErrNbr: 1230 }))
  expect(quickAccess.childElementCount).toBe(before)
  toolbar.addMenu([{ label: 'Close', menuItems: [{ label: 'Ask first', checked: 'yes', onChange() {} }] }])
  expect(quickAccess.firstElementChild?.getAttribute('aria-label')).toBe('Actions')
  // One added menu accounts for two new children of the strip, the first of them being the group
  // labelled "Actions".
  expect(quickAccess.childElementCount).toBe(before + 2)
})

const sources = [
  { value: 0, label: 'Aerial', data: { selected: true, hasConfigDialog: true } },
  { value: 1, label: 'Roads', data: { selected: false, hasConfigDialog: false } },
]
const setLocation = () =>
  publish(Topic.mapLocationChanged, { description: 'Main Street', latitude: 0, longitude: 0 })

test('map controls appear when they can do something', () => {
  start()
  expect(isShown('kvr-navTab-map')).toBe(false)
  publish(Topic.mapServicesUpdate, sources)
  expect(isShown('kvr-navTab-map')).toBe(false)
  // Map sources alone did not bring up the tab; it also needs a location service. Without a
  // location the tab offers to set one, and with a location it offers to add a map.
  publish(Topic.locationServicesUpdate, [{ value: 0, label: '' }])
  node('kvr-navTab-map').click()
  expect([isShown('kvr-set-location-group'), isShown('kvr-add-map-group')]).toEqual([true, false])
  setLocation()
  expect([isShown('kvr-set-location-group'), isShown('kvr-add-map-group')]).toEqual([false, true])
  // Losing the map sources hides the tab while it is selected, so the toolbar has to fall back to
  // the home strip.
  publish(Topic.mapServicesUpdate, [])
  expect([isShown('kvr-navTab-map'), isShown('kvr-home-toolbar')]).toEqual([false, true])
})

test('a map error brings the tab forward and offers what helps', () => {
  start()
  publish(Topic.mapServicesUpdate, sources)
  setLocation()
  publish(Topic.endMapUpdate, 'No answer')
  const buttons = () =>
    [...node('kvr-tbar-error-area').querySelectorAll('button')]
      .filter((button) => button.checkVisibility())
      .map((button) => button.textContent?.trim())
  expect([isShown('kvr-map-toolbar'), buttons()]).toEqual([true, ['Try Again']])
  node('kvr-navTab-draw').click()
  // A second error in a row leaves the user on the draw tab. The update without a message ends the
  // error, and the failure after it brings the map tab forward again.
  publish(Topic.endMapUpdate, 'Still no answer')
  expect([isShown('kvr-draw-toolbar'), buttons()]).toEqual([true, ['Try Again']])
  publish(Topic.endMapUpdate)
  expect(isShown('kvr-tbar-error-area')).toBe(false)
  publish(Topic.endMapUpdate, 'No answer')
  expect(isShown('kvr-map-toolbar')).toBe(true)
})

test('the opacity is sent in steps of a twentieth', () => {
  start()
  const opacities = () => ran.filter(([id]) => id === 'setMapOpacity').map(([, opacity]) => opacity)
  const slider = node('opacitySlider').querySelector('input')!
  for (const value of [0.78, 0.74, 0.73, 0.6]) {
    slider.value = String(value)
    slider.dispatchEvent(new Event('input'))
  }
  // 0.74 and 0.73 both round to 0.75, which is sent once; 0.78 rounds to 0.8 and sends nothing.
  // Repeated steps would otherwise flood the editor with equal commands while the slider is
  // dragged.
  expect(opacities()).toEqual([0.75, 0.6])
})

test('the view controls follow the diagram and act on the active view', () => {
  const views = [
    { key: 3, name: 'North', isActive: false, isPrimary: true, suppressMap: false },
    { key: 5, name: 'South', isActive: true, isPrimary: false, suppressMap: true },
  ]
  kavri.diagramManager = {
    getViewDefs: () => views,
    getActiveViewKey: () => views.find(({ isActive }) => isActive)?.key ?? 0,
  } as unknown as DiagramManager
  start({ copyDrawingEnabled: true })
  const chosen = (name: string) => node(`kvr-toolbar-${name}Selector`).querySelector('select')!.value
  const run = (key: string) => (widget(`kvr-tbar-${key}`) as MenuItem).run()
  expect([chosen('activeView'), chosen('primaryView')]).toEqual(['5', '3'])
  run('view-show-map-menu')
  run('viewSaveAsImage')
  // With no active view the selector falls back to the whole diagram. copyView then runs with key
  // 0, while renameView needs a view and so adds nothing to the list.
  views[1]!.isActive = false
  publish(Topic.viewStateChange, views[1] as ViewState)
  expect(chosen('activeView')).toBe('-1')
  run('copyView')
  run('renameView')
  expect(ran).toEqual([
    ['setViewSuppressMap', 5, false],
    ['exportImage', { viewKey: 5, includeFieldMeasurements: false }],
    ['copyDrawing', 0],
  ])
})

test('every command has its picture', () => {
  start({ copyDrawingEnabled: true, templateManagementEnabled: true, editorOptionsEnabled: true })
  const menus = ['street', 'structures', 'shape', 'text', 'adjust', 'rotate', 'align']
  const items = menus.flatMap((name) => {
    const holder = widget(`kvr-tbar-${name}Menu`)
    // Some menus hang on a button as dropDown and others on a menu item as subMenu.
    const menu = 'dropDown' in holder ? holder.dropDown : 'subMenu' in holder && holder.subMenu
    return (menu as Menu).items
  })
  // Items of a closed menu need not be in the page, and a detached node has no computed
  // background. The shelf puts them under the root, where the style sheet applies.
  const shelf = document.createElement('div')
  root.domNode.append(shelf)
  for (const item of items) shelf.append(item.domNode)
  const pictures = root.domNode.querySelectorAll('.kvr-toolbar-button, [class*="kavriEditorIcon-"]')
  const without = [...pictures].filter((picture) => getComputedStyle(picture).backgroundImage === 'none')
  // The lower bound guards the next check, which would also pass if the selector matched nothing.
  expect(pictures.length).toBeGreaterThan(70)
  expect(without.map((picture) => picture.id || picture.className)).toEqual([])
})

test.each(['ltr', 'rtl'])('nothing is cut off in a window of 1024 pixels: %s', async (direction) => {
  document.documentElement.dir = direction
  start({ copyDrawingEnabled: true, templateManagementEnabled: true, editorOptionsEnabled: true })
  root.domNode.style.width = '1024px'
  for (const name of ['home', 'draw', 'views']) {
    node(`kvr-navTab-${name}`).click()
    const strip = node(`kvr-${name}-toolbar`)
    // Equal widths mean that nothing overflows. The name is part of the pair so that a failure
    // tells which strip it was. The strip also has to fit without its compact form.
    expect([name, strip.scrollWidth]).toEqual([name, strip.clientWidth])
    expect(strip.classList).not.toContain('kvr-tbar-compact')
  }
})

import { kavri } from '../../kavri'
import { nls } from '../../nls'
import { commandKey } from '../../service/commands'
import { Topic } from '../../tenum'
import { subscribe } from '../../topic'
import { focusOrder, registry, sidewaysStep, Widget } from '../../ui'
import { ToggleDropDownButton } from '../../widget/ToggleDropDownButton'
import { showEnabled, showRunning } from './commandState'
import { fill, iconOf, separator, type ToolbarEditor, ToolbarEntries, text } from './entries'
import { createHostMenu, type HostMenuItem } from './hostMenu'
import { MapControls } from './mapControls'
import { drawStrip, homeStrip, quickAccessStrip } from './strips'
import { ToolbarToggleButton } from './ToolbarToggleButton'
import { stripId, type TabName, ToolbarTabs } from './tabs'
import { ViewControls } from './viewControls'

export interface ToolbarOptions {
  editor: ToolbarEditor
  /** What the service calls this kind of editor. */
  productType?: string
}

/** Drop-downs that show the tool of theirs that is drawing. */
const toolMenus = [
  {
    id: 'kvr-tbar-streetMenu',
    icon: 'street-draw',
    tools: ['streetStraight', 'streetRoundabout', 'streetCurved', 'streetClosed'],
  },
  {
    id: 'kvr-tbar-shapeMenu',
    icon: 'draw',
    tools: ['line', 'arc', 'polyArc', 'closedPolyArc', 'ellipse', 'circle', 'square', 'rect'],
  },
]

function part(id: string, role: string, shown = true): Widget {
  const created = new Widget({ id })
  created.domNode.setAttribute('role', role)
  created.visible = shown
  return created
}

const isField = (target: EventTarget | null) =>
  target instanceof Element && target.closest('input, select') !== null

const focusDrawing = () => document.getElementById('kavri-editor-main')?.focus({ preventScroll: true })

/** After a click on a button the arrow keys still move the selection, and Space presses nothing. */
function keepKeyboardAtDrawing({ target }: Event): void {
  if (!isField(target)) focusDrawing()
}

/** The same after a choice from a list that was opened by pointer. Who goes through it by keys stays there. */
function leaveListsOpenedByPointer(toolbar: Widget): void {
  let isByPointer = false
  toolbar.listen(toolbar.domNode, 'pointerdown keydown', ({ type }) => (isByPointer = type === 'pointerdown'))
  toolbar.listen(toolbar.domNode, 'change', ({ target }) => {
    if (isByPointer && target === document.activeElement && target instanceof HTMLSelectElement)
      focusDrawing()
  })
}

/** Left and right go from button to button of a strip. */
function stepFocus(strip: HTMLElement, event: KeyboardEvent): void {
  const step = sidewaysStep(event)
  if (!step || isField(event.target)) return
  event.preventDefault()
  event.stopPropagation()
  const order = focusOrder(strip)
  order.at((order.indexOf(event.target as HTMLElement) + step) % order.length)?.focus()
}

/** The strip of controls above the drawing. It runs commands and shows what the editor reports. */
export class Toolbar extends Widget {
  readonly editor: ToolbarEditor
  private readonly make: ToolbarEntries
  private readonly quickAccessToolbar = part('kvr-quick-access-toolbar', 'toolbar')
  private readonly strips: Record<TabName, Widget> = {
    home: part(stripId('home'), 'tabpanel'),
    draw: part(stripId('draw'), 'tabpanel', false),
    views: part(stripId('views'), 'tabpanel', false),
    map: part(stripId('map'), 'tabpanel', false),
  }
  private readonly errorArea = part('kvr-tbar-error-area', 'alert', false)
  private readonly tabs: ToolbarTabs

  constructor(private readonly options: ToolbarOptions) {
    super({ id: 'kavri-toolbar' })
    this.editor = options.editor
    this.make = new ToolbarEntries(options.editor)
    const navTabs = document.createElement('ul')
    navTabs.setAttribute('role', 'tablist')
    this.tabs = new ToolbarTabs(navTabs, this.strips)
    const navigation = Object.assign(document.createElement('div'), { className: 'kvr-tbar-navigation' })
    const container = Object.assign(document.createElement('div'), { id: 'kvr-toolbar-container' })
    this.domNode.append(navigation, container)
    this.own(this.quickAccessToolbar).placeAt(navigation)
    navigation.append(navTabs)
    const observer = new ResizeObserver(() => this.fit())
    this.own({ remove: () => observer.disconnect() })
    for (const strip of Object.values(this.strips)) {
      this.own(strip).placeAt(container)
      observer.observe(strip.domNode)
    }
    this.own(this.errorArea).placeAt(this)
    this.listen(this.domNode, 'pointerup', keepKeyboardAtDrawing)
    leaveListsOpenedByPointer(this)
    // Typing reaches the drawing from here too, but for the keys that press a button.
    this.listen<KeyboardEvent>(this.domNode, 'keypress', (event) => {
      if (event.key === 'Enter' || event.key === ' ') event.stopPropagation()
    })
    for (const { domNode } of [this.quickAccessToolbar, ...Object.values(this.strips)])
      this.listen<KeyboardEvent>(domNode, 'keydown', (event) => stepFocus(domNode, event))
  }

  override startup(): void {
    const { editor, make, strips, tabs } = this
    const { config } = kavri
    editor.on('commandEnable', showEnabled)
    editor.on('commandBegin', (id: string, values?: unknown[]) => this.onBeginCommand(id, values))
    editor.on('commandEnd', (id: string) => this.onEndCommand(id))
    tabs.add('home', true)
    tabs.add('draw', true)
    if (config.viewAreasEnabled) tabs.add('views', true)
    if (config.enableMaps) tabs.add('map', false)
    tabs.select('home')
    fill(this.quickAccessToolbar, quickAccessStrip(make))
    fill(strips.home, homeStrip(make, config, this.options.productType))
    fill(strips.draw, drawStrip(make, config))
    if (config.enableMaps) this.fillMapStrip()
    if (config.viewAreasEnabled) this.fillViewsStrip()
    editor.initializeCommandEnabledState()
    // A diagram that has just been loaded may already tell what is wrong with its map.
    this.own(subscribe(Topic.resetToolbar, () => tabs.select(this.errorArea.visible ? 'map' : 'home')))
  }

  /** Adds a menu of the host's own, in front of everything else. */
  addMenu(menuItems: HostMenuItem[]): void {
    this.quickAccessToolbar.own(createHostMenu(menuItems)).placeAt(this.quickAccessToolbar, 0)
    fill(this.quickAccessToolbar, [separator()])
  }

  /** A strip that doesn't fit first moves closer together, then leaves its texts out. */
  private fit(): void {
    const strip = Object.values(this.strips).find(({ visible }) => visible)?.domNode
    const savings = ['kvr-tbar-tight', 'kvr-tbar-compact']
    strip?.classList.remove(...savings)
    for (const saving of savings) strip?.classList.toggle(saving, strip.scrollWidth > strip.clientWidth)
  }

  private fillMapStrip(): void {
    const { make, editor } = this
    const controls = new MapControls(editor, this.tabs, this.errorArea)
    const importKml = (file: File) => editor.executeCommand('importKMLFile', file)
    fill(this.strips.map, [
      ...controls.groups,
      separator(),
      text(nls.nlsToolbar.addKml),
      make.file('kmlImport', nls.nlsToolbar.kmlImport, '.kml,.kmz', importKml),
    ])
    controls.refresh()
  }

  private fillViewsStrip(): void {
    const controls = new ViewControls(this.make)
    fill(this.strips.views, controls.strip(kavri.config))
    controls.refresh()
  }

  private onBeginCommand(id: string, values: unknown[] = []): void {
    if (id === 'enableGrid') this.showGrid(values[0])
    else if (id === 'renameView' || id === 'resizeView') showEnabled(id, false)
    else if (id !== 'setViewSuppressMap' && !this.showTool(id, true)) showRunning(id, true)
  }

  private onEndCommand(id: string): void {
    if (id === 'renameView' || id === 'resizeView') showEnabled(id, true)
    else if (id !== 'enableGrid' && id !== 'setViewSuppressMap' && !this.showTool(id, false))
      showRunning(id, false)
  }

  /** True when the command is a tool of a drop-down, which then shows whether it draws. */
  private showTool(id: string, drawing: boolean): boolean {
    const key = commandKey(id)
    const menu = toolMenus.find(({ tools }) => tools.includes(key))
    const button = menu && registry.byId(menu.id)
    if (!(button instanceof ToggleDropDownButton)) return menu !== undefined
    button.iconClass = iconOf(drawing ? key : menu!.icon)
    button.checked = drawing
    return true
  }

  private showGrid(shown: unknown): void {
    const button = registry.byId('kvr-tbar-enableGrid')
    if (typeof shown === 'boolean' && button instanceof ToolbarToggleButton) button.checked = shown
  }
}

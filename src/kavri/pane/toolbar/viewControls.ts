/*
 * Supplies the view section of the toolbar: two selectors, for the active and the primary view,
 * and a menu of actions on the active one. The diagram manager holds the truth; refresh copies its
 * state into the controls after a choice and on the editor's view events. The actions look up the
 * active view when they are clicked, so the menu is built once and stays valid as views come and
 * go. The selectors are empty until refresh first runs.
 */
import { kavri } from '../../kavri'
import { nls } from '../../nls'
import type { CommandId } from '../../service/commands'
import { type MenuEntry, MenuItem, registry, Select } from '../../ui'
import type { KavriConfig } from '../../utility/config'
import { UserSettings } from '../../utility/UserSettings'
import { type Entry, separator, type ToolbarEntries, text } from './entries'
import { canPrint } from './strips'

const labels = nls.nlsToolbar
/**
 * The selector value that stands for no view. It reaches the commands as the number -1, unlike the
 * key 0 that activeKey gives for the same state.
 */
const WHOLE_DIAGRAM = '-1'

/** The views of the diagram: which one is active, which one stands for it, and what can be done with it. */
export class ViewControls {
  private readonly activeView: Select
  private readonly primaryView: Select

  constructor(private readonly make: ToolbarEntries) {
    const { editor } = make
    this.activeView = this.selector('activeViewSelector', labels.activeView, 'activateView')
    this.primaryView = this.selector('primaryViewSelector', labels.primaryView, 'setPrimaryView')
    for (const event of ['viewStateChange', 'viewAdded', 'viewDeleted'])
      editor.on(event, () => this.refresh())
  }

  strip(config: KavriConfig): Entry[] {
    const { make } = this
    const actions = make.dropDown(
      'kvr-tbar-view-action-menu',
      '',
      labels.viewActions,
      this.actions(config),
      true,
    )
    return [
      text(labels.addViewArea),
      make.drawButton('draw_view'),
      make.button('addView'),
      separator(),
      text(labels.activeView),
      this.activeView,
      actions,
      text(labels.primaryView),
      this.primaryView,
    ]
  }

  refresh(): void {
    // Without a diagram manager the list is empty, and both selectors offer just the whole
    // diagram.
    const views = kavri.diagramManager?.getViewDefs() ?? []
    const options = [
      { value: WHOLE_DIAGRAM, label: nls.nlsViewSelector.diagramLabel },
      ...views.map(({ key, name }) => ({ value: String(key), label: name })),
    ]
    const active = views.find((view) => view.isActive)
    const primary = views.find((view) => view.isPrimary)
    // The options go in before the values, so that the values below name entries that exist.
    this.activeView.options = this.primaryView.options = options
    // The last argument is false because a refresh must not run the selector's command, which
    // would itself refresh again.
    this.activeView.set('value', String(active?.key ?? WHOLE_DIAGRAM), false)
    this.primaryView.set('value', String(primary?.key ?? WHOLE_DIAGRAM), false)
    const showMap = registry.byId('kvr-tbar-view-show-map-menu')
    // The item exists only with maps enabled, hence the check. With no active view it is ticked,
    // as nothing is suppressed.
    if (showMap instanceof MenuItem) showMap.set('checked', !active?.suppressMap, false)
  }

  private selector(name: string, label: string, command: CommandId): Select {
    return new Select({
      id: `kvr-toolbar-${name}`,
      label,
      onChange: (value) => {
        this.make.editor.executeCommand(command, Number(value))
        // Reading the state back makes the selector show what the diagram really has, even if the
        // command changed nothing.
        this.refresh()
      },
    })
  }

  private actions({ copyDrawingEnabled, enableMaps }: KavriConfig): MenuEntry[] {
    const { make } = this
    const { editor } = make
    /** The key of the active view, 0 without one. */
    const activeKey = () => kavri.diagramManager?.getActiveViewKey() ?? 0
    // Key 0 is falsy, so without an active view the command is not run at all.
    const withView = (id: CommandId, ...more: unknown[]) =>
      activeKey() && editor.executeCommand(id, activeKey(), ...more)
    const include = (setting: 'includeFieldMeasurementsExport' | 'includeFieldMeasurementsPrint') => ({
      viewKey: activeKey(),
      includeFieldMeasurements: UserSettings.getSetting(setting),
    })
    // The values come from a function so that the view key and the settings are read at the click
    // and not when the menu is built.
    const item = (id: CommandId, key: string, label: string, values: () => unknown) =>
      make.item(id, { key, label, onClick: () => editor.executeCommand(id, values()) })
    const print = item('printDiagram', 'viewPrint', labels.viewPrint, () =>
      include('includeFieldMeasurementsPrint'),
    )
    const showMap = make.item('setViewSuppressMap', {
      id: 'kvr-tbar-view-show-map-menu',
      iconClass: '',
      checked: true,
      onClick: undefined,
      // The menu says "show" and the command says "suppress", so the value is turned round:
      // ticking the item for view 5 runs the command with 5 and false.
      onChange: (shown) => withView('setViewSuppressMap', !shown),
    })
    return [
      make.item('deleteActiveView'),
      item('exportImage', 'viewSaveAsImage', labels.exportAsImage, () =>
        include('includeFieldMeasurementsExport'),
      ),
      ...(canPrint ? [print] : []),
      ...(copyDrawingEnabled ? [item('copyDrawing', 'copyView', labels.copyDrawing, activeKey)] : []),
      make.item('renameView', { onClick: () => withView('renameView') }),
      make.item('resizeView', { onClick: () => withView('resizeView') }),
      ...(enableMaps ? [showMap] : []),
    ]
  }
}

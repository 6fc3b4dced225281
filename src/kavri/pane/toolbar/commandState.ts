/*
 * Passes the state of a command on to the widgets that show it, found by key or by toolbar id.
 */
import { commandKey } from '../../service/commands'
import { MenuItem, registry, type Widget } from '../../ui'

const ACTIVE_VIEW_COMMANDS = ['deleteActiveView', 'renameView', 'resizeView']

/** Whatever stands for the command, in the toolbar or elsewhere in the page. */
function widgetsOf(id: string): Iterable<Widget> {
  const keyed = registry.byKey(id)
  const own = registry.byId(`kvr-tbar-${commandKey(id)}`)
  // The set holds a widget found both ways only once. ACTIVE_VIEW_COMMANDS are found by key alone.
  return own && !ACTIVE_VIEW_COMMANDS.includes(id) ? new Set([...keyed, own]) : keyed
}

export function showEnabled(id: string, enabled: boolean): void {
  for (const widget of widgetsOf(id)) widget.disabled = !enabled
}

export function showRunning(id: string, running: boolean): void {
  for (const widget of widgetsOf(id))
    if (!(widget instanceof MenuItem) && 'checked' in widget) widget.checked = running
}

import { commandKey } from '../../service/commands'
import { unbuiltCommands, whyDisabled } from '../../service/unbuilt'
import { Button, MenuItem, registry, type Widget } from '../../ui'
import { ToolbarToggleButton } from './ToolbarToggleButton'

const ACTIVE_VIEW_COMMANDS = ['deleteActiveView', 'renameView', 'resizeView']

/** Whatever stands for the command, in the toolbar or elsewhere in the page. */
function widgetsOf(id: string): Iterable<Widget> {
  const keyed = registry.byKey(id)
  const own = registry.byId(`kvr-tbar-${commandKey(id)}`)
  return own && !ACTIVE_VIEW_COMMANDS.includes(id) ? new Set([...keyed, own]) : keyed
}

/** Pictures alone are named by their tooltip; behind the name stands why they don't work. */
function showReason(widget: Widget, reason: string): void {
  const named = widget instanceof ToolbarToggleButton || widget instanceof Button
  if (named) widget.tooltip = reason ? `${widget.label}\n${reason}` : widget.label
  else if (widget instanceof MenuItem) widget.tooltip = reason
}

export function showEnabled(id: string, enabled: boolean): void {
  const disabled = !enabled || unbuiltCommands.has(id)
  for (const widget of widgetsOf(id)) {
    widget.disabled = disabled
    showReason(widget, disabled ? whyDisabled(id) : '')
  }
}

export function showRunning(id: string, running: boolean): void {
  for (const widget of widgetsOf(id))
    if (!(widget instanceof MenuItem) && 'checked' in widget) widget.checked = running
}

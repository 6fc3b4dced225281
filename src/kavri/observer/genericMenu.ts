import { kavri } from '../kavri'
import { nls } from '../nls'
import type { MenuEntry, MenuItem } from '../shape/types'
import { Topic } from '../tenum'
import { publish } from '../topic'
import { features } from '../utility/Compatibility'
import type { GeomPoint } from '../utility/GeomPoint'

export type ContextMenuItem = MenuItem & { disabled?: boolean }

const text = nls.core
const separator: MenuItem = { separator: true }

const align = (id: string, label: string, side: string): MenuEntry => ({
  id,
  label,
  command: `align_${side}`,
})

const alignMenu: MenuItem[] = [
  align('alignLeft', text.alignLeft, 'Left'),
  align('alignCenter', text.alignCenter, 'Center'),
  align('alignRight', text.alignRight, 'Right'),
  separator,
  align('alignTop', text.alignTop, 'Top'),
  align('alignMiddle', text.alignMiddle, 'Middle'),
  align('alignBottom', text.alignBottom, 'Bottom'),
]

/** The context menu of several shapes, or of none. */
export function genericMenu(point: GeomPoint): ContextMenuItem[] {
  const { diagramManager } = kavri
  const isPhoneOrTablet = features.ipadOS || features.ios !== undefined || features.android !== undefined
  const arrange: ContextMenuItem[] = [
    { id: 'group', label: text.group, command: 'group', disabled: !diagramManager.getEnableGroup() },
    {
      id: 'align',
      label: text.align,
      disabled: !diagramManager.getEnableAlign(),
      submenu: { id: 'kavriAlignContextMenu', items: alignMenu },
    },
    separator,
  ]
  const edit: MenuItem[] = [
    { id: 'cut', label: text.cut, command: 'cut', enabledBy: 'canCutCopy' },
    { id: 'copy', label: text.copy, command: 'copy', enabledBy: 'canCutCopy' },
    { id: 'paste', label: text.paste, command: 'paste', value: point, enabledBy: 'canPaste' },
  ]
  return [...(isPhoneOrTablet ? [] : arrange), ...edit, ...connectStreets()]
}

function connectStreets(): MenuItem[] {
  const { idsSelectedShapes } = kavri.diagramManager
  if (idsSelectedShapes.length !== 2 || !kavri.diagramManager.getEnableConnectStreets()) return []
  const run = () => publish(Topic.cmdConnectStreets)
  return [{ id: 'connectStreets', label: text.connectStreets, run }]
}

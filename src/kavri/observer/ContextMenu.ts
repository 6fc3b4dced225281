import { layerAgentOf } from '../diagram/layers'
import { kavri } from '../kavri'
import { agentOf } from '../shape/agents'
import type { MenuItem } from '../shape/types'
import { Topic } from '../tenum'
import { publish } from '../topic'
import { Menu, type MenuEntry, type Point } from '../ui'
import type { GeomPoint } from '../utility/GeomPoint'
import { noModifierKey } from '../utility/UtilityKeys'
import { getTopLevelShape } from '../utility/UtilitySvg'
import { _ObserverBase, type UserEvent } from './_ObserverBase'
import { type ContextMenuItem, genericMenu } from './genericMenu'
import { streetsAt } from './streetsAt'

const MENU = 'kavriContextMenu'

/** Builds the menu of what the secondary button was pressed on. */
export class ContextMenu extends _ObserverBase {
  protected override readonly closePropertiesUIWhenActivated = true
  private menu: Menu | null = null

  override onMouseDown(event: UserEvent): void {
    this.closeContextMenu()
    const items = noModifierKey(event) && isAllowed() ? this.buildItems(event) : []
    if (items.length > 1) {
      const menu = new Menu({
        id: MENU,
        className: MENU,
        items: items.map(toEntry),
      })
      menu.onClose = () => this.closeContextMenu()
      this.menu = menu
    }
    publish(Topic.rightClickTerminated)
  }

  /** Shows the menu that was built for the press, at the client point. */
  open(point: Point, focusItem: 'first' | 'none' = 'none'): void {
    this.menu?.open(point, 'below', focusItem)
  }

  closeContextMenu(): void {
    const { menu } = this
    this.menu = null
    menu?.destroy()
  }

  private buildItems(event: UserEvent): ContextMenuItem[] {
    const { diagramManager } = kavri
    const point = event.kavriUserPt
    const selected = diagramManager.getSelectedShapes()
    if (selected.length > 1) return genericMenu(point)
    const pressed = diagramManager.findById(this.getClickTarget(event)?.idShape)
    if (pressed) return menuOfPressed(pressed, point)
    if (selected[0]) return agentOf(selected[0]).buildContextMenu(point)
    return diagramManager.host.canPaste() ? genericMenu(point) : []
  }
}

function isAllowed(): boolean {
  const layer = kavri.diagramManager.getActiveLayer()
  return layer !== null && layerAgentOf(layer).showContextMenu()
}

/** The pressed shape becomes the only selected one. */
function menuOfPressed(pressed: SVGElement, point: GeomPoint): MenuItem[] {
  const topLevel = getTopLevelShape(pressed)
  if (!topLevel) return []
  const [covered] = streetsAt(topLevel, point)
  const agent = agentOf(covered ?? topLevel)
  const idShape = agent._getTopLevelShapeId()
  if (kavri.diagramManager.idsSelectedShapes[0] !== idShape) {
    publish(Topic.shapeUnselectAll)
    publish(Topic.shapeSelectById, idShape)
  }
  return agent.buildContextMenu(point)
}

function toEntry(item: ContextMenuItem): MenuEntry {
  if ('separator' in item) return 'separator'
  const { host } = kavri.diagramManager
  const { id, label, iconClass, checked, enabledBy, command, value, submenu } = item
  const run = () => {
    if (command) host.executeCommand(command, ...(value === undefined ? [] : [value]))
    item.run?.()
  }
  const disabled = item.disabled || (enabledBy !== undefined && !host[enabledBy]())
  const menuItems = submenu?.items.map(toEntry)
  return { key: id, label, iconClass, checked, disabled, menuItems, onClick: run }
}

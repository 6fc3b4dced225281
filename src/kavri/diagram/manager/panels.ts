import type { PlacementPoints } from '../../shape/types'
import { Topic } from '../../tenum'
import { publish } from '../../topic'
import type { GeomPoint } from '../../utility/GeomPoint'
import { placeDialog, type ViewArea } from '../dialogPlace'
import type { DiagramManager } from '.'

/** Opens the properties of the selection and places them beside it. */
export const panels = {
  /** Client point of the dialog's corner; nothing when there is no room beside the shape. */
  getPropertyDialogPosition(
    area: ViewArea,
    width: number,
    height: number,
    points: (Partial<PlacementPoints> & Pick<PlacementPoints, 'center'>) | undefined,
  ): GeomPoint | undefined {
    if (!points) return undefined
    const { x, y } = this.domPosition
    const toClient = (point: GeomPoint) => {
      const client = this.userPtToDevicePt(point)
      client.offset(x, y)
      return client
    }
    const inClient = Object.entries(points).map(([name, point]) => [name, point && toClient(point)])
    return placeDialog(area, width, height, Object.fromEntries(inClient))
  },

  editProperties(page?: string): void {
    if (this.getEnableEditProperties()) showProperties(this, page)
  },

  /** Without a callback it is the command, which ends when the dialog closes. */
  editText(onComplete = () => publish(Topic.commandEnd, 'editText')): void {
    if (this.getEnableEditText()) showProperties(this, 'Text', onComplete)
  },

  onPropertiesClosed(): void {
    const needRefresh = this.getSelectedAgents().map((agent) => agent.notifyPropertyDialogShow(false))
    if (needRefresh.includes(true)) this.refreshSelectedShapes()
    const focused = document.activeElement
    const isInUse = this.svgroot.parentElement?.contains(focused) || focused?.closest('[role="menuitem"]')
    if (!isInUse) this.focusCanvas()
  },
} satisfies ThisType<DiagramManager>

function showProperties(manager: DiagramManager, page?: string, onComplete?: () => void): void {
  manager.host.shapePropertyDialog.show(page, onComplete)
  for (const agent of manager.getSelectedAgents()) agent.notifyPropertyDialogShow(true)
}

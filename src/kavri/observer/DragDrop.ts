import { ShapeAdd } from '../command/ShapeAdd'
import { uncover } from '../diagram/transactor/arrange'
import { kavri } from '../kavri'
import { agentOf } from '../shape/agents'
import { asStreet, asStreetCover } from '../shape/road/roles'
import { asLabelled, asLibrarySymbol, asSymbolWithData } from '../shape/roles'
import type { ShapeAgent } from '../shape/types'
import { kvrMeta, Topic, TransactionType } from '../tenum'
import { publish, subscribe } from '../topic'
import type { DragSource } from '../ui'
import type { GeomPoint } from '../utility/GeomPoint'
import { UserSettings } from '../utility/UserSettings'
import { symbolToSvgShape } from '../utility/UtilitySvg'
import { _ObserverBase } from './_ObserverBase'
import { type LibraryItem, readLibraryItem, readPicture } from './libraryItem'

/** Turns an item of the library that is dropped on the drawing into one edit. */
export class DragDrop extends _ObserverBase {
  protected override readonly closePropertiesUIWhenActivated = true
  private ptDrop: GeomPoint | null = null
  private idTarget: string | null = null

  constructor() {
    super()
    subscribe(Topic.dropSymbolCenter, (symbol) => dropSymbol(symbol as SVGElement))
  }

  /** Called just before a drop, with the shape that lies there. */
  setDropTarget(idTarget: string | null, ptDrop: GeomPoint): void {
    this.idTarget = idTarget
    this.ptDrop = ptDrop
  }

  onDrop(_source: DragSource | null, [thumbnail]: readonly Element[]): void {
    const { ptDrop, idTarget } = this
    this.ptDrop = this.idTarget = null
    try {
      if (thumbnail) place(thumbnail, ptDrop, kavri.diagramManager.findById(idTarget))
    } finally {
      publish(Topic.shapeDragTerminated)
    }
  }
}

function place(thumbnail: Element, point: GeomPoint | null, target: SVGElement | null): void {
  const item = readLibraryItem(thumbnail)
  if (item.type === 'symbol') dropSymbol(readPicture(thumbnail), point, item)
  else if (!target || !point) return
  else if (item.type === 'labelstreet') dropStreetName(item, point, target)
  else if (item.type === 'labelunit') dropUnitLabel(item, point, target)
  else if (item.command) dropCommand(item, point, target)
}

/** Without a point, the symbol comes to the middle of the view. */
function dropSymbol(
  symbol: SVGElement | null,
  point?: GeomPoint | null,
  { data, label }: Partial<LibraryItem> = {},
): void {
  const shape = symbolToSvgShape(symbol)
  if (!shape) return
  const { diagramManager, transactor } = kavri
  const at = point ?? diagramManager.getViewportCenter()
  const agent = agentOf(shape)
  agent.notifyDragDropStop()
  diagramManager.shapesUnselectAll()
  transactor.run(TransactionType.shapeAdd, () => {
    diagramManager.shapeAddOrdered(shape, at.x, at.y)
    if (!shape.isConnected) return false
    const uncovered = uncover(shape, at)
    if (agent.canAttachText() && asLabelled(shape)?.getTextContent()) diagramManager.ensureDefaultTextHeight()
    agent.notifyAdded(true)
    agent.alignAtPoint(at)
    if (UserSettings.getSetting('outlineOnly')) asLibrarySymbol(shape)?.showOutlineOnly()
    refreshText(agent)
    const vehicle = data && asSymbolWithData(shape)
    if (vehicle) {
      vehicle.setData(JSON.parse(decodeURIComponent(data)))
      vehicle.setShowVehicleData(true)
    }
    if (label) asLabelled(shape)?.setTextContent(label)
    diagramManager.shapeSelectById(shape.id)
    return [...uncovered, new ShapeAdd({ idShape: shape.id, layerName: agent.getParentLayerName() })]
  })
  shape.focus({ preventScroll: true })
}

function refreshText(agent: ShapeAgent): void {
  if (!agent.canAttachText() || !asLabelled(agent.node)?.getTextContent()) return
  if (agent.getMetadata(kvrMeta.fontSizeRule) === 'inherit') kavri.diagramManager.ensureDefaultTextHeight()
  agent.refreshTextPlacement?.()
}

function dropStreetName({ name }: LibraryItem, point: GeomPoint, target: SVGElement): void {
  const cover = asStreetCover(target)
  const street = cover ? cover.getDropTarget('addText', 'street', point) : asStreet(target)?.node
  if (street) kavri.transactor.onLabelDropOnStreet(street, name, point)
}

function dropUnitLabel({ name, data }: LibraryItem, point: GeomPoint, target: SVGElement): void {
  if (!agentOf(target).isDropTarget('addText', 'unit', point)) return
  kavri.transactor.onLabelDropOnShape(target, name, point, data)
}

function dropCommand({ command, argument }: LibraryItem, point: GeomPoint, target: SVGElement): void {
  const cover = asStreetCover(target)
  const receiver = cover
    ? cover.getDropTarget(command, argument, point)
    : agentOf(target).isDropTarget(command, argument, point) && target
  if (receiver) kavri.transactor.onDropCommand(receiver, command, argument, point)
}

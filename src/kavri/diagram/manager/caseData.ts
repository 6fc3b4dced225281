import { ShapeAdd } from '../../command/ShapeAdd'
import { kavri } from '../../kavri'
import { nls } from '../../nls'
import { agentOf } from '../../shape/agents'
import {
  type Attachment,
  asAttachment,
  asEvidenceHolder,
  asLabelled,
  asSymbolWithData,
  asView,
  playing,
} from '../../shape/roles'
import { createAttachmentShape } from '../../shape/symbol/attachment/create'
import type { ShapeAgent } from '../../shape/types'
import type { SymbolRings } from '../../symbols/aspects'
import type { DataRow } from '../../symbols/rows'
import {
  type AttachmentType,
  agentName,
  attachmentType,
  diagramDirtyState,
  id,
  kvrAttr,
  kvrMeta,
  layerName,
  symbolClass,
  TransactionType,
} from '../../tenum'
import { Dialog } from '../../ui'
import type { PointLike } from '../../utility/GeomPoint'
import { Localization } from '../../utility/Localization'
import { toUrl } from '../../utility/Utility'
import { getWithSessionToken } from '../../utility/UtilityXhr'
import type { GeoPosition } from '../MapLayer'
import type { DiagramManager } from '.'

export interface AttachmentRequest {
  id: string
  /** Client pixels; the centre of the view when absent. */
  dropPt?: PointLike
}

/** A file that the host keeps with the case. */
export interface AvailableAttachment {
  id: string
  label?: string
  locationInfo?: GeoPosition
}

declare module '../../kavri' {
  interface Kavri {
    /** Absent until the host sets it. */
    availableAttachments?: AvailableAttachment[]
  }
}

/** What a symbol says about its vehicle, and where that stands. */
export interface VehicleDataEntry {
  data: DataRow[]
  location?: GeoPosition
}

const DRAWING_LAYERS: unknown[] = [layerName.base, layerName.symbols, layerName.structures]
/** Heights of attachment icons, in text sizes of the active view. */
const ICON_TEXTS = { [attachmentType.document]: 3, [attachmentType.image]: 1.5, [attachmentType.video]: 1.5 }

/** Ties the drawing to what the host knows about the case. */
export const caseData = {
  /** Without the file, no symbol has other aspects. */
  async loadSymbolRings(): Promise<void> {
    const address = toUrl(Localization.getResourcePath('SymbolRings.txt'))
    const rings = await getWithSessionToken(address, { handleAs: 'json' }).catch(() => undefined)
    if (typeof rings !== 'object' || !rings) return
    this.symbolRings = rings as SymbolRings
    if (kavri.diagramManager === this && this.areShapesSelected()) this.enableShapeActions()
  },

  addImageAttachmentShape(request: AttachmentRequest): void {
    addAttachmentShape(this, attachmentType.image, request)
  },
  addDocumentAttachmentShape(request: AttachmentRequest): void {
    addAttachmentShape(this, attachmentType.document, request)
  },
  addVideoAttachmentShape(request: AttachmentRequest): void {
    addAttachmentShape(this, attachmentType.video, request)
  },

  /** Follows the host's list: labels change, and icons whose attachment is gone go too. */
  updateAttachments(): void {
    const available = kavri.availableAttachments
    if (!available) return
    const isChanged = playing(asAttachment, this.findAttachmentShapes()).map((agent) => {
      const attachmentId = agent.getAttachmentId()
      if (!attachmentId) return false
      const attachment = available.find((candidate) => candidate.id === attachmentId)
      if (!attachment) this.shapeDelete(agent.node)
      else if (agent.getTextContent() === (attachment.label ?? '')) return false
      else agent.setTextContent(attachment.label ?? '')
      return true
    })
    if (!isChanged.includes(true)) return
    this.updateEmptyDiagramInfoVisibility()
    this.setDirtyState(diagramDirtyState.dirtyAPI)
  },

  /** After a load: the icons go whose files the host no longer has. */
  removeWithdrawnAttachments(): void {
    if (!kavri.availableAttachments) return
    for (const icon of playing(asAttachment, this.findAttachmentShapes()))
      if (icon.isWithdrawn()) icon.node.remove()
  },

  /** Drops associations with evidence that the host no longer has. */
  updateEvidenceAssociations(): void {
    const isChanged = this.findEvidenceShapes().map((shape) => asEvidenceHolder(shape)?.refreshEvidence())
    if (isChanged.includes(true)) this.setDirtyState(diagramDirtyState.dirtyAPI)
    this.publishSelectionChanged()
  },

  /** Symbols of vehicles and other units that say something about them. */
  findVehicleDataShapes(): SVGElement[] {
    return this.findShapesByAgentName(agentName.articulating).filter((shape) => {
      const agent = agentOf(shape)
      const isUnit = agent.getMetadata(kvrMeta.symbolClass) === symbolClass.unit
      const hasText = shape.querySelector(`[${kvrAttr.agent}="${agentName.text}"]`) !== null
      return isUnit && (hasText || Array.isArray(agent.getMetadata(kvrMeta.data)))
    })
  },

  getVehicleData(): VehicleDataEntry[] {
    return playing(asSymbolWithData, this.findVehicleDataShapes()).flatMap((agent) => {
      const data = agent.getData().filter(({ value }) => value)
      const label = asLabelled(agent.node)?.getTextContent().trim()
      const { vehicleLabel } = nls.core
      if (label && !data.some(({ name }) => name === vehicleLabel))
        data.push({ name: vehicleLabel, value: label })
      const location = this.getMapPosition(agent.getBodyCenter())
      return data.length ? [location ? { data, location } : { data }] : []
    })
  },

  /** Gives an automatically numbered shape a number of its own, when it has none or shares it. */
  updateAutoNumberedShapeText(agent: ShapeAgent): void {
    if (!agent.getMetadata(kvrMeta.autoNumber)) return
    const taken = this.findShapesByAgentName(agentName.callout, agentName.cluster)
      .filter((shape) => shape !== agent.node && agentOf(shape).getMetadata(kvrMeta.autoNumber))
      .map((shape) => numberOf(agentOf(shape)))
      .filter((number) => number !== undefined)
    const own = numberOf(agent)
    if (own && own > 0 && !taken.includes(own)) return
    asLabelled(agent.node)?.setTextContent(String(Math.max(0, ...taken) + 1), true)
  },
} satisfies ThisType<DiagramManager>

function addAttachmentShape(manager: DiagramManager, type: AttachmentType, request: AttachmentRequest): void {
  const available = kavri.availableAttachments?.find((attachment) => attachment.id === request.id)
  if (kavri.config.readOnlyMode || !kavri.availableAttachments?.length) return
  if (!DRAWING_LAYERS.includes(manager.getActiveLayerName())) warnOfLayer(manager)
  else if (available) placeAttachment(manager, type, available, request.dropPt)
}

function warnOfLayer(manager: DiagramManager): void {
  manager.warning ??= new Dialog({
    id: id.warningMeasurementsLayerDialog,
    title: nls.core.measurementsLayerDialogTitle,
    content: nls.core.cannotAddAttachmentMsg,
  })
  manager.warning.domNode.style.width = '300px'
  manager.warning.present()
}

function placeAttachment(
  manager: DiagramManager,
  type: AttachmentType,
  attachment: AvailableAttachment,
  dropPt?: PointLike,
): void {
  const shape = createAttachmentShape(type)
  const { x, y } = dropPt ? manager.clientPtToUserPt(dropPt) : manager.getVisibleCanvasRect().Center()
  kavri.transactor.run(TransactionType.shapeAdd, () => {
    manager.shapesUnselectAll()
    manager.shapeAddOrdered(shape, x, y)
    const agent = asAttachment(shape)!
    agent.setMetadata(kvrMeta.locationInfo, attachment.locationInfo)
    agent.setAttachmentId(attachment.id)
    if (attachment.label) agent.setTextContent(attachment.label)
    sizeForView(manager, agent, type)
    manager.shapeSelectById(shape.id)
    agent.drawComplete()
    return [new ShapeAdd({ idShape: shape.id, layerName: agent.getParentLayerName() })]
  })
}

/** An icon in a view is as large as the texts there ask for; its centre and proportions stay. */
function sizeForView(manager: DiagramManager, agent: ShapeAgent & Attachment, type: AttachmentType): void {
  const view = manager.findActiveView()
  const textSize = asView(view)?.computeDefaultFontSize()
  if (!textSize) return
  const center = agent.getCenter()
  const height = textSize * ICON_TEXTS[type]
  const width = (agent.getWidth() / agent.getHeight()) * height
  agent.setHeight(height)
  agent.setWidth(width)
  agent.centerShapeAt(center)
}

function numberOf(agent: ShapeAgent): number | undefined {
  const text = asLabelled(agent.node)?.getTextContent().trim()
  const number = Number(text)
  return text && Number.isInteger(number) ? number : undefined
}

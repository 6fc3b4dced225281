import { ShapeAdd } from '../../command/ShapeAdd'
import { kavri } from '../../kavri'
import { nls } from '../../nls'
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
import { agentOf, type ShapeAgent } from '../agents'
import type { GeoPosition } from '../MapLayer'
import { shapeMakers } from '../shapeMakers'
import { DiagramSnapshots } from './snapshots'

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

export interface DataRow {
  name: string
  value?: string
  show?: boolean
  id?: string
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
export abstract class DiagramCaseData extends DiagramSnapshots {
  private warning?: Dialog

  addImageAttachmentShape(request: AttachmentRequest): void {
    this.addAttachmentShape(attachmentType.image, request)
  }
  addDocumentAttachmentShape(request: AttachmentRequest): void {
    this.addAttachmentShape(attachmentType.document, request)
  }
  addVideoAttachmentShape(request: AttachmentRequest): void {
    this.addAttachmentShape(attachmentType.video, request)
  }

  private addAttachmentShape(type: AttachmentType, request: AttachmentRequest): void {
    const available = kavri.availableAttachments?.find((attachment) => attachment.id === request.id)
    if (kavri.config.readOnlyMode || !kavri.availableAttachments?.length) return
    if (!DRAWING_LAYERS.includes(this.getActiveLayerName())) this.warnOfLayer()
    else if (available) this.placeAttachment(type, available, request.dropPt)
  }

  private warnOfLayer(): void {
    this.warning ??= new Dialog({
      id: id.warningMeasurementsLayerDialog,
      title: nls.core.measurementsLayerDialogTitle,
      content: nls.core.cannotAddAttachmentMsg,
    })
    this.warning.domNode.style.width = '300px'
    this.warning.present()
  }

  private placeAttachment(type: AttachmentType, attachment: AvailableAttachment, dropPt?: PointLike): void {
    const shape = shapeMakers.createAttachmentShape?.(type)
    if (!shape) return
    const { x, y } = dropPt ? this.clientPtToUserPt(dropPt) : this.getVisibleCanvasRect().Center()
    kavri.transactor.run(TransactionType.shapeAdd, () => {
      this.shapesUnselectAll()
      this.shapeAddOrdered(shape, x, y)
      const agent = agentOf(shape)
      agent.setMetadata(kvrMeta.locationInfo, attachment.locationInfo)
      agent.setAttachmentId?.(attachment.id)
      if (attachment.label) agent.updateText?.(attachment.label)
      this.sizeForView(agent, type)
      this.shapeSelectById(shape.id)
      agent.drawComplete()
      return [new ShapeAdd({ idShape: shape.id, layerName: agent.getParentLayerName() })]
    })
  }

  /** An icon in a view is as large as the texts there ask for; its centre and proportions stay. */
  private sizeForView(agent: ShapeAgent, type: AttachmentType): void {
    const view = this.findActiveView()
    const textSize = view && agentOf(view).computeDefaultFontSize?.()
    if (!textSize || !agent.getWidth || !agent.getHeight) return
    const center = agent.getCenter()
    const height = textSize * ICON_TEXTS[type]
    const width = (agent.getWidth() / agent.getHeight()) * height
    agent.setHeight?.(height)
    agent.setWidth?.(width)
    agent.centerShapeAt(center)
  }

  /** Follows the host's list: labels change, and icons whose attachment is gone go too. */
  updateAttachments(): void {
    const available = kavri.availableAttachments
    if (!available) return
    const isChanged = this.findAttachmentShapes().map((shape) => {
      const agent = agentOf(shape)
      const attachmentId = agent.getAttachmentId?.()
      if (!attachmentId) return false
      const attachment = available.find((candidate) => candidate.id === attachmentId)
      if (!attachment) this.shapeDelete(shape)
      else if (agent.getTextContent?.() === (attachment.label ?? '')) return false
      else agent.updateText?.(attachment.label ?? '')
      return true
    })
    if (!isChanged.includes(true)) return
    this.updateEmptyDiagramInfoVisibility()
    this.setDirtyState(diagramDirtyState.dirtyAPI)
  }

  /** Drops associations with evidence that the host no longer has. */
  updateEvidenceAssociations(): void {
    const isChanged = this.findEvidenceShapes().map((shape) => agentOf(shape).refreshEvidence?.())
    if (isChanged.includes(true)) this.setDirtyState(diagramDirtyState.dirtyAPI)
    this.publishSelectionChanged()
  }

  getAssociatedEvidenceForShapes(): object[] {
    return this.findEvidenceShapes().flatMap((shape) => agentOf(shape).getEvidenceItemAssocArray?.() ?? [])
  }

  /** Symbols of vehicles and other units that say something about them. */
  findVehicleDataShapes(): SVGElement[] {
    return this.findShapesByAgentName(agentName.articulating).filter((shape) => {
      const agent = agentOf(shape)
      const isUnit = agent.getMetadata(kvrMeta.symbolClass) === symbolClass.unit
      const hasText = shape.querySelector(`[${kvrAttr.agent}="${agentName.text}"]`) !== null
      return isUnit && (hasText || Array.isArray(agent.getMetadata(kvrMeta.data)))
    })
  }

  getVehicleData(): VehicleDataEntry[] {
    return this.findVehicleDataShapes().flatMap((shape) => {
      const agent = agentOf(shape)
      const data = (agent.getData?.() ?? []).filter(({ value }) => typeof value === 'string' && value !== '')
      const label = agent.getTextContent?.()?.trim()
      const { vehicleLabel } = nls.core
      if (label && !data.some(({ name }) => name === vehicleLabel))
        data.push({ name: vehicleLabel, value: label })
      const location = this.getMapPosition(agent.getCenter())
      return data.length ? [location ? { data, location } : { data }] : []
    })
  }

  /** Gives an automatically numbered shape a number of its own, when it has none or shares it. */
  updateAutoNumberedShapeText(agent: ShapeAgent): void {
    if (!agent.getMetadata(kvrMeta.autoNumber)) return
    const taken = this.findShapesByAgentName(agentName.callout, agentName.cluster)
      .filter((shape) => shape !== agent.node && agentOf(shape).getMetadata(kvrMeta.autoNumber))
      .map((shape) => numberOf(agentOf(shape)))
      .filter((number) => number !== undefined)
    const own = numberOf(agent)
    if (own && own > 0 && !taken.includes(own)) return
    agent.setTextContent?.(String(Math.max(0, ...taken) + 1), true)
  }
}

function numberOf(agent: ShapeAgent): number | undefined {
  const text = agent.getTextContent?.()?.trim()
  const number = Number(text)
  return text && Number.isInteger(number) ? number : undefined
}

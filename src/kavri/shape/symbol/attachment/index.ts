import { nls } from '../../../nls'
import { agentName, kvrMeta, layerName, svgAttr, Topic } from '../../../tenum'
import { publish } from '../../../topic'
import type { GeomPoint } from '../../../utility/GeomPoint'
import { GeomRect } from '../../../utility/GeomRect'
import { registerShape } from '../../agents'
import { kavri } from '../../engine'
import { type Attachment, asMapGround, type Located } from '../../roles'
import type { StoreArguments } from '../../ShapeBase'
import type { MenuItem } from '../../types'
import { Articulating } from '../articulating'

interface Place {
  latitude: number
  longitude: number
}

/** Stands for a picture, a document or a video that the host keeps with the case; its text is the host's label. */
export class AttachmentIcon extends Articulating implements Attachment, Located {
  override version = 2
  override propertyUI = 'ImageAttachmentShapePropertyUI'

  getAttachmentId(): string | undefined {
    return this.getMetadata(kvrMeta.attachmentId)
  }
  setAttachmentId(id: string): void {
    this.setMetadata(kvrMeta.attachmentId, id)
  }
  isWithdrawn(): boolean {
    const attachmentId = this.getAttachmentId()
    return !!attachmentId && kavri.availableAttachments?.every(({ id }) => id !== attachmentId) === true
  }
  override onShapeAdd(): boolean {
    if (this.isWithdrawn()) this.node.remove()
    return this.followLabel() && super.onShapeAdd()
  }
  override onChangeUndo(): boolean {
    return this.followLabel() && super.onChangeUndo()
  }
  override onChangeRedo(): boolean {
    return this.followLabel() && super.onChangeRedo()
  }
  /** The host may have renamed the file since this copy of the icon was made. */
  private followLabel(): boolean {
    const file = kavri.availableAttachments?.find(({ id }) => id === this.getAttachmentId())
    if (file) this.setTextContent(file.label ?? '')
    return true
  }

  override getPropertyUI(): string {
    return this.propertyUI
  }
  override canAttachText(): boolean {
    return false
  }
  override isGroupable(): boolean {
    return false
  }
  override canUngroup(): boolean {
    return false
  }
  override canFlip(): boolean {
    return false
  }
  /** The library may have a symbol with the name of its source. */
  override getRingNextSymbolName(): undefined {
    return undefined
  }
  override isDropTarget(): boolean {
    return false
  }

  override getCustomMenuItems(): MenuItem[] {
    return [{ id: 'showAttachment', label: nls.core.showAttachment, run: () => this.open() }]
  }
  override notifyMouseDblClick(): boolean {
    this.open()
    return false
  }
  private open(): void {
    const id = this.getAttachmentId()
    if (id) publish(Topic.showAttachment, id)
  }

  override beforeStore(...output: StoreArguments): void {
    super.beforeStore(...output)
    const [, , options] = output
    if (!options?.includeAttachments) this.setShapeAttr(svgAttr.display, 'none')
    if (options?.excludeExternalLinks) this.excludeFromSerialization()
  }
  override isReadyToStore(): boolean {
    return false
  }

  // ── Where on earth the file was made. The top-left corner of the icon stands for that place.

  private getPlace(): Place | undefined {
    const place = this.getMetadata<Place>(kvrMeta.locationInfo)
    return Number.isFinite(place?.latitude) && Number.isFinite(place?.longitude) ? place : undefined
  }
  getLatitude(): number {
    return this.getPlace()?.latitude ?? 0
  }
  getLongitude(): number {
    return this.getPlace()?.longitude ?? 0
  }
  getLocation(): (Place & { ptPin: GeomPoint }) | undefined {
    const place = this.getPlace()
    return place && { ...place, ptPin: this.getPin() }
  }
  private getPin(): GeomPoint {
    return (this.getBoundingBox() ?? new GeomRect()).PtTopLeft()
  }
  private getMapPoint(): GeomPoint | undefined {
    const place = this.getPlace()
    const map = asMapGround(kavri.diagramManager.getLayer(layerName.map))
    return place && map?.getDiagramPoint(place.latitude, place.longitude)
  }
  override canAlignToMap(): boolean {
    const target = this.getMapPoint()
    return !!target && kavri.diagramManager.rCanvasLimits.IsPtInside(target)
  }
  alignToMap(): void {
    const move = this.getMapPoint()?.subtract(this.getPin())
    if (move) this.offset(move.cx, move.cy)
  }
}

for (const name of [agentName.imageAttachment, agentName.documentAttachment, agentName.videoAttachment]) {
  registerShape(name, AttachmentIcon)
}

import { kavri } from '../../kavri'
import { readLibraryItem, readPicture } from '../../observer/libraryItem'
import { agentOf } from '../../shape/agents'
import { asSymbolWithData } from '../../shape/roles'
import type { ShapeAgent } from '../../shape/types'
import { agentName, kvrAttr } from '../../tenum'
import { DragAvatar, type DragState, dragManager, isTouchMode } from '../../ui'
import type { BoxLike } from '../../utility/GeomRect'
import { symbolToSvgShape } from '../../utility/UtilitySvg'
import { aboveFinger, besideFinger, centred, pixelBox, sideOffset } from './avatarFrame'

const MARGIN = 0.025

/** Shows the dragged symbol as it would lie in the drawing: at its size, and turned to what is below. */
export class Avatar extends DragAvatar {
  private readonly type: string = ''
  /** Vehicle data, as the thumbnail carries it. */
  private readonly data: string = ''
  private readonly picture: SVGSVGElement | undefined
  private readonly shape: SVGElement | undefined
  private agent: ShapeAgent | undefined
  private side: number | undefined

  constructor({ nodes: [thumbnail] }: DragState) {
    super()
    dragManager.dropPointAdjustment = undefined
    if (!thumbnail) return
    const { type, command, data } = readLibraryItem(thumbnail)
    this.type = type === 'command' && command === 'measurementCmd' ? 'referencePoint' : type
    this.data = data
    const picture = readPicture(thumbnail) ?? thumbnail.querySelector(':scope > svg')
    if (!(picture instanceof SVGSVGElement)) return
    this.picture = picture
    this.shape = symbolToSvgShape(picture) ?? undefined
    keepLayer(picture, this.shape?.parentElement)
    const frame = document.createElement('div')
    frame.className = 'kavri-avatar-svg'
    frame.classList.toggle('kavri-avatar-command', !['symbol', 'referencePoint'].includes(this.type))
    frame.append(picture)
    this.node.append(frame)
  }

  /** Shapes measure themselves, so they come to life only in the page. */
  override startup(): void {
    super.startup()
    if (this.shape) {
      this.agent = agentOf(this.shape)
      const vehicle = this.data ? asSymbolWithData(this.shape) : undefined
      vehicle?.setData(JSON.parse(decodeURIComponent(this.data)))
      vehicle?.setShowVehicleData(false)
      this.agent.notifyAdded(true)
      this.agent.notifyDragDropStart()
    }
    this.resize()
  }

  override onMouseMove(event: PointerEvent): void {
    this.align(event)
    super.onMouseMove(event)
  }

  private align({ clientX, clientY }: PointerEvent): void {
    if (!this.agent?.isAlignable()) return
    const { x, y } = dragManager.dropPointAdjustment ?? { x: 0, y: 0 }
    const point = kavri.diagramManager.clientPtToUserPt({ x: clientX + x, y: clientY + y })
    if (this.agent.alignAtPoint(point)) this.resize()
  }

  private resize(): void {
    const { picture } = this
    const box = picture && this.widen(picture.getBBox())
    if (!box?.width || !box.height) return
    const pixels = pixelBox(box, kavri.diagramManager.getPixelsPerUserUnit(), this.type, isTouchMode())
    picture!.setAttribute('viewBox', `${box.x} ${box.y} ${box.width} ${box.height}`)
    picture!.setAttribute('width', String(pixels.width))
    picture!.setAttribute('height', String(pixels.height))
    this.place(pixels)
  }

  private widen({ x, y, width, height }: BoxLike): BoxLike {
    const lineWidth =
      this.isOneOf(agentName.axial) && Number(this.agent?.getEffectiveAttribute('stroke-width'))
    const margin = lineWidth || MARGIN * Math.max(width, height)
    return { x: x - margin, y: y - margin, width: width + 2 * margin, height: height + 2 * margin }
  }

  private place(pixels: BoxLike): void {
    // These take the place of what they align to, far from their own origin.
    const followsAxis = this.isOneOf(agentName.axial, agentName.symbolLinear)
    if (!isTouchMode()) this.offset = followsAxis ? centred(pixels) : { x: pixels.x, y: pixels.y }
    else if (this.type === 'command') this.offset = aboveFinger(pixels)
    else {
      this.side ??= sideOffset(pixels)
      this.offset = besideFinger(pixels, this.side)
      if (followsAxis && dragManager.dropPointAdjustment) return
      dragManager.dropPointAdjustment = { x: this.offset.x - pixels.x, y: this.offset.y - pixels.y }
    }
  }

  private isOneOf(...names: string[]): boolean {
    return names.includes(this.agent?.getAgentName() ?? '')
  }
}

/** A symbol that was stored from a drawing brings the other layers along. */
function keepLayer(picture: SVGSVGElement, kept: Element | null | undefined): void {
  picture.setAttribute('fill', 'transparent')
  for (const other of [...(kept?.parentElement?.children ?? [])])
    if (other !== kept && other.hasAttribute(kvrAttr.agent)) other.remove()
  for (const hiding of ['display', 'visibility']) kept?.removeAttribute(hiding)
}

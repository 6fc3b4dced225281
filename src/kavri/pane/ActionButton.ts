import { kavri } from '../kavri'
import { nls } from '../nls'
import { agentOf } from '../shape/agents'
import { agentName, id, kvrAttr } from '../tenum'
import { anchors, Button, roomOf, Widget, type WidgetOptions, zLevel } from '../ui'
import type { PointLike } from '../utility/GeomPoint'
import { getHandleTouchRadius } from '../utility/Utility'
import { type Box, boxAround, buttonPlaces, isInside, overlaps } from './actionButtonPlace'

const SHOW_DELAY_MS = 100

/** What the button leaves free. A length without its first figure would be another one. */
const KEPT_FREE = [
  `#${id.autoDrawContainer}`,
  `#${anchors.messageToaster} > *`,
  `#${id.selMarksGroup} text`,
  ...[agentName.axial, agentName.measuringTape].map(
    (name) => `#${id.host} [${kvrAttr.agent}="${name}"] text`,
  ),
].join()

export interface ActionButtonOptions extends WidgetOptions {
  /** Opens the properties of the selection. */
  onClick(): void
}

/** The button beside the selection that opens its properties. */
export class ActionButton extends Widget {
  private timer: ReturnType<typeof setTimeout> | undefined
  private half = { width: 0, height: 0 }

  constructor({ onClick, ...options }: ActionButtonOptions) {
    super({ id: id.shapeActionButton, ...options })
    const { tooltip } = nls.nlsActionButton
    this.addClass('kvr-ui-tips')
    this.domNode.style.zIndex = String(zLevel('actionButton'))
    this.visible = false
    const button = new Button({
      className: 'kvrActionBtn',
      iconClass: 'kavriPropButtonIcon',
      label: tooltip,
      showLabel: false,
      tooltip,
      onClick,
    })
    this.own(button).placeAt(this)
    // A press here never reaches the drawing, and nothing can be dropped here.
    this.listen(this.domNode, 'pointerdown mousedown dragover drop', (event) => {
      event.stopPropagation()
      event.preventDefault()
    })
    // What presses the button isn't typed into the shape.
    this.listen(this.domNode, 'keypress', (event) => event.stopPropagation())
  }

  show(): void {
    clearTimeout(this.timer)
    this.timer = setTimeout(() => this.place(), SHOW_DELAY_MS)
  }

  hide(): void {
    clearTimeout(this.timer)
    this.visible = false
  }

  override destroy(): void {
    clearTimeout(this.timer)
    super.destroy()
  }

  /** Client point for the middle of the button beside one shape. */
  getShapeButtonPosition(drawing: Box, shape: SVGElement): PointLike | undefined {
    const agent = agentOf(shape)
    const sides = agent.hasProperties() && agent.isVisible() ? agent.getActionButtonDefs() : undefined
    if (!sides) return undefined
    const reach = getHandleTouchRadius()
    const handles = agent.getDragHandleDefs().flatMap(({ ptUser }) => (ptUser ? this.toClient(ptUser) : []))
    const places = buttonPlaces(sides, agent.getRotation(), this.getDistance())
    return this.chooseFree(
      places,
      drawing,
      handles.map((handle) => boxAround(handle, 1.5 * reach)),
    )
  }

  /** Inches. */
  private getDistance(): number {
    const pixels = 2 * getHandleTouchRadius() + 1.75 * Math.max(this.half.width, this.half.height)
    return pixels * kavri.diagramManager.getUserUnitsPerPixel()
  }

  private chooseFree(places: readonly PointLike[], drawing: Box, handles: readonly Box[]): PointLike {
    const others = Array.from(document.querySelectorAll(KEPT_FREE), (other) => other.getBoundingClientRect())
    const taken = [...handles, ...others]
    const free = places
      .map((place) => this.toClient(place))
      .find((place) => this.fits(place, drawing) && !taken.some((box) => overlaps(this.boxAt(place), box)))
    return free ?? middleOf(drawing)
  }

  private place(): void {
    this.visible = true
    this.measure()
    const position = this.findPosition()
    this.visible = position !== undefined
    if (!position) return
    const { origin } = roomOf(this.domNode)
    this.domNode.style.left = `${position.x - this.half.width - origin.x}px`
    this.domNode.style.top = `${position.y - this.half.height - origin.y}px`
  }

  private measure(): void {
    if (this.half.width) return
    const { offsetWidth, offsetHeight } = this.domNode
    this.half = { width: Math.ceil(offsetWidth / 2), height: Math.ceil(offsetHeight / 2) }
  }

  private findPosition(): PointLike | undefined {
    const { diagramManager } = kavri
    const drawing = diagramManager.svgroot.getBoundingClientRect()
    const shapes = diagramManager.getSelectedShapes()
    if (shapes.length === 1) return this.getShapeButtonPosition(drawing, shapes[0]!)
    if (!shapes.length || !shapes.every((shape) => agentOf(shape).hasProperties())) return undefined
    const center = diagramManager.getSelectedShapesBbox().Center()
    const beside = buttonPlaces({ mt: center, mr: center, mb: center, ml: center }, 0, this.getDistance())
    return this.chooseFree([center, ...beside], drawing, [])
  }

  private toClient(point: PointLike): PointLike {
    const { diagramManager } = kavri
    const { x, y } = diagramManager.userPtToDevicePt(point)
    return { x: x + diagramManager.domPosition.x, y: y + diagramManager.domPosition.y }
  }

  private boxAt(place: PointLike): Box {
    return boxAround(place, this.half.width, this.half.height)
  }

  private fits(place: PointLike, drawing: Box): boolean {
    return isInside(this.boxAt(place), drawing)
  }
}

const middleOf = ({ left, top, right, bottom }: Box): PointLike => ({
  x: (left + right) / 2,
  y: (top + bottom) / 2,
})

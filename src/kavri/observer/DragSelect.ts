import { kavri } from '../kavri'
import { cursor, Topic } from '../tenum'
import { publish } from '../topic'
import type { GeomPoint } from '../utility/GeomPoint'
import { GeomRect } from '../utility/GeomRect'
import { createSvgElement } from '../utility/UtilitySvg'
import { _DragBase } from './_DragBase'
import { setCursor, type UserEvent } from './_ObserverBase'
import { EdgeScroller } from './EdgeScroller'

const CORNER_PIXELS = 5

const ZOOM = 'zoomToSelectRectangle'

interface Band {
  element: SVGRectElement
  start: GeomPoint
  rect: GeomRect
}

/** Draws a rectangle that selects what lies in it, or fills the view with it. */
export class DragSelect extends _DragBase {
  protected readonly scroller = new EdgeScroller(true, 50)
  shapeKey: string | null = null
  private band: Band | null = null

  constructor(private readonly ending: typeof Topic.terminateDraw | typeof Topic.panTerminated) {
    super()
  }

  startup(shapeKey: string): void {
    this.shapeKey = shapeKey
    setCursor(shapeKey === ZOOM ? `${cursor.selectZoom} 5 5, crosshair` : 'crosshair')
  }

  override onMouseDown({ kavriUserPt }: UserEvent): void {
    if (this.band) return
    const { diagramManager } = kavri
    const element = createSvgElement('rect')
    const radius = String(CORNER_PIXELS * diagramManager.getUserUnitsPerPixel())
    element.setAttribute('rx', radius)
    element.setAttribute('ry', radius)
    diagramManager.shapeSelectionMarksAdd(element)
    this.band = { element, start: kavriUserPt.clone(), rect: new GeomRect() }
  }

  override onMouseMove(event: UserEvent): void {
    if (!this.band) return
    this.scroller.follow(event)
    this.spanTo(event.kavriUserPt)
  }

  private spanTo(point: GeomPoint): void {
    const { element, start, rect } = this.band!
    rect.setEqual(new GeomRect(start, point))
    const { left: x, bottom: y } = rect
    const box = { x, y, width: rect.Width(), height: rect.Height() }
    for (const [name, value] of Object.entries(box)) element.setAttribute(name, String(value))
  }

  override onMouseUp({ kavriUserPt }: UserEvent): void {
    this.scroller.stop()
    if (!this.band) return
    this.spanTo(kavriUserPt)
    this.apply()
    publish(this.ending)
  }

  private apply(): void {
    const { band } = this
    this.band = null
    if (!band) return
    band.element.remove()
    if (this.shapeKey !== ZOOM) kavri.diagramManager.shapeSelectAllInRect(band.rect)
    else if (!band.rect.IsRectEmpty()) publish(Topic.zoomToFit, band.rect)
  }

  /** A band that is being drawn counts also when another tool takes over. */
  override deactivate(): void {
    super.deactivate()
    setCursor()
    this.apply()
    publish(Topic.drawEnd, `draw_${this.shapeKey}`)
    this.shapeKey = null
  }
}

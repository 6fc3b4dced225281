import { kavri } from '../kavri'
import { agentOf } from '../shape/agents'
import type { ShapeAgent } from '../shape/types'
import { id, kvrAttr, svgAttr } from '../tenum'
import { PictureLayer } from '../ui'
import type { GeomSize } from '../utility/GeomSize'
import { createSvgElement } from '../utility/UtilitySvg'

/**
 * A picture of some shapes that moves above the drawing. The shapes themselves are hidden and stay where
 * they are, so that nothing else has to be drawn anew.
 */
export class LiftedPicture {
  private readonly picture = createSvgElement('svg')
  private readonly layer: PictureLayer
  private readonly liftedFrom = kavri.diagramManager.viewportCTM

  /** They hide the shapes without changing them: an output taken meanwhile shows all. */
  private readonly hidings: Animation[]

  constructor(shapes: readonly SVGElement[]) {
    const host = createSvgElement('g')
    host.setAttribute(svgAttr.transform, this.liftedFrom.toString())
    host.append(...shapes.map(pictureOf))
    this.hidings = shapes.map(hide)
    showAboveDrawing(this.picture, host)
    this.layer = new PictureLayer(this.picture)
  }

  /** Inches, from where the shapes are. */
  moveBy({ cx, cy }: GeomSize): void {
    this.layer.move(kavri.diagramManager.viewportCTM.translate(cx, cy).multiply(this.liftedFrom.inverse()))
  }

  remove(): void {
    this.picture.remove()
    for (const hiding of this.hidings) hiding.cancel()
  }
}

/**
 * A copy of a shape that is changed in its place, above the drawing, with marks and handles of its own: any
 * change inside the drawing would have all of it drawn anew.
 */
export class StandIn {
  readonly agent: ShapeAgent
  private readonly picture = createSvgElement('svg')
  private readonly host = createSvgElement('g')
  private readonly marks: Element
  private readonly handles = createSvgElement('g')
  private readonly hidings: Animation[]

  constructor(shape: SVGElement) {
    const [marks, handles] = [id.selMarksGroup, id.handlesGroup].map(
      (group) => kavri.diagramManager.findById(group)!,
    )
    this.marks = pictureOf(marks)
    this.host.append(pictureOf(shape), this.marks)
    // It names its handles by its id, and finds that by its layer's.
    const copy = this.host.querySelector(`[${kvrAttr.agent}="${shape.getAttribute(kvrAttr.agent)}"]`)!
    copy.id = shape.id
    copy.parentElement!.id = shape.parentElement!.id
    this.hidings = [shape, marks, handles].map(hide)
    showAboveDrawing(this.picture, this.host, this.handles)
    this.agent = agentOf(copy)
  }

  refresh(): void {
    const { diagramManager } = kavri
    const definitions = this.agent.getDragHandleDefs()
    diagramManager.discardOverlappingHandles(definitions)
    this.host.setAttribute(svgAttr.transform, diagramManager.viewportCTM.toString())
    this.marks.replaceChildren(this.agent.getSelectionMarksShape(true) ?? '')
    this.handles.replaceChildren(...definitions.flatMap((definition) => definition.dragHandleCreate() ?? []))
  }

  remove(): void {
    this.picture.remove()
    for (const hiding of this.hidings) hiding.cancel()
  }
}

const hide = (element: Element) => element.animate({ visibility: 'hidden' }, { fill: 'forwards' })

function showAboveDrawing(picture: SVGSVGElement, ...content: Element[]): void {
  picture.append(...content)
  picture.style.cssText +=
    'position:absolute;left:0;top:0;width:100%;height:100%;overflow:visible;pointer-events:none;transform-origin:0 0;will-change:transform'
  kavri.diagramManager.svgroot.after(picture)
}

/** A copy inside copies of what the shape lies in, for it inherits colours and fonts from there. */
function pictureOf(shape: SVGElement): Element {
  let picture = shape.cloneNode(true) as Element
  for (let at = shape.parentElement; at && at.id !== id.host; at = at.parentElement) {
    const group = at.cloneNode(false) as Element
    group.append(picture)
    picture = group
  }
  for (const element of [picture, ...picture.querySelectorAll('[id]')]) element.removeAttribute('id')
  return picture
}

import { kavri } from '../kavri'
import { id, svgAttr } from '../tenum'
import type { GeomSize } from '../utility/GeomSize'
import { createSvgElement } from '../utility/UtilitySvg'
import { PictureLayer } from './PictureLayer'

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
    this.hidings = shapes.map((shape) => shape.animate({ visibility: 'hidden' }, { fill: 'forwards' }))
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
 * Shows a shape that is being changed, with its marks and handles, above the drawing. In the drawing they
 * are not displayed meanwhile, so that their changes draw nothing else anew.
 */
export class ChangingPicture {
  private readonly picture = createSvgElement('svg')
  private readonly hidings: Animation[]
  private readonly marks = kavri.diagramManager.findById(id.selMarksGroup)!
  private readonly handles = kavri.diagramManager.findById(id.handlesGroup)!

  constructor(private readonly shape: SVGElement) {
    const hidden = { display: ['none', 'none'] }
    this.hidings = [shape, this.marks, this.handles].map((part) => part.animate(hidden, { fill: 'both' }))
    this.picture.style.willChange = 'transform'
    showAboveDrawing(this.picture)
  }

  refresh(): void {
    const host = createSvgElement('g')
    host.setAttribute(svgAttr.transform, kavri.diagramManager.viewportCTM.toString())
    host.append(pictureOf(this.shape), pictureOf(this.marks))
    this.picture.replaceChildren(host, withoutIds(this.handles.cloneNode(true) as Element))
  }

  remove(): void {
    this.picture.remove()
    for (const hiding of this.hidings) hiding.cancel()
  }
}

function showAboveDrawing(picture: SVGSVGElement, ...content: Element[]): void {
  picture.append(...content)
  picture.style.cssText +=
    'position:absolute;left:0;top:0;width:100%;height:100%;overflow:visible;pointer-events:none;transform-origin:0 0'
  kavri.diagramManager.svgroot.after(picture)
}

/** A copy inside copies of what the shape lies in, for it inherits colours and fonts from there. */
function pictureOf(shape: SVGElement): Node {
  let picture = shape.cloneNode(true) as Element
  for (let at = shape.parentElement; at && at.id !== id.host; at = at.parentElement) {
    const group = at.cloneNode(false) as Element
    group.append(picture)
    picture = group
  }
  return withoutIds(picture)
}

function withoutIds(picture: Element): Element {
  for (const element of [picture, ...picture.querySelectorAll('[id]')]) element.removeAttribute('id')
  return picture
}

import { kavri } from '../../kavri'
import { id, svgAttr } from '../../tenum'
import { PictureLayer } from '../../ui'
import { Matrix } from '../../utility/Matrix'
import { coverWithFilter } from './inactiveFilter'

const PAUSE = 150

/**
 * The style sheet makes the drawing in such an element a picture of its own. It also clips it: without
 * that, the browser takes half a second to sort the shapes of a large drawing into its layers.
 */
const KEPT = 'kvr-kept-picture'
export const MOVING = 'kvr-moving-picture'
/** Pixels by which the picture reaches beyond each edge of the view, as the style sheet has it. */
const MARGIN = 320

/**
 * Moves and scales the picture of the drawing while the view changes, for to draw thousands of shapes
 * anew takes longer than a frame. The drawing itself follows when the view rests.
 */
export class MovingPicture {
  private timer?: ReturnType<typeof setTimeout>
  private view = Matrix.identity
  private layer?: PictureLayer

  constructor(private readonly onRest: () => void) {}

  /**
   * To make the picture is to draw everything anew. So a large drawing gets it whenever that is done
   * anyway, and a gesture finds it ready.
   */
  keepReady(isWanted: boolean): void {
    container()?.classList.toggle(KEPT, isWanted)
    coverWithFilter(drawnView(), isWanted ? MARGIN : 0)
  }

  /** Shows the drawing through the matrix, from inches to device pixels. */
  show(view: Matrix): void {
    this.view = view
    let moved = view.multiply(drawnView().inverse())
    if (!container()?.classList.contains(KEPT) || !covers(moved)) {
      draw(view)
      this.keepReady(true)
      moved = Matrix.identity
    }
    container()?.classList.add(MOVING)
    this.layer ??= new PictureLayer(kavri.diagramManager.svgroot)
    this.layer.move(moved)
    kavri.diagramManager.pictureCTM = moved
    clearTimeout(this.timer)
    this.timer = setTimeout(() => this.rest(), PAUSE)
  }

  /** Ends the movement at once, when there is one. */
  rest(): void {
    if (!this.layer) return
    clearTimeout(this.timer)
    container()?.classList.remove(MOVING)
    this.layer.remove()
    this.layer = undefined
    kavri.diagramManager.pictureCTM = Matrix.identity
    draw(this.view)
    this.onRest()
  }
}

const container = () => kavri.diagramManager.svgroot.parentElement

const host = () => kavri.diagramManager.findById(id.host)

const drawnView = () => Matrix.parse(host()?.getAttribute(svgAttr.transform))

export function draw(view: Matrix): void {
  const place = kavri.diagramManager.findActiveView() ? onWholePixels(view) : view
  host()?.setAttribute(svgAttr.transform, place.toString())
}

/** What an active view masks, the browser draws apart, and softly where that lies between the screen's pixels. */
function onWholePixels({ a, b, c, d, e, f }: Matrix): Matrix {
  const whole = (distance: number) => Math.round(distance * devicePixelRatio) / devicePixelRatio
  return new Matrix(a, b, c, d, whole(e), whole(f))
}

/** Whether the moved picture still fills the view. */
function covers(moved: Matrix): boolean {
  const { w, h } = kavri.diagramManager.domPosition
  const topLeft = moved.apply({ x: -MARGIN, y: -MARGIN })
  const bottomRight = moved.apply({ x: w + MARGIN, y: h + MARGIN })
  return topLeft.x <= 0 && topLeft.y <= 0 && bottomRight.x >= w && bottomRight.y >= h
}

import { kavri } from '../../kavri'
import { id, svgAttr } from '../../tenum'
import { PictureLayer } from '../../ui'
import { Matrix } from '../../utility/Matrix'
import { coverWithFilter } from './inactiveFilter'

const PAUSE = 150

/** The picture reaches this part of the view's size beyond each edge. */
const MARGIN = 0.5

/**
 * Moves and scales the picture of the drawing while the view changes, for to draw thousands of shapes
 * anew takes longer than a frame. The drawing itself follows when the view rests.
 */
export class MovingPicture {
  private timer?: ReturnType<typeof setTimeout>
  private view = Matrix.identity
  private layer?: PictureLayer

  constructor(private readonly onRest: () => void) {}

  /** Shows the drawing through the matrix, from inches to device pixels. */
  show(view: Matrix): void {
    if (this.timer === undefined) this.lift()
    this.view = view
    const moved = view.multiply(drawnView().inverse())
    if (covers(moved)) this.move(moved)
    else {
      draw(view)
      coverWithFilter(view, MARGIN)
      this.move(Matrix.identity)
    }
    clearTimeout(this.timer)
    this.timer = setTimeout(() => this.rest(), PAUSE)
  }

  /** Makes the drawing a picture of its own, with some of what lies around the view. */
  private lift(): void {
    const { svgroot, domPosition } = kavri.diagramManager
    const { w, h } = domPosition
    const size = 1 + 2 * MARGIN
    svgroot.setAttribute(svgAttr.viewBox, `${-MARGIN * w} ${-MARGIN * h} ${size * w} ${size * h}`)
    Object.assign(svgroot.style, {
      left: `${-100 * MARGIN}%`,
      top: `${-100 * MARGIN}%`,
      width: `${100 * size}%`,
      height: `${100 * size}%`,
      transformOrigin: `${(100 * MARGIN) / size}% ${(100 * MARGIN) / size}%`,
    })
    coverWithFilter(drawnView(), MARGIN)
    this.layer = new PictureLayer(svgroot)
  }

  private move(moved: Matrix): void {
    this.layer?.move(moved)
    kavri.diagramManager.pictureCTM = moved
  }

  /** Ends the movement at once, when there is one. */
  rest(): void {
    if (this.timer === undefined) return
    clearTimeout(this.timer)
    this.timer = undefined
    const { svgroot } = kavri.diagramManager
    this.layer?.remove()
    Object.assign(svgroot.style, { left: '0', top: '0', width: '', height: '', transformOrigin: '' })
    svgroot.removeAttribute(svgAttr.viewBox)
    kavri.diagramManager.pictureCTM = Matrix.identity
    draw(this.view)
    this.onRest()
  }
}

const host = () => kavri.diagramManager.findById(id.host)

const drawnView = () => Matrix.parse(host()?.getAttribute(svgAttr.transform))

export function draw(view: Matrix): void {
  host()?.setAttribute(svgAttr.transform, view.toString())
}

/** Whether the moved picture still fills the view. */
function covers(moved: Matrix): boolean {
  const { w, h } = kavri.diagramManager.domPosition
  const topLeft = moved.apply({ x: -MARGIN * w, y: -MARGIN * h })
  const bottomRight = moved.apply({ x: (1 + MARGIN) * w, y: (1 + MARGIN) * h })
  return topLeft.x <= 0 && topLeft.y <= 0 && bottomRight.x >= w && bottomRight.y >= h
}

import { GridLayer } from '../diagram/grid'
import { kavri } from '../kavri'
import { agentOf } from '../shape/agents'
import { layerName, Topic } from '../tenum'
import { publish } from '../topic'
import type { UserEvent } from './_ObserverBase'

const EDGE_PIXELS = 5
const STEP_PIXELS = 5

/** Device pixels by which the drawing moves. */
type Step = readonly [x: number, y: number]

/** While something is dragged near an edge of the drawing, brings more of the diagram into view. */
export class EdgeScroller {
  private timer?: ReturnType<typeof setInterval>
  private moveEvent?: UserEvent
  private step?: Step

  /** The selection is shown anew at each step, or only when the drag ends. */
  constructor(
    private readonly refreshSelectionMarks: boolean,
    private readonly intervalDelay = 10,
  ) {}

  /** Starts, goes on or stops as the pointer's place asks. */
  follow(event: UserEvent): void {
    this.moveEvent = event
    this.step = stepAt(event.clientX, event.clientY)
    if (!this.step) this.stop()
    else this.timer ??= setInterval(() => this.scroll(this.step!), this.intervalDelay)
  }

  /** Whether it was scrolling. */
  stop(): boolean {
    const wasScrolling = this.timer !== undefined
    clearInterval(this.timer)
    this.timer = undefined
    return wasScrolling
  }

  /** A pointer that rests moves over the diagram all the same, and what it drags must follow. */
  private scroll([dx, dy]: Step): void {
    publish(this.refreshSelectionMarks ? Topic.pan : Topic.panNoRefresh, dx, dy)
    const { clientX, clientY, ctrlKey, shiftKey } = this.moveEvent!
    const place = { clientX, clientY, ctrlKey, shiftKey, bubbles: true, cancelable: true, buttons: 1 }
    kavri.diagramManager.svgroot.dispatchEvent(new PointerEvent('pointermove', place))
  }
}

/** Nothing away from the edges. */
function stepAt(x: number, y: number): Step | undefined {
  const { x: left, y: top, w, h } = kavri.diagramManager.domPosition
  const ruler = rulerPixels()
  if (x < left + ruler + EDGE_PIXELS) return [STEP_PIXELS, 0]
  if (x > left + w - EDGE_PIXELS) return [-STEP_PIXELS, 0]
  if (y < top + ruler + EDGE_PIXELS) return [0, STEP_PIXELS]
  if (y > top + h - EDGE_PIXELS) return [0, -STEP_PIXELS]
  return undefined
}

function rulerPixels(): number {
  const grid = kavri.diagramManager.getLayer(layerName.grid)
  const agent = grid && agentOf(grid, GridLayer)
  return agent?.isEnabled ? agent.getRulerWidthInDeviceUnits() - 1 : 0
}

import { kavri } from '../kavri'
import { Topic } from '../tenum'
import { publish } from '../topic'
import type { GeomPoint } from '../utility/GeomPoint'
import { _ObserverBase, type UserEvent } from './_ObserverBase'

/** Moves the view so that the grabbed point stays under the pointer. */
export class Pan extends _ObserverBase {
  /** The point of the diagram that was grabbed. */
  private ptPanStart: GeomPoint | null = null

  startPan(point: GeomPoint): void {
    this.ptPanStart = point
  }

  override onMouseMove({ kavriUserPt }: UserEvent): void {
    if (!this.ptPanStart) return
    publish(Topic.panAlign, this.ptPanStart, kavri.diagramManager.userPtToDevicePt(kavriUserPt))
  }

  override onMouseUp(event: UserEvent): void {
    if (!this.ptPanStart) return
    this.onMouseMove(event)
    publish(Topic.panTerminated)
  }

  override deactivate(): void {
    this.ptPanStart = null
  }
}

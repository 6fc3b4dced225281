import { _ObserverBase } from './_ObserverBase'
import type { EdgeScroller } from './EdgeScroller'

/** A mode that acts while the button is held. Its end is told at once, wherever the button is released. */
export abstract class _DragBase extends _ObserverBase {
  protected abstract readonly scroller: EdgeScroller

  override deactivate(): void {
    this.scroller.stop()
    super.deactivate()
  }
}

import { id } from '../tenum'
import { Toaster } from '../ui'

/** The toaster of the editor's messages, at the top of the drawing. */
export class MessageToaster extends Toaster {
  /** As far from the right as the drawing is from the left. */
  protected override corner(): { top: number; right: number } {
    const drawing = document.getElementById(id.kavriContent)?.getBoundingClientRect()
    return drawing ? { top: drawing.top, right: drawing.left } : super.corner()
  }
}

import { id, Topic } from '../tenum'
import { publish } from '../topic'
import { isRightToLeft, Toaster } from '../ui'

/** The toaster of the editor's messages, at the top of the drawing. */
export class MessageToaster extends Toaster {
  /** The button beside the selection makes room. */
  override show(): void {
    super.show()
    publish(Topic.refreshActionButton)
  }

  /** Where lines begin: at the other side are the buttons above the drawing, and the library. */
  protected override corner(width: number): { top: number; right: number } {
    const drawing = document.getElementById(id.kavriContent)?.getBoundingClientRect()
    if (!drawing) return super.corner(width)
    const right = isRightToLeft() ? drawing.right : drawing.left + width
    return { top: drawing.top, right: document.documentElement.clientWidth - right }
  }
}

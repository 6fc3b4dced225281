import { kavri } from '../kavri'
import { nls } from '../nls'
import { Topic } from '../tenum'
import { subscribe } from '../topic'
import type { Widget } from '../ui'

const CLASS = 'kavri-label-field'

/** Nobody sees the cursor in it: for keys it is the drawing. */
export const isLabelField = (element: EventTarget | null) =>
  element instanceof Element && element.className === CLASS

/**
 * Has the focus in place of the drawing while the selected shape can be labelled: an input method writes only
 * where text can be edited. It shows what is being composed beside the shape, and hands over what comes of it.
 */
export class LabelField {
  private readonly field = document.createElement('textarea')

  constructor(
    private readonly editor: Widget,
    private readonly write: (text: string) => void,
  ) {
    const { field } = this
    field.className = CLASS
    // Without the style sheet, too, it takes no room.
    field.style.position = 'absolute'
    field.tabIndex = -1
    // The keyboard on a touch screen would come with each shape that is touched.
    field.inputMode = 'none'
    field.spellcheck = false
    field.setAttribute('form', '')
    field.ariaLabel = nls.core.textPageTitle
    // The style sheet shows it while something else is in it.
    field.placeholder = ' '
    editor.domNode.prepend(field)
    editor.own(subscribe(Topic.selectionChanged, () => this.takeFocus()))
    editor.listen(editor.domNode, 'focus', () => this.takeFocus())
    editor.listen(field, 'focus', () => {
      // Shift and Tab lead past the drawing, which would give the focus back.
      editor.domNode.tabIndex = -1
      // A dialog that closes gives it back after its shape is unselected, too.
      this.takeFocus()
    })
    editor.listen(field, 'blur', () => (editor.domNode.tabIndex = 0))
    editor.listen(field, 'compositionstart', () => this.show())
    // Other keys that change a text field, as Shift+Enter and Shift+Insert, do nothing to a label.
    editor.listen<InputEvent>(field, 'beforeinput', (event) => {
      if (!event.isComposing && event.inputType !== 'insertText') event.preventDefault()
    })
    editor.listen<InputEvent>(field, 'input', ({ isComposing }) => isComposing || this.handOver())
    editor.listen(field, 'compositionend', () => this.handOver())
    // What is being composed belongs to the shape that is still selected.
    editor.listen(editor.domNode, 'pointerdown', () => field.value && field.blur(), { capture: true })
  }

  private takeFocus(): void {
    const { field, editor } = this
    const isWanted = kavri.transactor.canTypeLabel()
    const [from, to] = isWanted ? [editor.domNode, field] : [field, editor.domNode]
    if (document.activeElement === from) to.focus({ preventScroll: true })
  }

  private show(): void {
    const { field, editor } = this
    const [shape] = kavri.diagramManager.getSelectedShapes()
    if (!shape) return
    const frame = editor.domNode.getBoundingClientRect()
    const { left, top, width, height } = shape.getBoundingClientRect()
    field.style.left = `clamp(0px, ${left + width / 2 - frame.left}px, 90%)`
    field.style.top = `clamp(0px, ${top + height / 2 - frame.top}px, 90%)`
  }

  private handOver(): void {
    const { value } = this.field
    this.field.value = ''
    if (value) this.write(value)
  }
}

import { tabbable } from 'tabbable'
import { isRightToLeft } from './config'
import type { Widget } from './Widget'

/** Elements that the Tab key reaches, in its order. Boxes are asked for, so hidden ones don't count. */
export const focusOrder = (node: Element): HTMLElement[] => tabbable(node) as HTMLElement[]

export function focusFirst(node: Element): boolean {
  const first = focusOrder(node)[0]
  first?.focus({ preventScroll: true })
  return first !== undefined
}

/** 1 for the arrow key that points where the text runs, -1 for the opposite one, else 0. */
export function sidewaysStep({ key, ctrlKey, metaKey }: KeyboardEvent): number {
  if (ctrlKey || metaKey || (key !== 'ArrowLeft' && key !== 'ArrowRight')) return 0
  return (key === 'ArrowLeft') === isRightToLeft() ? 1 : -1
}

/** Keeps Tab and Shift+Tab inside an element; true when it moved the focus itself. */
export function cycleFocus(node: Element, event: KeyboardEvent): boolean {
  const order = focusOrder(node)
  const at = order.indexOf(document.activeElement as HTMLElement)
  const leaving = event.shiftKey ? at <= 0 : at === order.length - 1 || at < 0
  if (!leaving) return false
  const next = event.shiftKey ? order.at(-1) : order[0]
  next?.focus()
  event.preventDefault()
  event.stopPropagation()
  return true
}

/**
 * What is typed first takes the place of a text that the answer has selected. The first press keeps it selected,
 * also when the field had the focus already; a later one places the caret.
 */
export function selectUntilPressed(widget: Widget, root: HTMLElement): (field: HTMLInputElement) => void {
  let fresh: HTMLInputElement | undefined
  const forget = () => (fresh = undefined)
  widget.listen(root, 'input focusout', forget)
  // A press on selected text would place the caret only after all events.
  widget.listen<MouseEvent>(root, 'mousedown', ({ target, button }) => {
    if (target === fresh && !button) fresh?.setSelectionRange(0, 0)
  })
  widget.listen(root, 'mouseup', () => {
    if (fresh?.selectionStart === fresh?.selectionEnd) fresh?.select()
    forget()
  })
  return (field) => {
    fresh = field
    field.select()
  }
}

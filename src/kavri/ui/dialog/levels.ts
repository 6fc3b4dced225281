import { isTouchMode, zLevel } from '../config'
import { focusFirst } from '../focus'
import { isInOtherWindow, putInPage } from '../page'
import { isInPopup } from '../popup'
import type { Dialog } from './Dialog'

interface Level {
  dialog: Dialog
  zIndex: number
  modal: boolean
  /** What had the focus when the dialog came up. */
  focusBefore: Element | null
}

const stack: Level[] = []
const cover = typeof document === 'undefined' ? undefined : document.createElement('div')
// A press beside the dialog, as the second one of a double click, leaves the focus in its field.
cover?.addEventListener('mousedown', (event) => {
  if (!isTouchMode()) event.preventDefault()
})

/** Puts the cover under the uppermost modal dialog; without one it goes. */
function placeCover(): void {
  const top = stack.findLast(({ modal }) => modal)
  if (!cover) return
  if (!top) {
    cover.remove()
    return
  }
  const { domNode } = top.dialog
  cover.id = `${domNode.id}_underlay`
  cover.className = [...domNode.classList].map((name) => `${name}_underlay`).join(' ')
  cover.classList.add('kvr-ui-cover')
  cover.style.zIndex = String(top.zIndex - 1)
  putInPage(cover)
}

let isTakingBack = false

/** A page that keeps the focus in a place of its own, too, has the last word: else the two would never end. */
function keepFocusInside({ target }: FocusEvent): void {
  const top = stack.at(-1)
  if (!top?.modal || !(target instanceof Element) || isTakingBack) return
  if (top.dialog.domNode.contains(target) || isInPopup(target) || isInOtherWindow(target)) return
  isTakingBack = true
  top.dialog.focus()
  isTakingBack = false
}

/** Files dropped beside the editor's own targets are swallowed: the page would open them. */
function swallowDrop(event: DragEvent): void {
  event.preventDefault()
  event.stopPropagation()
}

function watchPage(watch: boolean): void {
  const change = watch ? document.addEventListener : document.removeEventListener
  change.call(document, 'focusin', keepFocusInside as EventListener)
  change.call(document, 'dragover', swallowDrop as EventListener)
  change.call(document, 'drop', swallowDrop as EventListener)
}

/** The shown dialogs of the page, one above the other. */
export const dialogLevels = {
  show(dialog: Dialog, modal: boolean): void {
    const top = stack.at(-1)
    const zIndex = top ? top.zIndex + 2 : zLevel('dialog')
    stack.push({ dialog, zIndex, modal, focusBefore: document.activeElement })
    dialog.domNode.style.zIndex = String(zIndex)
    placeCover()
    watchPage(true)
  },

  hide(dialog: Dialog): void {
    const index = stack.findIndex((level) => level.dialog === dialog)
    if (index < 0) return
    const [level] = stack.splice(index, 1)
    const next = stack.at(-1)
    if (!next) watchPage(false)
    placeCover()
    if (dialog.refocus && index === stack.length) giveFocusBack(level!.focusBefore, next?.dialog)
  },
}

function giveFocusBack(element: Element | null, dialog: Dialog | undefined): void {
  if (dialog && !dialog.domNode.contains(element)) focusFirst(dialog.domNode)
  else if (element instanceof HTMLElement || element instanceof SVGElement)
    element.focus({ preventScroll: true })
}

import { zLevel } from './config'
import { cycleFocus } from './focus'
import { putInPage } from './page'
import { keepBeside, type Place, type Point } from './placing'
import type { Handle } from './Widget'

export interface PopupOptions {
  node: HTMLElement
  /** The element or page point that the pop-up belongs to. */
  anchor: Element | Point
  place?: Place
  /** Instead of the usual level of pop-ups. */
  zIndex?: number
  /** Called once, however the pop-up was closed. */
  onClose?(): void
}

interface OpenPopup extends PopupOptions {
  placing: Handle
  focusBefore: Element | null
}

/** Open pop-ups, each one opened from the one before it. */
const stack: OpenPopup[] = []

const belongsTo = (popup: OpenPopup, target: Node) =>
  popup.node.contains(target) || (popup.anchor instanceof Element && popup.anchor.contains(target))

function closeDownTo(count: number): void {
  while (stack.length > count) {
    const { node, placing, focusBefore, onClose } = stack.pop()!
    const hadFocus = node.contains(document.activeElement)
    placing.remove()
    node.remove()
    if (hadFocus && focusBefore instanceof HTMLElement && focusBefore.isConnected)
      focusBefore.focus({ preventScroll: true })
    onClose?.()
  }
}

function onPress(event: Event): void {
  if (!(event.target instanceof Element)) return
  // Words that press the button beside them count as the button.
  const target = event.target.closest('[data-presses-next]')?.nextElementSibling ?? event.target
  const kept = stack.findLastIndex((popup) => belongsTo(popup, target))
  closeDownTo(kept + 1)
}

function onKey(event: KeyboardEvent): void {
  const top = stack.at(-1)?.node
  // A menu closes on Tab; anything else keeps the focus, which would else leave for the end of the page.
  if (event.key === 'Tab' && top && top.role !== 'menu') cycleFocus(top, event)
  if (event.key !== 'Escape' || !top) return
  event.preventDefault()
  event.stopPropagation()
  closeDownTo(stack.length - 1)
}

/** Who is typing in a pop-up may look something up in another window. */
function onWindowBlur(): void {
  if (!document.activeElement?.matches('.kvr-ui-popup .kvr-ui-text')) closeAllPopups()
}

/** Opens a pop-up above those that its anchor lies in; all others close. */
export function openPopup(options: PopupOptions): Handle {
  const { node, anchor, place, zIndex = zLevel('popup') } = options
  const parent = anchor instanceof Element ? stack.findLastIndex((popup) => popup.node.contains(anchor)) : -1
  closeDownTo(parent + 1)
  const focusBefore = document.activeElement
  node.classList.add('kvr-ui-popup')
  node.style.zIndex = String(zIndex + stack.length)
  putInPage(node)
  const popup: OpenPopup = { ...options, focusBefore, placing: keepBeside(node, anchor, place) }
  stack.push(popup)
  document.addEventListener('pointerdown', onPress, true)
  document.addEventListener('keydown', onKey, true)
  window.addEventListener('blur', onWindowBlur)
  return {
    remove() {
      const index = stack.indexOf(popup)
      if (index >= 0) closeDownTo(index)
    },
  }
}

export function closeAllPopups(): void {
  closeDownTo(0)
}

export const isInPopup = (node: Element | null | undefined): boolean => !!node?.closest('.kvr-ui-popup')

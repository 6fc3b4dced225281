import { render, type TemplateResult } from 'lit-html'
import { anchors } from './anchors'
import { zLevel } from './config'
import { putInPage } from './page'
import { keepBeside, type Place } from './placing'
import type { Handle } from './Widget'

const DELAY_MS = 500
const OURS = `.${anchors.editor}, .${anchors.dialog}, .kvr-ui-popup, .kvr-ui-tips`
const KEPT_TITLE = 'data-kvr-title'

let bubble: HTMLElement | undefined
let placing: Handle | undefined
let owner: Element | undefined
let timer: ReturnType<typeof setTimeout> | undefined
let watching = false

export interface TipLook {
  place?: Place
  isError?: boolean
}

/** Shows a message beside an element until `hideTip` is called for the same element. */
export function showTip(anchor: Element, content: string | TemplateResult, look: TipLook = {}): void {
  const { place = 'below', isError = false } = look
  clearTimeout(timer)
  bubble ??= document.createElement('div')
  bubble.className = isError ? 'kvr-ui-tooltip kvr-ui-tooltip-error' : 'kvr-ui-tooltip'
  bubble.setAttribute('role', isError ? 'alert' : 'tooltip')
  bubble.style.zIndex = String(zLevel('tooltip'))
  render(content, bubble)
  putInPage(bubble)
  placing?.remove()
  placing = keepBeside(bubble, anchor, place, 6)
  owner = anchor
}

export function hideTip(anchor: Element | undefined = owner): void {
  clearTimeout(timer)
  if (!anchor || anchor !== owner) return
  placing?.remove()
  placing = owner = undefined
  bubble?.remove()
}

/**
 * Titles are shown by the engine itself, at once readable and at the right level. The native
 * tooltip is kept away by taking the attribute off the element while the pointer is over it.
 */
export function watchTitles(): void {
  if (watching) return
  watching = true
  let titled: Element | undefined
  const leave = () => {
    if (!titled) return
    if (!titled.hasAttribute('title')) titled.setAttribute('title', titled.getAttribute(KEPT_TITLE) ?? '')
    titled.removeAttribute(KEPT_TITLE)
    hideTip(titled)
    titled = undefined
  }
  const enter = (target: EventTarget | null) => {
    const next = target instanceof Element ? target.closest(`[title], [${KEPT_TITLE}]`) : null
    if (next === titled) return
    leave()
    const text = next?.closest(OURS) && next.getAttribute('title')
    if (!next || !text) return
    titled = next
    next.setAttribute(KEPT_TITLE, text)
    next.removeAttribute('title')
    clearTimeout(timer)
    timer = setTimeout(() => {
      // Below an entry of a menu it would cover the next one.
      const place = next.closest('[role=menu]') ? 'aside' : 'below'
      if (next.isConnected && owner === undefined)
        showTip(next, next.getAttribute('title') ?? text, { place })
    }, DELAY_MS)
  }
  document.addEventListener('pointerover', (event) => enter(event.target))
  document.documentElement.addEventListener('pointerleave', leave)
  document.addEventListener('pointerdown', leave, true)
  let tabbing = false
  document.addEventListener('focusin', ({ target }) => tabbing && enter(target))
  document.addEventListener('focusout', leave)
  const onKey = ({ key }: KeyboardEvent) => {
    tabbing = key === 'Tab'
    if (key === 'Escape') leave()
  }
  document.addEventListener('keydown', onKey, true)
  document.addEventListener('keyup', () => (tabbing = false), true)
}

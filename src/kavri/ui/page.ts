import { anchors } from './anchors'
import type { Point } from './placing'

/** What a page shows above itself: nothing beside it takes presses or the focus, or is even seen. */
const WINDOWS = 'dialog, [role=dialog], body :fullscreen'

/** Puts a window of the editor, or what floats over it, into the window of the page in which the editor stands. */
export function putInPage(node: HTMLElement): void {
  const page = document.querySelector(`.${anchors.editor}`)?.closest(WINDOWS) ?? document.body
  if (node.parentElement !== page) page.append(node)
}

/** A window of the page that has been opened over the editor. */
export function isInOtherWindow(node: Element): boolean {
  const around = node.closest(WINDOWS)
  return !!around && !around.matches(`.${anchors.dialog}`) && !around.querySelector(`.${anchors.editor}`)
}

/** The part of the browser's window in which something is seen, in client pixels. */
export interface VisibleArea {
  l: number
  t: number
  w: number
  h: number
}

/**
 * Where a node that was put into the page is seen, and what its `left` and `top` count from: not the browser's
 * window, once a window of the page around the node is placed by a transformation.
 */
export function roomOf({ parentElement: page }: HTMLElement): VisibleArea & { origin: Point } {
  if (!page || page === document.body)
    return { l: 0, t: 0, w: innerWidth, h: innerHeight, origin: { x: 0, y: 0 } }
  const probe = page.appendChild(document.createElement('div'))
  probe.style.cssText = 'position: fixed; inset: 0; visibility: hidden'
  const { x, y, right, bottom } = probe.getBoundingClientRect()
  probe.remove()
  const [l, t] = [Math.max(0, x), Math.max(0, y)]
  return { l, t, w: Math.min(innerWidth, right) - l, h: Math.min(innerHeight, bottom) - t, origin: { x, y } }
}

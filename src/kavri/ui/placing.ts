import { autoUpdate, computePosition, flip, offset, type Placement, shift, size } from '@floating-ui/dom'
import { isRightToLeft } from './config'
import type { Handle } from './Widget'

export interface Point {
  x: number
  y: number
}

/** "start" and "end" follow the direction of the text. */
export type Place = 'below' | 'above' | 'aside' | 'below-end'

const SCREEN_EDGE = 4

function placementOf(place: Place): Placement {
  if (place === 'above') return 'top'
  if (place === 'aside') return isRightToLeft() ? 'left-start' : 'right-start'
  return place === 'below' ? 'bottom-start' : 'bottom-end'
}

function pointAnchor({ x, y }: Point) {
  return { getBoundingClientRect: () => new DOMRect(x, y, 0, 0) }
}

/**
 * Keeps a floating element beside its anchor, inside the window, until the handle is removed.
 * An element too tall for the window scrolls.
 */
export function keepBeside(
  node: HTMLElement,
  anchor: Element | Point,
  place: Place = 'below',
  gap = 2,
): Handle {
  node.style.position = 'fixed'
  node.style.inset = '0 auto auto 0'
  const reference = anchor instanceof Element ? anchor : pointAnchor(anchor)
  const update = async () => {
    const { x, y } = await computePosition(reference, node, {
      strategy: 'fixed',
      placement: placementOf(place),
      middleware: [
        offset(gap),
        flip({ padding: SCREEN_EDGE }),
        shift({ padding: SCREEN_EDGE }),
        size({
          padding: SCREEN_EDGE,
          apply: ({ availableHeight }) => {
            node.style.maxHeight = `${Math.max(80, Math.floor(availableHeight))}px`
          },
        }),
      ],
    })
    node.style.transform = `translate(${Math.round(x)}px, ${Math.round(y)}px)`
  }
  return { remove: autoUpdate(reference, node, update) }
}

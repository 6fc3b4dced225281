import type { PointLike } from '../GeomPoint'
import { type PathItem, parsePath, writePath } from '../pathData'

/** The arc starts out flat: its radius is still to be set. */
export function convertLineSegToArcSeg(path: Element, index: number, { x, y }: PointLike): void {
  replaceItem(path, index, { type: 'A', r1: 0, r2: 0, angle: 0, largeArcFlag: false, sweepFlag: false, x, y })
}

export function convertArcSegToLineSeg(path: Element, index: number, { x, y }: PointLike): void {
  replaceItem(path, index, { type: 'L', x, y })
}

/** Item 0 is the path's start. */
function replaceItem(path: Element, index: number, item: PathItem): void {
  const items = parsePath(path.getAttribute('d') ?? '')
  path.setAttribute('d', writePath(items.with(index, item)))
}

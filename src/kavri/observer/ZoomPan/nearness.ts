import type { Size } from './limits'

/** How near the drawing is in drawing areas of several sizes, next to one another. */
export class Nearness {
  private readonly known = new Map<string, number>()
  private largest: Size = { width: 0, height: 0 }
  private last?: Size

  /**
   * The factor by which the drawing comes nearer when the area gets this size. An area that gets an old size back
   * shows what it showed; one of a new size shows at least what the largest one does.
   */
  changeTo(size: Size): number {
    const { last = size, largest } = this
    const { width, height } = {
      width: Math.max(largest.width, size.width),
      height: Math.max(largest.height, size.height),
    }
    const share = (one: Size) => Math.min(one.width / width, one.height / height)
    const before = this.known.get(textOf(last)) ?? 1
    const now = this.known.get(textOf(size)) ?? (before * share(size)) / share(last)
    this.known.set(textOf(last), before).set(textOf(size), now)
    this.largest = { width, height }
    this.last = size
    return now / before
  }
}

const textOf = ({ width, height }: Size) => `${width} ${height}`

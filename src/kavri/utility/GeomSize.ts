/*
 * Holds a move as two numbers and can limit it in place, either to the room left on the canvas or
 * to the direction of a line.
 */
import { kavri } from '../kavri'
import type { LineLike } from './GeomPoint'
import type { GeomRect } from './GeomRect'

/** A displacement. */
export class GeomSize {
  cx: number
  cy: number

  constructor(size?: { cx?: number; cy?: number })
  constructor(cx: number, cy: number)
  constructor(first?: number | { cx?: number; cy?: number }, cy?: number) {
    // A single number without a second one is dropped and gives 0,0.
    const size = typeof first === 'object' ? first : cy === undefined ? undefined : { cx: first, cy }
    this.cx = size?.cx || 0
    this.cy = size?.cy || 0
  }

  get declaredClass() {
    return 'kavri.GeomSize' as const
  }

  /** Shortens the move so that the rectangle stays inside the canvas. */
  constrainToCanvas(moved: GeomRect): void {
    // Expects the rectangle as it lies before the move. With the right limit at 100 and the right
    // edge at 95, a move of 10 becomes 5. An axis without movement is left alone.
    const limits = kavri.diagramManager.rCanvasLimits
    if (this.cx > 0) this.cx = Math.min(this.cx, limits.right - moved.right)
    else if (this.cx < 0) this.cx = Math.max(this.cx, limits.left - moved.left)
    if (this.cy > 0) this.cy = Math.min(this.cy, limits.top - moved.top)
    else if (this.cy < 0) this.cy = Math.max(this.cy, limits.bottom - moved.bottom)
  }

  /** Keeps only the part of the move that runs along the line. */
  constrainOntoLine(line?: LineLike | null): void {
    if (!line) return
    const dx = line.ptStop.x - line.ptStart.x
    const dy = line.ptStop.y - line.ptStart.y
    const square = dx * dx + dy * dy
    // Projects the move onto the line: 3,4 along a line from 0,0 to 10,0 gives 30 / 100 = 0.3,
    // hence 3,0. A line without length stops the move, while a missing one leaves it unchanged.
    const along = square === 0 ? 0 : (this.cx * dx + this.cy * dy) / square
    this.cx = along * dx
    this.cy = along * dy
  }

  clone(): GeomSize {
    return new GeomSize(this.cx, this.cy)
  }

  isEqual(other: GeomSize): boolean {
    return this.cx === other.cx && this.cy === other.cy
  }

  isNotEqual(other: GeomSize): boolean {
    return !this.isEqual(other)
  }

  setEqual(other: GeomSize): void {
    this.cx = other.cx
    this.cy = other.cy
  }

  toString(): string {
    return `${this.cx.toFixed(2)},${this.cy.toFixed(2)}`
  }
}

declare module '../kavri' {
  interface Kavri {
    GeomSize: typeof GeomSize
  }
}
kavri.GeomSize = GeomSize

/*
 * Provides a minimal shape whose bounding box comes straight from two attributes, so that tests
 * can place and move it with simple numbers.
 */
import { registerShape } from '../shape/agents'
import { _ShapeBase } from '../shape/ShapeBase'
import type { BoxLike } from '../utility/GeomRect'
import { createSvgElement } from '../utility/UtilitySvg'

/** For tests: a square of 10 inches whose place is its `x` and `y`. */
class StandIn extends _ShapeBase {
  override getUntransformedBoundingBox(): BoxLike {
    // Attributes are text, hence Number; a missing one counts as 0.
    const [x, y] = ['x', 'y'].map((name) => Number(this.node.getAttribute(name)))
    return { x, y, width: 10, height: 10 }
  }

  override offset(dx: number, dy: number): void {
    const { x, y } = this.getUntransformedBoundingBox()
    this.node.setAttribute('x', String(x + dx))
    this.node.setAttribute('y', String(y + dy))
  }
}

// Uses the same name that standIn passes to createSvgElement.
registerShape('standIn', StandIn)

export function standIn(x = 0, y = 0): SVGElement {
  const shape = createSvgElement('g', null, 'standIn')
  shape.setAttribute('x', String(x))
  shape.setAttribute('y', String(y))
  return shape
}

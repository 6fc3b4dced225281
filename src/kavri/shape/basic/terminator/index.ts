/*
 * Recolours, moves and measures an arrowhead group through its attributes and child elements,
 * without building its parts anew.
 */
import { agentName, Color } from '../../../tenum'
import type { BoxLike } from '../../../utility/GeomRect'
import { agentOf, registerShape } from '../../agents'
import { writeAttributes } from '../../elements'
import { boxAround, polygonBox } from '../../partBoxes'
import { _ShapeBase } from '../../ShapeBase'

/** An arrowhead at the end of a line. */
export class Terminator extends _ShapeBase {
  override setPrimaryColor(color: string | undefined): void {
    writeAttributes(this.node, { fill: color ?? Color.black, stroke: color ?? Color.black })
  }
  override offset(dx: number, dy: number): void {
    // The new transform is a translation alone, added to the one already there. createTerminator
    // turns the points of the outline themselves, so the group needs no rotation.
    const { e, f } = this.getTransformMatrix()
    writeAttributes(this.node, { transform: `translate(${e + dx},${f + dy})` })
  }
  override getUntransformedBoundingBox(): BoxLike | undefined {
    // The outline comes first; crossLine stays undefined for a style without one.
    const [outline, crossLine] = Array.from(this.node.children).filter(
      (part) => part.localName !== 'metadata',
    )
    return boxAround([polygonBox(outline), crossLine && agentOf(crossLine).getBoundingBox()])
  }
}

registerShape(agentName.terminator, Terminator)

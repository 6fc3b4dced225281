import { nls } from '../nls'
import { agentOf, hasAgent } from '../shape/agents'
import { shapeArrangeActivity, Topic } from '../tenum'
import { publish } from '../topic'
import { _LayerBase } from './_LayerBase'

/** A layer that keeps its shapes in ascending order group, each new one above its equals. */
export abstract class StackingLayer extends _LayerBase {
  shapeAddOrdered(shape: SVGElement): void {
    agentOf(shape).onShapeWillArrange(this.node, shapeArrangeActivity.addShape)
    const above = this.getIdShapeInsertBefore(agentOf(shape).getOrderGroup())
    this.node.append(shape)
    if (above) this.shapeRestorePosition(shape, above)
  }

  /** Id of the lowest shape that lies above the whole order group; none when the group is on top. */
  getIdShapeInsertBefore(orderGroup: number): string | undefined {
    return this.lowestAbove((group) => group <= orderGroup)?.id
  }

  /** The shape directly above the topmost one whose group passes; the lowest of all when none does. */
  private lowestAbove(passes: (orderGroup: number) => boolean): SVGElement | undefined {
    let above: SVGElement | undefined
    for (let shape = this.node.lastElementChild; shape; shape = shape.previousElementSibling) {
      if (!hasAgent(shape)) continue
      if (passes(agentOf(shape).getOrderGroup())) break
      above = shape
    }
    return above
  }

  shapeBringToFront(shape: SVGElement): void {
    agentOf(shape).onShapeWillArrange(this.node, shapeArrangeActivity.bringToFront)
    this.reportFailure(() => this.node.append(shape))
  }

  /** Below everything, whatever the order groups say. */
  shapeSendToBack(shape: SVGElement): void {
    const lowest = this.getFirstShapeInLayer()
    if (lowest && lowest !== shape) this.reportFailure(() => lowest.before(shape))
  }

  /** To the bottom of the shape's order group. */
  shapeSendToBackOrdered(shape: SVGElement): void {
    agentOf(shape).onShapeWillArrange(this.node, shapeArrangeActivity.sendToBack)
    const group = agentOf(shape).getOrderGroup()
    const above = group !== 0 && this.lowestAbove((other) => other < group)
    if (above) this.shapeRestorePosition(shape, above.id)
    else this.shapeSendToBack(shape)
  }

  /** Puts the shape directly below the one with that id; without an id, to the front. */
  shapeRestorePosition(shape: SVGElement, idAbove: string | null | undefined): void {
    if (!idAbove) {
      this.shapeBringToFront(shape)
      return
    }
    const above = this.node.children.namedItem(idAbove)
    if (above && above !== shape) above.before(shape)
  }

  getFirstShapeInLayer(): SVGElement | undefined {
    let first = this.node.firstElementChild
    while (first && !hasAgent(first)) first = first.nextElementSibling
    return first ?? undefined
  }

  private reportFailure(move: () => void): void {
    try {
      move()
    } catch (error) {
      publish(Topic.exceptionOccurred, error, 1340, nls.errorMessages.shapeArrangeException1340)
    }
  }
}

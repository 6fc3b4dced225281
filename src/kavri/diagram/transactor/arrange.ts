import type { _CommandBase } from '../../command/_CommandBase'
import { ShapeArrange } from '../../command/ShapeArrange'
import { kavri } from '../../kavri'
import { agentOf, hasAgent } from '../../shape/agents'
import { pictureIn } from '../../shape/basic/image/role'
import { finder } from '../../shape/roles'
import type { ShapeAgent } from '../../shape/types'
import { shapeOrder, Topic, TransactionType } from '../../tenum'
import { publish } from '../../topic'
import type { GeomPoint } from '../../utility/GeomPoint'
import { GeomRect } from '../../utility/GeomRect'
import { asDrawingLayer } from '../layers'
import type { Transactor } from '.'

/** Shapes that order their selected part instead of themselves. */
interface SelfArranging {
  selectedComponentBringToFront(commands: _CommandBase[]): void
  selectedComponentSendToBack(commands: _CommandBase[]): void
}

const asSelfArranging = finder<SelfArranging>('selectedComponentBringToFront')

/** Deletes shapes and changes which lies above which. */
export const arrange = {
  shapesDelete(shapes: readonly (SVGElement | null)[]): void {
    publish(Topic.terminateDraw)
    const agents = shapes.flatMap((shape) => (shape ? agentOf(shape) : []))
    this.run(TransactionType.shapeDelete, () => deleteShapes(agents.filter((agent) => agent.canDelete())))
  },
  selectedShapesDelete(): void {
    this.shapesDelete(kavri.diagramManager.getSelectedShapes())
  },

  selectedShapesBringToFront(): void {
    arrangeSelected(this, 'selectedComponentBringToFront', 'shapeBringToFront')
  },
  /** The lowest goes last, so that the shapes keep their order. */
  selectedShapesSendToBack(): void {
    arrangeSelected(this, 'selectedComponentSendToBack', 'shapeSendToBack')
  },
} satisfies ThisType<Transactor>

function arrangeSelected(
  transactor: Transactor,
  ofComponent: keyof SelfArranging,
  ofShape: 'shapeBringToFront' | 'shapeSendToBack',
): void {
  const manager = kavri.diagramManager
  const agents = manager.getSelectedAgents().filter((agent) => agent.canArrange())
  if (ofShape === 'shapeSendToBack') agents.reverse()
  transactor.run(TransactionType.shapeArrange, () => {
    const commands: _CommandBase[] = []
    for (const agent of agents) {
      const selfArranging = agent.canArrangeSelf() && asSelfArranging(agent.node)
      if (selfArranging) {
        selfArranging[ofComponent](commands)
      } else {
        commands.push(new ShapeArrange({ idShape: agent.getId() }))
        manager[ofShape](agent.node)
      }
    }
    return commands
  })
}

/**
 * Streets and buildings lie below pictures. One that is drawn on a photo is traced from it: then the photo
 * becomes ground, on top of what is ground already.
 */
export function uncover(shape: SVGElement, ...points: readonly GeomPoint[]): ShapeArrange[] {
  const photos: ShapeAgent[] = []
  for (let above = shape.nextElementSibling; above; above = above.nextElementSibling) {
    const agent = hasAgent(above) && agentOf(above)
    const picture = agent && pictureIn(agent)
    if (!picture || !agent.isVisibleInActiveView()) continue
    if (points.some((point) => covers(picture, point))) photos.push(agent)
  }
  const lowest = asDrawingLayer(shape.parentElement)?.getIdShapeInsertBefore(shapeOrder.bottomMost)
  return photos.map((photo) => {
    const command = new ShapeArrange({ idShape: photo.getId() })
    photo.setOrderGroup(shapeOrder.bottomMost)
    kavri.diagramManager.shapeRestorePosition(photo.node, lowest)
    return command
  })
}

function covers(picture: ShapeAgent, point: GeomPoint): boolean {
  const box = new GeomRect(picture.getUntransformedBoundingBox())
  return box.IsPtInside(picture.getMatrixToLayer().inverse().apply(point))
}

/** Deletes the shapes and what can't stay without them; answers the commands that bring all back. */
export function deleteShapes(agents: readonly ShapeAgent[]): _CommandBase[] {
  const commands: (_CommandBase & { execute?(): void })[] = []
  for (const agent of agents) agent.deletionCommandsPrepare(commands)
  kavri.diagramManager.tellingSelectionOnce(() => {
    for (const command of commands) command.execute?.()
  })
  return commands
}

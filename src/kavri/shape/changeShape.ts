import { kavri } from '../kavri'
import type { ShapeAgent, ShapeCommand } from './types'

/**
 * Changes the shape by a command, which is answered. A change that the shape refuses, by answering false
 * or by leaving the canvas, is taken back and gives none. Undo replaces shapes: `edit` gets the one that
 * there is when it runs, again for a redo.
 */
export function changeShape<Agent extends ShapeAgent>(
  shape: Agent,
  edit: (shape: Agent) => unknown,
): ShapeCommand[] {
  const command = new kavri.command.ShapeChange({
    idShape: shape.getId(),
    action(this: ShapeAgent) {
      return edit(this as Agent)
    },
  })
  if (command.execute()) return [command]
  command.undo()
  return []
}

import { kavri } from './engine'
import type { ShapeAgent, ShapeCommand } from './types'

/**
 * A command that changes the shape, not executed yet. Undo replaces shapes: `edit` gets the one that there
 * is when it runs, again for a redo. By answering false it refuses.
 */
export function changeCommand<Agent extends ShapeAgent>(shape: Agent, edit: (shape: Agent) => unknown) {
  return new kavri.command.ShapeChange({
    idShape: shape.getId(),
    action(this: ShapeAgent) {
      return edit(this as Agent)
    },
  })
}

/** Changes the shape by a command. One that the shape refuses, or that would take it off the canvas, is taken back and gives none. */
export function changeShape<Agent extends ShapeAgent>(
  shape: Agent,
  edit: (shape: Agent) => unknown,
): ShapeCommand[] {
  const command = changeCommand(shape, edit)
  if (command.execute()) return [command]
  command.undo()
  return []
}

import { kavri } from '../../../kavri'
import type { ShapeAgent, ShapeCommand } from '../../types'

/** A command that changes the shape, not executed yet. A redo runs the edit on the agent that there is then. */
export function changeCommand<Agent extends ShapeAgent>(shape: Agent, edit: (shape: Agent) => unknown) {
  return new kavri.command.ShapeChange({
    idShape: shape.getId(),
    action(this: ShapeAgent) {
      return edit(this as Agent)
    },
  })
}

/** Changes the shape by a command. A change that fails, or answers false, is taken back and gives none. */
export function change<Agent extends ShapeAgent>(
  shape: Agent,
  edit: (shape: Agent) => unknown,
): ShapeCommand[] {
  const command = changeCommand(shape, edit)
  if (command.execute()) return [command]
  command.undo()
  return []
}

/*
 * Puts a shape into the drawing that the test has opened, and drags its handles there. The agent
 * itself is asked for the id of a handle, so no fixed shape id is needed. The drawing must be open
 * before show() is called.
 */
import { kavri } from '../kavri'
import { GeomPoint } from '../utility/GeomPoint'
import { agentOf } from './agents'
import type { DragHandleDef } from './DragHandleDef'
import type { DragOptions, DrawEvent, ShapeAgent } from './types'

/** For tests: puts the shape into the open drawing. */
export function show<Agent extends ShapeAgent>(shape: SVGElement): Agent {
  kavri.diagramManager.shapeAddOrdered(shape)
  return agentOf<Agent>(shape)
}

export function at(x: number, y: number, event: Partial<PointerEvent> = {}): DrawEvent {
  return { buttons: 0, button: 0, ...event, kavriUserPt: new GeomPoint(x, y) }
}

export function handleOf(agent: ShapeAgent, suffix: string): DragHandleDef {
  const handle = agent.getDragHandleDefs().find(({ idHandle }) => idHandle === agent._getHandleId(suffix))
  if (!handle) throw new Error(`No handle ${suffix}`)
  return handle
}

/** One drag of a handle, told to the shape in two steps. */
export function drag(
  agent: ShapeAgent,
  suffix: string,
  dx: number,
  dy: number,
  options: DragOptions = {},
): void {
  const handle = handleOf(agent, suffix)
  // Read once, before the first step changes the shape, because both steps count from it.
  const start = agent.getPosition()
  // The detour shows whether the outcome depends on the last offset alone.
  agent.dragHandle(start, handle, dx * 3 + 77, dy - 55, options)
  agent.dragHandle(start, handle, dx, dy, options)
}

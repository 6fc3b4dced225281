/*
 * Lets a test show a single shape and drag its handles without opening a drawing. show() replaces
 * the whole page and puts a minimal diagram manager into the shared kavri object, where it stays
 * for later code. It also gives the shape the fixed id from which handleOf() builds handle ids, so
 * show() has to come before any drag.
 */
import { kavri } from '../kavri'
import { GeomPoint, type PointLike } from '../utility/GeomPoint'
import { GeomRect } from '../utility/GeomRect'
import { agentOf } from './agents'
import type { DragHandleDef } from './DragHandleDef'
import type { DragOptions, DrawEvent, ShapeAgent } from './types'

/** For tests: a layer in the page, seen at one pixel for each inch, and the shape in it. */
export function show<Agent extends ShapeAgent>(shape: SVGElement): Agent {
  document.body.innerHTML =
    '<svg id="kvr-svgroot" xmlns="http://www.w3.org/2000/svg"><g id="kvr-layer-base"></g></svg>'
  const edge = 190080
  Object.assign(kavri, {
    Measurement: { getMinimumStandardUnits: () => 1 },
    diagramManager: {
      rCanvasLimits: new GeomRect({ x: -edge, y: -edge }, { x: edge, y: edge }),
      userPtToDevicePt: (point: PointLike) => new GeomPoint(point.x, point.y),
      getUserUnitsPerPixel: () => 1,
      // Does nothing, so no dragged point is pulled to a measurement point nearby.
      snapToNearbyMeasurementPoint() {},
    } satisfies Partial<typeof kavri.diagramManager>,
  })
  shape.id = 'kvr-s-1'
  document.querySelector('#kvr-layer-base')!.append(shape)
  return agentOf<Agent>(shape)
}

export function at(x: number, y: number, event: Partial<PointerEvent> = {}): DrawEvent {
  // The point comes last, so nothing in the event can replace it.
  return { buttons: 0, button: 0, ...event, kavriUserPt: new GeomPoint(x, y) }
}

export function handleOf(agent: ShapeAgent, suffix: string): DragHandleDef {
  const handle = agent.getDragHandleDefs().find(({ idHandle }) => idHandle === `kvr-s-1-h${suffix}`)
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
  const start = agent.getPosition()
  // A detour comes first: for dx 1 and dy 2 it goes to (80,-53), then to (1,2). Both steps count
  // from the same start, so a shape that added them up would end elsewhere.
  agent.dragHandle(start, handle, dx * 3 + 77, dy - 55, options)
  agent.dragHandle(start, handle, dx, dy, options)
}

import { agentOf, type ShapeAgent, shapesIn } from './agents'

const ready = new WeakSet<Element>()

/** Finds the shapes whose copies can be stored as they are, which spares making agents for the copies. */
export function markReadyShapes(live: Element, copy: Element): void {
  const copies = shapesIn(copy)
  shapesIn(live).forEach((shape, index) => {
    if (isReady(agentOf(shape))) ready.add(copies[index])
  })
}

export function isReadyCopy(shape: Element): boolean {
  return ready.has(shape)
}

/** The answer counts only when it knows of the `beforeStore` that the class has. */
function isReady(agent: ShapeAgent): boolean {
  for (let at = Object.getPrototypeOf(agent); at; at = Object.getPrototypeOf(at)) {
    if (Object.hasOwn(at, 'isReadyToStore')) return agent.isReadyToStore!()
    if (Object.hasOwn(at, 'beforeStore')) return false
  }
  return false
}

import type { GeomAlignRect } from '../utility/GeomAlignRect'
import { agentOf, hasAgent } from './agents'
import type { ShapeAgent } from './types'

/** Gives the place of a text of that size; `length` is that of its longest line, 0 when unknown. */
export type TextPlacementFunction = (
  size: number,
  length: number,
  rotationRule?: string,
) => GeomAlignRect | undefined

const operations = new Map<string, string>()

/** A text of that role is placed by that operation of the shape that it belongs to. */
export function registerShapeTextRole(role: string, operationName: string): void {
  operations.set(role, operationName)
}

/** The operation that places the text, of the shape that it is in; nothing outside a shape. */
export function getTextPlacementRectFunction(text: ShapeAgent): TextPlacementFunction | undefined {
  const parent = text.node.parentElement
  if (!hasAgent(parent) || parent.localName !== 'g') return undefined
  const role = text.getRole()
  const name = operations.get(role ?? '')
  if (!name) throw new Error(`Text role is not registered: ${role}`)
  const agent = agentOf(parent)
  const operation: unknown = Reflect.get(agent, name)
  if (typeof operation !== 'function') {
    throw new Error(`Get placement rectangle function not found for role ${role}: ${name}`)
  }
  return operation.bind(agent)
}

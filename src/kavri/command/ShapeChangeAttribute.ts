import type { _CommandBase } from './_CommandBase'
import { operationOf, ShapeChange } from './ShapeChange'

/** Sets an attribute: "MapOpacity" is set by the agent's `setMapOpacity`. */
export interface AttributeChange {
  attributeName: string
  value: unknown
  isMergeable?: boolean
  emptyCheck?: boolean
}

export class ShapeChangeAttribute extends ShapeChange {
  attributeName: string
  value: unknown
  isMergeable: boolean

  constructor({
    idShape,
    attributeName,
    value,
    isMergeable = true,
    emptyCheck = true,
  }: AttributeChange & { idShape: string }) {
    const action = function (this: Parameters<typeof operationOf>[0], newValue: unknown) {
      return operationOf(this, 'set' + attributeName)?.call(this, newValue as never)
    }
    super({ idShape, action, args: [value] })
    this.attributeName = attributeName
    this.value = value
    this.isMergeable = isMergeable
    this.emptyCheck = emptyCheck
  }

  override canMerge(other: _CommandBase): boolean {
    return (
      other instanceof ShapeChangeAttribute &&
      other.constructor === this.constructor &&
      other.attributeName === this.attributeName &&
      this.isMergeable &&
      other.isMergeable &&
      this.canMergeShape(other) &&
      this.canMergeTime(other)
    )
  }
}

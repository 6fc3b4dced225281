import { type AttributeName, attributeSetter, type ShapeAttributes } from '../shape/attributes'
import type { ShapeAgent } from '../shape/types'
import type { _CommandBase } from './_CommandBase'
import { ShapeChange } from './ShapeChange'

export interface AttributeChange<Name extends AttributeName = AttributeName> {
  attributeName: Name
  value: ShapeAttributes[Name] | null | undefined
  isMergeable?: boolean
  emptyCheck?: boolean
}

export class ShapeChangeAttribute<Name extends AttributeName = AttributeName> extends ShapeChange {
  attributeName: Name
  value: unknown
  isMergeable: boolean

  constructor({
    idShape,
    attributeName,
    value,
    isMergeable = true,
    emptyCheck = true,
  }: AttributeChange<Name> & { idShape: string }) {
    const action = function (this: ShapeAgent, newValue: unknown) {
      return attributeSetter(this, attributeName)?.call(this, newValue)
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

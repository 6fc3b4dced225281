import { type AttributeName, attributeSetter, type ShapeAttributes } from '../shape/attributes'
import type { ShapeAgent } from '../shape/types'
import type { _CommandBase } from './_CommandBase'
import { type ShapeAction, ShapeChange } from './ShapeChange'

export interface AttributeChange<Name extends AttributeName = AttributeName> {
  attributeName: Name
  value: ShapeAttributes[Name] | null | undefined
  isMergeable?: boolean
  emptyCheck?: boolean
}

/** Does nothing to a shape that lacks the attribute. */
export const setAttribute = (name: AttributeName): ShapeAction =>
  function (this: ShapeAgent, value: unknown) {
    return attributeSetter(this, name)?.call(this, value)
  }

export class ShapeChangeAttribute<Name extends AttributeName = AttributeName> extends ShapeChange {
  attributeName: Name
  value: unknown

  constructor({
    idShape,
    attributeName,
    value,
    isMergeable = true,
    emptyCheck = true,
  }: AttributeChange<Name> & { idShape: string }) {
    super({ idShape, action: setAttribute(attributeName), args: [value] })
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
      other.isMergeable &&
      this.isMergeable &&
      this.canMergeShape(other)
    )
  }
}

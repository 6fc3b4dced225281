import type { _CommandBase } from './_CommandBase'
import { ShapeChange } from './ShapeChange'

export interface DimensionChange {
  dimensionName: string
  value: unknown
  isMergeable?: boolean
}

export class ShapeChangeDimension extends ShapeChange {
  dimensionName: string
  value: unknown

  constructor({ idShape, dimensionName, value, isMergeable = true }: DimensionChange & { idShape: string }) {
    super({ idShape, action: 'setDimension', args: [dimensionName, value] })
    this.dimensionName = dimensionName
    this.value = value
    this.isMergeable = isMergeable
  }

  override canMerge(other: _CommandBase): boolean {
    return (
      other instanceof ShapeChangeDimension &&
      other.dimensionName === this.dimensionName &&
      this.canMergeShape(other)
    )
  }
}

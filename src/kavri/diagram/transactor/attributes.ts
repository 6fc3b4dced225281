import type { AttributeChange } from '../../command/ShapeChangeAttribute'
import type { DimensionChange } from '../../command/ShapeChangeDimension'
import type { PointLike } from '../../utility/GeomPoint'
import { notBuilt } from '../notBuilt'
import { TransactorGeometric } from './geometric'

export interface GeoLocation {
  latitude: number
  longitude: number
  description?: string
}

/** A row of decoded vehicle data. */
export interface DecodedVariable {
  Variable: string
  Value: string
}

export interface AlignGridRequest {
  attributeName: string
  value: unknown
  previouslySelectedId?: string
}

/** Changes properties, text and the map, not which shapes there are. */
export abstract class TransactorAttributes extends TransactorGeometric {
  /** All shapes take the change, or none does. */
  changeAttributeShapes(_shapes: readonly (SVGElement | null)[], _change: AttributeChange): void {
    notBuilt('changeAttributeShapes')
  }
  changeAttributeSelectedShapes(_change: AttributeChange): void {
    notBuilt('changeAttributeSelectedShapes')
  }
  changeAttributeSelectedComponents(_change: AttributeChange): void {
    notBuilt('changeAttributeSelectedComponents')
  }
  changeDimensionSelectedShapes(_change: DimensionChange): void {
    notBuilt('changeDimensionSelectedShapes')
  }
  alignGridToShape(_request: AlignGridRequest): void {
    notBuilt('alignGridToShape')
  }
  setPrimaryView(_key: unknown): void {
    notBuilt('setPrimaryView')
  }
  selectedShapeMergeSymbolData(_rows: readonly DecodedVariable[]): void {
    notBuilt('selectedShapeMergeSymbolData')
  }
  selectedShapesUpdateText(_text: string): void {
    notBuilt('selectedShapesUpdateText')
  }
  /** True when the key was not handled. */
  selectedShapeKeyPress(_event: KeyboardEvent): boolean {
    return notBuilt('selectedShapeKeyPress')
  }
  onLabelDropOnShape(_shape: SVGElement, _text: string, _point: PointLike, _data?: string): void {
    notBuilt('onLabelDropOnShape')
  }
  selectedShapeToggleResizeHandles(): void {
    notBuilt('selectedShapeToggleResizeHandles')
  }
  selectedShapeToggleStretchHandles(): void {
    notBuilt('selectedShapeToggleStretchHandles')
  }
  selectedShapeShowOutlineOnly(): void {
    notBuilt('selectedShapeShowOutlineOnly')
  }
  textMakeLarger(): void {
    notBuilt('textMakeLarger')
  }
  textMakeSmaller(): void {
    notBuilt('textMakeSmaller')
  }
  getMap(_location?: GeoLocation): void {
    notBuilt('getMap')
  }
  setMap(_service: unknown, _pin: PointLike, _location?: GeoLocation): void {
    notBuilt('setMap')
  }
  removeMap(): void {
    notBuilt('removeMap')
  }
  setLocation(_location?: GeoLocation): void {
    notBuilt('setLocation')
  }
  setMapServiceConfiguration(_service: unknown, _configuration: unknown): void {
    notBuilt('setMapServiceConfiguration')
  }
  setMapOpacity(_opacity: number): void {
    notBuilt('setMapOpacity')
  }
  alignMapToSelectedShape(): void {
    notBuilt('alignMapToSelectedShape')
  }
}

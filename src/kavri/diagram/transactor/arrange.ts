import type { LayerName, SurfaceType } from '../../tenum'
import type { PointLike } from '../../utility/GeomPoint'
import { notBuilt } from '../notBuilt'
import { TransactorAttributes } from './attributes'

export interface ClipboardContent {
  type: 'shapes' | 'image' | 'text'
  /** Shapes as clipboard text, a picture as a data address, or plain text. */
  value: string
  width?: number
  height?: number
  preserveSize?: boolean
}

/** The point to paste at, in inches, or how many times the content was pasted before. */
export type Placement = PointLike | number

/** Adds, removes, groups and orders shapes, and changes the document as a whole. */
export abstract class TransactorArrange extends TransactorAttributes {
  pasteClipboardContent(_content: ClipboardContent, _placement: Placement): void {
    notBuilt('pasteClipboardContent')
  }
  pasteShapes(_shapes: readonly SVGElement[], _placement: Placement): void {
    notBuilt('pasteShapes')
  }
  addTextBoxWithPastedText(_text: string, _placement: Placement): void {
    notBuilt('addTextBoxWithPastedText')
  }
  imageImport(_dataUrl: string, _width?: number, _height?: number, _preserveSize?: boolean): void {
    notBuilt('imageImport')
  }
  shapesDelete(_shapes: readonly (SVGElement | null)[]): void {
    notBuilt('shapesDelete')
  }
  selectedShapesDelete(): void {
    notBuilt('selectedShapesDelete')
  }
  selectedShapesGroup(): void {
    notBuilt('selectedShapesGroup')
  }
  shapeUngroup(_idShape: string): void {
    notBuilt('shapeUngroup')
  }
  selectedShapeUngroup(): void {
    notBuilt('selectedShapeUngroup')
  }
  selectedShapesBringToFront(): void {
    notBuilt('selectedShapesBringToFront')
  }
  selectedShapesSendToBack(): void {
    notBuilt('selectedShapesSendToBack')
  }
  replaceSelectedShapeWithStreet(_surface: SurfaceType): void {
    notBuilt('replaceSelectedShapeWithStreet')
  }

  selectedShapeSetProfile(_profile: string): void {
    notBuilt('selectedShapeSetProfile')
  }
  selectedStreetInnerStripeVisibilityToggle(_arg?: unknown): void {
    notBuilt('selectedStreetInnerStripeVisibilityToggle')
  }
  selectedStreetOverpassToggle(_arg?: unknown): void {
    notBuilt('selectedStreetOverpassToggle')
  }
  selectedStreetsInflate(_amount: number): void {
    notBuilt('selectedStreetsInflate')
  }
  selectedShapeSegmentDelete(_segment: unknown): void {
    notBuilt('selectedShapeSegmentDelete')
  }
  selectedShapeSegmentMerge(_segment: unknown): void {
    notBuilt('selectedShapeSegmentMerge')
  }
  selectedShapeSegmentSplit(_segment: unknown): void {
    notBuilt('selectedShapeSegmentSplit')
  }
  selectedStreetSplit(_at: unknown): void {
    notBuilt('selectedStreetSplit')
  }
  selectedShapeSmoothPath(): void {
    notBuilt('selectedShapeSmoothPath')
  }
  selectedShapeClosePath(): void {
    notBuilt('selectedShapeClosePath')
  }
  selectedStreetsConnect(): void {
    notBuilt('selectedStreetsConnect')
  }
  selectedShapeSelectedComponentDelete(): void {
    notBuilt('selectedShapeSelectedComponentDelete')
  }

  onLabelDropOnStreet(_street: SVGElement, _name: string, _point: PointLike): void {
    notBuilt('onLabelDropOnStreet')
  }
  onDropCommand(_target: SVGElement, _command: string, _argument: unknown, _point: PointLike): void {
    notBuilt('onDropCommand')
  }
  stripePaintPartial(
    _street: SVGElement,
    _stripeKey: unknown,
    _stripePart: string,
    _pattern: string,
    _from: PointLike,
    _to: PointLike,
  ): void {
    notBuilt('stripePaintPartial')
  }

  moveAllStructuresToStructuresLayer(_idToSelect?: string): void {
    notBuilt('moveAllStructuresToStructuresLayer')
  }
  changeLayer(_name: LayerName): void {
    notBuilt('changeLayer')
  }
  setActiveView(_key: unknown): void {
    notBuilt('setActiveView')
  }
  templateSelect(_templateText: string, _rotation: number): void {
    notBuilt('templateSelect')
  }
  eraseAndStartOver(): void {
    notBuilt('eraseAndStartOver')
  }
}

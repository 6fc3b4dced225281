import type { ChangeAspectType, FlipType } from '../../tenum'
import { notBuilt } from '../notBuilt'
import { TransactorRecording } from './recording'

export type AlignKind = 'top' | 'bottom' | 'left' | 'right' | 'middle' | 'center'

/** Moves, aligns, flips, rotates and rescales the selected shapes. */
export abstract class TransactorGeometric extends TransactorRecording {
  selectedShapesAlign(_kind: AlignKind): void {
    notBuilt('selectedShapesAlign')
  }
  /** Inches. */
  selectedShapesOffset(_dx: number, _dy: number): void {
    notBuilt('selectedShapesOffset')
  }
  selectedShapesFlip(_kind: FlipType): void {
    notBuilt('selectedShapesFlip')
  }
  selectedShapesFlipVertical(): void {
    notBuilt('selectedShapesFlipVertical')
  }
  selectedShapesFlipHorizontal(): void {
    notBuilt('selectedShapesFlipHorizontal')
  }
  /** Degrees, counter-clockwise. */
  selectedShapesRotate(_angle: number): void {
    notBuilt('selectedShapesRotate')
  }
  selectedShapesRotateAbsolute(_target: number): void {
    notBuilt('selectedShapesRotateAbsolute')
  }
  /** Records nothing: answers the copies from before, by shape id. */
  prepareAllShapesRotate(_angle: number): ReadonlyMap<string, SVGElement> | undefined {
    return notBuilt('prepareAllShapesRotate')
  }
  selectedShapesResetScale(): void {
    notBuilt('selectedShapesResetScale')
  }
  selectedShapeAlignToMap(): void {
    notBuilt('selectedShapeAlignToMap')
  }
  selectedShapesRing(_kind: ChangeAspectType): void {
    notBuilt('selectedShapesRing')
  }
  selectedShapesNextAspect(): void {
    notBuilt('selectedShapesNextAspect')
  }
  selectedShapesPreviousAspect(): void {
    notBuilt('selectedShapesPreviousAspect')
  }
  /** Takes the fetched symbol drawings by shape id. */
  ringNextAllReady(_drawings: ReadonlyMap<string, string>): void {
    notBuilt('ringNextAllReady')
  }
}

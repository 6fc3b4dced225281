import type { GeomPoint } from '../utility/GeomPoint'
import { Editing } from './base/editing'
import { buildContextMenu, profileMenu } from './base/menu'
import type { MenuItem } from './types'

/**
 * The base class of every shape agent: the whole contract, with the answers of a plain shape. The
 * document, the commands, the interaction modes and other shapes call any of it on any shape.
 * Operations marked optional are there only in classes that have them.
 */
export abstract class _ShapeBase extends Editing {
  /** Brings derived parts up to date in the copy of the drawing that is stored, printed or exported. */
  beforeStore?(...output: StoreArguments): void
  /**
   * Whether `beforeStore` has nothing to do on a copy of the shape: most are then never asked. A class
   * that extends the one must extend the other.
   */
  isReadyToStore?(): boolean
  /** Before a store or snapshot, on the live shape. */
  notifyStoring?(): void
  /** After a zoom and for an output: sizes in points become inches, and back. */
  onResolutionChange?(toUserUnits: PointsToUnits, toPoints: (userUnits: number) => number): void
  onUOMChange?(): void
  refreshTextPlacement?(role?: string): void
  activateCropMode?(): void
  activateScaleMode?(): void

  // Of shapes with a life cycle.
  initComplete?(): boolean
  onChangeUndo?(): boolean
  onChangeRedo?(): boolean
  onShapeAdd?(): boolean
  onShapeDelete?(): boolean
  onShapeMove?(): boolean

  buildContextMenu(pt: GeomPoint): MenuItem[] {
    return buildContextMenu(this, pt)
  }
  addProfileMenus(items: MenuItem[]): void {
    items.push(...profileMenu(this))
  }
  getCustomMenuItems(_pt: GeomPoint): MenuItem[] {
    return []
  }

  /** What the shape adds to the list of what the diagram holds. */
  getManifestData(): object | undefined {
    return undefined
  }
}

/** Size in points, at least that many pixels, as inches. */
export type PointsToUnits = (points: number, minimumPixels?: number) => number

export interface StoreOptions {
  viewKey?: number
  pxPerPt?: number
}

/** What a shape is told about the output that its copy is made for. */
export type StoreArguments = [
  reserved?: unknown,
  topmost?: SVGElement[],
  options?: StoreOptions,
  userUnitsPerPixel?: number,
]

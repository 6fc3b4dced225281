/*
 * Narrows the type under which shapes reach the engine: Diagram lists the members of the diagram's
 * manager that they may use, and the exported kavri is the same object seen through that type.
 * Nothing is wrapped or copied at run time, so its state is shared with whoever else holds the
 * engine. A further member has to be declared in Diagram before a shape can call it.
 */
import { kavri as engine, type Kavri } from '../kavri'
import type { Renaming, SymbolRings } from '../symbols/aspects'
import type { LayerName, SurfaceType } from '../tenum'
import type { GeomPoint, PointLike } from '../utility/GeomPoint'
import type { GeomRect } from '../utility/GeomRect'
import type { Matrix } from '../utility/Matrix'
import type { WallQuestion } from './structure/building/drawing'
import type { ClientArea, PlacementPoints, ShapeAgent } from './types'

/** All that shapes know of the diagram which they are in. */
export interface Diagram {
  readonly host: {
    /** Asks for the length of each wall of a measured structure. */
    wallLengthDialog: { show(question: WallQuestion): void; hide(): void; isOpen(): boolean }
  }

  // Shapes and layers
  findById(elementId: string | null | undefined): SVGElement | null
  forEachShape(callback: (shape: SVGElement) => void): void
  getNextShapeId(): string
  findNextStreetKey(): number
  findStructureShapes(): SVGElement[]
  getShapeIdNextShape(shape: SVGElement): string | null
  shapeAddOrdered(shape: SVGElement, dx?: number, dy?: number): void
  shapeAddToLayerOrdered(shape: SVGElement, layer: SVGElement, dx?: number, dy?: number): void
  shapeDelete(shape: SVGElement): void
  /**
   * Null is a regular answer here and for the active layer, so check it before appending.
   */
  getLayer(name: string): SVGGElement | null
  getActiveLayer(): SVGGElement | null
  getActiveLayerName(): LayerName | null
  getLayerAgents(names?: readonly string[]): readonly { readonly node: SVGElement }[]

  // Views
  findActiveView(): SVGElement | null
  findViewShapes(): SVGElement[]
  /**
   * Takes a key of any type, so a stored value can be passed without converting it first.
   */
  findViewShapeByKey(key: unknown): SVGElement | null
  getViewsLayer(): {
    enableViewActions(): void
    getNextViewKey(): number
    onViewStateChange(): void
    setFilterMask(): void
    removeFilterMask(): void
  }

  // The selection
  readonly idsSelectedShapes: readonly string[]
  isShapeSelected(shapeId: string): boolean
  /**
   * Selecting goes by id, whereas marks and handles are mostly refreshed by element. The list of
   * selected ids is readonly, so shapes change it through these methods.
   */
  shapeSelectById(shapeId: string): void
  shapeUnselectById(shapeId: string): void
  shapesSelect(shapeIds: readonly string[]): void
  shapesUnselectAll(): void
  forceSelectionChange(): void
  publishSelectionChanged(): void
  enableShapeActions(): void
  refreshSelectedShapes(isChanging?: boolean): void
  shapeSelectionMarksAdd(marks: SVGElement): void
  shapeSelectionMarksDelete(shape: SVGElement): void
  shapeDragHandlesRefresh(shape: SVGElement): void
  shapeDragHandlesDelete(shapeId: string): void
  getSelectionLineWidth(): number
  getStripeSelectionWidth(): number

  // Where things are, and how large
  readonly rCanvasLimits: GeomRect
  readonly viewportCTM: Matrix
  /**
   * Turns a size on the screen into one in the drawing: at 0.5 units per pixel, 10 pixels are 5
   * units.
   */
  getUserUnitsPerPixel(): number
  userPtToDevicePt(point: PointLike): GeomPoint
  clientPtToUserPt(point: PointLike): GeomPoint
  getVisibleCanvasRect(): GeomRect
  getConstrainedVisibleCanvasRect(): GeomRect
  isPtInCanvasLimits(point: PointLike): boolean
  isRectInCanvasLimits(rect: GeomRect): boolean
  /**
   * Returns nothing, so the result can reach the caller only in the point passed in. The same goes
   * for the two snapping methods below; pass a copy where the old place is still needed.
   */
  constrainPtToCanvasLimits(point: PointLike): void
  snapToNearbyMeasurementPoint(point: GeomPoint, excluded?: PointLike): void
  snapToNearbyStreetEndPoint(point: GeomPoint, surface: SurfaceType): void
  /**
   * The points may be undefined, but once given they must have a center. The answer can be
   * undefined too.
   */
  getPropertyDialogPosition(
    area: ClientArea,
    width: number,
    height: number,
    points: (Partial<PlacementPoints> & Pick<PlacementPoints, 'center'>) | undefined,
  ): GeomPoint | undefined

  // Texts and symbols
  getDefaultTextSize(): number | undefined
  ensureDefaultTextHeight(): void
  restoreTextSize(size: string | null): void
  updateAutoNumberedShapeText(agent: ShapeAgent): void
  readonly symbolRings: SymbolRings
  readonly symbolRenameMap: readonly Renaming[]
}

/** The engine as shapes reach it: of the diagram's manager they see no more than this. */
export const kavri = engine as Omit<Kavri, 'diagramManager'> & { readonly diagramManager: Diagram }

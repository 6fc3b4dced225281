import { kavri } from '../kavri'
import type { LayerName } from '../tenum'
import type { GeomPoint, PointLike } from '../utility/GeomPoint'
import type { GeomRect } from '../utility/GeomRect'
import type { Matrix } from '../utility/Matrix'
import type { PlacementPoints, ShapeAgent, ShapeCommand } from './types'

/** What shapes ask of the document that they are in. */
interface Services {
  diagramManager: {
    svgroot: SVGSVGElement
    viewport: SVGElement
    rCanvasLimits: GeomRect
    documentVersion: number
    /** From diagram inches to device pixels. */
    viewportCTM: Matrix
    userPtToDevicePt(pt: PointLike): GeomPoint
    devicePtToUserPt(pt: PointLike): GeomPoint
    getUserUnitsPerPixel(): number
    getVisibleCanvasRect(): GeomRect
    getPropertyDialogPosition(
      area: GeomRect,
      width: number,
      height: number,
      anchors: PlacementPoints | undefined,
    ): GeomPoint | undefined
    ensureDefaultTextHeight(): void
    getNextShapeId(): string
    getLayer(name: string): SVGElement | null | undefined
    getActiveLayerName(): LayerName | undefined
    getShapeIdNextShape(shape: SVGElement): string | undefined
    findActiveView(): SVGElement | undefined
    isShapeSelected(id: string): boolean
    shapeSelectById(id: string): void
    shapeUnselectById(id: string): void
    shapeSelectionMarksAdd(marks: SVGElement): void
    shapeSelectionMarksDelete(shape: SVGElement): void
    shapeDragHandlesRefresh(shape: SVGElement): void
    shapeDragHandlesDelete(id: string): void
    updateAutoNumberedShapeText(agent: ShapeAgent): void
  }
  UserSettings: { items: { laneWidth: unknown }; getSettingInStdU(item: unknown): number | undefined }
  Measurement: { getMinimumStandardUnits(): number }
  transactor: {
    transactionUndo(quiet?: boolean): void
    transactionDeleteMostRecent(): void
    setForceMerge(on: boolean): void
  }
  command: {
    ShapeDelete: new (fields: {
      svgShape: SVGElement
      idShape: string
      idNextShape: string | undefined
      bSelected: boolean
      layerName: string
    }) => ShapeCommand
    ShapeChange: new (fields: { idShape: string; action: string; args?: unknown[] }) => ShapeCommand
    ShapeChangeAttribute: new (fields: {
      idShape: string
      attributeName: string
      value: unknown
    }) => ShapeCommand
  }
}

export const services = kavri as unknown as Services

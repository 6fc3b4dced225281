import type { _CommandBase } from '../../command/_CommandBase'
import type { AttachmentType, SurfaceType } from '../../tenum'
import type { GeomPoint, PointLike } from '../../utility/GeomPoint'
import type { GeomRect } from '../../utility/GeomRect'
import type { ShapeAgent } from '../agents'
import { notBuilt } from '../notBuilt'
import { DiagramArranging } from './arranging'

/** What a store hands over besides the text. */
export interface StoreInfo {
  viewBox: { top: number; left: number; width: number; height: number }
  location?: { latitude: number; longitude: number }
  fieldMeasurements?: object
  vehicleData: object[]
}

/** Output options after `parseOutputOptions`. */
export interface ParsedOutputOptions {
  doStreetRecompute: boolean
  image: boolean
  ignoreMapError: boolean
  includeFieldMeasurements: boolean
  includeAttachments: boolean
  excludeExternalLinks: boolean
  includeViews: boolean
  suppressMap: boolean
  zoomTo?: { top: number; left: number; width: number; height: number }
  uom?: string
  viewKey?: unknown
  watermarkText?: string
  resolutionPixels: number
  resolutionUnit: string
  /** Output pixels per inch of the output. */
  resolution: number
  pxPerPt: number
  width?: number
  height?: number
  margin?: number
  includePrefix?: boolean
  format?: string
  imageQuality?: number
  trim?: boolean
  captureDelay?: number
}

export interface AttachmentRequest {
  id: string
  /** Client pixels. */
  dropPt?: PointLike
}

export abstract class DiagramRest extends DiagramArranging {
  isHidden = false
  diagramBBox?: GeomRect

  getDefaultTextSize(): number | undefined {
    return notBuilt('getDefaultTextSize')
  }
  setDefaultTextSize(_size: number): void {
    notBuilt('setDefaultTextSize')
  }
  /** Before text is made: chooses a size that suits the diagram unless there is one. */
  ensureDefaultTextHeight(): void {
    notBuilt('ensureDefaultTextHeight')
  }
  resizeAllText(_larger: boolean): void {
    notBuilt('resizeAllText')
  }

  hide(): void {
    notBuilt('hide')
  }
  show(): void {
    notBuilt('show')
  }
  storeDiagramBBox(): void {
    notBuilt('storeDiagramBBox')
  }
  clearDiagramBBox(): void {
    notBuilt('clearDiagramBBox')
  }
  panToSelected(): void {
    notBuilt('panToSelected')
  }

  /** Moves the point onto a measured point within reach and marks it as snapped. */
  snapToNearbyMeasurementPoint(_pt: GeomPoint, _excludedPt?: PointLike): void {
    notBuilt('snapToNearbyMeasurementPoint')
  }
  snapToNearbyStreetEndPoint(_pt: GeomPoint, _surface: SurfaceType): void {
    notBuilt('snapToNearbyStreetEndPoint')
  }
  touchBegin(): void {
    notBuilt('touchBegin')
  }
  touchEnd(): void {
    notBuilt('touchEnd')
  }

  getDiagramVersion(_text: string): number | undefined {
    return notBuilt('getDiagramVersion')
  }
  /** The error that refuses the version; nothing when it can be loaded. */
  checkDiagramVersion(_version: number | undefined): Error | undefined {
    return notBuilt('checkDiagramVersion')
  }
  /** False when the text was refused; the diagram is then as it was. */
  diagramLoad(_text: string, _upgrade?: boolean, _keepUndo?: boolean, _moveStructures?: boolean): boolean {
    return notBuilt('diagramLoad')
  }
  diagramStore(
    _options: ParsedOutputOptions,
    _onSuccess: (text: string, info: StoreInfo) => void,
    _onError: (error: unknown) => void,
  ): void {
    notBuilt('diagramStore')
  }
  eraseDiagram(_keepUndo?: boolean): void {
    notBuilt('eraseDiagram')
  }
  getManifest(): string {
    return notBuilt('getManifest')
  }
  getFieldMeasurementData(): object {
    return notBuilt('getFieldMeasurementData')
  }

  parseOutputOptions(_options: object): ParsedOutputOptions | Error {
    return notBuilt('parseOutputOptions')
  }
  getDiagramOutputBBox(_options: object): GeomRect | undefined {
    return notBuilt('getDiagramOutputBBox')
  }
  getDiagramBBox(_parsed?: ParsedOutputOptions): GeomRect {
    return notBuilt('getDiagramBBox')
  }
  calculateDisplayResolution(_rect: GeomRect, _parsed: ParsedOutputOptions): number {
    return notBuilt('calculateDisplayResolution')
  }
  getAttachmentPositionsInExpImage(_parsed: ParsedOutputOptions): object[] {
    return notBuilt('getAttachmentPositionsInExpImage')
  }

  addAttachmentShape(_type: AttachmentType, _request: AttachmentRequest): void {
    notBuilt('addAttachmentShape')
  }
  updateAttachments(): void {
    notBuilt('updateAttachments')
  }
  updateEvidenceAssociations(): void {
    notBuilt('updateEvidenceAssociations')
  }
  getAssociatedEvidenceForShapes(): object[] {
    return notBuilt('getAssociatedEvidenceForShapes')
  }
  getVehicleData(): object[] {
    return notBuilt('getVehicleData')
  }
  updateAutoNumberedShapeText(_agent: ShapeAgent): void {
    notBuilt('updateAutoNumberedShapeText')
  }
  moveAllStructuresToStructuresLayer(_commands?: _CommandBase[]): void {
    notBuilt('moveAllStructuresToStructuresLayer')
  }
}

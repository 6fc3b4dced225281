import { agentImplements, hasAgent, agentOf as shapeAgentOf } from '../shape/agents'
import type { ShapeAgent as AnyShape } from '../shape/types'
import { kvrAttr, type SurfaceType } from '../tenum'
import type { GeomPoint } from '../utility/GeomPoint'
import type { GeomRect } from '../utility/GeomRect'
import type { _LayerBase } from './_LayerBase'
import type { GridLayer } from './grid'
import type { MapLayer } from './MapLayer'
import type { FieldMeasurements, MeasurementLayer } from './MeasurementLayer'
import type { DataRow } from './manager/caseData'
import type { ParsedOutputOptions } from './outputOptions'
import type { ViewsLayer } from './ViewsLayer'

/** Operations that only some kinds of shapes have. */
interface Special {
  // Layers
  connect(): void
  disconnect(): void
  // Texts
  adjustTextSize(factor: number): void
  getTextContent(): string
  setTextContent(text: string, isNumber?: boolean): void
  updateText(text: string): unknown
  applyVisibilityForView(key: number): void
  // Views
  getKey(): number
  isActive(): boolean
  setActive(isActive: boolean): void
  getViewState(): ViewState
  publishStateChange(channel: string): void
  computeDefaultFontSize(): number
  // Streets and what belongs to them
  axis: SVGElement
  getSurfaceType(): SurfaceType
  isPointInShape(point: GeomPoint): boolean
  isConnectedToStreet(streetKey: number): boolean
  // Structures
  getShapesFromLayer(layer: SVGElement): SVGElement[]
  getDimensionLines(bounds: GeomRect, unitsPerPixel: number, options: ParsedOutputOptions): void
  // Field measurements
  getMeasurements(): { referencePts: unknown[] }
  getMeasurementPoints(points: GeomPoint[]): void
  getOutputMetadata(record: FieldMeasurements): void
  setAlignToGrid(isAligned: boolean): void
  updateDropTarget(): void
  showMeasurementPtShading(first: unknown, second: unknown): void
  hideDirectionShadeShape(): void
  // Symbols, attachments and evidence
  getData(): DataRow[]
  getAttachmentId(): string | undefined
  setAttachmentId(id: string): void
  getWidth(): number
  getHeight(): number
  setWidth(width: number): void
  setHeight(height: number): void
  refreshEvidence(): boolean
  getEvidenceItemAssocArray(): object[]
  hideEvidenceText(): void
  showEvidenceText(): void
}

/** What a view says about itself; lengths in inches, y up. */
export interface ViewState {
  key: number
  viewRect: { top: number; left: number; width: number; height: number; right: number; bottom: number }
  name: string
  description: string
  isPrimary: boolean
  isExcluded: boolean
  isActive: boolean
  suppressMap: boolean
}

export type ShapeAgent = AnyShape & Partial<Special>

export const agentOf = <Agent extends object = ShapeAgent>(shape: Element) => shapeAgentOf<Agent>(shape)

/** What the map layer does once there are map services. */
interface MapOperations {
  hasMap(): boolean
  updateStoredMap(
    rect: GeomRect,
    unitsPerPixel: number,
    pxPerPt: number,
    onSuccess: () => void,
    onError: (error: unknown) => void,
  ): void
  refreshMap(): void
  refreshMapFromMetadata(): void
  requestCasebookLocation(): void
  requestLocation(): void
  requestMap(): void
}

/** Only some layers take shapes, can be active, or hold views, measurements or the map. */
export type LayerAgent = _LayerBase &
  Partial<
    Omit<
      ViewsLayer & MeasurementLayer & MapLayer & MapOperations & Pick<GridLayer, 'isEnabled'>,
      keyof _LayerBase
    >
  >

export const layerAgentOf = (layer: Element) => shapeAgentOf<LayerAgent>(layer)

/** The shapes of a layer, the lowest first. */
export function shapesIn(layer: Element): SVGElement[] {
  const shapes: SVGElement[] = []
  for (let child = layer.firstElementChild; child; child = child.nextElementSibling) {
    if (hasAgent(child)) shapes.push(child)
  }
  return shapes
}

/** Those of them whose kind has the operation; asks each kind once and makes no agents. */
export function shapesWith(layer: Element, operation: string): SVGElement[] {
  const kinds = new Map<string, boolean>()
  return shapesIn(layer).filter((shape) => {
    const kind = `${shape.localName} ${shape.getAttribute(kvrAttr.agent)}`
    const known = kinds.get(kind) ?? agentImplements(shape, operation)
    kinds.set(kind, known)
    return known
  })
}

export { hasAgent }

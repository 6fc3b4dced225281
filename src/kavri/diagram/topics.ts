import type { MapConfiguration, MapService } from '../mapping/services'
import type { GeoLocation } from '../mapping/UtilityGis'
import type { ReferenceEntry } from '../measuring/triangulation'
import type { ViewState } from '../shape/roles'
import type { DrawEvent, ShapeAgent } from '../shape/types'
import type { Topic } from '../tenum'
import type { DragSource } from '../ui'
import type { GeomPoint, PointLike } from '../utility/GeomPoint'
import type { GeomRect } from '../utility/GeomRect'
import type { AttachmentRequest } from './manager/caseData'
import type { ShapeGetter } from './manager/selection'

declare module '../topic' {
  interface TopicValues {
    [Topic.cmdScaleImage]: [picture: ShapeAgent]
    [Topic.cmdInnerStripeVisibilityToggle]: [at?: GeomPoint]
    [Topic.cmdOverpassToggle]: [at?: GeomPoint]
    [Topic.cmdStreetSplit]: [at: GeomPoint]
    [Topic.cmdPaste]: [at?: PointLike]
    [Topic.onDropCommand]: [source: DragSource, nodes: Element[], copy?: boolean]
    [Topic.zoom]: [percent: number, at?: PointLike]
    [Topic.zoomToFit]: [area?: GeomRect | null]
    [Topic.panAlign]: [grabbed: GeomPoint, device: PointLike]
    [Topic.cmdGetMap]: [location?: GeoLocation]
    [Topic.cmdSetMapLocation]: [location?: GeoLocation]
    [Topic.casebookLocationChanged]: [location: GeoLocation]
    [Topic.mapLocationChanged]: [location?: GeoLocation]
    [Topic.cmdSetMapServiceConfig]: [service: MapService | undefined, configuration: MapConfiguration]
    [Topic.selectionChanged]: [shapes: readonly ShapeGetter[]]
    /** While a handle is dragged the marks show that the shape is changing. */
    [Topic.selectedShapesChanging]: [isChanging?: boolean]
    [Topic.shapeNotifyMouseUp]: [event: Partial<DrawEvent>, shapeId: string]
    [Topic.shapeNotifyMouseDblClick]: [event: Partial<DrawEvent>, shapeId: string]
    [Topic.cmdEditProperties]: [page?: string]
    [Topic.cmdTextEdit]: [onComplete?: () => void]
    [Topic.cmdAddImageAttachment]: [request: AttachmentRequest]
    [Topic.cmdAddDocumentAttachment]: [request: AttachmentRequest]
    [Topic.cmdAddVideoAttachment]: [request: AttachmentRequest]
    [Topic.viewAdded]: [view?: ViewState]
    [Topic.viewDeleted]: [view?: ViewState]
    [Topic.viewStateChange]: [view: ViewState]
    [Topic.cmdDeleteView]: [key: number]
    [Topic.cmdRenameView]: [key: number]
    [Topic.cmdResizeView]: [key: number]
    [Topic.cmdSetViewSuppressMap]: [key: number, isSuppressed: boolean]
    [Topic.showTriangMeasShading]: [first?: ReferenceEntry, second?: ReferenceEntry]
    /** Diagram inches. */
    [Topic.onMouseMove]: [point: PointLike]
    [Topic.alignGridToShape]: [point: PointLike]
  }
}

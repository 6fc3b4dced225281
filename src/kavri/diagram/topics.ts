import type { ReferenceEntry } from '../measuring/triangulation'
import type { ViewState } from '../shape/roles'
import type { DrawEvent } from '../shape/types'
import type { Topic } from '../tenum'
import type { PointLike } from '../utility/GeomPoint'
import type { AttachmentRequest } from './manager/caseData'
import type { ShapeGetter } from './manager/selection'

declare module '../topic' {
  interface TopicValues {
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

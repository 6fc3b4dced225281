import { id, layerName, type SurfaceType, Topic } from '../../tenum'
import { publish } from '../../topic'
import { Dialog, registry } from '../../ui'
import type { GeomPoint, PointLike } from '../../utility/GeomPoint'
import { getHandleTouchRadius } from '../../utility/Utility'
import { asDrawingLayer } from '../layers'
import { addLineStyles, updateLineStyles } from '../lineStyles'
import type { DiagramManager } from '.'

/** The layers in the order in which they hear of a zoom or pan. */
const ZOOM_ORDER = [
  layerName.base,
  layerName.structures,
  layerName.symbols,
  layerName.measurement,
  layerName.views,
  layerName.grid,
  layerName.map,
  layerName.watermark,
]

const MARK_LINE_PIXELS = 1.75
const MARK_DASH_PIXELS = [5, 3]
/** Inches within which a street's end attracts. */
const STREET_END_REACH = 600

/** Follows zoom, pan and resize, and snaps points to what is near them. */
export const viewing = {
  onZoomPan(isZoomed: boolean, isPanned: boolean, refreshSelection: boolean): void {
    for (const layer of this.getLayerAgents(ZOOM_ORDER)) layer.onZoomPan(isZoomed, isPanned)
    if (isZoomed) updateLineWidths(this)
    if (refreshSelection) this.refreshSelectedShapes()
  },

  addLineStyles(): void {
    const editor = this.svgroot.parentElement?.parentElement?.parentElement
    if (editor) addLineStyles(editor, this.getUserUnitsPerPixel())
    updateMarkWidths(this)
  },

  /** Centres the selection, along each axis along which it fits into the view. */
  panToSelected(): void {
    if (!this.areShapesSelected()) return
    const selected = this.UserSpaceToDeviceCoords(this.getSelectedShapesBbox())
    selected.InflateRect(selected.Width() ? 0 : 1e-8, selected.Height() ? 0 : 1e-8)
    const visible = this.getVisibleClientRect()
    if (!selected.DoesIntersect(visible)) return
    const [from, to] = [selected.Center(), visible.Center()]
    const dx = selected.Width() < visible.Width() ? to.x - from.x : 0
    const dy = selected.Height() < visible.Height() ? to.y - from.y : 0
    if (dx || dy) publish(Topic.pan, dx, dy)
  },

  /** Brings the point to the middle of the view. */
  panTo(point: PointLike): void {
    const [from, to] = [this.userPtToDevicePt(point), this.getVisibleClientRect().Center()]
    publish(Topic.pan, to.x - from.x, to.y - from.y)
  },

  hide(): void {
    for (const dialogId of [id.errorLogDialog, id.templateManagerDialog]) {
      const dialog = registry.byId(dialogId)
      if (dialog instanceof Dialog) dialog.hide()
    }
    this.host.shapePropertyDialog.hide()
    this.host.actionButton.hide()
    this.isHidden = true
  },

  show(): void {
    this.isHidden = false
  },

  /** Moves the point onto a measured point within reach, unless that lies at the excluded point. */
  snapToNearbyMeasurementPoint(pt: GeomPoint, excludedPt?: PointLike): void {
    const reach = getHandleTouchRadius() * this.getUserUnitsPerPixel()
    snapTo(this, pt, this.getMeasurementLayer().getMeasurementPointInProximity(pt, reach, excludedPt))
  },

  /** Moves the point onto the end of a street of that surface on which it lies. */
  snapToNearbyStreetEndPoint(pt: GeomPoint, surface: SurfaceType): void {
    const layer = asDrawingLayer(this.getLayer(layerName.base))
    if (layer) snapTo(this, pt, layer.getStreetEndPointInProximity(pt, STREET_END_REACH, surface))
  },

  /** Around a drag or drawing that snaps to measured points. */
  touchBegin(): void {
    for (const layer of this.getStoredLayers()) asDrawingLayer(layer)?.touchBegin()
  },

  touchEnd(): void {
    for (const layer of this.getStoredLayers()) asDrawingLayer(layer)?.touchEnd()
  },
} satisfies ThisType<DiagramManager>

function updateLineWidths(manager: DiagramManager): void {
  const sheet = manager.findEditorStyleSheet()
  if (sheet) updateLineStyles(sheet, manager.getUserUnitsPerPixel())
  updateMarkWidths(manager)
}

function updateMarkWidths(manager: DiagramManager): void {
  const marks = manager.findById(id.selMarksGroup)
  const unit = manager.getUserUnitsPerPixel()
  marks?.setAttribute('stroke-width', String(MARK_LINE_PIXELS * unit))
  marks?.setAttribute('stroke-dasharray', MARK_DASH_PIXELS.map((pixels) => pixels * unit).join(' '))
}

function snapTo(manager: DiagramManager, pt: GeomPoint, target: GeomPoint | undefined): void {
  const active = manager.getActiveLayer()
  if (!active) return
  if (target) {
    pt.setEqual(target)
    pt.snapped = true
  }
  asDrawingLayer(active)?.showSnapHighlight(Boolean(target), target)
}

/*
 * Turns zoom, pan and fit requests from the bus into a new matrix for the drawing. Methods derive
 * it from the current matrix and the visible area, pass it to setTransformMatrix, and then report
 * through changed what kind of change it was. During a gesture on a large drawing only a picture
 * moves, and the reports gather in one owed change until the picture rests. Requests that are no
 * gesture therefore bring the picture to rest before they calculate. For a resize, the class
 * remembers the last middle of the view, whether the view was fitted, and the zoom that a limit
 * held back.
 */
import { kavri } from '../../kavri'
import { agentOf } from '../../shape/agents'
import { id, Limits, layerName, Topic, zoomPan } from '../../tenum'
import { publish, subscribe } from '../../topic'
import type { GeomPoint, PointLike } from '../../utility/GeomPoint'
import { GeomRect } from '../../utility/GeomRect'
import { Matrix } from '../../utility/Matrix'
import { _ObserverBase } from '../_ObserverBase'
import { isLargeDrawing, isTiedToView } from '../largeDrawing'
import { findFloatingButtons, marksBeyond } from './fitRoom'
import {
  canZoomIn,
  canZoomOut,
  chooseMargins,
  constrainPan,
  correction,
  fitMatrix,
  isSmallerThanCanvas,
  type View,
  zoomFactor,
} from './limits'
import { draw, MovingPicture } from './MovingPicture'
import { Nearness } from './nearness'

const { marginPixels, minUserUnitsPerPixel, initialUserUnitsPerPixel, zoomInOutPercent } = zoomPan
const PAN_PIXELS = 50
const LIMIT = Limits.maxDiagramCoordinate
const CANVAS = new GeomRect({ x: -LIMIT, y: -LIMIT }, { x: LIMIT, y: LIMIT })

/** What a change of the view asks of those who draw for it. */
interface Change {
  isZoomed: boolean
  isPanned: boolean
  /**
   * False for the pans that come as part of a gesture; the value goes out as the last argument of
   * the zoomPan topic.
   */
  refreshSelection: boolean
}

/**
 * Owns the one transform from the diagram to the screen. It is never the active mode: all others, and
 * the commands, ask it over the bus.
 */
export class ZoomPan extends _ObserverBase {
  /**
   * While this is set, a resize fits the view anew instead of keeping its middle. Zooming, panning
   * and resetting clear it.
   */
  private zoomedToFit = false
  /**
   * Stored whenever a matrix is set, because during a resize the area already has its new size and
   * the old middle can no longer be read from it.
   */
  private viewportCenter?: GeomPoint
  private readonly nearness = new Nearness()
  /** The factor that a limit withheld when the area's size changed: the next size gets it back. */
  private withheld = 1
  private readonly picture = new MovingPicture(() => this.onPictureRest())
  /** What has changed since the picture began to move. */
  private owed: Change | null = null

  constructor() {
    super()
    subscribe(Topic.zoom, (percent, at) => this.zoom(percent, at))
    subscribe(Topic.zoomIn, () => this.zoom(zoomInOutPercent))
    subscribe(Topic.zoomOut, () => this.zoom(-zoomInOutPercent))
    subscribe(Topic.zoomToFit, (rect) => this.zoomFit(rect))
    subscribe(Topic.zoomReset, () => this.zoomReset())
    subscribe(Topic.zoomResize, () => this.zoomResize())
    subscribe(Topic.pan, (dx, dy) => this.pan(dx, dy))
    // The drawing moves against the view: to look further up, it shifts 50 pixels down.
    subscribe(Topic.panUp, () => this.pan(0, PAN_PIXELS))
    subscribe(Topic.panDown, () => this.pan(0, -PAN_PIXELS))
    subscribe(Topic.panRight, () => this.pan(-PAN_PIXELS, 0))
    subscribe(Topic.panLeft, () => this.pan(PAN_PIXELS, 0))
    subscribe(Topic.panNoRefresh, (dx, dy) => this.panNoRefresh(dx, dy))
    subscribe(Topic.panAlign, (grabbed, device) => this.panAlignUserPtToDevicePt(grabbed, device))
    subscribe(Topic.panToOrigin, () => this.panToOrigin())
    subscribe(Topic.terminateDraw, () => this.rest())
  }

  /** The drawing takes the place at which it is shown. */
  rest(): void {
    this.picture.rest()
  }

  canZoomIn(): boolean {
    return canZoomIn(currentView())
  }

  canZoomOut(): boolean {
    return canZoomOut(currentView())
  }

  /** The client point stays where it is on the screen. */
  zoom(percent: number, clientPoint?: PointLike): void {
    const { diagramManager } = kavri
    if (!clientPoint) {
      // A zoom without a point comes from a command, so it is drawn directly and not as part of a
      // gesture.
      this.rest()
      this.zoomAbout(zoomFactor(percent))
      return
    }
    // The diagram point under the pointer must be read before scaling, since afterwards another
    // point lies there.
    const devicePoint = diagramManager.clientPtToDevicePt(clientPoint)
    this.zoomAbout(zoomFactor(percent), diagramManager.devicePtToUserPt(devicePoint), devicePoint)
  }

  private zoomAbout(factor: number, userPoint?: PointLike, devicePoint?: PointLike): void {
    // A resize passes a device point too and so counts as a gesture here, which is why zoomResize
    // calls rest afterwards.
    const isGesture = devicePoint !== undefined
    if (factor > 1 && !userPoint) kavri.diagramManager.panToSelected()
    // Zooming in never reports a limit, so the point is still aligned at the closest zoom. A
    // factor of exactly 1 takes the path for zooming out.
    const hasHitLimit = factor > 1 ? !this.zoomInBy(factor, isGesture) : !this.zoomOutBy(factor, isGesture)
    // At the farthest zoom the whole canvas has just been fitted, and aligning a point would shift
    // it again.
    const isAligned = !hasHitLimit && userPoint && devicePoint
    const isPanned = isAligned ? this.align(userPoint, devicePoint, isGesture) : false
    // Reaching the farthest zoom goes through zoomFit, which sets this flag. Left set, it would
    // make the next resize fit the drawing.
    this.zoomedToFit = false
    this.changed({ isZoomed: true, isPanned, refreshSelection: true })
  }

  /** Beyond the closest zoom the scale stays; the view may still move. */
  private zoomInBy(factor: number, isGesture: boolean): boolean {
    if (this.canZoomIn()) this.scaleBy(factor, isGesture)
    return true
  }

  /** False when the whole canvas is visible now. */
  private zoomOutBy(factor: number, isGesture: boolean): boolean {
    if (this.canZoomOut()) {
      this.scaleBy(factor, isGesture)
      const view = currentView()
      // Scaling about the middle can carry the visible part past an edge of the canvas, so it may
      // need a shift back.
      if (isSmallerThanCanvas(view)) {
        const { x, y } = correction(view)
        if (x || y) this.moveBy(x, y, isGesture)
        return true
      }
    }
    // Reached when no zooming out was possible, or when the step just taken made the view too
    // large for the canvas.
    this.zoomOutMax()
    return false
  }

  private scaleBy(factor: number, isGesture: boolean): void {
    const { x, y } = kavri.diagramManager.getViewportCenter()
    // Read from right to left: the middle goes to the origin, the scale applies, and the middle
    // goes back. With the middle at x = 100 and factor 2, x = 100 stays and x = 110 appears where
    // 120 was.
    const scaled = currentMatrix().translate(x, y).scale(factor).translate(-x, -y)
    this.setTransformMatrix(scaled, isGesture)
  }

  zoomInMax(center?: GeomPoint): void {
    const { w, h } = fittingArea()
    const at =
      center ?? kavri.diagramManager.devicePtToUserPt({ x: marginPixels + w / 2, y: marginPixels + h / 2 })
    // A rectangle of w times the smallest scale, fitted into w pixels, results in just that scale.
    const size = { width: minUserUnitsPerPixel * w, height: minUserUnitsPerPixel * h }
    this.zoomRectToViewport(new GeomRect({ x: 0, y: 0, ...size }).CenterAt(at), w, h)
  }

  zoomOutMax(): void {
    this.zoomFit(CANVAS)
  }

  zoomRectToViewport(rect: GeomRect, width: number, height: number): void {
    this.setTransformMatrix(fitMatrix(rect, width, height))
  }

  /** Without a rectangle: the active view, or all that is drawn. */
  zoomFit(rect?: GeomRect | null): void {
    this.rest()
    // A given rectangle comes first, then the frame of the active view, then the bounds of what is
    // drawn.
    const target = rect ?? activeFrame()
    const area = target ?? editingBounds()
    if (!area) {
      this.zoomReset()
      this.panToOrigin()
      return
    }
    const { w, h } = fittingArea()
    // Without room nothing changes, not even the flag, so a fitted view is fitted again once the
    // area has a size.
    if (w <= 0 || h <= 0) return
    this.fit(area, w, h)
    // This second fit builds on the first, because the marks are measured in pixels at the scale
    // just set. Marks count only when the drawing itself is fitted, not the frame of a view.
    if (!rect && this.canZoomIn()) this.leaveRoom(area, !target)
    this.zoomedToFit = true
    this.changed({ isZoomed: true, isPanned: true, refreshSelection: true })
  }

  private fit(rect: GeomRect, w: number, h: number): void {
    // Both sides must be too small. A long thin rectangle is still fitted by its long side.
    const isTiny = rect.Width() < w * minUserUnitsPerPixel && rect.Height() < h * minUserUnitsPerPixel
    if (isTiny) this.zoomInMax(rect.Center())
    else {
      this.zoomRectToViewport(rect, w, h)
      // Called without a center, this keeps the middle of the area just fitted and only brings the
      // scale back to the closest one allowed.
      if (!this.canZoomIn()) this.zoomInMax()
    }
  }

  /** Beside a fitted drawing lie the dimensions of its buildings, and in a corner of the room are buttons. */
  private leaveRoom(rect: GeomRect, withMarks: boolean): void {
    const client = kavri.diagramManager.getVisibleClientRect()
    const [width, height] = [client.Width(), client.Height()]
    const marks = withMarks ? marksBeyond(rect) : { left: 0, top: 0, right: 0, bottom: 0 }
    const size = { width: rect.Width(), height: rect.Height() }
    const free = chooseMargins(size, { width, height }, marks, findFloatingButtons())
    const [w, h] = [width - free.left - free.right, height - free.top - free.bottom]
    // If the margins use up the area, the first fit stays.
    if (w > 0 && h > 0) this.setTransformMatrix(fitMatrix(rect, w, h, free))
  }

  zoomReset(): void {
    this.rest()
    // At 5 units per pixel and an initial 2.5 the factor is 2, which brings the scale to 2.5. The
    // scaling is about the diagram's origin, not the middle of the view.
    const factor = kavri.diagramManager.getUserUnitsPerPixel() / initialUserUnitsPerPixel
    this.setTransformMatrix(currentMatrix().scale(factor))
    this.zoomedToFit = false
    this.changed({ isZoomed: true, isPanned: false, refreshSelection: true })
  }

  /** What was visible in the middle stays there. */
  zoomResize(): void {
    this.rest()
    const client = kavri.diagramManager.getVisibleClientRect()
    const [width, height] = [client.Width(), client.Height()]
    // A side of zero, as with a hidden area, is not passed on as a size, so the next real size is
    // still compared with the last real one.
    const factor = width > 0 && height > 0 ? this.nearness.changeTo({ width, height }) : 1
    if (this.zoomedToFit) {
      this.zoomFit()
      return
    }
    const wanted = factor * this.withheld
    const before = kavri.diagramManager.getUserUnitsPerPixel()
    this.zoomAbout(wanted, this.viewportCenter, client.Center())
    this.rest()
    // If factor 2 was wanted but the limit allowed 1.5, the scale goes from 3 to 2 units per pixel
    // and 2 * 2 / 3 = 1.33 is withheld. This must come after zoomAbout and rest, as both can lead
    // to changed, which resets the value to 1. A result of zero or NaN becomes 1.
    this.withheld = (wanted * kavri.diagramManager.getUserUnitsPerPixel()) / before || 1
  }

  pan(dx: number, dy: number): void {
    this.rest()
    this.moveBy(dx, dy, false)
    this.changed({ isZoomed: false, isPanned: true, refreshSelection: true })
  }

  panNoRefresh(dx: number, dy: number): void {
    // There is no rest here, so a series of these moves can carry on with the same picture.
    this.moveBy(dx, dy, true)
    this.changed({ isZoomed: false, isPanned: true, refreshSelection: false })
  }

  /** Brings the point of the diagram to the place on the screen. */
  panAlignUserPtToDevicePt(point: PointLike, devicePoint: PointLike): void {
    this.align(point, devicePoint, true)
    this.changed({ isZoomed: false, isPanned: true, refreshSelection: false })
  }

  panToOrigin(): void {
    this.rest()
    const { x, y } = kavri.diagramManager.getViewportCenter()
    // With the middle at (40, 10), the origin moves to where (40, 10) was shown.
    this.setTransformMatrix(currentMatrix().translate(x, y))
    this.zoomedToFit = false
    this.changed({ isZoomed: false, isPanned: true, refreshSelection: true })
  }

  private align(point: PointLike, devicePoint: PointLike, isGesture: boolean): boolean {
    const { x, y } = kavri.diagramManager.userPtToDevicePt(point)
    return this.moveBy(devicePoint.x - x, devicePoint.y - y, isGesture)
  }

  private moveBy(dx: number, dy: number, isGesture: boolean): boolean {
    const view = currentView()
    // Written as a negation so that NaN is turned away too.
    if (!(view.unitsPerPixel > 0)) return false
    const { x, y } = constrainPan(view, dx, dy)
    this.zoomedToFit = false
    // Multiplying from the left applies the shift after the diagram's transform, so the distances
    // are screen pixels at any zoom.
    this.setTransformMatrix(Matrix.translation(x, y).multiply(currentMatrix()), isGesture)
    // The constrained distance decides, so a pan stopped entirely at a limit reports no movement.
    return x !== 0 || y !== 0
  }

  /** During a gesture the picture of a large drawing moves; the drawing follows at its end. */
  setTransformMatrix(matrix: Matrix, isGesture = false): void {
    const { a, b, c, d, e, f } = matrix
    if (![a, b, c, d, e, f].every(Number.isFinite)) {
      throw new Error('Attempt to set invalid zoom/pan transform matrix')
    }
    // A gesture that began as a picture continues as one. Other callers rest first, because a
    // picture still moving would later draw its own older matrix over theirs.
    if (isGesture && (this.owed || movesAsPicture())) {
      // The empty entry marks the gesture as running, so that the following call of changed
      // collects instead of publishing.
      this.owed ??= { isZoomed: false, isPanned: false, refreshSelection: false }
      this.picture.show(matrix)
    } else draw(matrix)
    publish(Topic.viewportChange)
    this.viewportCenter = kavri.diagramManager.getVisibleCanvasRect().Center()
  }

  /** Whoever draws for the view hears of a gesture once, at its end. */
  private changed(change: Change): void {
    // A new zoom makes the factor held back by an earlier resize meaningless.
    if (change.isZoomed) this.withheld = 1
    if (this.owed) {
      this.owed.isZoomed ||= change.isZoomed
      this.owed.isPanned ||= change.isPanned
      this.owed.refreshSelection ||= change.refreshSelection
      return
    }
    // With no gesture under way, this is the moment to prepare the picture for the next one, or to
    // drop it if the drawing no longer calls for it.
    this.picture.keepReady(movesAsPicture())
    publish(Topic.zoomPan, change.isZoomed, change.isPanned, change.refreshSelection)
    // A pan leaves the scale as it is, so the zoom commands keep their state.
    if (!change.isZoomed) return
    publish(Topic.editorActionEnable, 'zoomIn', this.canZoomIn())
    publish(Topic.editorActionEnable, 'zoomOut', this.canZoomOut())
  }

  private onPictureRest(): void {
    const { owed } = this
    // Cleared before changed is called, which would otherwise merge the change into itself and
    // publish nothing.
    this.owed = null
    publish(Topic.viewportChange)
    if (owed) this.changed(owed)
  }
}

const movesAsPicture = () => isLargeDrawing() && !isTiedToView()

const currentMatrix = (): Matrix => kavri.diagramManager.viewportCTM

function currentView(): View {
  const { diagramManager } = kavri
  return {
    visible: diagramManager.getVisibleCanvasRect(),
    unitsPerPixel: diagramManager.getUserUnitsPerPixel(),
  }
}

/** Device pixels inside the margin. */
function fittingArea(): { w: number; h: number } {
  const client = kavri.diagramManager.getVisibleClientRect()
  return { w: client.Width() - 2 * marginPixels, h: client.Height() - 2 * marginPixels }
}

function activeFrame(): GeomRect | undefined {
  const view = kavri.diagramManager.findActiveView()
  const frame = view ? agentOf(view).getBoundingBox() : undefined
  // Only the height gets extra room: a frame 500 high is inflated by 5. Without an active view the
  // result is undefined, and zoomFit turns to the drawing.
  return frame?.InflateRect(0, frame.Height() / 100)
}

/** Nothing where maps and frames of views are all there is. */
function editingBounds(): GeomRect | undefined {
  if (kavri.diagramManager.isDiagramEmpty([layerName.map, layerName.views])) return undefined
  // The shading of a measurement in progress reaches far beyond what it is about.
  const shade = kavri.diagramManager.findById(id.measurementLayerShadeShape)
  shade?.setAttribute('display', 'none')
  try {
    const bounds = kavri.diagramManager.getDiagramBBox()
    // Bounds without extent count as nothing drawn, so zoomFit goes back to the initial scale and
    // the origin.
    return bounds.IsRectEmpty() ? undefined : bounds
  } finally {
    // In the finally block, so the shade is shown again even if measuring throws.
    shade?.removeAttribute('display')
  }
}

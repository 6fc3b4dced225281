import { Limits, CSS as Style } from '../../tenum'
import { GeomPoint, type PointLike } from '../../utility/GeomPoint'
import { GeomRect } from '../../utility/GeomRect'
import { Matrix } from '../../utility/Matrix'
import { getSelectionLineWidthPixels } from '../../utility/Utility'
import { STRIPE_SELECTION_PIXELS } from '../lineStyles'
import type { DiagramManager } from '.'

export const LIMIT = Limits.maxDiagramCoordinate

/**
 * Converts between client pixels (of the page, y down), device pixels (of the canvas, y down) and
 * user units (inches of the diagram, y up), and knows what part of the diagram is visible.
 */
export const coordinates = {
  readViewport(): void {
    let matrix = Matrix.identity
    for (let at: Element | null = this.viewport; at && at !== this.svgroot; at = at.parentElement) {
      matrix = Matrix.parse(at.getAttribute('transform')).multiply(matrix)
    }
    this.viewportCTM = this.pictureCTM.multiply(matrix)
  },

  readCanvasGeometry(): void {
    const container = this.svgroot.parentElement
    if (!container) return
    const { x, y, width, height } = container.getBoundingClientRect()
    const style = getComputedStyle(container)
    const margin = (...sides: string[]) =>
      sides.reduce((sum, side) => sum + (Number.parseFloat(style.getPropertyValue(`margin-${side}`)) || 0), 0)
    this.domPosition = { x, y, w: width, h: height }
    this.domMarginBox = { w: width + margin('left', 'right'), h: height + margin('top', 'bottom') }
  },

  clientPtToDevicePt(pt: PointLike): GeomPoint {
    const { left, top } = (this.svgroot.parentElement ?? this.svgroot).getBoundingClientRect()
    return new GeomPoint(pt.x - left, pt.y - top)
  },

  clientPtToUserPt(pt: PointLike): GeomPoint {
    return this.devicePtToUserPt(this.clientPtToDevicePt(pt))
  },

  devicePtToUserPt(pt: PointLike): GeomPoint {
    return this.viewportCTM.inverse().apply(pt)
  },

  userPtToDevicePt(pt: PointLike): GeomPoint {
    return this.viewportCTM.apply(pt)
  },

  UserSpaceToDeviceCoords(rect: GeomRect): GeomRect {
    return new GeomRect(this.userPtToDevicePt(rect.PtTopLeft()), this.userPtToDevicePt(rect.PtBottomRight()))
  },

  getPixelsPerUserUnit(): number {
    return this.viewportCTM.a
  },

  getUserUnitsPerPixel(): number {
    return 1 / this.viewportCTM.a
  },

  getVisibleClientRect(): GeomRect {
    return new GeomRect({ x: 0, y: 0 }, { x: this.domMarginBox.w, y: this.domMarginBox.h })
  },

  getVisibleCanvasRect(): GeomRect {
    const { w, h } = this.domMarginBox
    return new GeomRect(this.devicePtToUserPt({ x: 0, y: 0 }), this.devicePtToUserPt({ x: w, y: h }))
  },

  getConstrainedVisibleCanvasRect(): GeomRect {
    const rect = this.getVisibleCanvasRect()
    rect.constrainCoordinates(-LIMIT, LIMIT)
    return rect
  },

  getViewportCenter(): GeomPoint {
    return this.devicePtToUserPt({ x: this.domPosition.w / 2, y: this.domPosition.h / 2 })
  },

  constrainPtToCanvasLimits(pt: PointLike): void {
    this.rCanvasLimits.constrainPtToRect(pt)
  },

  isRectInCanvasLimits(rect: GeomRect): boolean {
    return this.rCanvasLimits.IsRectInside(rect)
  },

  isPtInCanvasLimits(pt: PointLike): boolean {
    return this.rCanvasLimits.IsPtInside(pt)
  },

  getSelectionLineWidth(): number {
    return this.getUserUnitsPerPixel() * getSelectionLineWidthPixels()
  },

  getStripeSelectionWidth(): number {
    return this.getUserUnitsPerPixel() * STRIPE_SELECTION_PIXELS
  },

  /** Holds the line widths that stay constant on the screen. */
  findEditorStyleSheet(): CSSStyleSheet | null {
    const sheets = Array.from(this.svgroot.ownerDocument.styleSheets)
    return sheets.find((sheet) => sheet.title === Style.styleSheetTitle) ?? null
  },
} satisfies ThisType<DiagramManager>

import { kavri } from '../../../kavri'
import {
  agentName,
  kvrMeta,
  layerName,
  shapeArrangeActivity,
  shapeOrder,
  svgAttr,
  TransactionType,
} from '../../../tenum'
import type { GeomPoint } from '../../../utility/GeomPoint'
import { GeomRect } from '../../../utility/GeomRect'
import { type AffineMatrix, Matrix } from '../../../utility/Matrix'
import { toDegrees } from '../../../utility/UtilityMath'
import { agentOf, hasAgent, registerShape } from '../../agents'
import { boxDimensions } from '../../dimensions'
import type { Dimensions, ShapeTransaction } from '../../types'
import { CroppedPicture } from './cropped'
import { upgradePicture } from './upgrade'

interface GeoPosition {
  latitude: number
  longitude: number
}

/** Where the middle of the picture is on the earth, and two points that give its direction. */
interface LocationInfo extends GeoPosition {
  zeroLocation?: GeoPosition
  oppositeLocation?: GeoPosition
}

/** The real size in inches, when the file knew it. */
interface ScaleInfo {
  xScale?: number
  yScale?: number
  realWidth?: number
  realHeight?: number
}

interface MapAgent {
  getDiagramPoint(latitude: number, longitude: number): GeomPoint
}

/** Sizes that differ by less, in inches, are equal. */
const SIZE_TOLERANCE = 0.001
/** Pictures of real sizes up to this, in inches, aren't photographs of ground. */
const SMALLEST_GROUND = 60

export class Picture extends CroppedPicture {
  override version = 2
  override propertyUI = 'ImagePropertyUI'

  override upgrade(): boolean {
    upgradePicture(this.node)
    return true
  }

  override canScale(): boolean {
    return true
  }
  override canBeInsideStructure(): boolean {
    return false
  }
  override getPreserveAspectRatio(): boolean {
    return this.getMetadata<boolean>(kvrMeta.preserveAspectRatio) ?? false
  }
  setPreserveAspectRatio(keep: boolean): void {
    this.setMetadata(kvrMeta.preserveAspectRatio, keep)
  }
  getSupportedTextPositions(): number[] {
    return [2, 3, 0, 1]
  }

  /** Of the whole picture, also when it is cropped. */
  getWidth(): number {
    const { a, b } = this.getTransformMatrix()
    return this.parts.getPictureRect().Width() * Math.hypot(a, b)
  }
  getHeight(): number {
    const { c, d } = this.getTransformMatrix()
    return this.parts.getPictureRect().Height() * Math.hypot(c, d)
  }
  /** The bottom-left corner stays in place. */
  setWidth(width: number): void {
    const factor = width / this.getWidth()
    this.scaleNonUniform(factor, this.getPreserveAspectRatio() ? factor : 1, 1)
  }
  setHeight(height: number): void {
    const factor = height / this.getHeight()
    this.scaleNonUniform(this.getPreserveAspectRatio() ? factor : 1, factor, 1)
  }
  override getDimensions(): Dimensions {
    return boxDimensions(this)
  }

  override cloneTransformed(matrix: AffineMatrix): SVGElement {
    const copy = this.clone()
    copy.setAttribute(svgAttr.transform, Matrix.from(matrix).multiply(this.getTransformMatrix()).toString())
    return copy
  }

  /** The line by which the user gives the scale must not meet handles. */
  override activateScaleMode(): void {
    this.dragHandlesHide()
  }
  override transactionPending({ transactionType: type }: ShapeTransaction): void {
    if (type === TransactionType.shapeFlip) this.refreshHandles()
  }

  /** The first picture in a layer is taken for its ground. */
  override onShapeWillArrange(layer: SVGElement, activity: string): void {
    super.onShapeWillArrange(layer, activity)
    if (activity !== shapeArrangeActivity.addShape) return
    const isFirst = !Array.from(layer.children).some((shape) => hasAgent(shape) && !shape.contains(this.node))
    this.wrapper?.setOrderGroup(isFirst ? shapeOrder.bottomMost : shapeOrder.defaultOrder)
  }

  private get scaleInfo(): ScaleInfo {
    return this.getMetadata<ScaleInfo>(kvrMeta.scaleInfo) ?? {}
  }
  private get locationInfo(): LocationInfo | undefined {
    return this.getMetadata<LocationInfo>(kvrMeta.locationInfo)
  }
  getXScale(): number {
    return this.scaleInfo.xScale ?? 0
  }
  getYScale(): number {
    return this.scaleInfo.yScale ?? 0
  }
  getLatitude(): number {
    return this.locationInfo?.latitude ?? 0
  }
  getLongitude(): number {
    return this.locationInfo?.longitude ?? 0
  }
  /** With the diagram point that belongs to it. */
  getLocation(): (LocationInfo & { ptPin: GeomPoint }) | undefined {
    const location = this.locationInfo
    return location && { ...location, ptPin: this.getBoxCenter() }
  }
  private getBoxCenter(): GeomPoint {
    return (this.getBoundingBox() ?? new GeomRect()).Center()
  }

  /** Gives the picture its real size. */
  applyOriginalScale(): void {
    const { realWidth, realHeight } = this.scaleInfo
    if (typeof realWidth !== 'number' || typeof realHeight !== 'number') return
    const [width, height] = [this.getWidth(), this.getHeight()]
    const off = Math.max(Math.abs(width - realWidth), Math.abs(height - realHeight))
    if (off <= SIZE_TOLERANCE) return
    this.scaleNonUniform(realWidth / width, realHeight / height, this.locationInfo ? 0 : -1)
  }

  override canAlignToMap(): boolean {
    const target = this.getMapPoint(this.locationInfo)
    return !!target && kavri.diagramManager.rCanvasLimits.IsPtInside(target)
  }
  /** Lays the picture onto the place of the map that it shows. */
  alignToMap(): void {
    if (!getMap()) return
    const { xScale = 0, yScale = 0, realWidth = 0, realHeight = 0 } = this.scaleInfo
    const showsGround = Math.min(realWidth, realHeight) > SMALLEST_GROUND
    if (xScale > 0 && yScale > 0 && showsGround) this.applyOriginalScale()
    const target = this.getMapPoint(this.locationInfo)
    if (!target) return
    const { cx, cy } = target.subtract(this.getBoxCenter())
    this.setRotation(0)
    this.offset(cx, cy)
    this.applyMapAngle()
  }
  applyMapAngle(): void {
    const zero = this.getMapPoint(this.locationInfo?.zeroLocation)
    const opposite = this.getMapPoint(this.locationInfo?.oppositeLocation)
    if (zero && opposite) this.setRotation(toDegrees(zero.getInclineAngle(opposite)))
  }
  private getMapPoint(position: GeoPosition | undefined): GeomPoint | undefined {
    return position && getMap()?.getDiagramPoint(position.latitude, position.longitude)
  }
}

function getMap(): MapAgent | undefined {
  const layer = kavri.diagramManager.getLayer(layerName.map)
  return layer ? agentOf<MapAgent>(layer) : undefined
}

registerShape(agentName.image, Picture)

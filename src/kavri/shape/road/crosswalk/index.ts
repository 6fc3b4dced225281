import { kavri } from '../../../kavri'
import { allCorners, pointOn } from '../../../streets/crosswalk/band'
import { fitToStreet } from '../../../streets/crosswalk/snap'
import { isTransition } from '../../../streets/joints'
import type { StreetLike } from '../../../streets/StreetLike'
import {
  agentName,
  Color,
  crosswalkStripeType,
  kvrMeta,
  role,
  type SymbolAlign,
  strokePattern,
  symbolAlign,
  TransactionType,
} from '../../../tenum'
import { GeomAlignRect } from '../../../utility/GeomAlignRect'
import { readPolyArc } from '../../../utility/GeomPath'
import { GeomPoint } from '../../../utility/GeomPoint'
import { type BoxLike, GeomRect } from '../../../utility/GeomRect'
import { parseBoolean } from '../../../utility/Utility'
import { createSvgElement } from '../../../utility/UtilitySvg'
import { agentOf, registerShape } from '../../agents'
import { boxAround } from '../../partBoxes'
import type { ActionButtonDefs, ShapeAgent, ShapeTransaction } from '../../types'
import { CrosswalkHandles } from './handles'
import { OUTSIDE_STRIPE_WIDTH, WIDTH } from './limits'

type StreetAgent = ShapeAgent & StreetLike

const { shapeAdd, shapePaste, shapeDrag, shapeDrawComplete, shapeHandleDrag, shapeChange } = TransactionType
const MOVES: readonly number[] = [shapeAdd, shapePaste, shapeDrag, shapeDrawComplete]
const CHANGES: readonly number[] = [shapeHandleDrag, shapeChange]

/** A painted way for pedestrians across a street. It fits itself to the street that it lies on. */
export class Crosswalk extends CrosswalkHandles {
  override version = 1
  override propertyUI = 'CrosswalkPropertyUI'

  override initStart(): boolean {
    return this.initCoreMixin()
  }
  override initNew(): boolean {
    this.store({
      [kvrMeta.stripeType]: crosswalkStripeType.horizontal,
      [kvrMeta.stripeColor]: Color.black,
      [kvrMeta.snapToStreet]: true,
    })
    this.storeEndAngles(allCorners(0))
    this.setStrokePattern(strokePattern.solid)
    this.rebuild({ width: WIDTH - OUTSIDE_STRIPE_WIDTH })
    return true
  }
  override initExisting(): boolean {
    return [role.coreWidth, role.coreTop, role.coreBottom].every((name) => this.getComponent(name))
  }

  override newShapeDrawTo(): void {
    this.rebuild({ reach: allCorners(this.getLength() / 2) })
  }
  override offset(dx: number, dy: number): void {
    this.coreAgent.offset(dx, dy)
    this.rebuild()
  }

  getSnapToStreet(): boolean {
    return parseBoolean(this.getMetadata(kvrMeta.snapToStreet))
  }
  setSnapToStreet(value: unknown): void {
    this.isSnapPending = parseBoolean(value)
    this.setMetadata(kvrMeta.snapToStreet, this.isSnapPending)
  }
  /** Where streets lie over one another, the first one. */
  getStreetAtPoint(point: GeomPoint): SVGElement | undefined {
    const layer = kavri.diagramManager.getActiveLayer()
    const agent = layer && agentOf<{ getStreetLikeShapesAtPoint?(point: GeomPoint): SVGElement[] }>(layer)
    return agent?.getStreetLikeShapesAtPoint?.(point)[0]
  }
  snapToStreet(idStreet: string): void {
    const shape = kavri.diagramManager.findById(idStreet)
    if (!shape) return
    const street = agentOf<StreetAgent>(shape)
    const stripes = street.getStripes()
    const fitted = fitToStreet(
      this.getBand(),
      {
        axis: street.getAxisPath(),
        width: street.getStreetWidth(),
        borders: [stripes[0], stripes.at(-1)!].map(({ primary }) => readPolyArc(primary.profile)),
        contains: (point) => isTransition(street) || street.isPointInShape(point),
      },
      this.getOutsideStripeWidth(),
    )
    if (fitted?.endAngles) this.storeEndAngles(fitted.endAngles)
    if (fitted) this.rebuild(fitted)
  }
  /** Beside all streets, the stripes end squarely. */
  private settle(): void {
    this.isSnapPending = false
    if (!this.getSnapToStreet()) return
    const street = this.getStreetAtPoint(this.getCenter())
    if (street) this.snapToStreet(street.id)
    else {
      this.storeEndAngles(allCorners(0))
      this.rebuild()
    }
    if (!kavri.diagramManager.isShapeSelected(this.getId())) return
    this.selectionMarksRefresh()
    this.dragHandlesRefresh()
  }
  override transactionPending({ transactionType }: ShapeTransaction): void {
    const isMoved = MOVES.includes(transactionType)
    if (isMoved || (this.isSnapPending && CHANGES.includes(transactionType))) this.settle()
  }
  /** What made the change snap at first has been done again. */
  override onChangeRedo(): boolean {
    if (this.isSnapPending) this.settle()
    return true
  }

  override isAlignable(): boolean {
    return this.getSnapToStreet()
  }
  override getSymbolAlign(): SymbolAlign {
    return symbolAlign.street
  }
  override canFlip(): boolean {
    return false
  }
  override canBeInsideStructure(): boolean {
    return false
  }

  override getUntransformedBoundingBox(): BoxLike | undefined {
    const band = this.getBand()
    const half = this.getWidth() / 2
    const box = new GeomRect(pointOn(band, 0, half), pointOn(band, 0, -half))
    for (const along of [...Object.values(band.reach), ...Object.values(band.reach).map((reach) => -reach)])
      for (const across of [half, -half]) box.IncludePoint(pointOn(band, along, across))
    return boxAround([box, this.getTextAgent()?.getBoundingBox()])
  }
  override getActionButtonDefs(): ActionButtonDefs {
    const { topLeft, topRight, bottomLeft, bottomRight } = this.getCorners()
    return { tl: topLeft, tr: topRight, bl: bottomLeft, br: bottomRight }
  }
  override getSelectionMarksShape(): SVGElement {
    const marks = createSvgElement('g')
    for (const name of [role.core, role.coreWidth, role.coreTop, role.coreBottom]) {
      const line = this.getLine(name)?.clone()
      if (!line) continue
      line.removeAttribute('class')
      agentOf(line).removeStrokeAttributes()
      marks.append(line)
    }
    return marks
  }

  /** Under the crosswalk, as the reader sees it. */
  override getTextPlacementRect(size: number): GeomAlignRect {
    const { topLeft, bottomRight } = this.getCorners()
    const band = this.getBand()
    const { x, y } = pointOn(band, 0, topLeft.x > bottomRight.x ? band.width / 2 : -band.width / 2)
    const clear = this.getOutsideStripeWidth() / 2 + size + 1.5 * kavri.diagramManager.getUserUnitsPerPixel()
    const rotation = this.getRotation()
    return new GeomAlignRect({
      rAlign: new GeomRect(new GeomPoint(x, y - clear), new GeomPoint(x, y + clear)),
      rotateDeg: rotation > 90 && rotation < 270 ? rotation - 180 : rotation,
      alignHorz: 'center',
      alignVert: 'bottom',
    })
  }
}

registerShape(agentName.crosswalk, Crosswalk)

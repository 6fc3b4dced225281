import { isDivider, isLane, isRegion } from '../../../streets/components'
import { lineAcross, travelRotation } from '../../../streets/directions'
import { isPointOnStreet } from '../../../streets/hitTest'
import type { MedianCapArea } from '../../../streets/medianCaps'
import type { StreetLike } from '../../../streets/StreetLike'
import {
  agentName,
  kvrMeta,
  layerName,
  role,
  surfaceType,
  svgAttr,
  TransactionType,
  type TransformType,
  transformType,
} from '../../../tenum'
import type { GeomLine } from '../../../utility/GeomLine'
import { readPolyArc } from '../../../utility/GeomPath'
import type { GeomPoint } from '../../../utility/GeomPoint'
import type { BoxLike } from '../../../utility/GeomRect'
import type { AffineMatrix } from '../../../utility/Matrix'
import { agentOf, registerShape } from '../../agents'
import { boxAround } from '../../partBoxes'
import type { PathCore } from '../../pathCore'
import type { MenuItem, ShapeCommand, ShapeTransaction } from '../../types'
import { refreshLaneFills, refreshMedianEndcaps } from '../streetFills'
import { dropOnStreet, takesDrop } from './drops'
import { StreetEditing } from './editing'
import { streetMenuItems } from './menu'
import { upgradeStreet } from './upgrade'

const {
  notDefined,
  shapeStyle,
  shapeDrawStart,
  shapeSetTextContent,
  shapeChange,
  shapePaste,
  shapeCloneDrag,
  shapeHandleDrag,
} = TransactionType
/** Edits that leave the streets joined as they are. */
const HARMLESS: readonly number[] = [notDefined, shapeStyle, shapeDrawStart, shapeSetTextContent]
const HARMLESS_ATTRIBUTES = ['TextSize', 'TextColor', 'TextBold', 'TextItalic', 'DirectionOfTravel']

interface OpenTransaction extends ShapeTransaction {
  commandAdd(command: ShapeCommand): void
}

/** A road: stripes, lanes, dividers and shoulders along an axis. */
export class Street extends StreetEditing implements StreetLike {
  override version = 6
  override propertyUI = 'StreetPropertyUI'

  override initStart(): boolean {
    const axis = this.getComponent(role.axis)
    if (axis) this.axis = axis
    return !!axis
  }
  override upgrade(storedVersion: number): boolean {
    upgradeStreet(this, storedVersion)
    return true
  }

  /** Without a tolerance, the line of the border belongs to the street. */
  override isPointInShape(point: GeomPoint, tolerance = this.getBorderTolerance()): boolean {
    const [first, last] = [true, false].map((isFirst) => this.getBorderPathData(isFirst))
    const borders = first && last ? ([readPolyArc(first), readPolyArc(last)] as const) : null
    const outline = { axis: this.getAxisPath(), borders, width: this.getStreetWidth() }
    return isPointOnStreet(outline, point, tolerance)
  }
  private getBorderTolerance(): number {
    return Math.trunc(Number(this.getEffectiveAttribute(svgAttr.strokeWidth)) || 0) / 2
  }
  /** Of the borders and the name: known without the page. */
  override getUntransformedBoundingBox(): BoxLike | undefined {
    const borders = [true, false].map((isFirst) =>
      readPolyArc(this.getBorderPathData(isFirst) ?? '').getBoundingBox(),
    )
    const name = this.hasTextContent() ? this.getTextAgent()?.getBoundingBox() : undefined
    return boxAround([...borders, name]) ?? this.axisAgent.getUntransformedBoundingBox()
  }

  private get travel() {
    return { components: this.getComponents(), border: this.getMetadata<string>(kvrMeta.travelDirBorder) }
  }
  override getAlignmentRotation(point: GeomPoint): number {
    return travelRotation(this.travel, point)
  }
  override getStreetAlignmentAxis(point: GeomPoint): GeomLine | undefined {
    return lineAcross(this.travel, point, true)
  }
  override getLaneAlignmentAxis(point: GeomPoint): GeomLine | undefined {
    return lineAcross(this.travel, point, false)
  }

  refreshLaneFillShapes(): void {
    refreshLaneFills(this, this.node)
  }
  applyMedianEndcaps(areas: readonly MedianCapArea[]): void {
    refreshMedianEndcaps(this, this.node, areas)
  }

  override canConnectWithStreets(): boolean {
    const isOpen = !this.hasOffsetProfile() && !this.hasClosedShapeProfile()
    return isOpen && this.getSurfaceType() === surfaceType.paved
  }
  override canArrange(): boolean {
    return this.getParentLayerName() !== layerName.base
  }
  override onShapeWillArrange(): void {}
  override addProfileMenus(items: MenuItem[]): void {
    super.addProfileMenus(items)
    const last = items.at(-1)
    if (last && 'submenu' in last && last.submenu)
      last.submenu.items = last.submenu.items.filter((item) => !('id' in item && item.id === 'profileLine'))
  }
  override getCustomMenuItems(point: GeomPoint): MenuItem[] {
    return streetMenuItems(this, point)
  }

  override isDropTarget(command: string, argument: string, point: GeomPoint): boolean {
    return takesDrop(this, command, argument, point)
  }
  onDropCommand(command: string, argument: unknown, point?: GeomPoint): ShapeCommand[] {
    return dropOnStreet(this, command, argument, point)
  }

  /** The pages of the selected part, or of the street. */
  override getPropertyUI(): string | undefined {
    const record = this.selectedRecord()
    if (!record) {
      this.pick({})
      return this.propertyUI
    }
    if (isLane(record)) return 'LanePropertyUI'
    if (isDivider(record)) return 'DividerPropertyUI'
    if (isRegion(record)) return 'ShoulderPropertyUI'
    if (record.__serializedType === 'isectarea') return 'IntersectionPropertyUI'
    const stripe = this.getSelectedComponent()
    if (!stripe) return this.propertyUI
    return this.idSelectedSubComponent === undefined
      ? agentOf(stripe).getPropertyUI()
      : 'StripeSectionPropertyUI'
  }
  /** When its pages close, a selected part is let go. */
  override notifyPropertyDialogShow(shown: boolean): boolean {
    super.notifyPropertyDialogShow(shown)
    if (shown || this.idSelectedComponent === undefined) return false
    this.pick({})
    return true
  }

  /** Crosswalks move and turn with the street; after the drag of a handle they are fitted to it. */
  override startTransform(kind: TransformType): SVGElement[] {
    return kind === transformType.dragHandle ? [] : this.findParticipatingCrosswalks()
  }
  override onShapeChangeAttribute(commands: ShapeCommand[]): void {
    this.snapCrosswalkCommands(commands)
  }
  override notifyDragDropStart(): void {
    this.applyUserSettings()
  }
  override notifyDragDropStop(): void {
    this.applyUserSettings()
  }

  /** Copies get keys of their own, and most edits join the streets of the layer anew. */
  override transactionPending(transaction: OpenTransaction): void {
    const { transactionType: type, commands } = transaction
    if (HARMLESS.includes(type)) return
    if (type === shapePaste || type === shapeCloneDrag) this.setMetadata(kvrMeta.key, 0)
    const [first] = commands
    const attribute = type === shapeChange && first && 'attributeName' in first && first.attributeName
    if (HARMLESS_ATTRIBUTES.includes(String(attribute))) return
    super.transactionPending(transaction)
    if (type !== shapeHandleDrag) return
    const fitted: ShapeCommand[] = []
    this.snapCrosswalkCommands(fitted)
    for (const command of fitted) transaction.commandAdd(command)
  }

  /** Only the axis is transformed: the copy is hidden, and has no key. */
  override cloneTransformed(matrix: AffineMatrix): SVGElement | undefined {
    const axis = this.axisAgent.cloneTransformed(matrix)
    if (!axis) return undefined
    const copy = this.clone()
    const agent = agentOf<Street>(copy)
    agent.removeMetadata(kvrMeta.key)
    copy.setAttribute(svgAttr.display, 'none')
    ;(agent.axisAgent as PathCore).setPath(agentOf<PathCore>(axis).getGeomSegments())
    return copy
  }
}

registerShape(agentName.street, Street)

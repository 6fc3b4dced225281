import { agentName } from '../../../tenum'
import type { GeomPoint, LineLike } from '../../../utility/GeomPoint'
import { registerShape } from '../../agents'
import type { MenuItem } from '../../types'
import { DimensionLine } from './dimensions'

/** An open line that the user draws: straight, bent or connected, with what stands on it. */
export class Axial extends DimensionLine {
  override propertyUI = 'AxialPropertyUI'
  /** The ends that an aligned line had before. */
  private unalignedEnds?: LineLike

  override getPropertyUI(): string {
    return this.path.getPropertyUI() ?? this.propertyUI
  }
  override hasViewVisibility(): boolean {
    return true
  }
  override isGroupable(): boolean {
    return true
  }
  override supportsMeasurementPointSnap(): boolean {
    return true
  }
  override canSetProfile(): boolean {
    return true
  }
  override canSetClosedPathProfile(): boolean {
    return true
  }
  override canConvertToStreet(): boolean {
    return true
  }
  override getCustomMenuItems(point: GeomPoint): MenuItem[] {
    const items: MenuItem[] = []
    this.path.addCustomSegmentMenus(items, point)
    return items
  }

  override drawComplete(): void {
    super.drawComplete()
    this.refreshNonCoreElements()
  }
  override onShapeAdd(): boolean {
    this.refreshNonCoreElements()
    return true
  }
  override onChangeUndo(): boolean {
    this.refreshNonCoreElements()
    return true
  }
  override onChangeRedo(): boolean {
    this.refreshNonCoreElements()
    return true
  }
  override notifyAdded(isFirstTime?: boolean): void {
    super.notifyAdded(isFirstTime)
    if (this.getShowLength()) this.writeLength()
  }

  override isAlignable(): boolean {
    return !!this.getSymbolAlign()
  }
  override alignAtPoint(point: GeomPoint): boolean {
    super.alignAtPoint(point)
    return true
  }
  /** It is laid onto the axis instead. */
  override setAlignmentRotation(): boolean {
    return false
  }
  /** Lays the line onto the axis; without one, back to where it was before it was first aligned. */
  override setAlignmentAxis(axis: LineLike | undefined): boolean {
    const [ptStart, ptStop] = [this.getPointStart(), this.getPointStop()]
    if (axis && ptStart && ptStop) this.unalignedEnds ??= { ptStart, ptStop }
    const ends = axis ?? this.unalignedEnds
    if (!ends) return false
    this.path.setPointStart(ends.ptStart)
    this.path.setPointStop(ends.ptStop)
    this.refreshNonCoreElements()
    return true
  }
}

registerShape(agentName.axial, Axial)

import { withSetbacks } from '../../../streets/transition/upgrade'
import { agentName, kvrMeta, role, TransactionType } from '../../../tenum'
import type { GeomPoint } from '../../../utility/GeomPoint'
import { UserSettings } from '../../../utility/UserSettings'
import { agentOf, registerShape } from '../../agents'
import type { MenuItem, ShapeCommand, ShapeTransaction } from '../../types'
import { intersectionItems, travelDirectionItem } from '../common/menu'
import { dropPattern, takesPattern } from '../street/drops'
import { TRANSITION_AREA } from './base'
import { TransitionMarks } from './marks'

const COPYING: readonly number[] = [TransactionType.shapePaste, TransactionType.shapeCloneDrag]

/** A short piece of road on which the stripes of one street go over into those of another. */
export class StreetTransition extends TransitionMarks {
  override version = 2
  override propertyUI = 'StreetTransitionPropertyUI'

  override initStart(): boolean {
    const core = this.getComponent(role.core)
    if (core) this.axis = core
    return !!core
  }
  override upgrade(): boolean {
    const offset = UserSettings.getSettingInStdU('interiorStripeSetback') ?? 48
    this.setComponents(withSetbacks(this.getComponents(), offset))
    return true
  }
  /** One that an undo brings back is complete, with the gaps that crossing streets have left in it. */
  override onShapeAdd(): boolean {
    if (!this.getComponent(TRANSITION_AREA)?.childElementCount) this.refreshNonCoreElements()
    return true
  }
  /** A copy is joined to nothing. */
  override notifyAdded(): void {
    this.connectStart(null)
    this.connectEnd(null)
    this.refreshNonCoreElements()
  }
  /** Before the streets are joined anew, a copy gives up the key and the streets of its original. */
  override transactionPending(transaction: ShapeTransaction): void {
    super.transactionPending(transaction)
    if (!COPYING.includes(transaction.transactionType)) return
    this.setMetadata(kvrMeta.key, 0)
    this.notifyAdded()
  }

  override canArrange(): boolean {
    return false
  }
  override canFlip(): boolean {
    return false
  }

  override isDropTarget(command: string, argument: string, point: GeomPoint): boolean {
    return command === 'patternset' && takesPattern(this, argument, point)
  }
  onDropCommand(command: string, argument: unknown, point?: GeomPoint): ShapeCommand[] {
    if (command !== 'patternset' || typeof argument !== 'string' || !point) return []
    return dropPattern(this, argument, point)
  }

  /** The pages of the selected part, or of the transition. */
  override getPropertyUI(): string | undefined {
    const key = this.idSelectedComponent
    if (key === undefined) return this.propertyUI
    const stripe = this.getSelectedComponent()
    if (stripe && this.idSelectedSubComponent !== undefined) return 'StripeSectionPropertyUI'
    if (stripe) return agentOf(stripe).getPropertyUI()
    if (this.findArea(key)) return 'IntersectionPropertyUI'
    return this.selectedRegion() && 'TransitionLanePropertyUI'
  }
  override getCustomMenuItems(): MenuItem[] {
    const region = this.selectedRegion()
    return region ? [travelDirectionItem(region.travelDir)] : intersectionItems(this)
  }
}

registerShape(agentName.streetTransition, StreetTransition)

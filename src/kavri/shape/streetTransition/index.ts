import { kavri } from '../../kavri'
import { nls } from '../../nls'
import type { StreetTransitionLike } from '../../streets/StreetLike'
import { withSetbacks } from '../../streets/transition/upgrade'
import { agentName, directionOfTravel, kvrMeta, role, Topic } from '../../tenum'
import { publish } from '../../topic'
import type { GeomPoint } from '../../utility/GeomPoint'
import type { GeomSize } from '../../utility/GeomSize'
import { UserSettings } from '../../utility/UserSettings'
import { agentOf, registerShape } from '../agents'
import { transitionMaker } from '../street/common/transitions'
import { dropPattern, takesPattern } from '../street/drops'
import type { MenuItem, ShapeCommand, ShapeTransaction } from '../types'
import { createStreetTransitionShape } from './create'
import { TransitionMarks } from './marks'

const text = nls.core

/** A short piece of road on which the stripes of one street go over into those of another. */
export class StreetTransition extends TransitionMarks implements StreetTransitionLike {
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
  override onShapeAdd(): boolean {
    this.refreshNonCoreElements()
    return true
  }
  /** A copy is joined to nothing. */
  override notifyAdded(): void {
    this.setMetadata(kvrMeta.key, 0)
    this.connectStart(null)
    this.connectEnd(null)
    this.refreshNonCoreElements()
  }
  override transactionPending(transaction: ShapeTransaction): void {
    transaction.streetRecompute = true
    const layer = this.getParentLayerName()
    if (layer) transaction.addRecomputeLayer(layer)
  }

  override dragShape(step: GeomSize): void {
    this.offset(step.cx, step.cy)
  }
  override canArrange(): boolean {
    return false
  }
  override canFlip(): boolean {
    return false
  }
  override notifySelected(): void {
    this.pick({})
    super.notifySelected()
  }
  override notifyUnselected(): void {
    this.pick({})
    super.notifyUnselected()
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
    if (region) {
      const { normal, notNormal } = directionOfTravel
      const value = region.travelDir === normal ? notNormal : normal
      const run = () =>
        kavri.transactor.changeAttributeSelectedShapes({ attributeName: 'DirectionOfTravel', value })
      return [{ id: 'changeTravelDirection', label: text.changeTravelDirection, run }]
    }
    const area = this.findArea(this.idSelectedComponent)
    if (!area) return []
    const items: MenuItem[] = []
    if (!area.isOverpass && !area.isUnderpass) {
      const id = area.suppressStripes ? 'interiorStripesShow' : 'interiorStripesHide'
      items.push({ id, label: text[id], run: () => publish(Topic.cmdInnerStripeVisibilityToggle) })
    }
    const id = area.isOverpass ? 'removeOverpass' : 'makeOverpass'
    return [...items, { id, label: text[id], run: () => publish(Topic.cmdOverpassToggle) }]
  }
}

registerShape(agentName.streetTransition, StreetTransition)
transitionMaker.create = createStreetTransitionShape

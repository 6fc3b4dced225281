/*
 * Turns clicks on a street into a choice of one part, held as a component key and, for a stripe, a
 * section number. Mouse-up writes the choice, getState and setState carry it in and out, and it is
 * dropped when the shape is selected or unselected. The getters look the record up again from the
 * stored key at each call, so they follow changes to the components.
 */
import { kavri } from '../../../kavri'
import { isStripe } from '../../../streets/components'
import { sectionNumberAt } from '../../../streets/picking'
import type { StreetComponent, StripeSection } from '../../../streets/records'
import { defaultDirection } from '../../../streets/regions'
import { sectionByNumber } from '../../../streets/stripePatterns'
import type { DirectionOfTravel, StripePattern } from '../../../tenum'
import type { DrawEvent, ShapeState } from '../../types'
import { StreetSetbacks } from './setbacks'

/** What a click has chosen of the shape. */
interface PickedPart {
  /**
   * One field serves areas, stripes and lanes alike; which kind it is shows only when the record
   * is looked up.
   */
  idSelectedComponent?: number
  idSelectedSubComponent?: number
}

/** A click on the selected shape chooses a part of it: an area, a stripe or a section of it, or a lane. */
export abstract class StreetPicking extends StreetSetbacks {
  abstract setDirectionOfTravel(direction: DirectionOfTravel): void

  override notifyMouseUp(event: DrawEvent): boolean {
    super.notifyMouseUp(event)
    const point = event.kavriUserPt
    const area = this._getIntersectionAreaAtPoint(point)
    const hit = this.getStripeInProximity(point, this._getStripeHitTestProximity())
    // A stripe can be hit by its geometry and yet have no element; such a stripe cannot be chosen,
    // and the click falls through to the lane.
    const isDrawn = !!hit && !!this.getComponentByKey(hit.stripe.key)
    const region = this.getRegionClosest(point)
    // An area wins over a stripe, and a stripe over the closest lane.
    const key = area?.key ?? (isDrawn ? hit.stripe.key : region?.key)
    if (key === undefined) {
      // With nothing hit and nothing chosen, the click is reported as not handled and no change is
      // published.
      if (this.idSelectedComponent === undefined) return false
      this.pick({})
    } else if (key !== this.idSelectedComponent) {
      this.pick({ idSelectedComponent: key })
      // The lane is picked first because setDirectionOfTravel is given no key. A nearby stripe,
      // even one not drawn, prevents this default.
      if (!area && !hit && region && !region.travelDir) this.setDirectionOfTravel(defaultDirection())
    } else if (isDrawn) {
      const number = sectionNumberAt(hit.stripe, point)
      // The first click takes the stripe, the second the section under the pointer, and a third on
      // that section returns to the whole stripe.
      const isSame = number === this.idSelectedSubComponent
      this.pick({ idSelectedComponent: key, idSelectedSubComponent: isSame ? undefined : number })
    } else this.pick({})
    kavri.diagramManager.publishSelectionChanged()
    return true
  }
  abstract getComponentByKey(key: number): SVGElement | null

  protected pick({ idSelectedComponent, idSelectedSubComponent }: PickedPart): void {
    // Both fields are overwritten, so a part left out of the argument is cleared and an old
    // section number cannot stay with a new component.
    this.idSelectedComponent = idSelectedComponent
    this.idSelectedSubComponent = idSelectedSubComponent
  }

  override getState(): ShapeState {
    const { idSelectedComponent, idSelectedSubComponent } = this
    return { idSelectedComponent, idSelectedSubComponent }
  }
  override setState(state: PickedPart | undefined): void {
    // A state whose component no longer exists clears the choice, section included.
    this.pick(this._getComponentItem(state?.idSelectedComponent) ? state! : {})
  }

  override notifySelected(): void {
    this.forgetPart()
    super.notifySelected()
  }
  override notifyUnselected(): void {
    this.forgetPart()
    super.notifyUnselected()
  }
  private forgetPart(): void {
    this.pick({})
    this.endTransform()
  }

  protected selectedRecord(): StreetComponent | undefined {
    return this._getComponentItem(this.idSelectedComponent)
  }
  /** The element of the selected stripe. */
  getSelectedComponent(): SVGElement | null {
    const key = this.idSelectedComponent
    return typeof key === 'number' ? this.getComponentByKey(key) : null
  }
  /** Percent. */
  getTransparency(): number {
    const selected = this.selectedRecord()
    const opacity = selected && 'opacity' in selected ? selected.opacity : undefined
    // An opacity of 0.75 gives 25; a part without a numeric opacity counts as opaque.
    return typeof opacity === 'number' ? Math.round(100 - 100 * opacity) : 0
  }
  /** The section of the selected stripe that is selected itself. */
  protected selectedSection(): StripeSection | undefined {
    const stripe = this.selectedRecord()
    return isStripe(stripe) ? sectionByNumber(stripe, this.idSelectedSubComponent) : undefined
  }
  /** What the pages of a stripe tell of: the selected section, or else all along its line. */
  private shownSections(): StripeSection[] {
    const stripe = this.selectedRecord()
    const section = this.selectedSection()
    // Without a selected section, all patterns of the primary line are used; a part that is not a
    // stripe gives an empty list.
    return section ? [section] : isStripe(stripe) ? stripe.primary.patterns : []
  }
  getStripePattern(): StripePattern | '' {
    return this.shownSections()[0]?.pattern ?? ''
  }
  /** 0 where nothing of what is selected has dashes. */
  getStripeDashLength(): number {
    // Takes the first section with a dash length other than 0, so a solid section before a dashed
    // one is passed over. The gap is searched for separately and may come from another section.
    return this.shownSections().find(({ dashLength }) => dashLength)?.dashLength ?? 0
  }
  getStripeGapLength(): number {
    return this.shownSections().find(({ gapLength }) => gapLength)?.gapLength ?? 0
  }
}

/*
 * Answers questions about a transition by point or by key: the stripe or lane at a place, the
 * rotation and lines to align to there, and the stripes of the joined streets that a stripe meets.
 * Point queries take the current section and hand it to the geometry lookups. Queries for
 * connected stripes go through the connection record to the street at that end. Records are handed
 * out as copies.
 */
import type { RegionRecord, StripeRecord } from '../../../streets/records'
import type { ConnectedStripe, StripeAtPoint } from '../../../streets/StreetLike'
import {
  isTransitionRegion,
  lineAcrossLane,
  lineAcrossTransition,
  regionAt,
  rotationAt,
  stripeAt,
  widthOfTransition,
} from '../../../streets/transition/lookup'
import type { TransitionRegion } from '../../../streets/transition/records'
import type { DirectionOfTravel } from '../../../tenum'
import type { GeomLine } from '../../../utility/GeomLine'
import { readPolyArc } from '../../../utility/GeomPath'
import type { GeomPoint } from '../../../utility/GeomPoint'
import type { BoxLike } from '../../../utility/GeomRect'
import { UserSettings } from '../../../utility/UserSettings'
import { boxAround } from '../../partBoxes'
import { TransitionBase } from './base'

/**
 * Read at each call, so a changed setting counts from the next lookup on.
 */
export const standardDirection = () => UserSettings.getSetting('dirOfTravel') as DirectionOfTravel

/** What others ask a transition about its stripes, its lanes and the streets around it. */
export abstract class TransitionLookups extends TransitionBase {
  override getStripeClosest(point: GeomPoint): StripeAtPoint | undefined {
    // The caller gets a copy and can alter it without changing the record that the lookup found.
    return structuredClone(stripeAt(this.getSection(), point))
  }
  override getStripeInProximity(point: GeomPoint, proximity: number): StripeAtPoint | undefined {
    return structuredClone(stripeAt(this.getSection(), point, proximity))
  }
  /** The record has an outline in place of a centre line. */
  override getRegionClosest(point: GeomPoint): RegionRecord | undefined {
    return structuredClone(regionAt(this.getSection(), point)) as RegionRecord | undefined
  }
  override isPointInShape(point: GeomPoint, tolerance = 0): boolean {
    const section = this.getSection()
    // The tolerance widens the stripes but not the lanes, for which the point itself has to match.
    return !!regionAt(section, point) || !!stripeAt(section, point, tolerance)
  }
  getStreetWidth(): number {
    return widthOfTransition(this.getSection())
  }
  override getUntransformedBoundingBox(): BoxLike | undefined {
    const borders = [true, false].map((isFirst) => readPolyArc(this.getBorderPathData(isFirst) ?? ''))
    const boxes = [this.getAxisPath(), ...borders].map((path) => path.getBoundingBox())
    return boxAround(boxes)
  }

  /** Lanes with their colours as streets name them. */
  override getAdjacentRegions(stripeKey: number) {
    const section = this.getSection()
    const at = section.findIndex(({ key }) => key === stripeKey)
    const regionNextTo = (index: number) => {
      // Without this check an unknown stripe, at index -1, would get the first record of the
      // section as its next lane.
      const region = at < 0 ? undefined : section[index]
      return isTransitionRegion(region) ? asStreetRegion(region) : null
    }
    return { previous: regionNextTo(at - 1), next: regionNextTo(at + 1) }
  }

  getConnectedStripeAtStart(key: number): ConnectedStripe | undefined {
    const stripeKey = this.findConnection(key)?.stripeStartKey
    return this.connectedStripe(0, stripeKey, this.isAtStartOf('streetStart'))
  }
  getConnectedStripeAtEnd(key: number): ConnectedStripe | undefined {
    const stripeKey = this.findConnection(key)?.stripeStopKey
    // Negated, unlike at the start: a transition leads away from its first street but into its
    // second, so a second street joined at its own start runs the same way as the transition.
    return this.connectedStripe(1, stripeKey, !this.isAtStartOf('streetStop'))
  }
  private connectedStripe(
    index: 0 | 1,
    key: number | undefined,
    backwards: boolean,
  ): ConnectedStripe | undefined {
    const streets = this.getConnectedStreets()
    // With one end free the list holds a single street, whose index no longer tells the end it
    // belongs to, so nothing is returned.
    const street = streets.length === 2 ? streets[index] : undefined
    const stripe = street?.getStripes().find((record: StripeRecord) => record.key === key)
    if (!street || !stripe) return undefined
    const gpaStripe = readPolyArc(stripe.primary.profile)
    return { ...structuredClone(stripe), backwards, gpaStripe, streetKey: street.getKey() }
  }

  override getAlignmentRotation(point: GeomPoint): number {
    return rotationAt(this.getSection(), point, this.isAtStartOf('streetStart'))
  }
  override getStreetAlignmentAxis(point: GeomPoint): GeomLine | undefined {
    return lineAcrossTransition(this.getSection(), point)
  }
  override getLaneAlignmentAxis(point: GeomPoint): GeomLine | undefined {
    return lineAcrossLane(this.getSection(), point, !this.isAtStartOf('streetStop'), standardDirection())
  }
}

function asStreetRegion(region: TransitionRegion): RegionRecord {
  // The colour is added under the name `fillColor`, while `color` stays on the copy as well.
  return { ...structuredClone(region), fillColor: region.color } as object as RegionRecord
}

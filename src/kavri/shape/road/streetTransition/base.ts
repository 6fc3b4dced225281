/*
 * Keeps what a transition knows in the metadata of its element: the two streets it joins, the
 * connections between their stripes, and the components laid out from these. A change runs one
 * way: joining an end clears the connections, updateStripeConnections fits the axis to the streets
 * and stores new connections, and updateStripeMetadata lays out components from the stored
 * connections and axis. Drawing is left to the subclass through refreshNonCoreElements. The
 * streets are stored by key and looked up in the layer at each use, so an element outside a layer
 * has no joined streets.
 */
import { areasOf, largestKey } from '../../../streets/components'
import type { StreetComponent, StripeRecord } from '../../../streets/records'
import type { StreetHints, StreetLike } from '../../../streets/StreetLike'
import { connectStripes } from '../../../streets/transition/connect'
import { withEnds } from '../../../streets/transition/curves'
import { axisEnd, type JoinedStreet } from '../../../streets/transition/joinedStreet'
import { layOutTransition, type TransitionSection } from '../../../streets/transition/layout'
import { sectionOf } from '../../../streets/transition/lookup'
import {
  type ConnectionItem,
  connectionsOf,
  noStatus,
  type StripeConnection,
  type StripeStatus,
} from '../../../streets/transition/records'
import { kvrAttr, kvrMeta, type TransitionType, transitionType } from '../../../tenum'
import { agentOf } from '../../agents'
import type { StreetShape } from '../common'
import { StreetCommon } from '../common'
import { layerOf } from '../common/layer'
import { joinedStreet } from './joinedStreet'

export const TRANSITION_AREA = 'transitionArea'

/** Keys of the metadata besides those that streets have too. */
export const META = {
  streetStart: 'streetStart',
  streetStartEnd: 'streetStartEnd',
  streetStop: 'streetStop',
  streetStopEnd: 'streetStopEnd',
  stripeConnections: 'stripeConnections',
  stripeStatus: 'stripeStatus',
  stripes: 'stripes',
  transitionType: 'transitionType',
} as const

/** Where a transition is joined, and what it joins. */
export abstract class TransitionBase extends StreetCommon {
  abstract refreshNonCoreElements(): void

  override getComponents(): StreetComponent[] {
    // When nothing is stored this is a fresh list, and what is added to it is not kept;
    // setComponents is the way to store.
    return this.getMetadataRef<StreetComponent[]>(META.stripes) ?? []
  }
  override setComponents(components: readonly (StreetComponent | TransitionSection)[]): void {
    this.setMetadata(META.stripes, components)
  }
  /** The same records as what they are: regions have an outline here, and no centre line. */
  getSection(): TransitionSection[] {
    return sectionOf(this.getComponents())
  }
  override getStripes(): StripeRecord[] {
    // The components come from the stored list itself, so callers get copies that they can change
    // without touching it.
    return structuredClone(super.getStripes())
  }
  getComponentByKey(key: number): SVGElement | null {
    // The search stays among the direct children of the area, so a key attribute deeper inside a
    // component is not taken for one.
    const area = this.getComponent(TRANSITION_AREA)
    return area?.querySelector<SVGElement>(`:scope > [${kvrAttr.key}="${key}"]`) ?? null
  }
  override getNextComponentKey(): number {
    // With no counter stored, keys go on from the largest one in the connections: if that is 7,
    // this returns 8 and stores 9. Each call uses up a key, so don't call it just to look.
    const next = Number(this.getMetadata(kvrMeta.nextKey)) || largestKey(this.getConnections() as never) + 1
    this.setMetadata(kvrMeta.nextKey, next + 1)
    return next
  }

  /** The stored list itself. */
  getConnections(): ConnectionItem[] {
    return this.getMetadataRef<ConnectionItem[]>(META.stripeConnections) ?? []
  }
  findConnection(key: number | undefined): StripeConnection | undefined {
    return connectionsOf(this.getConnections()).find((one) => one.key === key)
  }
  getStatus(): StripeStatus {
    return this.getMetadata<StripeStatus>(META.stripeStatus) ?? noStatus()
  }
  storeConnections(items: readonly ConnectionItem[], status: StripeStatus): void {
    // Items and status belong together, so they are written in one metadata transaction.
    this.beginMetaDataTransaction()
    this.setMetadata(META.stripeConnections, items)
    this.setMetadata(META.stripeStatus, status)
    this.endMetaDataTransaction()
  }

  getHints(): StreetHints | undefined {
    return this.getMetadata('hints')
  }
  getTransitionType(): TransitionType {
    const { followAxis, offsetArc } = transitionType
    // Whatever is not offsetArc, also a missing value, counts as followAxis.
    return this.getMetadata(META.transitionType) === offsetArc ? offsetArc : followAxis
  }
  setTransitionType(type: TransitionType): void {
    this.setMetadata(META.transitionType, type)
  }

  private findStreet(end: 'streetStart' | 'streetStop'): StreetShape | undefined {
    const key = this.getMetadata<number>(META[end])
    // A missing key, a key of 0 and an element outside a street layer all count as a free end.
    const street = typeof key === 'number' && key ? layerOf(this.node)?.getStreetByKey(key) : undefined
    return street ? agentOf<StreetShape>(street) : undefined
  }
  /** That at the start, then that at the stop: two when the transition is joined at both ends. */
  getConnectedStreets(): StreetShape[] {
    // A free end leaves no gap: if just the stop is joined, its street is at index 0.
    return [this.findStreet('streetStart'), this.findStreet('streetStop')].filter((street) => !!street)
  }
  /** Nothing when an end is free. */
  getJoinedStreets(): [JoinedStreet, JoinedStreet] | undefined {
    const [start, stop] = [this.findStreet('streetStart'), this.findStreet('streetStop')]
    if (!start || !stop) return undefined
    return [
      joinedStreet(start, this.isAtStartOf('streetStart')),
      joinedStreet(stop, this.isAtStartOf('streetStop')),
    ]
  }
  /** Whether the transition is joined to the start of that street's axis. */
  isAtStartOf(end: 'streetStart' | 'streetStop'): boolean {
    return !!this.getMetadata(`${end}End`)
  }
  /**
   * Whether the street's axis runs against the direction from start to stop. The street at the
   * start should run towards the transition, so it is backwards when joined at its own start; the
   * one at the stop should run away from it, so it is backwards when joined at its own end. A
   * street that is not joined gives false.
   */
  streetIsBackwards(street: StreetLike): boolean {
    const key = street.getKey()
    if (key === this.getMetadata(META.streetStart)) return this.isAtStartOf('streetStart')
    return key === this.getMetadata(META.streetStop) && !this.isAtStartOf('streetStop')
  }

  connectStart(streetKey: number | null, atStreetStart = false): void {
    this.connectEndOf('streetStart', streetKey, atStreetStart)
  }
  connectEnd(streetKey: number | null, atStreetStart = false): void {
    this.connectEndOf('streetStop', streetKey, atStreetStart)
  }
  /** With another street, nothing of what was joined before is left. */
  private connectEndOf(end: 'streetStart' | 'streetStop', key: number | null, atStart: boolean): void {
    this.beginMetaDataTransaction()
    this.setMetadata(META[end], key ?? undefined)
    this.setMetadata(META[`${end}End`], atStart)
    // updateStripeConnections passes the stored connections on to connectStripes, so the old ones
    // have to be gone before it runs.
    this.setMetadata(META.stripeConnections, [])
    this.updateStripeConnections()
    // Must come after updateStripeConnections, since the layout reads the stored connections and
    // the axis that it has just fitted.
    this.updateStripeMetadata()
    this.endMetaDataTransaction()
  }

  /** Joins the stripes of the two streets anew, as far as something has changed. */
  updateStripeConnections(): void {
    const streets = this.getJoinedStreets()
    if (!streets) {
      this.storeConnections([], noStatus())
      // This drops the areas too, which updateStripeMetadata would otherwise carry over.
      this.setComponents([])
      return
    }
    const [start, stop] = streets
    const core = withEnds(this.getAxisPath(), axisEnd(start), axisEnd(stop))
    // The ends of the axis follow the joined streets, so a street that has moved takes the
    // transition with it. The layout later reads this path.
    this.axisAgent.setPath(core.arrSegments)
    const before = { items: this.getConnections(), status: this.getStatus() }
    // The present items and status go in as the state to start from, and new keys are drawn from
    // the transition's own counter.
    const { items, status } = connectStripes(start, stop, before, () => this.getNextComponentKey())
    this.storeConnections(items, status)
  }
  /** Lays the stripes and what lies between them out along their ways. */
  updateStripeMetadata(): void {
    const streets = this.getJoinedStreets()
    const section =
      streets &&
      layOutTransition(this.getConnections(), ...streets, this.getAxisPath(), this.getTransitionType(), () =>
        this.getNextComponentKey(),
      )
    // The laid-out records are replaced, while the areas among the present components are carried
    // over. With a free end there is no layout and the areas alone remain.
    this.setComponents([...(section ?? []), ...areasOf(this.getComponents())])
  }
  /** After a change of the connections or of the way. */
  protected redraw(): void {
    // The records come first, so that the drawing shows the new layout.
    this.updateStripeMetadata()
    this.refreshNonCoreElements()
  }
}

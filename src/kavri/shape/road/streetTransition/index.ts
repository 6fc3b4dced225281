import type { _PosnBase } from '../../../position/_PosnBase'
import { areasOf, largestKey } from '../../../streets/components'
import { isSame } from '../../../streets/engine/isSame'
import type { MedianCapArea } from '../../../streets/medianCaps'
import { copyOf, type Editable, type RegionRecord, type StreetComponent } from '../../../streets/records'
import type {
  ConnectedStripe,
  StreetHints,
  StreetLike,
  StreetTransitionLike,
  StripeAtPoint,
} from '../../../streets/StreetLike'
import { restyleStripe, type StripeLines } from '../../../streets/stripePatterns'
import { connectStripes } from '../../../streets/transition/connect'
import { withEnds } from '../../../streets/transition/curves'
import type { EditedTransition } from '../../../streets/transition/edits'
import { removeConnection } from '../../../streets/transition/edits'
import type { JoinedStreet } from '../../../streets/transition/joinedStreet'
import { axisEnd } from '../../../streets/transition/joinedStreet'
import type { TransitionSection } from '../../../streets/transition/layout'
import { layOutTransition } from '../../../streets/transition/layout'
import {
  isTransitionRegion,
  lineAcrossLane,
  lineAcrossTransition,
  regionAt,
  rotationAt,
  sectionOf,
  stripeAt,
  widthOfTransition,
} from '../../../streets/transition/lookup'
import type {
  ConnectionItem,
  StripeConnection,
  StripeStatus,
  TransitionRegion,
} from '../../../streets/transition/records'
import { connectionsOf, isConnection, noStatus } from '../../../streets/transition/records'
import { withSetbacks } from '../../../streets/transition/upgrade'
import type { DirectionOfTravel, StripePattern, TransformType, TransitionType } from '../../../tenum'
import {
  agentName,
  kvrAttr,
  kvrMeta,
  role,
  svgAttr,
  TransactionType,
  transformType,
  transitionType,
} from '../../../tenum'
import type { GeomLine } from '../../../utility/GeomLine'
import { readPolyArc } from '../../../utility/GeomPath'
import type { GeomPoint } from '../../../utility/GeomPoint'
import type { BoxLike } from '../../../utility/GeomRect'
import type { GeomSize } from '../../../utility/GeomSize'
import { UserSettings } from '../../../utility/UserSettings'
import { agentOf, registerShape } from '../../agents'
import type { DragHandleDef } from '../../DragHandleDef'
import { boxAround } from '../../partBoxes'
import type { ActionButtonDefs, DragOptions, MenuItem, ShapeCommand, ShapeTransaction } from '../../types'
import type { StreetShape } from '../common'
import { StreetCommon } from '../common'
import { intersectionItems, travelDirectionItem } from '../common/menu'
import { asStreetOrTransition, layerOf } from '../roles'
import { dropPattern, takesPattern } from '../street/drops'
import { refreshLaneFills } from '../streetFills'
import { dragByHandle } from './dragging'
import { capMedians, drawTransition } from './drawing'
import { handlesOf } from './handles'
import { joinedStreet } from './joinedStreet'
import { selectionMarksOf, standardDirection } from './marks'
import { META, TRANSITION_AREA } from './names'
import { PosnStreetTransition } from './position'

const COPYING: readonly number[] = [TransactionType.shapePaste, TransactionType.shapeCloneDrag]

/** A short piece of road on which the stripes of one street go over into those of another. */
export class StreetTransition extends StreetCommon implements StreetTransitionLike {
  override version = 2
  override propertyUI = 'StreetTransitionPropertyUI'

  // The transition as a shape.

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

  // Where a transition is joined, and what it joins.

  override getComponents(): readonly StreetComponent[] {
    return this.getMetadataRef<StreetComponent[]>(META.stripes) ?? []
  }
  override setComponents(components: readonly (StreetComponent | TransitionSection)[]): void {
    this.setMetadata(META.stripes, components)
  }
  /** The same records as what they are: regions have an outline here, and no centre line. */
  getSection(): TransitionSection[] {
    return sectionOf(this.getComponents())
  }
  getComponentByKey(key: number): SVGElement | null {
    const area = this.getComponent(TRANSITION_AREA)
    return area?.querySelector<SVGElement>(`:scope > [${kvrAttr.key}="${key}"]`) ?? null
  }
  override getNextComponentKey(): number {
    const next = Number(this.getMetadata(kvrMeta.nextKey)) || largestKey(this.getConnections()) + 1
    this.setMetadata(kvrMeta.nextKey, next + 1)
    return next
  }

  /** The stored records, to be read. */
  getConnections(): readonly ConnectionItem[] {
    return this.getMetadataRef<ConnectionItem[]>(META.stripeConnections) ?? []
  }
  findConnection(key: number | undefined): StripeConnection | undefined {
    return connectionsOf(this.getConnections()).find((one) => one.key === key)
  }
  /** The door through which they are changed; false where none has the key. Nothing is drawn yet. */
  changeConnection(key: number | undefined, edit: (connection: Editable<StripeConnection>) => void): boolean {
    const connection = this.findConnection(key)
    if (!connection) return false
    edit(connection as Editable<StripeConnection>)
    this.setMetadata(META.stripeConnections, this.getConnections())
    return true
  }
  getStatus(): StripeStatus {
    return this.getMetadata<StripeStatus>(META.stripeStatus) ?? noStatus()
  }
  storeConnections(items: readonly ConnectionItem[], status: StripeStatus): void {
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
    return this.getMetadata(META.transitionType) === offsetArc ? offsetArc : followAxis
  }
  setTransitionType(type: TransitionType): void {
    this.setMetadata(META.transitionType, type)
  }

  private findStreet(end: 'streetStart' | 'streetStop'): StreetShape | undefined {
    const key = this.getMetadata<number>(META[end])
    return typeof key === 'number' && key
      ? asStreetOrTransition(layerOf(this.node)?.getStreetByKey(key))
      : undefined
  }
  /** That at the start, then that at the stop: two when the transition is joined at both ends. */
  getConnectedStreets(): StreetShape[] {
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
    this.setMetadata(META.stripeConnections, [])
    this.updateStripeConnections()
    this.updateStripeMetadata()
    this.endMetaDataTransaction()
  }

  /** Joins the stripes of the two streets anew, as far as something has changed. */
  updateStripeConnections(): void {
    const streets = this.getJoinedStreets()
    if (!streets) {
      this.storeConnections([], noStatus())
      this.setComponents([])
      return
    }
    const [start, stop] = streets
    const core = withEnds(this.getAxisPath(), axisEnd(start), axisEnd(stop))
    this.axisAgent.setPath(core.arrSegments)
    const before = { items: this.getConnections(), status: this.getStatus() }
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
    this.setComponents([...(section ?? []), ...areasOf(this.getComponents())])
  }
  /** After a change of the connections or of the way. */
  redraw(): void {
    this.updateStripeMetadata()
    this.refreshNonCoreElements()
  }

  // What others ask a transition about its stripes, its lanes and the streets around it.

  override getStripeClosest(point: GeomPoint): StripeAtPoint | undefined {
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
    return this.connectedStripe(1, stripeKey, !this.isAtStartOf('streetStop'))
  }
  private connectedStripe(
    index: 0 | 1,
    key: number | undefined,
    backwards: boolean,
  ): ConnectedStripe | undefined {
    const streets = this.getConnectedStreets()
    const street = streets.length === 2 ? streets[index] : undefined
    const stripe = street?.getStripes().find((record) => record.key === key)
    if (!street || !stripe) return undefined
    const gpaStripe = readPolyArc(stripe.primary.profile)
    return { ...stripe, backwards, gpaStripe, streetKey: street.getKey() }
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

  // Draws the records of a transition.

  refreshNonCoreElements(): void {
    drawTransition(this)
  }
  refreshLaneFillShapes(): void {
    const area = this.getComponent(TRANSITION_AREA)
    if (area) refreshLaneFills(this, area)
  }
  applyMedianEndcaps(areas: readonly MedianCapArea[]): void {
    capMedians(this, areas)
  }

  // Reads and changes the stripe or lane that is selected: property pages and tools call these by name.

  protected selectedRegion(): TransitionRegion | undefined {
    const record = this.getSection().find(({ key }) => key === this.idSelectedComponent)
    return record && record.__serializedType !== 'stripe' ? record : undefined
  }
  protected selectedConnection(): StripeConnection | undefined {
    return this.findConnection(this.idSelectedComponent)
  }

  /** Changes the records of the selected part, which others may not share, and shows it. */
  private editSelected(fields: Partial<TransitionRegion>): void {
    const items = this.getConnections().map((item) =>
      item.key === this.idSelectedComponent && !isConnection(item) ? { ...item, ...fields } : item,
    )
    this.storeConnections(items, this.getStatus())
    this.redraw()
  }
  private editConnection(
    key: number | undefined,
    edit: (connection: Editable<StripeConnection>) => void,
  ): void {
    if (this.changeConnection(key, edit)) this.redraw()
  }

  override getPrimaryColor(): string | undefined {
    const stripe = this.getSelectedComponent()
    return stripe ? agentOf(stripe).getEffectiveAttribute(svgAttr.stroke) : this.getStrokeColor()
  }
  override setPrimaryColor(color: string | undefined): void {
    if (this.idSelectedComponent === undefined) this.setStrokeColor(color)
    else this.editConnection(this.idSelectedComponent, (connection) => (connection.color = color))
  }
  override getFillColor(): string | undefined {
    return this.selectedRegion()?.color
  }
  override setFillColor(color: string | undefined): void {
    if (color) this.editSelected({ color })
  }
  /** Percent. What isn't one makes the lane invisible. */
  setTransparency(percent: unknown): void {
    const value = Number(percent)
    const isValid = value >= 0 && value <= 100
    this.editSelected({ opacity: isValid ? 1 - value / 100 : 0 })
  }
  getDirectionOfTravel(): DirectionOfTravel | undefined {
    return this.selectedRegion()?.travelDir
  }
  override setDirectionOfTravel(travelDir: DirectionOfTravel): void {
    this.editSelected({ travelDir })
  }
  getStripeWidth(): number {
    return this.selectedConnection()?.width ?? 4
  }
  setStripeWidth(width: number): void {
    this.editConnection(this.idSelectedComponent, (connection) => (connection.width = width))
  }

  override readStripe(key: number): Editable<StripeLines> | undefined {
    const patterns = this.findConnection(key)?.patterns
    const profile = this.getStripePathDataPrimary(key) ?? ''
    return patterns && { primary: { profile, patterns: copyOf(patterns) } }
  }
  /** A connection that was painted isn't restyled by its street any more. */
  override writeStripe(key: number, { primary: { patterns } }: Editable<StripeLines>): void {
    this.editConnection(key, (connection) => {
      if (isSame(connection.patterns, patterns)) return
      connection.patterns = patterns
      connection.autoPattern = false
    })
  }
  /** Painted as a whole, a connection keeps the lengths of its first section. */
  override setStripePatternByKey(pattern: StripePattern, key: number): void {
    if (this.selectedSectionNumber() !== undefined) super.setStripePatternByKey(pattern, key)
    else
      this.editStripe(key, (lines) => {
        lines.primary.patterns.splice(1)
        restyleStripe(lines, pattern)
      })
  }

  /** Runs an edit of the connections; false when it refuses or an end of the transition is free. */
  editConnections(edit: (transition: EditedTransition) => boolean): boolean {
    const streets = this.getJoinedStreets()
    if (!streets) return false
    const [start, stop] = streets
    const items = [...this.getConnections()]
    const transition: EditedTransition = { start, stop, items, status: this.getStatus() }
    if (!edit(transition)) return false
    this.storeConnections(transition.items, transition.status)
    return true
  }
  /** Both stripes that the connection joined stay free. */
  removeAndPreventConnection(key: number): void {
    if (this.editConnections((transition) => removeConnection(transition, key))) this.redraw()
  }
  deleteStripeConnection(execute = true): ShapeCommand | undefined {
    return this.partCommand(execute, (transition, key) => transition.removeAndPreventConnection(key))
  }
  /** Deletes the selected stripe; without one, the transition. */
  override deletionCommandsPrepare(commands: ShapeCommand[]): void {
    if (this.getSelectedComponent()) {
      commands.push(this.deleteStripeConnection(false)!)
      return
    }
    const count = commands.length
    super.deletionCommandsPrepare(commands)
    // Its place among the streets follows from their kind, not from the neighbours of that moment.
    if (commands.length > count) Object.assign(commands.at(-1)!, { idNextShape: '' })
  }

  // By which handles the transition, its stripes and its joints are changed.

  override getDragHandleDefs(): DragHandleDef[] {
    return handlesOf(this)
  }
  override getActionButtonDefs(): ActionButtonDefs | undefined {
    return this.axisAgent.getActionButtonDefs()
  }

  // Moves the transition, and whatever of it has a handle.

  override getPosition(): PosnStreetTransition {
    return new PosnStreetTransition({
      startStreet: this.getMetadata(META.streetStart),
      startStreetEnd: this.getMetadata(META.streetStartEnd),
      core: this.axisAgent.getPosition(),
      stopStreet: this.getMetadata(META.streetStop),
      stopStreetEnd: this.getMetadata(META.streetStopEnd),
      stripeConnections: structuredClone(this.getConnections()),
      stripes: structuredClone(this.getComponents()),
      stripeStatus: this.getStatus(),
      transitionType: this.getMetadata(META.transitionType),
    })
  }
  override setPosition(record: _PosnBase): void {
    const position = record as PosnStreetTransition
    if (position.core) this.axisAgent.setPosition(position.core)
    this.beginMetaDataTransaction()
    this.setMetadata(META.streetStart, position.startStreet)
    this.setMetadata(META.streetStartEnd, position.startStreetEnd)
    this.setMetadata(META.streetStop, position.stopStreet)
    this.setMetadata(META.streetStopEnd, position.stopStreetEnd)
    this.setMetadata(META.transitionType, position.transitionType)
    this.storeConnections(structuredClone(position.stripeConnections), position.stripeStatus)
    this.setComponents(structuredClone(position.stripes))
    this.redraw()
    this.endMetaDataTransaction()
  }
  /** The ends stay with the streets that they are joined to. */
  override offset(dx: number, dy: number): void {
    this.axisAgent.offset(dx, dy)
    this.updateStripeConnections()
    this.redraw()
  }
  override get isDraggedAsItIs(): boolean {
    return false
  }
  /** Its streets are dragged too, but after it: until they are joined anew, only its picture moves. */
  override dragShape(step: GeomSize, { cx, cy }: GeomSize, _start: unknown, isFinal: boolean): void {
    this.pick({})
    const pavement = `[${kvrAttr.agent}="${agentName.streetSurface}"] > [${kvrAttr.linkId}="${this.getKey()}"]`
    this.node.parentElement?.querySelector(pavement)?.setAttribute(svgAttr.opacity, '0')
    this.axisAgent.offset(step.cx, step.cy)
    this.getComponent(TRANSITION_AREA)?.setAttribute(svgAttr.transform, `translate(${cx},${cy})`)
    if (isFinal) this.refreshNonCoreElements()
  }
  override rotate(angleDeg: number, ptPivot: GeomPoint = this.getCenter()): void {
    this.axisAgent.rotate(angleDeg, ptPivot)
    this.refreshNonCoreElements()
  }
  /** The streets that it joins, and the crosswalks on all of them. Its handles leave them where they are. */
  override startTransform(kind: TransformType): SVGElement[] {
    if (kind === transformType.dragHandle) return []
    const streets = this.getConnectedStreets().flatMap((street) => [
      street.node,
      ...(street.startTransform(kind) ?? []),
    ])
    return [...streets, ...this.findParticipatingCrosswalks()]
  }

  override dragHandle(
    start: _PosnBase | undefined,
    handle: DragHandleDef,
    dx: number,
    dy: number,
    options: DragOptions,
  ): void {
    dragByHandle(this, start, handle, dx, dy, options)
  }

  // What shows that the transition, or a part of it, is selected.

  override getSelectionMarksShape(): SVGElement {
    return selectionMarksOf(this)
  }
}

function asStreetRegion(region: TransitionRegion): RegionRecord {
  return { ...region, fillColor: region.color } as object as RegionRecord
}

registerShape(agentName.streetTransition, StreetTransition)

/*
 * Holds the reference points of the network and the points measured from them as two metadata
 * lists on its node, and draws both from there. Edits write the lists first and then call
 * refreshNonCoreElements, which solves the measured points anew and brings the markers and crosses
 * in line. The selected key, the shaded pair and the unit conversion live in fields of the agent
 * and are not part of the lists. Clicks and drops set the selected key; nudging, handles, deletion
 * and action buttons then go by that one point.
 */
import { storedRecords } from '../../../measuring/lengths'
import { isOnCanvas } from '../../../measuring/markers'
import { type FieldMeasurements, triangulationEntry } from '../../../measuring/record'
import {
  inLabelOrder,
  type NetworkRecord,
  pointsByLabel,
  type ReferenceEntry,
  referenceLabel,
  solve,
  type TriangulatedPoint,
  withoutReference,
} from '../../../measuring/triangulation'
import { type _PosnBase, PosnTriangulationNetwork } from '../../../position'
import { agentName, HandleBehavior, kvrAttr, kvrMeta, role, svgAttr } from '../../../tenum'
import type { GeomPoint } from '../../../utility/GeomPoint'
import { type BoxLike, GeomRect } from '../../../utility/GeomRect'
import type { GeomSize } from '../../../utility/GeomSize'
import { parseToGeomPoint } from '../../../utility/Utility'
import { createSvgElement } from '../../../utility/UtilitySvg'
import { agentOf, registerShape } from '../../agents'
import { toBox } from '../../base/box'
import { changeCommand, changeShape } from '../../changeShape'
import type { DragHandleDef } from '../../DragHandleDef'
import { writeAttributes } from '../../elements'
import { kavri } from '../../engine'
import { compose } from '../../mixin'
import { _MixinActionButtonRect } from '../../mixins/_MixinActionButtonRect'
import { _MixinLifeCycle } from '../../mixins/_MixinLifeCycle'
import { _MixinResolutionDependent } from '../../mixins/_MixinResolutionDependent'
import { movedBy } from '../../movedBy'
import { boxAround } from '../../partBoxes'
import type { FieldMeasurement, MeasuredPoints, Network } from '../../roles'
import { _ShapeBase, type PointsToUnits, type StoreArguments } from '../../ShapeBase'
import type {
  ActionButtonDefs,
  ClickTarget,
  DrawEvent,
  MoveScope,
  ShapeCommand,
  ShapeState,
} from '../../types'
import { labelSize, lineWidth } from '../sizes'
import { createDimensionLines, createDropTarget, createShade, drawMeasuredPoints } from './parts'
import { createReferencePoint, ReferencePoint } from './referencePoint'

const REFERENCES = kvrMeta.triangNetRefPts
const MEASURED = kvrMeta.triangNetMeasPts
const { refPts, measPts } = role.triangulationNetwork
/**
 * Matches the group of a marker, so that a hit on its circle, crosshair or label can be traced up
 * to it.
 */
const MARKER = `g[${kvrAttr.agent}="${agentName.referencePoint}"]`

/**
 * Travels through getState and setState, apart from the metadata that getPosition and setPosition
 * carry.
 */
interface NetworkState {
  selectedRefPtKey: number | undefined
}

/** All reference points of the diagram, and the points that were measured from pairs of them. */
export class TriangulationNetwork
  extends compose(_ShapeBase, _MixinLifeCycle, _MixinResolutionDependent, _MixinActionButtonRect)
  implements Network, FieldMeasurement, MeasuredPoints
{
  override version = 2
  override propertyUI = 'triangulationNetworkPropertyUI'
  /**
   * What the drop area accepts. The network itself takes less: isDropTarget agrees only to the
   * command that adds a reference point.
   */
  readonly commandsAccepted = ['addRefPtCmd', 'symbol']
  /** Of the reference point that was pressed, on which keys act. Keys count from 1 along the list. */
  private selectedRefPtKey: number | undefined
  /** The labels of the pair whose side is shaded, the lower one first. */
  private shadedPair: string[] = []
  /**
   * Leaves sizes as they are until onResolutionChange brings the real conversion, so drawing
   * before that works but takes points for user units.
   */
  private toUserUnits: PointsToUnits = (points) => points

  // ── Life cycle.

  override initStart(): boolean {
    // Both groups must exist, because drawing and colouring later use them without a check.
    return !!this.getComponent(refPts) && !!this.getComponent(measPts)
  }
  override initNew(): boolean {
    // Only the reference list starts out empty. The measured list stays absent, which
    // getStoredPoints reports as undefined.
    this.setMetadata(REFERENCES, [])
    return true
  }
  override upgrade(): boolean {
    // Without a stored list the optional call gives undefined, so the upgrade makes no empty one.
    this.setMetadata(MEASURED, this.getStoredPoints()?.map(inLabelOrder))
    return true
  }
  override initExisting(): boolean {
    // Numbers the keys anew by place in the list, so stored keys 1 and 3 become 1 and 2. Handles
    // count on this, as they turn a key into an index by taking off 1. A label that is there
    // stays; a missing or empty one is made from the index.
    const references = this.getReferences().map((entry, index) => ({
      ...entry,
      key: index + 1,
      refPtLabel: entry.refPtLabel || referenceLabel(index),
    }))
    this.setMetadata(REFERENCES, references)
    // Markers are matched to entries by key, and those in the loaded drawing may carry keys from
    // before the renumbering. With the group emptied, the next refresh makes them all from the
    // list.
    this.getComponent(refPts)?.replaceChildren()
    return true
  }
  override initComplete(): boolean {
    // Takes away a drop area that is already there, so that appending one doesn't leave two.
    this.getComponent(role.measurementLayerDropTarget)?.remove()
    if (!kavri.config.rasterizerMode) this.node.append(createDropTarget(this.commandsAccepted))
    // Has to follow the append, because it looks the area up in the node; until then the rectangle
    // has no size.
    this.updateDropTarget()
    return super.initComplete()
  }
  override onChangeUndo(): boolean {
    // The shaded pair is kept outside the metadata, so undoing a change to the lists would leave
    // it standing.
    this.hideDirectionShadeShape()
    return true
  }

  // ── What was measured.

  private getReferences(): ReferenceEntry[] {
    return storedRecords(this.getMetadata(REFERENCES))
  }
  /** There is no list until the first point is written. */
  private getStoredPoints(): TriangulatedPoint[] | undefined {
    const stored = this.getMetadata(MEASURED)
    return stored === undefined ? undefined : storedRecords(stored)
  }

  /**
   * Here a missing list counts as empty. Code that must keep the difference, such as getPosition,
   * asks getStoredPoints instead.
   */
  getMeasurements(): NetworkRecord {
    return { referencePts: this.getReferences(), measurementPts: this.getStoredPoints() ?? [] }
  }
  setMeasurements(points: readonly TriangulatedPoint[]): void {
    // The clone keeps the stored list apart from the caller's objects, so later changes to those
    // don't reach it.
    this.setMetadata(MEASURED, structuredClone(points).map(inLabelOrder))
    this.refreshNonCoreElements()
  }

  /** A point without a solution stays in the list; it comes back when its circles meet again. */
  private getSolved(): { text: string; point: GeomPoint }[] {
    const { referencePts, measurementPts } = this.getMeasurements()
    const points = pointsByLabel(referencePts)
    // An entry that solve can't place adds an empty array, which flatMap drops. An id of 1 becomes
    // the text "1", and a missing id an empty text.
    return measurementPts.flatMap((entry) => {
      const point = solve(entry, points)
      return point ? { text: String(entry.id ?? ''), point } : []
    })
  }
  /**
   * Adds to the caller's array and leaves what is already in it; points without a solution are
   * passed over.
   */
  getMeasurementPoints(points: GeomPoint[]): void {
    for (const { point } of this.getSolved()) points.push(point)
  }
  /**
   * Goes by the stored entries, not the solved ones, so a point whose circles don't meet is put
   * out as well.
   */
  getOutputMetadata({ triangulationMeasurements }: FieldMeasurements): void {
    for (const entry of this.getStoredPoints() ?? [])
      triangulationMeasurements.markerPoints.push(triangulationEntry(entry))
  }

  // ── Reference points.

  private getReferencePoints(): GeomPoint[] {
    // Entries whose place can't be parsed are left out, so an index in this result need not be an
    // index in the list.
    return this.getReferences().flatMap(({ ptRef }) => parseToGeomPoint(ptRef) ?? [])
  }
  private getSelectedPoint(): GeomPoint | undefined {
    return parseToGeomPoint(this.getReferences().find(({ key }) => key === this.selectedRefPtKey)?.ptRef)
  }

  /**
   * Adds a point under a free label and makes it the selected one. The key is the length of the
   * list plus 1, which is unused as long as the keys run from 1 without gaps.
   */
  addReferencePoint(point: GeomPoint): void {
    const references = this.getReferences()
    const taken = new Set(references.map(({ refPtLabel }) => refPtLabel))
    let index = references.length
    // The search starts at the length of the list and passes labels in use. With labels that run
    // A, B, C and so on, a list holding A and C starts at index 2, finds C taken and settles on D;
    // the gap at B is not filled.
    while (taken.has(referenceLabel(index))) index++
    const entry = { ptRef: point.toString(), key: references.length + 1, refPtLabel: referenceLabel(index) }
    // Goes through setState, which accepts the key only while the network is selected. This is why
    // onDropCommand selects it before the change runs.
    this.setState({ selectedRefPtKey: entry.key })
    this.setMetadata(REFERENCES, [...references, entry])
    this.refreshNonCoreElements()
  }

  /** Deleting the network means its selected point. */
  override deletionCommandsPrepare(commands: ShapeCommand[]): void {
    const key = this.selectedRefPtKey
    // Keys count from 1, so this test fails just when no point is selected. Then no command is
    // added and the network stays as it is.
    if (key) commands.push(changeCommand(this, (network) => network.deleteRefPt(key)))
  }
  /**
   * Removes the point with this key by way of withoutReference, which gets both lists because
   * measured points refer to reference points. Both results are written together through
   * setPosition.
   */
  private deleteRefPt(key: number): void {
    const { referencePts, measurementPts } = withoutReference(this.getMeasurements(), key)
    this.selectedRefPtKey = undefined
    this.setPosition(
      new PosnTriangulationNetwork({
        referencePts,
        measurementPts: this.getStoredPoints() && measurementPts,
      }),
    )
    kavri.diagramManager.shapeUnselectById(this.getId())
  }

  /** Points that get no new place stay. */
  private placeReferences(placeOf: (point: GeomPoint, key: number) => GeomPoint | undefined): void {
    // Each point is parsed afresh from its text, so placeOf may change the one it gets, as rotate
    // does. An entry that can't be parsed is kept untouched.
    const move = (entry: ReferenceEntry) => {
      const point = parseToGeomPoint(entry.ptRef)
      const place = point && placeOf(point, entry.key)
      return place ? { ...entry, ptRef: place.toString() } : entry
    }
    this.setMetadata(REFERENCES, this.getReferences().map(move))
    this.refreshNonCoreElements()
  }
  private moveReference(movedKey: number | undefined, dx: number, dy: number): void {
    // With no key to move, no entry matches and the points are written back in their old places.
    this.placeReferences((point, key) => (key === movedKey ? movedBy(point, dx, dy) : undefined))
  }
  /** All points keep their distances, and so what was measured from them. */
  override offset(dx: number, dy: number): void {
    this.placeReferences((point) => movedBy(point, dx, dy))
  }
  /** Alone, its selected point is what moves. */
  override nudge(dx: number, dy: number, { isAlone }: MoveScope): void {
    if (isAlone) this.moveReference(this.selectedRefPtKey, dx, dy)
    else this.offset(dx, dy)
  }
  override dragShape(
    { cx, cy }: GeomSize,
    _total: GeomSize,
    _start: unknown,
    _isFinal: boolean,
    { isAlone }: MoveScope,
  ): void {
    // Each call adds to the current place, so it takes the step and not the total, which would
    // count earlier steps again. Alone, nothing moves here: a single point is moved by its handle.
    if (!isAlone) this.offset(cx, cy)
  }
  /** It turns only together with other shapes, so that its points stay on what they have measured. */
  override rotate(angleDeg: number, ptPivot?: GeomPoint): void {
    if (!ptPivot) return
    this.placeReferences((point) => {
      // The turn changes the point itself, so the same object is returned as the new place.
      point.rotateDeg(angleDeg, ptPivot)
      return point
    })
  }
  /** A drag of the whole network stays where it began, and so makes no undo step. */
  override getCanvasConstrainedOffset(): undefined {
    return undefined
  }

  override getDragHandleDefs(): DragHandleDef[] {
    const ptUser = this.getSelectedPoint()
    // A key of 3 gives index 2, and dragHandle adds the 1 back. Without a selection this is -1,
    // but then there is no point either and no handle is made.
    const index = (this.selectedRefPtKey ?? 0) - 1
    return ptUser
      ? [this.createHandleDef(index, { index, behavior: HandleBehavior.endPointDrag, ptUser })]
      : []
  }
  override dragHandle(
    start: _PosnBase | undefined,
    { index = 0 }: DragHandleDef,
    dx: number,
    dy: number,
  ): void {
    // Going back to the start first makes dx and dy count from there. A point that began at x 100
    // and gets 5 and then 12 ends at 112, not at 117. Without a start, the distances add to the
    // current place.
    if (start) this.setPosition(start)
    this.moveReference(index + 1, dx, dy)
  }

  override getPosition(): PosnTriangulationNetwork {
    return new PosnTriangulationNetwork({
      referencePts: this.getReferences(),
      measurementPts: this.getStoredPoints(),
    })
  }
  /**
   * The record must come from a network, as the cast doesn't check it. An undefined measurementPts
   * is written as such, so a state from before the first measurement can be restored.
   */
  override setPosition(record: _PosnBase): void {
    const { referencePts, measurementPts } = record as PosnTriangulationNetwork
    // Both writes go into one transaction, since the measured points depend on the reference
    // points. The refresh waits until it has ended and so solves from two lists that belong
    // together.
    this.beginMetaDataTransaction()
    this.setMetadata(REFERENCES, referencePts)
    this.setMetadata(MEASURED, measurementPts)
    this.endMetaDataTransaction()
    this.refreshNonCoreElements()
  }
  override getState(): NetworkState {
    return { selectedRefPtKey: this.selectedRefPtKey }
  }
  /**
   * A key makes sense only while the network is selected; a state restored when it isn't clears
   * the key.
   */
  override setState(state: ShapeState | undefined): void {
    const isSelected = kavri.diagramManager.isShapeSelected(this.getId())
    this.selectedRefPtKey = isSelected ? (state as NetworkState | undefined)?.selectedRefPtKey : undefined
  }
  override notifyUnselected(): void {
    this.selectedRefPtKey = undefined
  }

  /** Around the circles of the reference points, and the measured points. */
  override getUntransformedBoundingBox(): BoxLike | undefined {
    // The same 7 as the radius in ReferencePoint.refresh; the two have to change together or the
    // box no longer fits the circles. Measured points count as bare points, without cross or
    // label.
    const radius = this.toUserUnits(7)
    const circles = this.getReferencePoints().map((point) => new GeomRect(point).InflateRect(radius, radius))
    return boxAround([...circles, ...this.getSolved().map(({ point }) => new GeomRect(point))])
  }
  /** Where a measured point falls is no reason to refuse a change to another one. */
  override isInsideCanvasLimits(): boolean {
    // A network without reference points passes, as every holds for an empty list.
    return this.getReferencePoints().every(isOnCanvas)
  }

  // ── Dropping and clicking.

  updateDropTarget(): void {
    // Fits the area to the visible canvas, so it has to run again when that changes. In rasterizer
    // mode there is no area and nothing happens.
    const area = this.getComponent(role.measurementLayerDropTarget)?.firstElementChild
    if (area) writeAttributes(area, { ...toBox(kavri.diagramManager.getConstrainedVisibleCanvasRect()) })
  }
  override isDropTarget(command: string, argument: string): boolean {
    return command === 'measurementCmd' && argument === 'addRefPt'
  }
  onDropCommand(_command: string, _argument: unknown, point: GeomPoint): ShapeCommand[] {
    const { diagramManager } = kavri
    // Selection must come before the change, or addReferencePoint would lose the key of the new
    // point. If the network is already selected, the rest of the selection stays.
    if (!diagramManager.isShapeSelected(this.getId())) {
      diagramManager.shapesUnselectAll()
      diagramManager.shapeSelectById(this.getId())
    }
    return changeShape(this, (network) => network.addReferencePoint(point))
  }

  /**
   * Climbs from the element that was hit to its marker; a marker passed in finds itself, which
   * refreshNonCoreElements uses. Anything outside a marker gives undefined.
   */
  private findKey(target: EventTarget | null | undefined): number | undefined {
    const marker = target instanceof Element ? target.closest(MARKER) : null
    return marker ? agentOf(marker, ReferencePoint).getKey() : undefined
  }
  override getClickTarget(hitElement: Element, ptUser: GeomPoint): ClickTarget {
    // Pressing beside the markers keeps the point selected so far; it is notifyMouseUp that clears
    // it.
    this.selectedRefPtKey = this.findKey(hitElement) ?? this.selectedRefPtKey
    return super.getClickTarget(hitElement, ptUser)
  }
  override notifyMouseUp({ target }: DrawEvent): boolean {
    // Remembered because the result tells whether a point was selected before or is now. Letting
    // go beside the markers with key 2 selected clears it and still returns true; with none before
    // or after it returns false.
    const before = this.selectedRefPtKey
    this.selectedRefPtKey = this.findKey(target)
    if (this.selectedRefPtKey) kavri.diagramManager.publishSelectionChanged()
    else kavri.diagramManager.enableShapeActions()
    return !!(before ?? this.selectedRefPtKey)
  }

  /** Beside the chosen point; without one, beside the whole network, whose table it opens. */
  override getActionButtonDefs(): ActionButtonDefs | undefined {
    const point = this.getSelectedPoint()
    // All four corners lie on the point, so the buttons are placed as if around a box without
    // size.
    if (point) return { br: point, tl: point, bl: point, tr: point }
    return this.getReferences().length ? this.getActionButtonDefsRect() : undefined
  }
  override canCutCopy(): boolean {
    return false
  }
  override isCloneable(): boolean {
    return false
  }

  // ── Drawing.

  override getPrimaryColor(): string | undefined {
    return this.getComponent(refPts)?.getAttribute(svgAttr.stroke) ?? undefined
  }
  /**
   * Writes to both groups, so that getPrimaryColor may read the stroke of just one.
   */
  override setPrimaryColor(stroke: string | undefined): void {
    for (const part of [refPts, measPts]) writeAttributes(this.getComponent(part)!, { stroke })
  }

  override onResolutionChange(toUserUnits: PointsToUnits): void {
    // Must be stored before the refresh, which sizes circles, crosses and labels with it.
    this.toUserUnits = toUserUnits
    this.setShapeAttr(svgAttr.fontSize, labelSize(toUserUnits))
    this.setShapeAttr(svgAttr.strokeWidth, lineWidth(toUserUnits))
    this.refreshNonCoreElements()
  }
  /** In outputs what a point marks shows through, as on the screen while another layer is active. */
  override beforeStore(...output: StoreArguments): void {
    super.beforeStore(...output)
    for (const disc of this.node.querySelectorAll(`${MARKER} > circle`))
      writeAttributes(disc, { 'fill-opacity': 0.5 })
  }

  /**
   * Brings the drawing in line with the lists and writes no metadata. Markers are reused by key,
   * made for new keys, and removed when nothing claims them.
   */
  refreshNonCoreElements(): void {
    const group = this.getComponent(refPts)!
    const unused = new Map(Array.from(group.children, (marker) => [this.findKey(marker), marker]))
    for (const entry of this.getReferences()) {
      const point = parseToGeomPoint(entry.ptRef)
      // The marker of an entry without a readable place stays among the unused ones and is removed
      // below.
      if (!point) continue
      const marker = unused.get(entry.key) ?? group.appendChild(createReferencePoint(entry))
      unused.delete(entry.key)
      agentOf(marker, ReferencePoint).refresh(point, entry.refPtLabel, this.toUserUnits)
    }
    for (const marker of unused.values()) marker.remove()
    drawMeasuredPoints(this.getComponent(measPts)!, this.getSolved(), this.toUserUnits)
  }

  showMeasurementPtShading(first: ReferenceEntry, second: ReferenceEntry): void {
    // Sorting makes the pair B, A the same as A, B. So the order of the arguments neither changes
    // the side that is shaded nor causes a new drawing.
    this.shade([first.refPtLabel, second.refPtLabel].sort())
  }
  hideDirectionShadeShape(): void {
    this.shade([])
  }
  private shade(pair: string[]): void {
    // Arrays are equal only to themselves, so their texts are compared: "A,B" against "A,B". The
    // pair is stored even when the network isn't selected, and is drawn once its marks are.
    if (String(pair) === String(this.shadedPair)) return
    this.shadedPair = pair
    if (kavri.diagramManager.isShapeSelected(this.getId())) this.selectionMarksRefresh()
  }

  override getSelectionMarksShape(): SVGElement {
    // Labels are looked up at each drawing, so the shade follows points that have moved. A label
    // that no longer has a point gives no shade.
    const points = pointsByLabel(this.getReferences())
    const [from, to] = this.shadedPair.map((label) => points.get(label))
    const selected = this.getSelectedPoint()
    const parts = [
      from && to && createShade(from, to),
      selected && createDimensionLines(selected, this.getReferencePoints()),
    ]
    const marks = createSvgElement('g')
    // Either part may be missing, and createShade may also give nothing; the group is returned
    // even if it stays empty.
    marks.append(...parts.filter((part) => part !== undefined))
    return marks
  }
}

registerShape(agentName.triangulationNetwork, TriangulationNetwork)

/*
 * Keeps a corner as an SVG group and translates between that group and the record used by the code
 * that joins streets. Surface, key, apex and stripes live in metadata, the curve and border pieces
 * in child paths, and the hidden state in an attribute. Reading builds a record that is cached
 * until metadata or curve change; writing a record fills all of these places again. Dragging works
 * on a corner assembled from the stored records and the streets' borders, and stores the result
 * before drawing previews. The apex marker belongs to the editor alone and is removed before the
 * drawing is stored.
 */
import { storedRecords } from '../../../measuring/lengths'
import type { _PosnBase } from '../../../position'
import { PosnPath } from '../../../position'
import type { Corner, Side } from '../../../streets/curbReturn/corner'
import { curveOf } from '../../../streets/curbReturn/curve'
import { distanceFromApex, dragSetback, previewOf } from '../../../streets/curbReturn/drag'
import { setOverpass } from '../../../streets/curbReturn/overpass'
import type { CurbReturn, NetStripe } from '../../../streets/engine/net'
import type { CurbReturnStripeRecord } from '../../../streets/records'
import type { SurfaceType } from '../../../tenum'
import {
  agentName,
  Color,
  kvrAttr,
  kvrMeta,
  role,
  shapeOrder,
  streetShapeOrderOffset,
  strokePattern,
  surfaceType,
  svgAttr,
} from '../../../tenum'
import { readPolyArc } from '../../../utility/GeomPath'
import { GeomPoint } from '../../../utility/GeomPoint'
import { GeomPolyArc } from '../../../utility/GeomPolyArc'
import type { BoxLike } from '../../../utility/GeomRect'
import { Matrix } from '../../../utility/Matrix'
import { roundSceneDistance } from '../../../utility/Measurement'
import { UserSettings } from '../../../utility/UserSettings'
import { parseToGeomPoint } from '../../../utility/Utility'
import { createSvgElement } from '../../../utility/UtilitySvg'
import { agentOf, registerShape } from '../../agents'
import { toBox } from '../../base/box'
import { DragHandleDef } from '../../DragHandleDef'
import { readNumber, writeAttributes } from '../../elements'
import { kavri } from '../../engine'
import { compose } from '../../mixin'
import { _MixinCore } from '../../mixins/_MixinCore'
import { _MixinLifeCycle } from '../../mixins/_MixinLifeCycle'
import { _ShapeBase } from '../../ShapeBase'
import type { ActionButtonDefs, MenuItem, ShapeCommand, ShapeTransaction } from '../../types'
import { asStreetOrTransition, layerOf } from '../roles'
import { boxOfCurve, endsOf, moveCurve } from './curve'
import { handlesOf, MIDDLE, proportionsOf } from './handles'
import { appendDebugAids, createApexMarker, createMarks } from './marks'
import type { StripeSpan } from './parts'
import { createCurveParts, readSpans, writeSpans } from './parts'
import { PosnCurbReturn } from './position'
import { upgradedMetadata } from './upgrade'

/** The user had hidden the corner before a bridge took its place, and it stays hidden when that is gone. */
const HIDDEN_BEFORE = 'hiddenBeforeBridge'

/** The look of a border stripe. */
export type BorderStyle = Pick<NetStripe, 'stroke' | 'strokeWidth'>

/** A new corner, not yet in the document. */
export function createCurbReturnShape(curbReturn: CurbReturn, borders: readonly BorderStyle[]): SVGElement {
  // The parts have to be in the group before the record is set, because setCurve skips a part that
  // it can't find.
  const shape = createSvgElement('g', null, agentName.curbReturn)
  shape.append(...createCurveParts())
  agentOf(shape, CurbReturnShape).setCurbReturn(curbReturn, borders)
  return shape
}

/** The rounded curb line between the borders of two streets. It comes and goes with their crossing. */
export class CurbReturnShape extends compose(_ShapeBase, _MixinCore, _MixinLifeCycle) {
  override version = 3
  override propertyUI = 'CurbReturnPropertyUI'
  /**
   * `declare` emits no initializer, so a value set while the base classes are constructed wouldn't
   * be wiped afterwards.
   */
  declare private record?: CurbReturn
  /** The border stripes, from the start of a drag to its end. */
  private draggedStripes?: (GeomPolyArc | undefined)[]

  // The engine that joins streets reads the corner as a record, and writes what it made of it.

  override initStart(): boolean {
    // The core's agent is looked at only once the mixin has succeeded; a core of another kind
    // makes the start fail.
    return this.initCoreMixin() && this.coreAgent.getAgentName() === agentName.polyArc
  }
  override upgrade(storedVersion: number): boolean {
    // The old values are read through the callback and only the changed keys come back. They go
    // through setMetadata, which also drops a cached record.
    const changes = upgradedMetadata((key) => this.getMetadata(key), storedVersion)
    for (const [key, value] of Object.entries(changes)) this.setMetadata(key, value)
    return true
  }
  /** Edits of a corner are completed by joining the streets anew. */
  override transactionPending(transaction: ShapeTransaction): void {
    transaction.streetRecompute = true
  }

  /** The same record until the shape changes: a junction of many streets asks for all after every edit. */
  getCurbReturn(): CurbReturn {
    const isHidden = this.getHidden()
    // Hiding only sets an attribute and doesn't drop the cache, so the state is compared on each
    // call; with no record yet the comparison fails as well, and one is read. Callers share the
    // returned object, so changing it would change what the next caller gets.
    if (this.record?.isHidden !== isHidden) this.record = this.readCurbReturn(isHidden)
    return this.record
  }
  private readCurbReturn(isHidden: boolean): CurbReturn {
    const spans: CurbReturn['spans'] = []
    readSpans(this.node).forEach((span, i) => {
      // Set by index and not pushed, so that a piece on the second border stays second when the
      // first has none.
      if (span) spans[i] = span.pathData
    })
    return {
      key: this.getKey(),
      surface: this.getSurfaceType(),
      apex: this.getPointApex() ?? new GeomPoint(),
      stripes: this.withSetbacks(this.getMetadataRef(kvrMeta.streetStripes)),
      isHidden,
      curve: this.getCurve(),
      spans,
    }
  }
  override setMetadata(key: string, value: unknown): void {
    // Together with setCurve this is where the cache is dropped. writeSpans doesn't do it, so code
    // that writes spans has to change metadata or curve as well, with no reading of the record in
    // between.
    this.record = undefined
    super.setMetadata(key, value)
  }
  /** The curb line looks like its first border. */
  setBorderStyle({ stroke, strokeWidth }: BorderStyle): void {
    writeAttributes(this.node, { [svgAttr.strokeWidth]: strokeWidth, [svgAttr.stroke]: stroke })
  }
  hasBorderStyle({ stroke, strokeWidth }: BorderStyle): boolean {
    const { node } = this
    // The color has to match as text, but the width is compared as a number.
    return (
      node.getAttribute(svgAttr.stroke) === stroke && readNumber(node, svgAttr.strokeWidth) === strokeWidth
    )
  }
  /** The borders are those of the two stripes. */
  setCurbReturn(curbReturn: CurbReturn, borders: readonly BorderStyle[]): void {
    const { key, surface, apex, stripes, isHidden, curve, spans } = curbReturn
    // There must be a first border even if no span is given, and a border for each span that has
    // path data.
    this.setBorderStyle(borders[0])
    this.setCurve(curve)
    writeSpans(
      this.node,
      spans.map((pathData, i) => (pathData ? { pathData, stroke: borders[i].stroke } : undefined)),
    )
    this.setHidden(isHidden)
    // The keys are written as one transaction. setStripeRecords opens another inside it, so
    // beginning and ending have to come in pairs.
    this.beginMetaDataTransaction()
    this.setMetadata(kvrMeta.surfaceType, surface)
    this.setMetadata(kvrMeta.ptApex, String(apex))
    this.setMetadata(kvrMeta.strokePattern, strokePattern.solid)
    this.setStripeRecords(stripes)
    this.setMetadata(kvrMeta.key, key)
    this.endMetaDataTransaction()
    // Comes last because the marker is placed by the apex in the metadata.
    this.refreshApexMarker()
  }

  getStripeRecords(): CurbReturnStripeRecord[] {
    return this.withSetbacks(this.getMetadata(kvrMeta.streetStripes))
  }
  /** A record that doesn't say which setback is wanted has that of the settings. */
  private withSetbacks(stored: unknown): CurbReturnStripeRecord[] {
    // A function, so the setting is looked up only for a record that needs it; without a setting
    // the setback is 0.
    const usual = () => UserSettings.getSettingInStdU(`curbReturnSetback_${this.getSurfaceType()}`) ?? 0
    // Each record is copied, so callers such as applyOverpass can change theirs without touching
    // the stored metadata.
    return storedRecords<CurbReturnStripeRecord>(stored).map((record) => ({
      ...record,
      setbackPref: Number.isFinite(record.setbackPref) ? record.setbackPref : usual(),
    }))
  }
  /**
   * When the street is cut in two, and the corner lies on the new part; or when another shape goes on from the
   * street's end there, with stripes of its own.
   */
  changeStreet(
    oldKey: number,
    keyStreet: number,
    nextStripe?: (stripeKey: number) => { key: number; backwards: boolean } | undefined,
  ): void {
    const records = this.getStripeRecords().map((one) => {
      // The stripe on the other street keeps its keys and offsets.
      if (one.keyStreet !== oldKey) return one
      // Without a next stripe only the street's key changes, as when a street is cut.
      const { key: keyStripe, backwards } = nextStripe?.(one.keyStripe) ?? { key: one.keyStripe }
      // Offsets count along the stripe, so a stripe that runs the other way turns their sign: 10
      // and 20 become -10 and -20.
      const sign = backwards ? -1 : 1
      const [apexOffset, setbackOffset] = [sign * one.apexOffset, sign * one.setbackOffset]
      return { ...one, keyStreet, keyStripe, apexOffset, setbackOffset }
    })
    this.setStripeRecords(records)
  }
  protected setStripeRecords(records: readonly CurbReturnStripeRecord[]): void {
    this.beginMetaDataTransaction()
    // These two flags repeat what the records say, so both are written wherever the records are. A
    // missing record counts as no overpass.
    this.setMetadata(kvrMeta.stripe0IsOverpass, !!records[0]?.isOverpass)
    this.setMetadata(kvrMeta.stripe1IsOverpass, !!records[1]?.isOverpass)
    this.setMetadata(kvrMeta.streetStripes, records)
    this.endMetaDataTransaction()
  }

  /** Path data of the curb line, from the first stripe to the second. */
  getCurve(): string {
    // An empty string when the part or its path data is missing; callers that need the ends then
    // get none.
    return this.getComponent(role.visibleCore)?.getAttribute(svgAttr.d) ?? ''
  }
  /** Around the pavement of the corner. */
  getOutline(): GeomPolyArc {
    const curve = this.getComponent(role.visibleCore) as SVGPathElement
    const length = curve.getTotalLength()
    // Nine points at every eighth of the length, both ends included, stand in for the curve with
    // straight pieces.
    const points = Array.from({ length: 9 }, (_, i) => curve.getPointAtLength((i / 8) * length))
    const [apex, line] = [this.getPointApex(), points.map(({ x, y }) => `${x},${y}`)]
    // The ring runs from the apex along the points and back, such as M144,144L204,144 and so on to
    // L144,204L144,144. It relies on a point turning into text as x,y.
    return new GeomPolyArc(readPolyArc(`M${[apex, ...line, apex].join('L')}`).arrSegments, true)
  }
  protected setCurve(pathData: string): void {
    this.record = undefined
    // Both parts carry the same path, but getCurve reads only the visible one, so they have to be
    // written together.
    for (const part of [role.core, role.visibleCore]) {
      const path = this.getComponent(part)
      if (path) writeAttributes(path, { d: pathData })
    }
  }

  getKey(): number {
    // Missing or unreadable keys become 0.
    return Number(this.getMetadata(kvrMeta.key)) || 0
  }
  getSurfaceType(): SurfaceType {
    return this.getMetadata<SurfaceType>(kvrMeta.surfaceType) || surfaceType.paved
  }
  override getOrderGroup(): number {
    // A surface without an order of its own is sorted with the paved streets.
    const streets = shapeOrder.street[this.getSurfaceType()] ?? shapeOrder.street.paved
    return streets + streetShapeOrderOffset.curbReturn
  }
  getPointApex(): GeomPoint | undefined {
    return parseToGeomPoint(this.getMetadata(kvrMeta.ptApex))
  }
  getPointStart(): GeomPoint | undefined {
    return endsOf(this.getCurve())?.[0]
  }
  getPointStop(): GeomPoint | undefined {
    return endsOf(this.getCurve())?.[1]
  }
  getConnectedStreetKeys(): number[] {
    return this.getCurbReturn().stripes.map(({ keyStreet }) => keyStreet)
  }
  isConnectedToStreet(key: number): boolean {
    return this.getConnectedStreetKeys().includes(key)
  }

  /** Hidden by the user, or because one street passes over the other here. */
  getHidden(): boolean {
    // This state is part of the record and is stored with the corner. It uses the stroke's
    // opacity, whereas show and isHidden use the opacity of the whole group, so the two can be set
    // independently.
    return this.node.getAttribute(svgAttr.strokeOpacity) === '0'
  }
  setHidden(isHidden: boolean): void {
    writeAttributes(this.node, { [svgAttr.strokeOpacity]: isHidden ? 0 : null })
  }

  /** The corner and its pavement aren't shown while a street is being changed. */
  show(isShown: boolean): void {
    // Equal values mean there is something to do: asked to show while hidden, or asked to hide
    // while shown. Otherwise the state is already right.
    if (isShown !== this.isHidden()) return
    for (const element of [this.node, ...this.findFill()])
      writeAttributes(element, { [svgAttr.opacity]: isShown ? null : 0 })
    if (!isShown) this.dragHandlesHide()
  }
  /** Pavements lie below their corners. */
  private findFill(): Element[] {
    let shape = this.node.parentElement?.firstElementChild
    // The search stops at the corner itself, so a pavement that lies above it isn't found. Outside
    // a document there is no parent and the result is empty.
    for (; shape && shape !== this.node; shape = shape.nextElementSibling) {
      if (shape.getAttribute(kvrAttr.agent) !== agentName.streetSurface) continue
      const fill = shape.querySelector(`path[${kvrAttr.linkId}="${this.getKey()}"]`)
      if (fill) return [fill]
    }
    return []
  }
  isHidden(): boolean {
    return this.node.getAttribute(svgAttr.opacity) === '0'
  }

  /** Says whether the street passes over the other one here: then there is no corner. */
  applyOverpass(streetKey: number, isOverpass: boolean): void {
    const records = this.getStripeRecords()
    const isBridge = () => records.some((record) => record.isOverpass)
    // Has to be asked before setOverpass, which changes these same records in place.
    const wasBridge = isBridge()
    setOverpass(records, streetKey, isOverpass)
    this.setStripeRecords(records)
    // Passing the bridge from one street to the other stores new flags but leaves the hiding
    // alone.
    if (isBridge() === wasBridge) return
    // Noted before the next line hides the corner, since afterwards the user's choice could no
    // longer be told from the bridge's.
    if (!wasBridge && this.getHidden()) this.setMetadata(HIDDEN_BEFORE, true)
    // A new bridge hides the corner in any case. When the bridge goes, the note decides: hidden if
    // it is there, shown if not.
    this.setHidden(!wasBridge || !!this.getMetadata(HIDDEN_BEFORE))
    if (wasBridge) this.removeMetadata(HIDDEN_BEFORE)
  }
  generateOverpassCommand(streetKey: number, isOverpass: boolean): ShapeCommand & { execute(): boolean } {
    const args = [streetKey, isOverpass]
    // The command calls the method by its name as text, so renaming applyOverpass means changing
    // it here too.
    return new kavri.command.ShapeChange({ idShape: this.getId(), action: 'applyOverpass', args })
  }

  override getPrimaryColor(): string | undefined {
    return this.getStrokeColor()
  }
  override setPrimaryColor(color: string | undefined): void {
    this.setStrokeColor(color)
  }
  /**
   * Does nothing, so coloring a selection leaves the corner without a fill of its own.
   */
  override setFillColor(): void {}

  // Moving a corner, and dragging its setbacks.

  override getPosition(): PosnCurbReturn {
    const records = this.getStripeRecords()
    return new PosnCurbReturn({
      pathData: new PosnPath({ pathData: this.getCurve() }),
      stripeMetadata: records,
      spans: readSpans(this.node),
      ...proportionsOf(this.getPointApex(), endsOf(this.getCurve()), records),
    })
  }
  override setPosition(record: _PosnBase): void {
    const { pathData, stripeMetadata, spans } = record as PosnCurbReturn
    this.setCurve(pathData.pathData)
    this.setStripeRecords(stripeMetadata)
    // Written after the curve and the records, both of which drop the cached record, so the next
    // reading sees these spans.
    writeSpans(this.node, spans)
  }
  /** The borders that it joins stay where they are: joining the streets puts it back onto them. */
  override offset(dx: number, dy: number): void {
    // Only the curve is shifted. The apex and the setbacks in the metadata keep their values.
    this.setCurve(moveCurve(this.getCurve(), Matrix.translation(dx, dy)))
  }
  override rotate(angleDeg: number, ptPivot: GeomPoint = this.getCenter()): void {
    this.setCurve(moveCurve(this.getCurve(), Matrix.rotation(angleDeg, ptPivot)))
  }
  override getUntransformedBoundingBox(): BoxLike | undefined {
    const box = boxOfCurve(this.getCurve())
    return box && toBox(box)
  }

  override startTransform(): SVGElement[] | undefined {
    // The borders are looked up once here, so the steps of the drag needn't search the layer
    // again. endTransform has to follow, or later calls would go on using these paths.
    this.draggedStripes = this.findStripes()
    return undefined
  }
  override endTransform(): void {
    this.draggedStripes = undefined
  }
  private findStripes(): (GeomPolyArc | undefined)[] {
    const layer = layerOf(this.node)
    return this.getStripeRecords().map(({ keyStreet, keyStripe }) => {
      const street = asStreetOrTransition(layer?.getStreetByKey(keyStreet))
      const profile = street?.getStripePathDataPrimary(keyStripe)
      // A street that is gone, or one without path data for this stripe, leaves an undefined entry
      // in the record's place.
      if (!street || !profile) return undefined
      return new GeomPolyArc(readPolyArc(profile).arrSegments, street.hasClosedShapeProfile())
    })
  }
  /** Nothing when one of the streets is missing. */
  protected getCorner(): Corner | undefined {
    const apex = this.getPointApex()
    const stripes = this.draggedStripes ?? this.findStripes()
    const [one, other] = this.getStripeRecords().map((record, i): Side | undefined => {
      const path = stripes[i]
      // Records and borders are matched by index; the records are fresh copies even while the
      // borders come from the drag.
      return path && { record, path }
    })
    // A width that is missing or not a number counts as 0.
    const strokeWidth = Number(this.getEffectiveAttribute(svgAttr.strokeWidth)) || 0
    return apex && one && other && { apex, sides: [one, other], strokeWidth }
  }

  override getDragHandleDefs(): DragHandleDef[] {
    const corner = this.isHidden() ? undefined : this.getCorner()
    const ends = endsOf(this.getCurve())
    // No handles on a corner that is out of sight, lacks a street or has no two ends.
    if (!corner || !ends) return []
    const { apex, sides } = corner
    const records = sides.map(({ record }) => record)
    const handles = handlesOf(apex, ends, sides, proportionsOf(apex, ends, records))
    const idShape = this._getTopLevelShapeId()
    return handles.map((fields) => {
      return new DragHandleDef({ ...fields, idShape, idHandle: this._getHandleId(fields.index!) })
    })
  }

  override dragHandle(before: _PosnBase | undefined, handle: DragHandleDef, dx: number, dy: number): void {
    const corner = this.getCorner()
    if (!corner || !(before instanceof PosnCurbReturn)) return
    const { apex, sides } = corner
    if (handle.index === MIDDLE) dragBoth(corner, before, dx, dy)
    else {
      const index = handle.index === 1 ? 1 : 0
      // Taken from the position before the drag, because dx and dy cover the whole way since then
      // and would otherwise add up step by step.
      const end = endsOf(before.pathData.pathData)?.[index] ?? apex
      end.offset(dx, dy)
      const distance = distanceFromApex(sides[index], end)
      // On a straight border, an end dragged to 241,144 with the apex at 144,144 is 97 away, and a
      // handle that rounds to whole feet makes it 96. A handle without rounding passes the
      // distance on.
      dragSetback(sides[index], handle.roundingFunction?.(distance) ?? distance)
    }
    this.setStripeRecords(sides.map(({ record }) => record))
    // Drawn from the changed sides, so it has to follow dragSetback.
    this.setCurve(curveOf(corner))
    this.showPreviews(corner)
  }
  /** Shows which pieces of border the corner will take, and which it will give back. */
  private showPreviews({ sides, strokeWidth }: Corner): void {
    const shown = readSpans(this.node)
    const spans = sides.map((side, i): StripeSpan | undefined => {
      // A side that this drag hasn't touched keeps the piece it already shows.
      if (side.record.setbackPreDrag === undefined) return shown[i]
      const preview = previewOf(side, strokeWidth)
      return preview && { ...preview, stroke: preview.isCovered ? Color.white : Color.black }
    })
    writeSpans(this.node, spans)
  }

  // The corner in the editor.

  override initExisting(): boolean {
    // The marker isn't in the stored drawing, so a loaded corner has to get it again.
    this.refreshApexMarker()
    return true
  }
  override beforeStore(): void {
    // Keeps the stored text the same whether or not the user has the apex shown; isReadyToStore
    // tests for just this.
    this.deleteComponent(role.apex)
  }
  override isReadyToStore(): boolean {
    return !this.getComponent(role.apex)
  }

  /** The apex is marked for users who ask for it, unless the selection marks show it. */
  refreshApexMarker(isSelected = kavri.diagramManager.isShapeSelected(this.getId())): void {
    // Removed first in every case, so calling this repeatedly leaves one marker at most, and
    // calling it after the setting is turned off leaves none.
    this.deleteComponent(role.apex)
    const apex = this.getPointApex()
    if (apex && !isSelected && UserSettings.getSetting('showCurbReturnApex'))
      this.node.append(createApexMarker(apex))
  }
  override notifySelected(): void {
    // The state is passed in, so the result doesn't depend on whether the manager already lists
    // the shape as selected.
    this.refreshApexMarker(true)
  }
  override notifyUnselected(): void {
    this.refreshApexMarker(false)
  }

  override getSelectionMarksShape(): SVGElement | undefined {
    const [apex, start, stop] = [this.getPointApex(), this.getPointStart(), this.getPointStop()]
    if (this.isHidden() || !apex || !start || !stop) return undefined
    const marks = createMarks(this.getCurve(), apex, start, stop)
    // The streets are searched for the corner only when the debug setting is on; the plain marks
    // need just the curve and the apex.
    const corner = kavri.config.intersectionDebug && this.getCorner()
    if (corner) appendDebugAids(marks, corner)
    return marks
  }
  override getActionButtonDefs(): ActionButtonDefs | undefined {
    const [start, stop] = [this.getPointStart(), this.getPointStop()]
    if (!start || !stop) return undefined
    // The left end gets a left key and the right end a right one, while the upper end gets the
    // bottom key and the lower end the top one. From 204,144 to 144,204 the start is right and
    // upper, so it becomes br, and the stop becomes tl.
    if (stop.x < start.x) return stop.y < start.y ? { tr: start, bl: stop } : { br: start, tl: stop }
    return stop.y < start.y ? { tl: start, br: stop } : { tr: stop, bl: start }
  }

  /**
   * From here on the corner turns down what can be done with other shapes, such as arranging,
   * flipping, deleting and copying, since it depends on the crossing and not on the user.
   */
  override supportsFullShapeEditorOps(): boolean {
    return false
  }
  override canArrange(): boolean {
    return false
  }
  override onShapeWillArrange(): void {}
  override canFlip(): boolean {
    return false
  }
  override canDelete(): boolean {
    return false
  }
  override canCutCopy(): boolean {
    return false
  }
  override canBeInsideStructure(): boolean {
    return false
  }
  override buildContextMenu(): MenuItem[] {
    return []
  }
}

/** Equal setbacks stay equal, and get round distances. */
function dragBoth({ apex, sides }: Corner, before: PosnCurbReturn, dx: number, dy: number): void {
  const { ptDragProportional, setbackRatioStripe0, setbackRatioStripe1 } = before
  // Without the middle point or with a ratio of zero there is nothing to scale by, and both
  // setbacks stay.
  if (!ptDragProportional || !setbackRatioStripe0 || !setbackRatioStripe1) return
  const handle = ptDragProportional.clone()
  handle.offset(dx, dy)
  const distance = apex.distance(handle)
  // Equal ratios come from equal setbacks. The first is then rounded and used for both, so they
  // can't drift apart: 79.2 divided by 0.707 is 112, which becomes 108 twice.
  const isEven = setbackRatioStripe0 === setbackRatioStripe1
  const [one, other] = [distance / setbackRatioStripe0, distance / setbackRatioStripe1]
  dragSetback(sides[0], isEven ? roundSceneDistance(one) : one)
  dragSetback(sides[1], isEven ? roundSceneDistance(one) : other)
}

// Runs when the module is loaded, so the module has to be imported before a stored corner can find
// its class.
registerShape(agentName.curbReturn, CurbReturnShape)

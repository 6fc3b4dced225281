/*
 * Stores a street corner as a shape and translates between that shape and the record that the
 * joining engine works with. setCurbReturn writes a record into attributes, paths and metadata,
 * and getCurbReturn reads one back and keeps it for later calls. The kept record must be dropped
 * when its sources change: setMetadata and setCurve do so, and the hidden state is compared at
 * each reading. Two kinds of hiding exist side by side, a stored one by stroke opacity and a
 * passing one by opacity.
 */
import { kavri } from '../../../kavri'
import { setOverpass } from '../../../streets/curbReturn/overpass'
import type { CurbReturn, NetStripe } from '../../../streets/engine/net'
import type { CurbReturnStripeRecord } from '../../../streets/records'
import {
  agentName,
  kvrAttr,
  kvrMeta,
  role,
  type SurfaceType,
  shapeOrder,
  streetShapeOrderOffset,
  strokePattern,
  surfaceType,
  svgAttr,
} from '../../../tenum'
import { GeomPoint } from '../../../utility/GeomPoint'
import { parseToGeomPoint } from '../../../utility/Utility'
import { readNumber, writeAttributes } from '../../elements'
import { compose } from '../../mixin'
import { _MixinCore } from '../../mixins/_MixinCore'
import { _MixinLifeCycle } from '../../mixins/_MixinLifeCycle'
import { _ShapeBase } from '../../ShapeBase'
import type { ShapeCommand, ShapeTransaction } from '../../types'
import { endsOf } from './curve'
import { readSpans, writeSpans } from './parts'
import { upgradedMetadata } from './upgrade'

/** The look of a border stripe. */
export type BorderStyle = Pick<NetStripe, 'stroke' | 'strokeWidth'>

/** What a corner is. The engine that joins streets reads it as a record, and writes what it made of it. */
export abstract class CurbReturnBase extends compose(_ShapeBase, _MixinCore, _MixinLifeCycle) {
  override version = 3
  override propertyUI = 'CurbReturnPropertyUI'
  /**
   * Empty until getCurbReturn fills it. With declare no property is created at construction, so
   * nothing is reset there.
   */
  declare private record?: CurbReturn

  override initStart(): boolean {
    // The core agent is looked at only after the mixin has succeeded, and it must be a polyArc.
    return this.initCoreMixin() && this.coreAgent.getAgentName() === agentName.polyArc
  }
  override upgrade(storedVersion: number): boolean {
    // The upgrade gets a way to read metadata instead of the shape, and what it returns is written
    // here. Going through setMetadata also drops a kept record.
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
    // setHidden doesn't drop the record, so the present state is compared with the recorded one.
    // An empty record differs from both true and false and is read as well.
    if (this.record?.isHidden !== isHidden) this.record = this.readCurbReturn(isHidden)
    return this.record
  }
  private readCurbReturn(isHidden: boolean): CurbReturn {
    // Filled by index, so a border without a span leaves a gap and the later ones keep their
    // number.
    const spans: CurbReturn['spans'] = []
    readSpans(this.node).forEach((span, i) => {
      if (span) spans[i] = span.pathData
    })
    return {
      key: this.getKey(),
      surface: this.getSurfaceType(),
      apex: this.getPointApex() ?? new GeomPoint(),
      stripes: this.getMetadataRef<CurbReturnStripeRecord[]>(kvrMeta.streetStripes) ?? [],
      isHidden,
      curve: this.getCurve(),
      spans,
    }
  }
  override setMetadata(key: string, value: unknown): void {
    // Dropped here because surface, apex, stripes and key all come from metadata.
    this.record = undefined
    super.setMetadata(key, value)
  }
  /** The curb line looks like its first border. */
  setBorderStyle({ stroke, strokeWidth }: BorderStyle): void {
    writeAttributes(this.node, { [svgAttr.strokeWidth]: strokeWidth, [svgAttr.stroke]: stroke })
  }
  hasBorderStyle({ stroke, strokeWidth }: BorderStyle): boolean {
    const { node } = this
    // The stroke is compared as text, so #000 and black count as different, while the width is
    // compared as a number.
    return (
      node.getAttribute(svgAttr.stroke) === stroke && readNumber(node, svgAttr.strokeWidth) === strokeWidth
    )
  }
  /** The borders are those of the two stripes. */
  setCurbReturn(curbReturn: CurbReturn, borders: readonly BorderStyle[]): void {
    const { key, surface, apex, stripes, isHidden, curve, spans } = curbReturn
    // Needs at least one border, and one at the index of each span that has a path.
    this.setBorderStyle(borders[0])
    this.setCurve(curve)
    // Each span takes the colour of the border with the same index. An empty path is passed on as
    // undefined, so that the positions hold.
    writeSpans(
      this.node,
      spans.map((pathData, i) => (pathData ? { pathData, stroke: borders[i].stroke } : undefined)),
    )
    this.setHidden(isHidden)
    // setStripeRecords opens and closes a transaction of its own within this one, so the calls
    // have to stay nested.
    this.beginMetaDataTransaction()
    this.setMetadata(kvrMeta.surfaceType, surface)
    // Stored as text, which getPointApex parses again.
    this.setMetadata(kvrMeta.ptApex, String(apex))
    this.setMetadata(kvrMeta.strokePattern, strokePattern.solid)
    this.setStripeRecords(stripes)
    this.setMetadata(kvrMeta.key, key)
    this.endMetaDataTransaction()
  }

  getStripeRecords(): CurbReturnStripeRecord[] {
    return this.getMetadata<CurbReturnStripeRecord[]>(kvrMeta.streetStripes) ?? []
  }
  protected setStripeRecords(records: readonly CurbReturnStripeRecord[]): void {
    this.beginMetaDataTransaction()
    // Both flags repeat what the records say and are written along with them, so that they agree.
    // A missing record counts as false.
    this.setMetadata(kvrMeta.stripe0IsOverpass, !!records[0]?.isOverpass)
    this.setMetadata(kvrMeta.stripe1IsOverpass, !!records[1]?.isOverpass)
    this.setMetadata(kvrMeta.streetStripes, records)
    this.endMetaDataTransaction()
  }

  /** Path data of the curb line, from the first stripe to the second. */
  getCurve(): string {
    return this.getComponent(role.visibleCore)?.getAttribute(svgAttr.d) ?? ''
  }
  protected setCurve(pathData: string): void {
    // The curve isn't metadata, so setMetadata wouldn't drop the record for it.
    this.record = undefined
    // Both paths get the same data. getCurve reads only the visible one, so writing one alone
    // would let them drift apart.
    for (const part of [role.core, role.visibleCore]) {
      const path = this.getComponent(part)
      if (path) writeAttributes(path, { d: pathData })
    }
  }

  getKey(): number {
    // A missing or unreadable key gives 0.
    return Number(this.getMetadata(kvrMeta.key)) || 0
  }
  getSurfaceType(): SurfaceType {
    return this.getMetadata<SurfaceType>(kvrMeta.surfaceType) || surfaceType.paved
  }
  override getOrderGroup(): number {
    // A surface without an order of its own is placed with the paved ones.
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
    // Compares with the exact text that setHidden leaves, so another spelling such as 0.0 would
    // count as shown.
    return this.node.getAttribute(svgAttr.strokeOpacity) === '0'
  }
  setHidden(isHidden: boolean): void {
    writeAttributes(this.node, { [svgAttr.strokeOpacity]: isHidden ? 0 : null })
  }

  /** The corner and its pavement aren't shown while a street is being changed. */
  show(isShown: boolean): void {
    // Returns when the wanted state is already there: show(true) on a visible corner compares true
    // with false and stops, on a hidden one true with true and goes on.
    if (isShown !== this.isHidden()) return
    for (const element of [this.node, ...this.findFill()])
      writeAttributes(element, { [svgAttr.opacity]: isShown ? null : 0 })
    // Only hiding touches the handles. Showing the corner again doesn't bring them back.
    if (!isShown) this.dragHandlesHide()
  }
  /** Pavements lie below their corners. */
  private findFill(): Element[] {
    let shape = this.node.parentElement?.firstElementChild
    // Goes from the first sibling up to the corner itself and returns the first pavement path
    // whose link id is this key. Later siblings aren't searched.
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
    // Changes the records in place, so they have to be stored again afterwards.
    setOverpass(records, streetKey, isOverpass)
    this.setStripeRecords(records)
    // One overpass among the records is enough to hide the corner. When the last one is taken
    // back, it is shown again.
    this.setHidden(records.some((record) => record.isOverpass))
  }
  generateOverpassCommand(streetKey: number, isOverpass: boolean): ShapeCommand & { execute(): boolean } {
    const args = [streetKey, isOverpass]
    // The command names the method by a string, so renaming applyOverpass means changing it here
    // too.
    return new kavri.command.ShapeChange({ idShape: this.getId(), action: 'applyOverpass', args })
  }

  /**
   * The main colour of a corner is that of its line.
   */
  override getPrimaryColor(): string | undefined {
    return this.getStrokeColor()
  }
  override setPrimaryColor(color: string | undefined): void {
    this.setStrokeColor(color)
  }
  /**
   * Does nothing, so a fill colour given to the corner is ignored.
   */
  override setFillColor(): void {}
}

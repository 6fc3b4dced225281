/*
 * Lets a corner be moved, turned and dragged by its handles, on top of the stored data that the
 * base class reads and writes. A drag begins with getPosition, whose snapshot is handed back to
 * dragHandle at each step; the step works out new setbacks, writes the records, redraws the curve
 * and previews the changed border. Between startTransform and endTransform the border paths are
 * held in a field, so the steps in between measure along the same borders. Outside a drag they are
 * looked up through the layer whenever they are needed.
 */
import { type _PosnBase, PosnPath } from '../../../position'
import type { Corner, Side } from '../../../streets/curbReturn/corner'
import { curveOf } from '../../../streets/curbReturn/curve'
import { distanceFromApex, dragSetback, previewOf } from '../../../streets/curbReturn/drag'
import type { StreetLike } from '../../../streets/StreetLike'
import { Color, svgAttr } from '../../../tenum'
import { readPolyArc } from '../../../utility/GeomPath'
import type { GeomPoint } from '../../../utility/GeomPoint'
import { GeomPolyArc } from '../../../utility/GeomPolyArc'
import type { BoxLike } from '../../../utility/GeomRect'
import { Matrix } from '../../../utility/Matrix'
import { roundSceneDistance } from '../../../utility/Measurement'
import { agentOf } from '../../agents'
import { toBox } from '../../base/box'
import { DragHandleDef } from '../../DragHandleDef'
import { CurbReturnBase } from './base'
import { boxOfCurve, endsOf, moveCurve } from './curve'
import { handlesOf, MIDDLE, proportionsOf } from './handles'
import { readSpans, type StripeSpan, writeSpans } from './parts'
import { PosnCurbReturn } from './position'

/**
 * The one thing asked of the parent's agent; both the agent and the method may be lacking, which
 * counts as no street.
 */
interface StreetFinder {
  getStreetByKey(key: number): SVGElement | null
}

/** Moving a corner, and dragging its setbacks. */
export abstract class EditedCurbReturn extends CurbReturnBase {
  /** The border stripes, from the start of a drag to its end. */
  private draggedStripes?: (GeomPolyArc | undefined)[]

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
    // The proportions aren't written back, because getPosition derives them from the curve, the
    // apex and the records.
    this.setCurve(pathData.pathData)
    this.setStripeRecords(stripeMetadata)
    writeSpans(this.node, spans)
  }
  /** The borders that it joins stay where they are: joining the streets puts it back onto them. */
  override offset(dx: number, dy: number): void {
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
    this.draggedStripes = this.findStripes()
    return undefined
  }
  override endTransform(): void {
    this.draggedStripes = undefined
  }
  private findStripes(): (GeomPolyArc | undefined)[] {
    const layer = this.node.parentElement && agentOf<Partial<StreetFinder>>(this.node.parentElement)
    return this.getStripeRecords().map(({ keyStreet, keyStripe }) => {
      const shape = layer?.getStreetByKey?.(keyStreet)
      const street = shape && agentOf<StreetLike>(shape)
      const profile = street?.getStripePathDataPrimary(keyStripe)
      // An undefined entry keeps the list in step with the records, which getCorner pairs with it
      // by index.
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
      return path && { record, path }
    })
    const strokeWidth = Number(this.getEffectiveAttribute(svgAttr.strokeWidth)) || 0
    // Both sides are needed, so a single missing border means no handles and no dragging.
    return apex && one && other && { apex, sides: [one, other], strokeWidth }
  }

  override getDragHandleDefs(): DragHandleDef[] {
    const corner = this.isHidden() ? undefined : this.getCorner()
    const ends = endsOf(this.getCurve())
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
    // A snapshot of another kind has no proportions or curve to start from, so the step is
    // dropped.
    if (!corner || !(before instanceof PosnCurbReturn)) return
    const { apex, sides } = corner
    if (handle.index === MIDDLE) dragBoth(corner, before, dx, dy)
    else {
      const index = handle.index === 1 ? 1 : 0
      const end = endsOf(before.pathData.pathData)?.[index] ?? apex
      // The offset is the whole way since the drag began, hence it is added to the end in
      // `before`. endsOf returns new points, so the snapshot itself isn't shifted.
      end.offset(dx, dy)
      const distance = distanceFromApex(sides[index], end)
      dragSetback(sides[index], handle.roundingFunction?.(distance) ?? distance)
    }
    // dragSetback has changed the records within the sides, so they are stored first, and curveOf
    // then draws from the same changed corner.
    this.setStripeRecords(sides.map(({ record }) => record))
    this.setCurve(curveOf(corner))
    this.showPreviews(corner)
  }
  /** Shows which pieces of border the corner will take, and which it will give back. */
  private showPreviews({ sides, strokeWidth }: Corner): void {
    const shown = readSpans(this.node)
    const spans = sides.map((side, i): StripeSpan | undefined => {
      // A record without a setback from before the drag has nothing to compare with, so its piece
      // stays as it is shown.
      if (side.record.setbackPreDrag === undefined) return shown[i]
      const preview = previewOf(side, strokeWidth)
      // Border that the corner will cover is painted white, border that comes back is painted
      // black; no preview clears the piece.
      return preview && { ...preview, stroke: preview.isCovered ? Color.white : Color.black }
    })
    writeSpans(this.node, spans)
  }
}

/** Equal setbacks stay equal, and get round distances. */
function dragBoth({ apex, sides }: Corner, before: PosnCurbReturn, dx: number, dy: number): void {
  const { ptDragProportional, setbackRatioStripe0, setbackRatioStripe1 } = before
  // A ratio of zero is refused here too, as both are divisors below.
  if (!ptDragProportional || !setbackRatioStripe0 || !setbackRatioStripe1) return
  // Cloned because the same snapshot serves every step of the drag.
  const handle = ptDragProportional.clone()
  handle.offset(dx, dy)
  const distance = apex.distance(handle)
  const isEven = setbackRatioStripe0 === setbackRatioStripe1
  // A ratio is the middle's distance from the apex for one unit of setback. With ratios 0.5 and
  // 0.8, a distance of 60 gives setbacks of 120 and 75, so uneven ones keep their proportion and
  // aren't rounded.
  const [one, other] = [distance / setbackRatioStripe0, distance / setbackRatioStripe1]
  dragSetback(sides[0], isEven ? roundSceneDistance(one) : one)
  dragSetback(sides[1], isEven ? roundSceneDistance(one) : other)
}

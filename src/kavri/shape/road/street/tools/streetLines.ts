import {
  agentName,
  type DrawResult,
  DrawStatus,
  kvrMeta,
  role,
  strokePattern,
  svgAttr,
  terminatorType,
} from '../../../../tenum'
import type { GeomSegment } from '../../../../utility/GeomIntersect'
import { itemsOf } from '../../../../utility/GeomPath'
import type { GeomPoint, PointLike } from '../../../../utility/GeomPoint'
import { writePath } from '../../../../utility/pathData'
import { createSvgElement } from '../../../../utility/UtilitySvg'
import { agentOf, registerShape } from '../../../agents'
import { laneWidth } from '../../../basic/closed/laneWidth'
import type { PolyArc } from '../../../basic/polyArc'
import { smoothSegments } from '../../../basic/polyArc/smooth'
import { pathGeometry } from '../../../basic/toolGeometry'
import { compose } from '../../../mixin'
import { _MixinCore } from '../../../mixins/_MixinCore'
import { _MixinLifeCycle } from '../../../mixins/_MixinLifeCycle'
import { _MixinLineStyle } from '../../../mixins/_MixinLineStyle'
import { _MixinStrokeOnly } from '../../../mixins/_MixinStrokeOnly'
import { _ShapeBase } from '../../../ShapeBase'
import { isNearOnScreen } from '../../../snapping'
import type { DrawEvent } from '../../../types'
import { convertToStreet } from './convert'

const RIGHT_BUTTON = 2
const GUIDE_COLOR = 'green'
const GUIDE_OPACITY = 0.2

const Base = compose(_ShapeBase, _MixinCore, _MixinLifeCycle, _MixinLineStyle, _MixinStrokeOnly)

/** The guide that shows where a street will run while it is drawn: a band as wide as two lanes. */
export class StreetLines extends Base {
  override version = 1

  private get path(): PolyArc {
    return agentOf(this.core)
  }
  private get isLoop(): boolean {
    return this.path.getAgentName() === agentName.closedPolyArc
  }

  override initStart(): boolean {
    return this.initCoreMixin() && typeof this.path.setPointStart === 'function'
  }
  override initNew(): boolean {
    this.setMetadata(kvrMeta.strokePattern, strokePattern.solid)
    this.setMetadata(kvrMeta.terminatorType, terminatorType.none)
    this.setMetadata(kvrMeta.showLength, false)
    this.setLineWidth(2 * laneWidth())
    this.setStrokeColor(GUIDE_COLOR)
    this.setShapeAttr(svgAttr.opacity, GUIDE_OPACITY)
    this.setShapeAttr(svgAttr.strokeLineCap, 'butt')
    return true
  }

  /** A press where the last one was ends the path; on its start alone, it gives the street up. */
  override drawOnMouseDown(event: DrawEvent): DrawResult {
    const segments = this.path.getGeomSegments()
    const isRepeated = this.path.isRepeated(event)
    if (segments.length === 1 && isRepeated) return DrawStatus.CANCEL
    const ends = segments.length > 1 && (isRepeated || event.button === RIGHT_BUTTON)
    if (segments.length > 2 && !ends) this.writeSegments(smoothSegments(segments, false))
    return this.finish(super.drawOnMouseDown(event))
  }
  override drawOnMouseUp(ptStart: GeomPoint, event: DrawEvent): DrawResult {
    return this.finish(super.drawOnMouseUp(ptStart, event))
  }
  private finish(result: DrawResult): DrawResult {
    return result === DrawStatus.COMPLETE && this.isLoop ? this.closeLoop() : result
  }
  /** A loop that already ends at its start needs no closing segment; one without an inside is none. */
  private closeLoop(): DrawResult {
    const segments = this.path.getGeomSegments()
    const closing = segments.at(-1)
    if (closing && segments.length > 2 && isNearOnScreen(closing.ptStart, closing.ptStop)) {
      segments.pop()
      segments.at(-1)!.setStop(closing.ptStop)
      this.path.setPath(segments)
    }
    return segments.length > 2 ? DrawStatus.COMPLETE : DrawStatus.CANCEL
  }
  /** A loop that would have no inside yet stays as it was. */
  override drawFinish(): boolean {
    const pathData = this.core.getAttribute(svgAttr.d)!
    if (super.drawFinish() && this.finish(DrawStatus.COMPLETE) === DrawStatus.COMPLETE) return true
    this.core.setAttribute(svgAttr.d, pathData)
    return false
  }
  /** The path stays open while it is drawn, that of a loop too. */
  private writeSegments(segments: readonly GeomSegment[]): void {
    this.path.setSvgPathData(writePath(itemsOf(segments)))
  }

  override drawComplete(): void {
    super.drawComplete()
    if (this.path.getGeomSegments().length > 2) this.path.smoothPath()
    convertToStreet()
  }
}

type GuidePath = 'line' | 'polyArc' | 'closedPolyArc'

/** What makes the guides of a tool. Without a second point, the path is still to be drawn. */
const guideAround = (path: GuidePath) => (first: PointLike, second?: PointLike) => {
  const guide = createSvgElement('g', null, agentName.streetLines)
  const core = pathGeometry[path](first, second, role.core)
  core.setAttribute(svgAttr.fill, 'none')
  guide.append(core)
  return guide
}

export const createStreetLineStraightShape = guideAround('line')
export const createStreetLinesCurvedShape = guideAround('polyArc')
export const createStreetLinesClosedShape = guideAround('closedPolyArc')

registerShape(agentName.streetLines, StreetLines)

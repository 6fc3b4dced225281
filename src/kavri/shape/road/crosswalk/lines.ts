import {
  allCorners,
  type Band,
  bandCorners,
  type Corners,
  pointOn,
  roundLength,
  stripeEnd,
} from '../../../streets/crosswalk/band'
import { CSS, role, svgAttr } from '../../../tenum'
import { GeomLine } from '../../../utility/GeomLine'
import type { GeomPoint } from '../../../utility/GeomPoint'
import type { Line } from '../../basic/line'
import { compose } from '../../mixin'
import { _MixinCore } from '../../mixins/_MixinCore'
import { _MixinLifeCycle } from '../../mixins/_MixinLifeCycle'
import { _MixinLineStyle } from '../../mixins/_MixinLineStyle'
import { _MixinText } from '../../mixins/_MixinText'
import { reconcileParts } from '../../parts'
import { _ShapeBase } from '../../ShapeBase'

const Base = compose(_ShapeBase, _MixinCore, _MixinLifeCycle, _MixinText, _MixinLineStyle)

/**
 * Four lines keep where a crosswalk lies: the middle of the way, the distance between the outside
 * stripes, and those two stripes. They aren't seen, but can be hit.
 */
export abstract class CrosswalkLines extends Base {
  getLine(name: string): Line | undefined {
    return this.getComponentAgent<Line>(name)
  }
  getCenterLine(): GeomLine {
    const { ptStart, ptStop } = this.coreAgent.getPosition() as unknown as GeomLine
    return new GeomLine(ptStart, ptStop)
  }

  /** The lengths come from the derived lines, so that they outlast a change of the core. */
  getBand(): Band {
    const line = this.getCenterLine()
    const across = this.getLine(role.coreWidth)
    if (!across) return { line, width: 0, reach: allCorners(line.getLength() / 2) }
    const [topLeft, topRight] = this.readReach(role.coreTop, across.getPointStart())
    const [bottomLeft, bottomRight] = this.readReach(role.coreBottom, across.getPointStop())
    const reach = { topLeft, topRight, bottomLeft, bottomRight }
    return { line, width: roundLength(across.getLength()), reach }
  }
  private readReach(name: string, middle: GeomPoint): [number, number] {
    const { ptStart, ptStop } = this.getLine(name)!.getPosition()
    return [roundLength(middle.distance(ptStart)), roundLength(middle.distance(ptStop))]
  }

  protected writeLines(band: Band): void {
    const half = band.width / 2
    const sides = {
      [role.coreWidth]: new GeomLine(pointOn(band, 0, half), pointOn(band, 0, -half)),
      [role.coreTop]: new GeomLine(stripeEnd(band, 'topLeft'), stripeEnd(band, 'topRight')),
      [role.coreBottom]: new GeomLine(stripeEnd(band, 'bottomLeft'), stripeEnd(band, 'bottomRight')),
    }
    reconcileParts(this.node, {
      [role.core]: { tag: 'line', attributes: { ...ends(band.line), ...UNSEEN } },
      [role.coreWidth]: { tag: 'line', attributes: { ...ends(sides[role.coreWidth]), ...UNSEEN } },
      [role.coreTop]: { tag: 'line', attributes: { ...ends(sides[role.coreTop]), ...HIT } },
      [role.coreBottom]: { tag: 'line', attributes: { ...ends(sides[role.coreBottom]), ...HIT } },
    })
  }

  getLength(): number {
    return this.getCenterLine().getLength()
  }
  override getRotation(): number {
    return this.getCenterLine().getAlignmentAtLength(0).rotateDeg
  }
  override getCenter(): GeomPoint {
    return this.getCenterLine().getMidPoint()
  }
  getCorners(): Corners<GeomPoint> {
    return bandCorners(this.getBand())
  }
}

const ends = ({ ptStart, ptStop }: GeomLine) => ({ x1: ptStart.x, y1: ptStart.y, x2: ptStop.x, y2: ptStop.y })
const UNSEEN = { [svgAttr.strokeOpacity]: 0, [svgAttr.strokeWidth]: 0 }
const HIT = {
  class: CSS.selectionLineClass,
  [svgAttr.strokeOpacity]: 0,
  [svgAttr.strokeDashArray]: 'none',
  [svgAttr.strokeLineCap]: 'butt',
}

import { agentName, role } from '../../../tenum'
import type { GeomSegment } from '../../../utility/GeomIntersect'
import { GeomLine } from '../../../utility/GeomLine'
import { GeomPoint } from '../../../utility/GeomPoint'
import type { GeomPolyArc } from '../../../utility/GeomPolyArc'
import { agentOf } from '../../agents'
import { createProfile } from '../../basic/axial/profiles'
import type { ClosedPolyArc } from '../../basic/closedPolyArc'
import { createClosedPolyArc } from '../../basic/closedPolyArc/create'
import type { OffsetArc } from '../../basic/offsetArc'
import { createOffsetArc } from '../../basic/offsetArc/create'
import { PolyArc } from '../../basic/polyArc'
import { createPolyArcOf, createPolyLine } from '../../basic/polyArc/create'
import { changeShape } from '../../changeShape'
import type { PathCore } from '../../pathCore'
import type { ShapeCommand } from '../../types'
import { dressAxis } from './dressAxis'
import { StreetNaming } from './naming'

/** The way that a street takes. */
export abstract class StreetProfile extends StreetNaming {
  private get pathAgent(): PolyArc {
    return this.axisAgent as object as PolyArc
  }
  hasOffsetProfile(): boolean {
    const axis = this.axisAgent
    return axis.getAgentName() === agentName.offsetArc && (axis as object as OffsetArc).getStopOffset() !== 0
  }
  override canSetProfile(): boolean {
    return true
  }
  override canSetClosedPathProfile(): boolean {
    return true
  }

  onProfileSet(profile?: string): ShapeCommand[] {
    return this.changeOutline((street) => street.setProfile(profile || 'arc'))
  }
  /** False for an unknown one. */
  setProfile(profile: string): boolean {
    const axis = this.createAxis(profile)
    if (axis) this.replaceAxis(axis)
    return !!axis
  }
  /** Through the ends of the axis, and the points between them that the profile needs. */
  private createAxis(profile: string): SVGElement | undefined {
    const path = this.getAxisPath()
    const [start, end] = [path.getPointStart(), path.getPointStop()]
    const width = this.getStreetWidth()
    if (!start || !end) return undefined
    if (profile === 'closedpathcircle') {
      const circle = createProfile(profile, this.axisAgent, width)
      return circle && createLoop(agentOf<PathCore>(circle).getGeomSegments())
    }
    const isShort = start.distance(end) < width
    const middle = path.getMidPoint()
    const far = new GeomPoint(start.x + 2 * width, start.y)
    const stop = !isShort ? end : start.distance(middle) < width ? far : middle
    const line = new GeomLine(start, stop)
    const at = (part: number) =>
      isShort ? line.getPointAtPercent(part) : path.getPointAtLength(part * path.getLength())
    switch (profile) {
      case 'offsetarc':
        return createOffsetArc(start, stop)
      case 'line':
      case 'arc':
        return createPolyLine([start, stop])
      case 'doublearc':
        return createPolyLine([start, at(1 / 2), stop])
      case 'triplearc':
        return createPolyLine([start, at(1 / 3), at(2 / 3), stop])
      default:
        return undefined
    }
  }
  protected replaceAxis(axis: SVGElement): void {
    this.axis.replaceWith(dressAxis(axis))
    this.axis = axis
    this.alignComponentsToStreetAxis()
  }

  applyAxis(path: GeomPolyArc, commands: ShapeCommand[]): void {
    const segments = path.arrSegments
    commands.push(...changeShape(this, (street) => street.replaceAxis(createPolyArcOf(segments))))
  }
  /** Only a closed street can grow in all directions. */
  inflate(amount: number): ShapeCommand[] {
    if (!this.hasClosedShapeProfile()) return []
    return this.editAxis((axis) => (axis as object as ClosedPolyArc).inflate(amount))
  }
  /** The segments of an offset axis follow from its parameters. */
  private editAxis(edit: (axis: PolyArc) => void): ShapeCommand[] {
    if (!(this.axisAgent instanceof PolyArc)) return []
    return this.changeOutline((street) => {
      edit(street.pathAgent)
      street.alignComponentsToStreetAxis()
    })
  }
  smoothPath(): ShapeCommand[] {
    return this.editAxis((axis) => axis.smoothPath())
  }
  deleteSegment(vertex: number): ShapeCommand[] {
    return this.editAxis((axis) => axis.deleteSegment(vertex))
  }
  mergeSegment(vertex: number): ShapeCommand[] {
    return this.editAxis((axis) => axis.mergeSegment(vertex))
  }
  splitSegment(segment: number): ShapeCommand[] {
    const isLine = this.axis.localName === 'line'
    return isLine ? this.onProfileSet('doublearc') : this.editAxis((axis) => axis.splitSegment(segment))
  }
  /** Joins the end of the street with its start. */
  closePath(commands: ShapeCommand[]): void {
    commands.push(
      ...changeShape(this, (street) => {
        const { arrSegments } = street.getAxisPath()
        const [start, stop] = [arrSegments[0]?.ptStart, arrSegments.at(-1)?.ptStop]
        if (!start || !stop || street.hasClosedShapeProfile()) return false
        const closing = stop.isEqual(start) ? [] : [new GeomLine(stop, start)]
        street.replaceAxis(createLoop([...arrSegments, ...closing]))
        return true
      }),
    )
  }

  override offset(dx: number, dy: number): void {
    this.axisAgent.offset(dx, dy)
    this.alignComponentsToStreetAxis()
  }
  override rotate(angleDeg: number, center?: GeomPoint): void {
    const pivot = center ?? this.getCenter()
    if (this.hasClosedShapeProfile()) this.pathAgent.rotatePoints(angleDeg, pivot)
    else this.axisAgent.rotate(angleDeg, pivot)
    this.alignComponentsToStreetAxis()
  }
}

function createLoop(segments: readonly GeomSegment[]): SVGElement {
  const loop = createClosedPolyArc(segments[0].ptStart, null, role.axis)
  agentOf<ClosedPolyArc>(loop).setPath(segments)
  return loop
}

import { Limits, role } from '../../../tenum'
import type { GeomPoint } from '../../../utility/GeomPoint'
import { parseToGeomPoint } from '../../../utility/Utility'
import { agentOf } from '../../agents'
import { PathCore } from '../../pathCore'
import type { PolyArc } from '../polyArc'

const STANDARD_STOP_OFFSET = 90
const STANDARD_RADIUS = 50

interface Parameters {
  stopOffset: number
  transitionLengthFactor: number
  transitionPercentFromStart: number
  transitionRadius: number
  curveStartOffset: number
  transitionMidPoint?: GeomPoint | null
}

/** The stored parameters of an offset arc. After a change, `updatePath` draws the path anew. */
export abstract class OffsetArcParameters extends PathCore {
  /** The line or arc that the path runs beside. */
  get axis(): SVGPathElement {
    return this.getComponent<SVGPathElement>(role.axis)!
  }
  get axisAgent(): PolyArc {
    return agentOf<PolyArc>(this.axis)
  }
  get offsetArcPath(): SVGPathElement | undefined {
    return this.getComponent<SVGPathElement>(role.drawPath)
  }

  private getNumber(key: string): number | undefined {
    const value = Number(this.getMetadata(key) ?? Number.NaN)
    return Number.isNaN(value) ? undefined : value
  }

  /** Half the shift to the side, in inches: the path ends that far to the left of its axis. */
  getStopOffset(): number {
    return this.getNumber('stopOffset') ?? STANDARD_STOP_OFFSET
  }
  setStopOffset(inches: number): void {
    this.setMetadata('stopOffset', inches)
  }
  /** Divides the largest shift that the axis allows. */
  getTransitionLengthFactor(): number {
    return this.getNumber('transitionLengthFactor') ?? Limits.defaultOffsetArcTransitionLengthFactor
  }
  setTransitionLengthFactor(factor: number): void {
    this.setMetadata('transitionLengthFactor', factor)
  }
  /** Where the path crosses its axis, as a fraction of the axis. */
  getTransitionPercentFromStart(): number {
    return this.getNumber('transitionPercentFromStart') ?? Limits.defaultOffsetArcTransitionPercentFromStart
  }
  setTransitionPercentFromStart(fraction: number): void {
    this.setMetadata('transitionPercentFromStart', fraction)
  }
  getTransitionRadius(): number {
    return this.getNumber('transitionRadius') ?? STANDARD_RADIUS
  }
  setTransitionRadius(inches: number): void {
    this.setMetadata('transitionRadius', inches)
  }
  /** Half the length of the curves, as a fraction of the axis. Older drawings tell it only by their path. */
  getCurveStartOffset(): number {
    return (
      this.getNumber('curveStartOffset') ??
      (this.measureCurveStartOffset() || Limits.defaultOffsetArcCurveStartOffset)
    )
  }
  private measureCurveStartOffset(): number | undefined {
    const curve = this.readPath().arrSegments[1]
    const start = curve && this.axisAgent.getOffsetsToPoint(curve.ptStart)
    return start && this.getTransitionPercentFromStart() - start.fromStartPercent
  }
  setCurveStartOffset(fraction: number): void {
    this.setMetadata('curveStartOffset', fraction)
  }
  getTransitionMidPoint(): GeomPoint | undefined {
    return parseToGeomPoint(this.getMetadata('transitionMidPoint'))
  }
  setTransitionMidPoint(point: GeomPoint | null | undefined): void {
    this.setMetadata('transitionMidPoint', point?.toString())
  }

  protected getParameters() {
    return {
      stopOffset: this.getStopOffset(),
      transitionLengthFactor: this.getTransitionLengthFactor(),
      transitionPercentFromStart: this.getTransitionPercentFromStart(),
      transitionRadius: this.getTransitionRadius(),
      curveStartOffset: this.getCurveStartOffset(),
      transitionMidPoint: this.getTransitionMidPoint(),
    }
  }
  protected setParameters(parameters: Readonly<Parameters>): void {
    this.beginMetaDataTransaction()
    this.setStopOffset(parameters.stopOffset)
    this.setTransitionLengthFactor(parameters.transitionLengthFactor)
    this.setTransitionPercentFromStart(parameters.transitionPercentFromStart)
    this.setTransitionRadius(parameters.transitionRadius)
    this.setCurveStartOffset(parameters.curveStartOffset)
    this.setTransitionMidPoint(parameters.transitionMidPoint)
    this.endMetaDataTransaction()
  }
}

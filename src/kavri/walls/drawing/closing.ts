import { GeomLine } from '../../utility/GeomLine'
import type { GeomPoint } from '../../utility/GeomPoint'
import { isClockwise } from '../../utility/UtilityMath'
import { constantOf, inLineWith } from '../guides'
import { lineBeside, towards, withEnd } from '../lines'
import type { StructureDrawEngine } from './StructureDrawEngine'

/** Leads the wall being drawn to the first one, so that the faces of both keep their lengths. */
export function closeStructure(engine: StructureDrawEngine, target: GeomPoint): void {
  const { wallDrawnFirst: first, wallReference: reference, wallDrawingNow: now, aids } = engine
  const axis = engine.connectedWallDraw ? closingAxis(engine) : undefined
  const corner = axis && engine.intersect(axis, reference!.asDrawn!)
  const start = corner ?? (engine.connectedWallDraw ? undefined : reference?.axis.ptStop) ?? now.axis.ptStart
  const met = (axis && engine.intersect(axis, first.asDrawn!)) ?? first.axis.ptStart
  const stop = inLineWith(met, start, first.axis)
  first.axis = withEnd(first.axis, true, stop)
  engine.setWallDrawingNow(start, stop)
  aids.snapPoints.push(target)
  for (const { axis } of [first, now]) {
    const coordinate = constantOf(axis)
    if (coordinate) aids.guides.push({ coordinate, point: axis.ptStart })
  }
}

/** Its measured face runs from the end of that of the wall before to the start of that of the first. */
function closingAxis(engine: StructureDrawEngine): GeomLine | undefined {
  const { wallDrawnFirst: first, wallReference: reference, wallDrawingNow: now, wallHalfDepth } = engine
  if (!reference?.transition || !reference.asDrawn || !first.asDrawn) return undefined
  const side = engine.measuredSide(first.key, first)
  const to = first.asDrawn.pointOffsetNormal(first.asDrawn.ptStart, side * wallHalfDepth)
  const face = lineBeside(reference.axis, -reference.depth / 2)
  const turn = isClockwise(now.axis.ptStart, first.asDrawn.ptStart, first.axis.ptStop) ? 1 : -1
  const from = side > 0 ? reference.transition : towards(face.ptStop, face.ptStart, turn * wallHalfDepth)
  return lineBeside(new GeomLine(from, to), -side * wallHalfDepth)
}

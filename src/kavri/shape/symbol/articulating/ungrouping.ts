/*
 * Makes shapes of a multi-part symbol that can stand without it or without the group around it.
 * One way hands out the pieces and the label one by one; the other works a group's transform into
 * a clone of the whole, aspect by aspect, because box, projection, callout and text sizes each
 * take it differently.
 */
import { kvrAttr, role } from '../../../tenum'
import type { Matrix } from '../../../utility/Matrix'
import { agentOf } from '../../agents'
import { readableRotation } from '../../basic/closed/outline'
import { verticalScale } from '../group/textMatrix'
import { isFromLibrary } from '../source'
import type { Articulating } from '.'

/** The parts of the symbol, and its label, as shapes of their own. */
export function takeApart(symbol: Articulating): SVGElement[] {
  const pieces = symbol.content.unGroup(symbol.box.getTransformMatrix())
  for (const piece of pieces) {
    piece.removeAttribute(kvrAttr.role)
    symbol.applyStyleTo(piece)
  }
  const label = symbol.hasTextContent() && symbol.getTextAgent()?.cloneAsTextWrap()
  return label ? [...pieces, label] : pieces
}

/** A copy of a member of a group, as it is seen under the group's transform. */
export function cloneSeen(symbol: Articulating, matrix: Matrix): SVGElement {
  const copy = agentOf<Articulating>(symbol.clone())
  const { box, projection, dataCallout } = copy
  const scale = verticalScale(matrix)
  box.transform(matrix)
  if (isFromLibrary(symbol)) box.squareUp()
  if (projection) {
    // If no top-level clone comes back, the old core stays. The mixin is set up again afterwards,
    // as the core may now be another element.
    projection.core.replaceWith(projection.coreAgent.cloneAsTopLevelShape(matrix) ?? projection.core)
    projection.initCoreMixin()
  }
  if (dataCallout) {
    dataCallout.settle()
    dataCallout.follow(matrix)
    dataCallout.setRotation(readableRotation(matrix, dataCallout.getRotation()))
    // Text takes the vertical scale only: at a scale of 2, size 12 becomes 24.
    dataCallout.setTextSize(scale * dataCallout.getTextSize())
  }
  const evidenceSize = copy.getEvidenceTextSize()
  if (evidenceSize) copy.setTextSizeNoRefresh(scale * evidenceSize, role.evidenceText)
  return copy.node
}

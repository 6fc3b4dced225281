/*
 * Builds the element tree of a new symbol: an unseen box, then a content group with one part for
 * each drawing. The drawings themselves are moved into the tree, not copied. Once the tree stands,
 * its agent receives the default metadata and the rectangle.
 */
import {
  agentName,
  autoTextSize,
  clusterTextPosition,
  kvrAttr,
  kvrMeta,
  resizeHandleType,
  role,
  stretchLimits,
  strokePattern,
  TransparentColor,
} from '../../../tenum'
import type { GeomRect } from '../../../utility/GeomRect'
import { Matrix } from '../../../utility/Matrix'
import { createSvgElement, setShapeStrokeNone } from '../../../utility/UtilitySvg'
import { agentOf } from '../../agents'
import { writeAttributes } from '../../elements'
import { Articulating } from '.'

const NEW_SYMBOL = {
  [kvrMeta.autoTextSize]: autoTextSize.no,
  [kvrMeta.showResizeHandles]: true,
  [kvrMeta.resizeHandleType]: resizeHandleType.all,
  [kvrMeta.stretchLimits]: stretchLimits.fixed,
  [kvrMeta.strokePattern]: strokePattern.solid,
  [kvrMeta.textPosn]: clusterTextPosition.topPosition,
}

/** A symbol that is not in the document yet. Each drawing, a group with the role "core", becomes a part. */
export function createArticulatingShape(drawings: readonly SVGElement[], rect: GeomRect): SVGElement {
  const transform = Matrix.identity.toString()
  const box = createSvgElement('g', role.core, agentName.articulatingCore)
  setShapeStrokeNone(box)
  writeAttributes(box, { fill: TransparentColor, 'pointer-events': 'none', transform })

  const content = createSvgElement('g', role.content, agentName.articulatingContent)
  // Keys count from 1 because getPart takes a key of 0 for none. Two drawings become the parts 1
  // and 2.
  drawings.forEach((drawing, index) => {
    const part = content.appendChild(createSvgElement('g', null, agentName.articulatingNode))
    writeAttributes(part, { [kvrAttr.key]: index + 1, transform })
    part.appendChild(createSvgElement('g', role.core, agentName.cluster)).append(drawing)
  })

  const symbol = createSvgElement('g', null, agentName.articulating)
  symbol.append(box, content)
  const agent = agentOf(symbol, Articulating)
  for (const [key, value] of Object.entries(NEW_SYMBOL)) agent.setMetadata(key, value)
  // The box group is still empty here, so this call also creates its rect element. It needs the
  // agent, which reaches the box through the symbol's core.
  agent.refreshCoreRect(rect)
  return symbol
}

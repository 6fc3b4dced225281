import { agentName, Color, CSS, kvrAttr, role, svgAttr } from '../../../tenum'
import type { GeomRect } from '../../../utility/GeomRect'
import { createSvgElement, getComponent } from '../../../utility/UtilitySvg'
import { agentOf } from '../../agents'
import { toBox } from '../../base/box'
import { writeAttributes } from '../../elements'
import { kavri } from '../../engine'
import { reconcileParts } from '../../parts'
import type { StructureCore } from './core'

/** Inches around the walls in which items are taken. */
const DROP_MARGIN = 30

const UNSEEN = {
  fill: Color.white,
  'fill-opacity': 0,
  'stroke-opacity': 0,
  'stroke-width': 0,
  [kvrAttr.serialize]: 'false',
}

/** Keeps the unseen rectangles by which a building is picked, and which take drops, over its walls. */
export function refreshCovers(structure: SVGElement, core: StructureCore, box: GeomRect): void {
  const transform = core.node.getAttribute(svgAttr.transform)
  const selectable =
    getComponent(structure, role.selectable) ??
    structure.insertBefore(createSvgElement('rect', role.selectable), core.node)
  writeAttributes(selectable, { ...toBox(box), class: CSS.selectionLineClass, transform, ...UNSEEN })
  if (kavri.config.rasterizerMode) return
  const target =
    getComponent(structure, role.dropTarget) ??
    structure.appendChild(createSvgElement('g', role.dropTarget, agentName.structureDropTarget))
  writeAttributes(target, { class: CSS.dropTargetClass, transform, stroke: '#708090', ...UNSEEN })
  const attributes = { ...toBox(box.clone().InflateRect(DROP_MARGIN, DROP_MARGIN)) }
  reconcileParts(target, { targetRect: { tag: 'rect', attributes } })
  agentOf(target)
}

import { agentName, CSS, role } from '../../tenum'
import { createSvgElement, setShapeStrokeNone } from '../../utility/UtilitySvg'
import { reconcileParts } from '../parts'

// Stairs and counter tops are bands along a core that isn't drawn.

export function createBand(agent: string, core: SVGElement, lineWidth: number): SVGGElement {
  const band = createSvgElement('g', null, agent)
  setShapeStrokeNone(core)
  band.append(core)
  band.setAttribute('stroke-width', String(lineWidth))
  return band
}

/** Writes the outline, and the line by which the band is picked. */
export function drawBand(band: SVGElement, outline: string, axis: string): void {
  const agent = agentName.polyArc
  const unseen = { fill: 'none', 'stroke-opacity': 0, 'stroke-dasharray': 'none', 'stroke-linecap': 'butt' }
  reconcileParts(band, {
    [role.drawPath]: { tag: 'path', agent, attributes: { d: outline } },
    [role.selectable]: {
      tag: 'path',
      agent,
      attributes: { d: axis, class: CSS.selectionLineClass, ...unseen },
    },
  })
}

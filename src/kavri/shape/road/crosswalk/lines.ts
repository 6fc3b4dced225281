/*
 * Writes the four lines from which a crosswalk later reads its band back. Ends and directions are
 * therefore a stored format and not just drawing.
 */
import type { Band } from '../../../streets/crosswalk/band'
import { pointOn, stripeEnd } from '../../../streets/crosswalk/band'
import { CSS, role, svgAttr } from '../../../tenum'
import { GeomLine } from '../../../utility/GeomLine'
import { reconcileParts } from '../../parts'
import type { Crosswalk } from '.'

const ends = ({ ptStart, ptStop }: GeomLine) => ({ x1: ptStart.x, y1: ptStart.y, x2: ptStop.x, y2: ptStop.y })
/**
 * Written on the line itself, so that it doesn't inherit the visible stroke of the shape.
 */
const UNSEEN = { [svgAttr.strokeOpacity]: 0, [svgAttr.strokeWidth]: 0 }

/**
 * Transparent, but unlike UNSEEN without a width of 0. Dashes and caps are set here so that those
 * of the shape aren't inherited.
 */
const HIT = {
  class: CSS.selectionLineClass,
  [svgAttr.strokeOpacity]: 0,
  [svgAttr.strokeDashArray]: 'none',
  [svgAttr.strokeLineCap]: 'butt',
}

export function writeLines(crosswalk: Crosswalk, band: Band): void {
  const half = band.width / 2
  // coreWidth runs from the top side to the bottom side and the stripes from left to right.
  // getBand measures from these ends, so a swapped pair would swap the corners.
  const sides = {
    [role.coreWidth]: new GeomLine(pointOn(band, 0, half), pointOn(band, 0, -half)),
    [role.coreTop]: new GeomLine(stripeEnd(band, 'topLeft'), stripeEnd(band, 'topRight')),
    [role.coreBottom]: new GeomLine(stripeEnd(band, 'bottomLeft'), stripeEnd(band, 'bottomRight')),
  }
  reconcileParts(crosswalk.node, {
    [role.core]: { tag: 'line', attributes: { ...ends(band.line), ...UNSEEN } },
    [role.coreWidth]: { tag: 'line', attributes: { ...ends(sides[role.coreWidth]), ...UNSEEN } },
    [role.coreTop]: { tag: 'line', attributes: { ...ends(sides[role.coreTop]), ...HIT } },
    [role.coreBottom]: { tag: 'line', attributes: { ...ends(sides[role.coreBottom]), ...HIT } },
  })
}

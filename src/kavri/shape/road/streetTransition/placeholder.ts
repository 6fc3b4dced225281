import { createPattern } from '../../../streets/patternSections'
import type { StripeLine, StripeRecord } from '../../../streets/records'
import { agentName, NoColor, type StripePattern, stripePattern, svgAttr } from '../../../tenum'
import { GeomLine } from '../../../utility/GeomLine'
import type { GeomPolyArc } from '../../../utility/GeomPolyArc'
import { createSvgElement } from '../../../utility/UtilitySvg'
import { writeAttributes } from '../../elements'
import { createStripe } from '../stripe'

/** Inches from the core to the borders of a transition that isn't joined. */
const HALF_WIDTH = 120
/** Inches between the turns of the zigzag at its ends, and how far they reach. */
const ZIGZAG = { step: 30, reach: 24 }

/** What a transition shows while an end of it is free: a plain road that is torn off at both ends. */
export function createPlaceholder(core: GeomPolyArc, stripeWidth: number): SVGElement[] {
  const [left, right] = [HALF_WIDTH, -HALF_WIDTH].map((distance) => {
    const border = core.clone()
    border.offsetNormal(distance)
    return border
  })
  const { singleSolid, singleDash } = stripePattern
  const stripe = (path: GeomPolyArc, pattern: StripePattern) => {
    const primary: StripeLine = { profile: path.getSvgPathData(), patterns: [createPattern(pattern)] }
    return createStripe(path, { __serializedType: 'stripe', primary } as StripeRecord, stripeWidth)
  }
  const ends = createSvgElement('g')
  for (const [from, to, sign] of [
    [left.getPointStart(), right.getPointStart(), 1],
    [left.getPointStop(), right.getPointStop(), -1],
  ] as const) {
    const zigzag = createSvgElement('path', null, agentName.polyArc)
    writeAttributes(zigzag, {
      d: from && to ? zigzagAlong(new GeomLine(from, to), sign) : '',
      fill: NoColor,
      stroke: 'red',
      [svgAttr.strokeWidth]: stripeWidth,
      [svgAttr.strokeOpacity]: 1,
    })
    ends.append(zigzag)
  }
  return [stripe(left, singleSolid), stripe(core, singleDash), stripe(right, singleSolid), ends]
}

/** `sign` says to which side of the line the first turn goes: 1 to the left. */
function zigzagAlong(line: GeomLine, sign: number): string {
  const turns = [1, 2, 3, 4, 5, 6, 7].map((k) => {
    const aside = (k % 2 ? sign : -sign) * ZIGZAG.reach
    return line.getAlignmentAtLength(k * ZIGZAG.step, aside).ptAlign
  })
  return `M${[line.ptStart, ...turns, line.ptStop].join(' L')}`
}

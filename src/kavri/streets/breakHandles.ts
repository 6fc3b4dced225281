import { HandleBehavior } from '../tenum'
import type { GeomPolyArc } from '../utility/GeomPolyArc'
import { isPaintable } from './patternSections'
import type { StripeSection } from './records'

/** The handle between two sections of a free stripe, as it is stored. Points are texts. */
export interface BreakHandle {
  idStripe: number
  stripePart: 'primary'
  idHandle: number
  /** The section that begins there. */
  index: number
  ptHandle: string
  ptRef: string
  /** Direction of the path, in degrees. */
  tangent: number
  pathConstraint: string
  /** Only while it is dragged: by how much the path has turned meanwhile. */
  handleRotation?: number | null
}

/** One between any two sections that can be painted. */
export function breakHandles(sections: readonly StripeSection[], path: GeomPolyArc): BreakHandle[] {
  const pathConstraint = path.getSvgPathData()
  return sections.flatMap((section, index): BreakHandle[] => {
    if (!index || !isPaintable(section) || !isPaintable(sections[index - 1])) return []
    const point = path.getPointAtLength(section.startPct * path.getLength())
    const ptHandle = String(point)
    return [
      {
        idStripe: 0,
        stripePart: 'primary',
        idHandle: HandleBehavior.patternBreak,
        index,
        ptHandle,
        ptRef: ptHandle,
        tangent: path.getTangentsAtPoints([point])[0],
        pathConstraint,
      },
    ]
  })
}

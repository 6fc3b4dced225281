/*
 * Works out the marks that preview a drop on a street. The streets at the point are asked in their
 * given order, the first that would accept the command is chosen, and a function picked by drag
 * type turns it into bars or a band. Nothing in the streets is changed; the marks are new elements
 * for the caller to insert.
 */
import { sectionSpanAt } from '../../../streets/closest'
import { isStripe } from '../../../streets/components'
import { dividerTarget, removableRegion } from '../../../streets/crossSectionEdits'
import { isPaintable } from '../../../streets/patternSections'
import type { StripeRecord } from '../../../streets/records'
import type { StreetLike, StripeAtPoint } from '../../../streets/StreetLike'
import { Color, CSS, customColor, svgAttr } from '../../../tenum'
import { readPolyArc } from '../../../utility/GeomPath'
import type { GeomPoint } from '../../../utility/GeomPoint'
import type { StreetCommon } from '../common'
import { createBand, createPath } from '../common/marks'

export type HighlightedStreet = StreetCommon & StreetLike

/**
 * Describes one moment of a drag. The order of the streets matters, because the first that accepts
 * the command gets the marks.
 */
export interface DraggedCommand {
  /** The drag type of the library item. */
  type: string
  command: string
  argument: string
  point: GeomPoint
  /** At the point, in the order in which they are asked. */
  streets: readonly HighlightedStreet[]
}

/** What a drop at the point would change. */
export function dropHighlights({ type, command, argument, point, streets }: DraggedCommand): SVGElement[] {
  // A street name carries no command of its own to ask about, so it is tested as added text.
  const isName = type === 'labelstreet'
  const street = streets.find((one) =>
    isName ? one.isDropTarget('addText', 'street', point) : one.isDropTarget(command, argument, point),
  )
  // A type without an entry below, such as 'symbol', gives no marks even over a street that
  // accepts it.
  return (street && makers[type]?.(street, point)) ?? []
}

const makers: Readonly<Record<string, (street: HighlightedStreet, point: GeomPoint) => SVGElement[]>> = {
  stripeCmd: (street, point) => alongSection(street.getStripeClosest(point)),
  streetCmd: (street, point) => alongStripe(street.getStripeClosest(point)?.stripe),
  dividerCmd(street, point) {
    // The target is either a stripe, whose line is its primary one, or another component with a
    // profile of its own.
    const target = dividerTarget(street.getComponents(), point)
    return target ? [along(isStripe(target) ? target.primary.profile : target.profile)] : []
  },
  deleteRegionCmd(street, point) {
    // Marked in red, as this drop takes something away.
    const region = removableRegion(street.getComponents(), point)
    return region ? [along(region.profile, 'red')] : []
  },
  addShoulderCmd(street, point) {
    // A positive normal offset means left, where the first stripe lies. On the axis, or without an
    // offset, the last stripe is taken.
    const isLeft = (street.getAxisPath().getOffsetsToPoint(point)?.normal ?? 0) > 0
    return alongStripe(street.getStripes().at(isLeft ? 0 : -1))
  },
  // Index 0 and -1 are the two outermost stripes; a street without stripes gives no marks.
  addShouldersCmd: (street) => [0, -1].flatMap((side) => alongStripe(street.getStripes().at(side))),
  labelstreet(street) {
    const style = { stroke: Color.gray, [svgAttr.strokeOpacity]: 0.25 }
    // The band follows the axis and is as wide as the whole street, since a name belongs to no
    // single stripe.
    return [createBand(street.getAxisPath().getSvgPathData(), street.getStreetWidth(), style)]
  },
}

/** The style sheet keeps the bar 5 pixels wide at any zoom. */
const along = (pathData: string, stroke: string = customColor.dropTarget) =>
  createPath(pathData, { class: CSS.stripeSelectionClass, stroke, [svgAttr.strokeLineCap]: 'butt' })

/** Also along the line that its turn bay leaves. */
const alongStripe = (stripe: StripeRecord | undefined) =>
  [stripe?.primary, stripe?.axis].flatMap((line) => (line ? along(line.profile) : []))

/** Nothing where the section can't be painted. */
function alongSection(hit: StripeAtPoint | undefined): SVGElement[] {
  // The hit names which line of the stripe is meant, and its patterns and profile are both read
  // from that line.
  const line = hit?.stripe[hit.part]
  const section = line && sectionSpanAt(line.patterns, hit.fromStartPercent)
  if (!section || !isPaintable(section)) return []
  const path = readPolyArc(line.profile)
  const length = path.getLength()
  return [along(path.stretch(section.startPct * length, section.stopPct * length).getSvgPathData())]
}

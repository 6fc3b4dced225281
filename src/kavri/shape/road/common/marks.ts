import { sectionStop } from '../../../streets/patternSections'
import type { StripeLine } from '../../../streets/records'
import { agentName, customColor, svgAttr, terminatorStyle, terminatorType } from '../../../tenum'
import { readPolyArc } from '../../../utility/GeomPath'
import { createSvgElement } from '../../../utility/UtilitySvg'
import { agentOf } from '../../agents'
import { Axial } from '../../basic/axial'
import { createWrapper } from '../../basic/axial/create'
import { writeAttributes } from '../../elements'
import { px } from './pixels'

/** Device pixels: where an arrow begins and how long it is, its line and its head. */
const ARROW = { start: 10, length: 70, line: 3, head: 12 }
/** By how many device pixels the band under a selected stripe is wider than the stripe. */
const STRIPE_MARGIN = 12

type Style = Parameters<typeof writeAttributes>[1]

/** Without a style, it looks as all selection marks do. */
export function createPath(d: string, style?: Style): SVGElement {
  const path = createSvgElement('path', null, agentName.polyArc)
  writeAttributes(path, { d, fill: 'none', ...style })
  return path
}

export function createBand(d: string, width: number, style: Style): SVGElement {
  return createPath(d, {
    [svgAttr.strokeWidth]: width,
    [svgAttr.strokeDashArray]: 'none',
    [svgAttr.strokeLineCap]: 'butt',
    ...style,
  })
}

/** Inches: of the band under a selected stripe that is that wide. */
export const bandWidthUnder = (width: number) => width + STRIPE_MARGIN * Math.max(1, px(1))

/** Under the whole line, or one section of it. */
export function createSectionBand(line: StripeLine, index: number | undefined, width: number): SVGElement {
  const { profile, patterns } = line
  const path = readPolyArc(profile)
  const length = path.getLength()
  const isWhole = index === undefined || patterns.length === 1 || !patterns[index]
  const d = isWhole
    ? profile
    : path.stretch(patterns[index].startPct * length, sectionStop(patterns, index) * length).getSvgPathData()
  return createBand(d, width, { stroke: customColor.streetStripeSelectionMarks })
}

/** Near the end where traffic comes from; nothing on a path that is too short. */
export function createDirectionArrow(pathData: string, isForward: boolean): SVGElement | undefined {
  const path = readPolyArc(pathData)
  const length = path.getLength()
  const [near, far] = [px(ARROW.start), Math.min(length, px(ARROW.start + ARROW.length))]
  const stretch = isForward ? path.stretch(near, far) : path.stretch(length - far, length - near)
  if (near >= far || !stretch.arrSegments.length) return undefined
  const arrow = createWrapper(createPath(stretch.getSvgPathData()))
  agentOf(arrow, Axial).configureZoomAwareArrow(
    ARROW.line,
    isForward ? terminatorType.stopOnly : terminatorType.startOnly,
    terminatorStyle.arrowSimple,
    ARROW.head,
    customColor.streetDirectionArrow,
  )
  agentOf(arrow, Axial).refreshNonCoreElements()
  return arrow
}

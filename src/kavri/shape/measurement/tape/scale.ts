import { toDisplay } from '../../../measuring/lengths'
import { type Frame, pointInFrame } from '../../../measuring/markers'
import { type Tick, tapeTicks } from '../../../measuring/ticks'
import { Color, id, role } from '../../../tenum'
import { Measurement } from '../../../utility/Measurement'
import { toFixed } from '../../../utility/UtilityMath'
import { createSvgElement, setShapeStrokeNone } from '../../../utility/UtilitySvg'
import { getComputedTextLength } from '../../../utility/UtilityText/measure'
import { createSegment } from '../../basic/line/create'
import { writeAttributes } from '../../elements'

const PARTS = role.measuringTape
/** Between labels, in text heights. */
const GAP = 0.5
/** No scale has ticks so close, in inches. */
const FINEST = 0.05

/** Inches, at the present resolution. */
export interface TapeSizes {
  stroke: number
  font: number
  /** Half the width of the band. */
  tick: number
  leastDistance: number
}

/** The band with its edges, ticks and labels. The frame stands at the start and points along the tape. */
export function createScale(frame: Frame, length: number, color: string, sizes: TapeSizes): SVGElement {
  const { stroke, tick } = sizes
  const lineAt = (left: number, look: Record<string, string | number>, partRole?: string) => {
    const line = createSegment(pointInFrame(frame, 0, left), pointInFrame(frame, length, left), partRole)
    writeAttributes(line, look)
    return line
  }
  const reach = { major: tick, half: tick / 2, minor: tick / 32 }
  const pathOf = (ticks: readonly Tick[], partRole: string, look = {}) => {
    const marks = ticks.map(({ at, kind }) => {
      const [from, to] = [-tick, reach[kind]].map((left) => pointInFrame(frame, at, left))
      return `M ${toFixed(from.x)} ${toFixed(from.y)} L ${toFixed(to.x)} ${toFixed(to.y)} `
    })
    const path = createSvgElement('path', partRole)
    writeAttributes(path, { d: marks.join(''), ...look })
    return path
  }
  const ticks = findTicks(length, sizes.leastDistance)
  const majors = ticks.filter(({ kind }) => kind === 'major')
  const others = ticks.filter(({ kind }) => kind !== 'major')
  const heavy = { 'stroke-width': 2 * stroke, 'stroke-opacity': 1 }
  const scale = createSvgElement('g', PARTS.measuringTape)
  writeAttributes(scale, { 'stroke-linecap': 'butt', 'stroke-width': stroke })
  scale.append(
    lineAt(0, { 'stroke-width': 2 * tick, stroke: color, 'stroke-opacity': 1 }, PARTS.tapeRect),
    lineAt(tick, { 'stroke-width': stroke / 2, 'stroke-opacity': 0.5 }),
    lineAt(-tick, heavy),
    pathOf(others, PARTS.markings),
    pathOf(majors, PARTS.majorMarks, heavy),
    createLabels(frame, majors.slice(1), sizes),
  )
  return scale
}

/** A tape that is too short for a figure of the usual scale has the figures of a finer one, without the ticks between. */
function findTicks(length: number, leastDistance: number): Tick[] {
  const isMetric = Measurement.currentUom === 'meters'
  const usual = tapeTicks(length, leastDistance, isMetric)
  const figured = (ticks: readonly Tick[]) => ticks.filter(({ kind }) => kind === 'major')
  let ticks = usual
  for (let distance = leastDistance; figured(ticks).length < 2; distance /= 2) {
    if (distance < FINEST) return usual
    ticks = figured(tapeTicks(length, distance, isMetric))
  }
  return ticks
}

/** On a tape that runs to the left they are turned over, so that they read upright. */
function createLabels(frame: Frame, ticks: readonly Tick[], { stroke, tick, font }: TapeSizes): SVGElement {
  const isTurned = frame.rotation > 90 && frame.rotation < 270
  const degrees = toFixed(-(frame.rotation + (isTurned ? 180 : 0)))
  const labels = createSvgElement('g', PARTS.labels)
  writeAttributes(labels, {
    id: id.measuringTapeLabels,
    fill: Color.black,
    direction: 'ltr',
    transform: 'scale(1, -1)',
    'font-size': font,
    'text-anchor': isTurned ? 'end' : 'start',
  })
  setShapeStrokeNone(labels)
  const texts = ticks.map(({ at }) => Measurement.format(toDisplay(at), { fine: true }))
  const longest = Math.max(0, ...texts.map((text) => getComputedTextLength(text, labels)))
  const distance = ticks.length > 1 ? ticks[1].at - ticks[0].at : Number.POSITIVE_INFINITY
  // Where they would run into one another, only every second one is shown, or fewer, but at least one.
  const step = Math.max(1, Math.min(ticks.length, Math.ceil((longest + GAP * font) / distance)))
  for (let index = step - 1; index < ticks.length; index += step) {
    const { at } = ticks[index]
    const point = pointInFrame(frame, at + 2 * stroke, isTurned ? tick : tick / 32 + 2 * stroke)
    const [x, y] = [toFixed(point.x), toFixed(-point.y)]
    const label = labels.appendChild(createSvgElement('text'))
    writeAttributes(label, { x, y, transform: `rotate(${degrees} ${x} ${y})` })
    label.textContent = texts[index]
  }
  return labels
}

import { kavri } from '../../kavri'
import { agentName, textPosition } from '../../tenum'
import { GeomArc } from '../GeomArc'
import type { PointLike } from '../GeomPoint'
import { writePath } from '../pathData'
import { isClockwise } from '../UtilityMath'
import { createSvgElement } from './elements'

interface LabelledLine {
  setTextPosition(position: number): void
  setTextContent(text: string): void
  setTextSize(size: number): void
}

const LABEL_PIXELS = 13

/**
 * The mark between two lines that meet: a corner for a right angle, else an arc from the first point
 * to the last with the angle beside it. The parent lends its place in the page to measure the text.
 */
export function createAngleIndicator(
  angleDeg: number,
  radius: number,
  points: readonly [start: PointLike, middle: PointLike, stop: PointLike],
  parent: Element,
  reflex = false,
): SVGElement | undefined {
  const [start, middle, stop] = points
  if (angleDeg === 90) {
    return createPath(writePath(points.map(({ x, y }, i) => ({ type: i ? 'L' : 'M', x, y }))))
  }
  const sweepFlag = reflex || isClockwise(start, stop, middle)
  const largeArcFlag = reflex && angleDeg > 180
  const arc = new GeomArc({ ptStart: start, ptStop: stop, r: radius, largeArcFlag, sweepFlag })
  const line = createPath(arc.getSvgPathData()).kavriAgent().wrap?.() as SVGGElement | undefined
  if (!line) return undefined
  parent.append(line)
  const agent = line.kavriAgent() as unknown as LabelledLine
  agent.setTextPosition(sweepFlag ? textPosition.bottomMiddle : textPosition.topMiddle)
  agent.setTextContent(`${angleDeg}°`)
  agent.setTextSize(LABEL_PIXELS * kavri.diagramManager.getUserUnitsPerPixel())
  line.remove()
  return line
}

function createPath(data: string): SVGPathElement {
  const path = createSvgElement('path', null, agentName.polyArc)
  path.setAttribute('fill', 'none')
  path.setAttribute('d', data)
  return path
}

import { agentName, textPosition } from '../tenum'
import { GeomArc } from '../utility/GeomArc'
import type { PointLike } from '../utility/GeomPoint'
import { writePath } from '../utility/pathData'
import { isClockwise } from '../utility/UtilityMath'
import { createSvgElement } from '../utility/UtilitySvg'
import { agentOf } from './agents'
import { Axial } from './basic/axial'
import { createWrapper } from './basic/axial/create'
import { kavri } from './engine'
import { keepingTextSize } from './viewFontSize'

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
): SVGElement {
  const [start, middle, stop] = points
  if (angleDeg === 90) {
    return createPath(writePath(points.map(({ x, y }, i) => ({ type: i ? 'L' : 'M', x, y }))))
  }
  const sweepFlag = reflex || isClockwise(start, stop, middle)
  const largeArcFlag = reflex && angleDeg > 180
  const arc = new GeomArc({ ptStart: start, ptStop: stop, r: radius, largeArcFlag, sweepFlag })
  const line = createWrapper(createPath(arc.getSvgPathData()))
  parent.append(line)
  const agent = agentOf(line, Axial)
  agent.setTextPosition(sweepFlag ? textPosition.bottomMiddle : textPosition.topMiddle)
  keepingTextSize(() => agent.setTextContent(`${angleDeg}°`))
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

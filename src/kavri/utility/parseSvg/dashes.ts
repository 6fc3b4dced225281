import { Namespace } from '../../tenum'

/** In one shape. The browser draws each dash by itself, at every zoom. */
const MOST_DASHES = 20_000

const OUTLINED = 'path, line, rect, circle, ellipse, polyline, polygon'

/** Dashes finer than any drawing needs would keep the browser busy for minutes: such lines are drawn plain. */
export function drawFineDashesPlain(root: Element): void {
  const dashed = root.querySelectorAll('[stroke-dasharray]')
  for (const element of root.hasAttribute('stroke-dasharray') ? [root, ...dashed] : dashed) {
    const dashes = element.getAttribute('stroke-dasharray')!.match(/[\d.]+(?:e[-+]?\d+)?/gi) ?? []
    const period = dashes.reduce((sum, dash) => sum + Number(dash), 0)
    const lines = element.matches(OUTLINED) ? [element] : Array.from(element.querySelectorAll(OUTLINED))
    const longest = (MOST_DASHES * 2 * period) / dashes.length
    if (period > 0 && lines.some((line) => lengthOf(line) > longest))
      element.setAttribute('stroke-dasharray', 'none')
  }
}

/** Roughly, and in the unit of the element's dashes. */
function lengthOf(line: Element): number {
  const number = (name: string) => Math.abs(Number.parseFloat(line.getAttribute(name) ?? '')) || 0
  if (line.hasAttribute('pathLength')) return number('pathLength')
  if (line.localName === 'rect') return 2 * (number('width') + number('height'))
  if (line.localName === 'circle') return 2 * Math.PI * number('r')
  if (line.localName === 'ellipse') return 2 * Math.PI * Math.max(number('rx'), number('ry'))
  const at = (name: string) => line.getAttribute(name) ?? 0
  const path = document.createElementNS(Namespace.svg, 'path')
  if (line.localName === 'path') path.setAttribute('d', line.getAttribute('d') ?? '')
  else if (line.localName === 'line')
    path.setAttribute('d', `M${at('x1')} ${at('y1')} ${at('x2')} ${at('y2')}`)
  else
    path.setAttribute('d', `M${line.getAttribute('points') ?? ''}${line.localName === 'polygon' ? 'z' : ''}`)
  return path.getTotalLength()
}

import { createSvgElement } from '../../utility/UtilitySvg'

export interface RulerLabel {
  text: string
  x: number
  y: number
}

/** Writes the labels into the text element, whose own y axis points down. Its parts are used again. */
export function writeLabels(element: SVGElement, idPrefix: string, labels: readonly RulerLabel[]): void {
  labels.forEach(({ text, x, y }, index) => {
    const part = element.children[index] ?? element.appendChild(createSvgElement('tspan'))
    part.id = `${idPrefix}${index + 1}`
    part.setAttribute('x', String(x))
    part.setAttribute('y', String(y))
    part.removeAttribute('display')
    if (part.textContent !== text) part.textContent = text
  })
  for (let surplus = labels.length; surplus < element.children.length; surplus++) {
    element.children[surplus].setAttribute('display', 'none')
  }
}

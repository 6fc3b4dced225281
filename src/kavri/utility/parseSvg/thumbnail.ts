/** Of the picture's longer side: most of a pixel in a thumbnail. */
const THINNEST_LINE = 1 / 130

/**
 * The address of a small picture of a stored diagram that `parseSvg` has read. At that size a stripe is a
 * tenth of a pixel wide, so thin lines are drawn wider; those in shapes with a scale of their own stay.
 */
export function thumbnailOf(diagram: SVGElement): string {
  const copy = diagram.cloneNode(true) as SVGElement
  const [, , width = 0, height = 0] = (copy.getAttribute('viewBox') ?? '').split(/[\s,]+/).map(Number)
  const thinnest = THINNEST_LINE * Math.max(width, height)
  for (const element of copy.querySelectorAll('[kvr-agent="layer"] [stroke-width]')) {
    const lineWidth = Number(element.getAttribute('stroke-width'))
    if (
      lineWidth > 0 &&
      lineWidth < thinnest &&
      !element.matches('[kvr-agent] [transform], [kvr-agent] [transform] *')
    )
      element.setAttribute('stroke-width', `${thinnest}`)
  }
  return `data:image/svg+xml;charset=utf-8,${encodeURIComponent(new XMLSerializer().serializeToString(copy))}`
}

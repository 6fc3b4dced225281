import { kvrAttr, TransparentColor } from '../../tenum'

/** Where the own opacity of an element is kept, empty when it has none. */
const PAINTS = [
  { color: 'fill', opacity: 'fill-opacity', own: kvrAttr.ownFillOpacity },
  { color: 'stroke', opacity: 'stroke-opacity', own: kvrAttr.ownStrokeOpacity },
]
/** Only these: the opacity of a group would also count for the coloured ones inside. */
const PAINTED = new Set(['path', 'rect', 'circle', 'ellipse', 'line', 'polyline', 'polygon', 'text', 'tspan'])
/** What is inside doesn't take the colours around it. */
const CLOSED = new Set(['svg', 'metadata'])

/** LibreOffice counts the opacity of a group once more for all inside that has none: a pale map would vanish. */
const PALE_GROUP = 'g[opacity]:not([opacity="0"], [opacity="1"])'
/** As a style, for MuPDF would take an attribute for that of the whole. */
const OPAQUE = 'opacity:1'

/** What may hold something that looks like a tag. */
const NO_TAGS = [
  ['<!--', '-->'],
  ['<![CDATA[', ']]>'],
  ['<?', '?>'],
] as const

/** Writes something into the tag of an element, which has no end yet. */
type Change = (tag: string) => string

/**
 * Only browsers know the colour "transparent". Other programs paint with that of the group around it, and show
 * what isn't there: they are told by an opacity. It is written into the text, for a copy of the drawing takes longer.
 */
export function addOpacities(text: string, drawing: Element): string {
  const changes = new Map<Element, Change[]>()
  const add = (element: Element, change: Change) =>
    changes.set(element, [...(changes.get(element) ?? []), change])
  for (const paint of PAINTS) {
    const transparent = `[${paint.color}="${TransparentColor}"]:not(svg, metadata *)`
    const owners = [
      ...(drawing.matches(transparent) ? [drawing] : []),
      ...drawing.querySelectorAll(transparent),
    ]
    for (const part of owners.flatMap((owner) => paintedParts(owner, paint.color)))
      if (part.getAttribute(paint.opacity) !== '0') add(part, (tag) => hide(tag, paint))
  }
  for (const part of drawing.querySelectorAll(`${PALE_GROUP} > :not(metadata, [opacity], [style])`))
    add(part, (tag) => `${tag} style="${OPAQUE}"`)
  if (!changes.size) return text
  return writeChanges(text, [drawing, ...drawing.querySelectorAll('*')], changes)
}

/** Photographs make texts long: only the tags that change are read. */
function writeChanges(
  text: string,
  elements: readonly Element[],
  changes: ReadonlyMap<Element, Change[]>,
): string {
  let [written, done, count] = ['', 0, 0]
  for (let at = text.indexOf('<'); at >= 0; at = text.indexOf('<', at + 1)) {
    const next = text[at + 1]!
    if (next === '!' || next === '?')
      at = text.indexOf(NO_TAGS.find(([opening]) => text.startsWith(opening, at))![1], at)
    if ('/!?'.includes(next)) continue
    const own = changes.get(elements[count++]!)
    if (!own) continue
    const end = text.indexOf('>', at)
    const endOfTag = text[end - 1] === '/' ? end - 1 : end
    const tag = own.reduce((changed, change) => change(changed), text.slice(at, endOfTag))
    written += text.slice(done, at) + tag
    done = endOfTag
  }
  return written + text.slice(done)
}

/** The element and all inside that has no colour of its own. */
function paintedParts(element: Element, color: string): Element[] {
  const { localName } = element
  const children = Array.from(element.children)
  // The lines of a text are painted, and not what holds them.
  const isPainted = PAINTED.has(localName) && !(localName === 'text' && children.length > 0)
  const inside = children.filter((child) => !CLOSED.has(child.localName) && !child.getAttribute(color))
  return [...(isPainted ? [element] : []), ...inside.flatMap((child) => paintedParts(child, color))]
}

function hide(tag: string, { opacity, own }: (typeof PAINTS)[number]): string {
  const [written, value = ''] = new RegExp(` ${opacity}="([^"]*)"`).exec(tag) ?? []
  const kept = ` ${own}="${value}"`
  const hidden = ` ${opacity}="0"`
  return written ? tag.replace(written, hidden) + kept : tag + kept + hidden
}

export function takeBackOpacities(drawing: ParentNode): void {
  for (const { opacity, own } of PAINTS)
    for (const part of drawing.querySelectorAll(`[${own}]`)) {
      const value = part.getAttribute(own)
      part.removeAttribute(own)
      if (value) part.setAttribute(opacity, value)
      else part.removeAttribute(opacity)
    }
  for (const part of drawing.querySelectorAll(`${PALE_GROUP} > [style="${OPAQUE}"]`))
    part.removeAttribute('style')
}

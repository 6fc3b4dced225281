/*
 * Damages the text of a stored diagram at random, for tests of how it is loaded. The text is
 * parsed, one element after another is damaged in the tree, and the result is written out again,
 * so it stays well-formed unless bytes are changed at the end. All choices come from the given
 * chance, so a seed brings the same damage back.
 */
import type { Chance } from '../../kavri/diagram/randomEdits.testing'

/**
 * As a JavaScript number '1e400' overflows to Infinity, while '-1e300' is still finite;
 * 'constructor' and '__proto__' are found on any plain object used as a table.
 */
const VALUES = [
  '',
  'NaN',
  'Infinity',
  '1e400',
  '-1e300',
  '1e7',
  '-0',
  '0',
  '-5',
  'true',
  'constructor',
  '__proto__',
  'null',
  '12px',
  'M0,0',
  'M0,0 L1e300,5',
  'matrix(0,0,0,0,0,0)',
  'rotate(abc)',
  '{"a":1}',
  'url(#nobody)',
]

const TAGS = ['g', 'rect', 'circle', 'ellipse', 'line', 'path', 'text', 'svg', 'use', 'defs', 'metadata']

type Spoil = (element: Element, chance: Chance, all: readonly Element[]) => void

/** What a bad disk, another program or somebody with an editor for texts can do to one element. */
const damages: readonly Spoil[] = [
  (element, chance) => element.setAttribute(someAttribute(element, chance), chance.of(VALUES)),
  (element, chance) => element.setAttribute(someAttribute(element, chance), chance.of(VALUES)),
  (element, chance) => element.removeAttribute(someAttribute(element, chance)),
  (element) => element.remove(),
  (element) => element.after(element.cloneNode(true)),
  (element, chance, all) => {
    // Appending an element to itself or to something inside it would throw.
    const target = chance.of(all)
    if (!element.contains(target)) target.append(element)
  },
  (element, chance, all) => {
    // Swaps the two: a copy of the element takes the other's place, then the other takes the
    // element's. If one held the other, this couldn't work.
    const other = chance.of(all)
    if (element.contains(other) || other.contains(element)) return
    other.replaceWith(element.cloneNode(true))
    element.replaceWith(other)
  },
  (element, chance) => element.setAttribute('id', chance.of(['kvr-s-2', 'kvr-handles', 'kvr-layer-symbols'])),
  (element) => element.replaceChildren(),
  (element) => element.prepend('text in between'),
  (element, chance) => {
    // There is no renaming an element, so a new one takes over attributes and children. Names with
    // a colon are left out, as setAttribute would lose their namespace.
    const other = element.ownerDocument.createElementNS(element.namespaceURI, chance.of(TAGS))
    for (const { name, value } of element.attributes) if (!name.includes(':')) other.setAttribute(name, value)
    other.append(...element.childNodes)
    element.replaceWith(other)
  },
]

/**
 * Namespace declarations and the diagram version are spared. With no other attribute left it is
 * 'x', which setting adds and removing ignores.
 */
function someAttribute(element: Element, chance: Chance): string {
  return chance.of(element.getAttributeNames().filter((name) => !/^xmlns|diagramVersion/.test(name))) ?? 'x'
}

/** Damages a stored diagram in a few places, now and then also byte by byte. */
export function spoil(text: string, chance: Chance): string {
  const page = new DOMParser().parseFromString(text, 'image/svg+xml')
  for (let count = 1 + chance.upTo(5); count > 0; count--) {
    // Collected anew each time, since the damage before may have removed or replaced elements. The
    // groups directly below the root are not among them.
    const all = Array.from(page.querySelectorAll('svg > g *'))
    if (all.length) chance.of(damages)(chance.of(all), chance, all)
  }
  const damaged = new XMLSerializer().serializeToString(page)
  return chance.upTo(3) === 0 ? changeBytes(damaged, chance) : damaged
}

function changeBytes(text: string, chance: Chance): string {
  const bytes = new TextEncoder().encode(text)
  // Values stay below 128, so one put into a character of several bytes breaks it; the decoder
  // then puts in replacement characters and doesn't throw.
  for (let count = 1 + chance.upTo(3); count > 0; count--) bytes[chance.upTo(bytes.length)] = chance.upTo(128)
  return new TextDecoder().decode(bytes)
}

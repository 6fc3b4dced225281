import { Namespace } from '../../tenum'
import { placeOffScreen } from '../offScreen'
import { findNamed, findOriginal } from './expansion'

/** Pixels of a drawing in the window. */
export const SEEN_SIZE = 1000

/** Nothing in these has a place in the drawing. */
const DEFINITION = /^(metadata|symbol|pattern|mask|clipPath|marker|filter|linearGradient|radialGradient)$/

/** The drawing as it is seen, laid out off the screen. */
export interface Appearances {
  whole: SVGElement
  /** What each element is seen as: several times where there are copies of it. */
  of: ReadonlyMap<Element, readonly SVGGraphicsElement[]>
  /** What only has a place where it is used, as a clip path, in a group of its own. */
  showDefinition: (definition: Element) => SVGGraphicsElement
}

/** The page doesn't let copies by reference be measured: they are spelled out. */
export function whileLaidOut<Result>(root: Element, measure: (appearances: Appearances) => Result): Result {
  const named = findNamed(root)
  const of = new Map<Element, SVGGraphicsElement[]>()
  const show = (element: Element, isSeen: boolean, name = element.localName): SVGGraphicsElement => {
    const isCopy = name === 'use'
    const shown =
      isCopy || name !== element.localName ? create('g') : (element.cloneNode() as SVGGraphicsElement)
    if (shown.localName !== element.localName)
      for (const attribute of element.attributes) shown.setAttributeNode(attribute.cloneNode() as Attr)
    // Hidden layers may be shown later.
    shown.removeAttribute('display')
    if (element.hasAttribute('style')) shown.style.removeProperty('display')
    for (const child of element.childNodes) {
      if (child instanceof Text) shown.append(child.data)
      else if (child instanceof Element && !DEFINITION.test(child.localName))
        shown.append(show(child, isSeen && child.localName !== 'defs'))
    }
    if (!isSeen) return shown
    const original = isCopy && findOriginal(element, named)
    if (original) {
      const frame = createFrame(element, original)
      frame.append(show(original, true, original.localName.replace(/^(svg|symbol)$/, 'g')))
      shown.append(frame)
    }
    const others = of.get(element)
    if (others) others.push(shown)
    else of.set(element, [shown])
    return shown
  }
  const canvas = create('svg')
  canvas.setAttribute('width', `${SEEN_SIZE}`)
  canvas.setAttribute('height', `${SEEN_SIZE}`)
  const whole = show(root, true)
  // The page shows nothing of a drawing that says it has no size; the editor does.
  for (const name of ['width', 'height', 'viewBox']) whole.removeAttribute(name)
  canvas.append(whole)
  const showDefinition = (definition: Element) => {
    const frame = create('g')
    frame.append(show(definition, true, 'g'))
    whole.append(frame)
    return frame
  }
  const host = placeOffScreen(canvas as SVGElement as SVGSVGElement)
  try {
    return measure({ whole, of, showDefinition })
  } finally {
    host.remove()
  }
}

function create(name: string): SVGGraphicsElement {
  return document.createElementNS(Namespace.svg, name) as SVGGraphicsElement
}

/** It puts the copy where it stands, and makes that of a symbol as large as it is shown. */
function createFrame(copy: Element, original: Element): SVGElement {
  const frame = create('svg')
  const take = (from: Element, names: string[]) => {
    for (const name of names) if (from.hasAttribute(name)) frame.setAttribute(name, from.getAttribute(name)!)
  }
  const isFramed = /^(symbol|svg)$/.test(original.localName)
  if (isFramed) take(original, ['width', 'height', 'viewBox', 'preserveAspectRatio'])
  take(copy, isFramed ? ['x', 'y', 'width', 'height'] : ['x', 'y'])
  return frame
}

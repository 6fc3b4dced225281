import { Namespace } from '../tenum'
import { parseXml } from './UtilityXml'

/** What a drawing is made of. Missing on purpose: scripts, style sheets, animations, foreign content. */
const DRAWING = new Set(
  `svg g defs symbol use switch a title desc metadata view
  path rect circle ellipse line polyline polygon text tspan textPath image
  marker pattern mask clipPath linearGradient radialGradient stop
  filter feBlend feColorMatrix feComponentTransfer feComposite feConvolveMatrix feDiffuseLighting
  feDisplacementMap feDistantLight feDropShadow feFlood feFuncA feFuncB feFuncG feFuncR feGaussianBlur
  feImage feMerge feMergeNode feMorphology feOffset fePointLight feSpecularLighting feSpotLight feTile
  feTurbulence`.split(/\s+/),
)
/** Refused by name in every namespace: they would come to life in text that is read as HTML again. */
const ACTIVE = /^(script|foreignobject|iframe|frame|object|embed)$/i
const ANIMATION = /^(style|set|discard|animate.*)$/i
const FOREIGN = ['http://www.w3.org/1999/xhtml', 'http://www.w3.org/1998/Math/MathML']

/** Deeper than any drawing: much more, and whoever walks through the elements runs out of stack. */
const DEEPEST = 500

/**
 * The one way in for SVG from files, the clipboard, templates and symbols. Gives the root element, or
 * null when the text isn't well-formed SVG. What could run code or load something from outside is
 * left out; metadata, definitions and embedded pictures stay as they are.
 */
export function parseSvg(text: unknown): SVGElement | null {
  const root = parseXml(text)
  if (!root || !belongs(root, false) || isTooDeep(root)) return null
  const metadata = new Set<Element>()
  for (const element of [root, ...root.querySelectorAll('*')]) {
    const inMetadata = element.parentElement !== null && metadata.has(element.parentElement)
    if (!belongs(element, inMetadata)) {
      element.remove()
      continue
    }
    const isMetadata = inMetadata || element.localName === 'metadata'
    if (isMetadata) metadata.add(element)
    for (const name of element.getAttributeNames()) {
      if (!isHarmless(element, name, isMetadata)) element.removeAttribute(name)
    }
  }
  flattenText(root)
  return root as SVGElement
}

function isTooDeep(element: Element, depth = 0): boolean {
  if (depth > DEEPEST) return true
  for (let child = element.firstElementChild; child; child = child.nextElementSibling) {
    if (isTooDeep(child, depth + 1)) return true
  }
  return false
}

function belongs({ namespaceURI, localName }: Element, inMetadata: boolean): boolean {
  if (!inMetadata) return namespaceURI === Namespace.svg && DRAWING.has(localName)
  if (ACTIVE.test(localName) || FOREIGN.includes(namespaceURI ?? '')) return false
  return namespaceURI !== Namespace.svg || !ANIMATION.test(localName)
}

function isHarmless(element: Element, name: string, isMetadata: boolean): boolean {
  if (/^on|^xml:base$/i.test(name)) return false
  const value = element.getAttribute(name)!
  if (name.endsWith(':href') || name === 'href') return value.startsWith('#') || isPictureData(element, value)
  return isMetadata || !value.includes('(') || !loadsFromOutside(value)
}

function isPictureData(element: Element, address: string): boolean {
  return /^(image|feImage)$/.test(element.localName) && /^data:image\//i.test(address)
}

/** Whether a style refers to anything but definitions of the same document, or hides it by escapes. */
function loadsFromOutside(style: string): boolean {
  return /\\|(image|image-set|src)\(|url\((?!\s*["']?#)/i.test(style)
}

/** Drops processing instructions and turns character data sections into plain text. */
function flattenText(root: Element): void {
  const nodes = document.createNodeIterator(
    root,
    NodeFilter.SHOW_PROCESSING_INSTRUCTION | NodeFilter.SHOW_CDATA_SECTION,
  )
  for (let node = nodes.nextNode(); node; node = nodes.nextNode()) {
    const { nodeType, data } = node as CharacterData
    if (nodeType === Node.CDATA_SECTION_NODE) node.parentNode?.insertBefore(new Text(data), node)
    ;(node as ChildNode).remove()
  }
}

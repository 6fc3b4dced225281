/*
 * Writes clip paths and masks into the drawing's defs and ties elements to them by url(#id). A
 * definition is built complete and then named by a hash of its content, so its id follows from the
 * rectangles. Clip paths with the same id are shared and stay in place, while a new mask replaces
 * the earlier ones with its prefix. Removing a mask takes the same route with null, which also
 * clears the attribute.
 */
import { diagramLayerNames, id as ids, layerName } from '../../tenum'
import type { GeomRect } from '../GeomRect'
import { createSvgElement, getLayer, queryFor } from './elements'
import { setSelfHashId } from './texts'

const VIEW_MASK = 'viewmask'
const MAP_MASK = 'hidemapmask'
/**
 * A mask lets through as much as its paint is bright: white all, black nothing, and this grey
 * 32/255, about an eighth.
 */
const DIMMED = '#202020'

/** Clips the diagram to the rectangle and returns the id of the clip path. */
export function setDiagramClipPath(root: SVGElement, rect: GeomRect): string {
  return setClipPath(root, queryFor(ids.diagram, root), rect, 'diagram')
}

/** The rectangle is in the element's own coordinates. The definition goes to those of the drawing. */
export function setClipPath(
  root: SVGElement,
  element: Element | null,
  rect: GeomRect,
  prefix: string,
): string {
  const clipPath = createSvgElement('clipPath')
  clipPath.append(createRect(rect))
  // The rectangle must be inside by now, since the hash covers the content: equal rectangles under
  // one prefix yield one id, and the definition is added once.
  setSelfHashId(prefix, clipPath)
  if (!queryFor(clipPath.id, root)) definitionsOf(root).append(clipPath)
  element?.setAttribute('clip-path', `url(#${clipPath.id})`)
  return clipPath.id
}

/** Dims what lies outside the view. */
export function setDiagramViewMask(root: SVGElement, viewRect: GeomRect, visibleRect: GeomRect): void {
  const mask = createMask(viewRect, '#FFFFFF', visibleRect)
  replaceMasks(root, VIEW_MASK, mask, maskedByView(root))
}

export function removeDiagramViewMask(root: SVGElement): void {
  replaceMasks(root, VIEW_MASK, null, maskedByView(root))
}

/** Hides the map inside the view and dims it outside. */
export function setHiddenMapMask(root: SVGElement, viewRect: GeomRect, visibleRect: GeomRect): void {
  const mask = createMask(viewRect, '#000000', visibleRect)
  replaceMasks(root, MAP_MASK, mask, [getLayer(layerName.map, root)])
}

export function removeHiddenMapMask(root: SVGElement): void {
  replaceMasks(root, MAP_MASK, null, [getLayer(layerName.map, root)])
}

function maskedByView(root: SVGElement): (SVGElement | null)[] {
  return [...diagramLayerNames.map((name) => getLayer(name, root)), queryFor(ids.selMarksGroup, root)]
}

function replaceMasks(
  root: SVGElement,
  prefix: string,
  mask: SVGMaskElement | null,
  masked: (SVGElement | null)[],
): void {
  // Old masks must go before the new one is added, for it has the same prefix and would be removed
  // with them.
  for (const old of root.querySelectorAll(`defs > mask[id^="${prefix}"]`)) old.remove()
  if (mask) {
    setSelfHashId(prefix, mask)
    definitionsOf(root).append(mask)
  }
  for (const element of masked) {
    if (mask) element?.setAttribute('mask', `url(#${mask.id})`)
    else element?.removeAttribute('mask')
  }
}

function createMask(viewRect: GeomRect, viewFill: string, visibleRect: GeomRect): SVGMaskElement {
  const mask = createSvgElement('mask')
  setBox(mask, visibleRect)
  // Without this, the box would be read as fractions of the masked element's bounding box.
  mask.setAttribute('maskUnits', 'userSpaceOnUse')
  // Later children paint over earlier ones, so the view's fill must come second to replace the
  // grey there.
  mask.append(createRect(visibleRect, DIMMED), createRect(viewRect, viewFill))
  return mask
}

function createRect(rect: GeomRect, fill?: string): SVGRectElement {
  const element = createSvgElement('rect')
  setBox(element, rect)
  if (fill) element.setAttribute('fill', fill)
  return element
}

/** The diagram's y axis points up, so the smaller y is the bottom. */
function setBox(element: SVGElement, rect: GeomRect): void {
  const box = { x: rect.left, y: rect.bottom, width: rect.Width(), height: rect.Height() }
  for (const [name, value] of Object.entries(box)) element.setAttribute(name, String(value))
}

function definitionsOf(root: SVGElement): Element {
  const existing = root.querySelector('defs')
  if (existing) return existing
  const created = createSvgElement('defs')
  root.prepend(created)
  return created
}

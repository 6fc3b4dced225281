/*
 * Runs the SVG helpers on small drawings in a real page: finding shapes and layers, stroke
 * attributes, clipboard text, serialising, symbols and view masks. Drawings are parsed from text
 * and attached to the body, because computed styles need a document; the body is emptied after
 * each test. The serialising tests read the text as a program with other rules would, then check
 * that reading it back here restores the drawing.
 */
import { afterEach, beforeEach, expect, test } from 'vitest'
import { kavri } from '../../kavri'
import { GeomPoint } from '../GeomPoint'
import { GeomRect } from '../GeomRect'
import * as UtilitySvg from '.'

/**
 * The xlink prefix is declared on the root so that the content may use it; without that the XML
 * would not parse.
 */
const drawing = (content: string) => {
  const root = UtilitySvg.deserializeSvg(
    `<svg xmlns="http://www.w3.org/2000/svg" xmlns:xlink="http://www.w3.org/1999/xlink">${content}</svg>`,
  )!
  document.body.append(root)
  return root
}
const box = (left: number, top: number, right: number, bottom: number) =>
  new GeomRect(new GeomPoint(left, top), new GeomPoint(right, bottom))

beforeEach(() => {
  // A stand for the manager with just these two members. The version 13 turns up again in the
  // clipboard text.
  kavri.diagramManager = { documentVersion: 13, getUserUnitsPerPixel: () => 2 } as typeof kavri.diagramManager
})
afterEach(() => document.body.replaceChildren())

test('an element belongs to the shape in a layer, the part of a handle to the handle’s owner', () => {
  // The path lies in a shape within a layer. The circle lies outside the layers, and the metadata
  // of its group names the owner, the leading s marking a text value.
  const root = drawing(`
    <g id="kvr-layer-base"><g id="kvr-s-1"><path id="core"/></g></g>
    <g id="kvr-handles"><g><metadata sownerShapeId="kvr-s-1"/><circle id="glyph"/></g></g><g id="loose"/>`)
  const find = (id: string) => UtilitySvg.queryFor(id, root)!
  expect(UtilitySvg.getTopLevelShape(find('core'))?.id).toBe('kvr-s-1')
  expect(UtilitySvg.getTopLevelShape(find('kvr-s-1'))?.id).toBe('kvr-s-1')
  expect(UtilitySvg.getTopLevelShape(find('glyph'))?.id).toBe('kvr-s-1')
  // The lookup by id doesn't follow the owner of a handle, unlike the lookup of the shape above.
  expect(UtilitySvg.getTopLevelShapeId(find('glyph'))).toBeNull()
  expect(UtilitySvg.getTopLevelShape(find('loose'))).toBeNull()
  expect(UtilitySvg.getLayerName('kvr-layer-base')).toBe('base')
  expect(UtilitySvg.getLayerName('kvr-s-1')).toBeUndefined()
})

test('the stroke pattern follows the width that takes effect', () => {
  // The empty stroke-width on the inner group doesn't count, so p takes 0.15 from the outer one,
  // while q has none at all.
  const root = drawing('<g stroke-width="0.15"><g stroke-width=""><path id="p"/></g></g><path id="q"/>')
  const [inner, outer] = ['p', 'q'].map((id) => UtilitySvg.queryFor(id, root)!)
  const widths = [inner, outer].map((path) => UtilitySvg.getEffectiveAttribute(path, 'stroke-width'))
  expect(widths).toEqual(['0.15', null])
  // The pattern scales with the width: 8 and 2 times 0.15 give 1.2 and 0.3. A name that isn't
  // known gives 'none'.
  expect(UtilitySvg.getStrokePattern('dashdot', 0.15)).toBe('1.2,0.3,0.3,0.3')
  expect(UtilitySvg.getStrokePattern('wavy', 1)).toBe('none')
})

test('shapes come back from the clipboard’s text, without what isn’t a shape', () => {
  const root = drawing('<g kvr-agent="a"><metadata n="1"/></g><image xlink:href="data:image/png;base64,AA"/>')
  const text = UtilitySvg.serializeShapes([...root.children])
  expect(text).toContain('clipboard-diagram-version="13"')
  // Puts loose text and a metadata element among the shapes; neither may come back as a shape.
  const shapes = UtilitySvg.deserializeShapes(text.replace('<g>', '<g> some text <metadata/>'))
  // The shapes keep their order and have no parent, so they can be inserted elsewhere.
  expect(shapes.map((shape) => [shape.localName, shape.parentNode])).toEqual([
    ['g', null],
    ['image', null],
  ])
  expect(shapes[1].getAttribute('xlink:href')).toBe('data:image/png;base64,AA')
  // Text that isn't well-formed gives an empty list instead of an error.
  expect(UtilitySvg.deserializeShapes('<svg')).toEqual([])
  expect(shapes[0].getAttribute('kvr-agent')).toBe('a')
})

/** Of each path: what of its fill and its line can be seen. */
const seen = (root: Element) =>
  Array.from(root.querySelectorAll('path'), (path) => {
    const { fill, fillOpacity, stroke, strokeOpacity } = getComputedStyle(path)
    // A transparent colour and an opacity of zero both come out as an empty text, so two ways of
    // being invisible compare as equal.
    const look = (color: string, opacity: string) =>
      color === 'rgba(0, 0, 0, 0)' || opacity === '0' ? '' : color + opacity
    return [look(fill, fillOpacity), look(stroke, strokeOpacity)]
  })

// The last case puts tag-like text into a comment and an attribute, which must not be taken for
// elements.
test.each([
  '<path fill="transparent"/>',
  '<g fill="transparent"><path/><path fill="lime"/></g>',
  '<g fill="transparent" fill-opacity="0.5"><path/><path fill="lime"/></g>',
  '<path fill="transparent" fill-opacity="0.5" stroke="transparent" stroke-opacity="0"/>',
  '<g stroke="transparent"><g stroke-opacity="1"><path/></g></g>',
  '<!-- <g> --><metadata stext="a > &lt;b>"/><path fill="transparent"/><path/>',
])('where "transparent" is no colour, %s looks the same', (shapes) => {
  // Blue and red are there to be inherited: a fill that is ignored shows up as blue instead of
  // nothing.
  const root = drawing(`<g fill="blue" stroke="red">${shapes}</g>`)
  const text = UtilitySvg.serializeSvg(root)
  // Imitates a program that doesn't know the word. An invalid colour attribute is ignored and the
  // inherited one applies, so the text must hide the part by other means as well.
  const elsewhere = text.replaceAll('"transparent"', '"not known"')
  document.body.append(new DOMParser().parseFromString(elsewhere, 'image/svg+xml').documentElement)
  expect(seen(document.body.lastElementChild!)).toEqual(seen(root))
  // Reading the unchanged text must also undo whatever was added for other programs.
  expect(UtilitySvg.deserializeSvg(text)!.isEqualNode(root)).toBe(true)
})

test('where parts without an opacity take that of their group once more, they look the same', () => {
  const root = drawing('<g opacity="0.5"><metadata/><g><path/></g><path opacity="0.4"/></g>')
  const text = UtilitySvg.serializeSvg(root)
  // Works out the opacity as such a program would: a part without its own takes that of the
  // nearest ancestor with one, and is then multiplied by its parent's result again. An opacity in
  // the style goes before the attribute.
  const elsewhere = (part: Element | null): number => {
    const owner = part?.closest<SVGElement>('[opacity], [style]')
    const own = Number(owner?.style.opacity || owner?.getAttribute('opacity') || 1)
    return part ? own * elsewhere(part.parentElement) : 1
  }
  const paths = new DOMParser().parseFromString(text, 'image/svg+xml').querySelectorAll('path')
  // The first path must come to 1 * 1 * 0.5, the second to 0.4 * 0.5. Without help in the text the
  // first would come to 0.5 * 0.5 * 0.5 = 0.125.
  expect(Array.from(paths, elsewhere)).toEqual([0.5, 0.2])
  expect(UtilitySvg.deserializeSvg(text)!.isEqualNode(root)).toBe(true)
})

test('a symbol’s shape is found in its document and in a picture of it', () => {
  // Both layers hold a group, but the one in the layer named symbol is wanted, past its metadata
  // and title. The id has a letter outside ASCII and parentheses, which must survive the data URI.
  const symbol = `<svg xmlns="http://www.w3.org/2000/svg"><g kvr-agent="layer"><metadata slayer="base"/><g/></g>
    <g kvr-agent="layer"><metadata slayer="symbol"/><title/><g id="Ü(1)"/></g></svg>`
  expect(UtilitySvg.symbolTextToSvgShape(symbol)?.id).toBe('Ü(1)')
  const picture = new Image()
  picture.src = UtilitySvg.convertSvgToSvgDataUri(symbol)
  // The picture is read right after its source is set, without waiting for it to load.
  expect(UtilitySvg.symbolToSvgShape(UtilitySvg.getImageSvg(picture))?.id).toBe('Ü(1)')
  expect(UtilitySvg.convertSvgDataUriToSvg('data:image/svg+xml;base64,AA')).toBeUndefined()
  // A lone percent sign is no valid escape; the answer is undefined, not an exception.
  expect(UtilitySvg.convertSvgDataUriToSvg(`${UtilitySvg.convertSvgToSvgDataUri('')}%`)).toBeUndefined()
})

test('one view mask at a time, over the layers that are there', () => {
  const root = drawing('<g id="kvr-layer-base"/><g id="kvr-layer-grid"/><g id="kvr-selmarks"/>')
  const masked = () => Array.from(root.querySelectorAll('[mask]'), (element) => element.id)
  const masks = () => Array.from(root.querySelectorAll('mask'), (mask) => mask.id)
  // Removing a mask where there is none must do no harm.
  UtilitySvg.removeDiagramViewMask(root)
  UtilitySvg.setDiagramViewMask(root, box(0, 10, 10, 0), box(-50, 50, 50, -50))
  const [first] = masks()
  UtilitySvg.setDiagramViewMask(root, box(0, 20, 20, 0), box(-50, 50, 50, -50))
  // Another inner box gives the mask another id, and the earlier mask is gone.
  expect(masks()).not.toContain(first)
  UtilitySvg.setDiagramViewMask(root, box(0, 10, 10, 0), box(-50, 50, 50, -50))
  // The same boxes give the same id again.
  expect(masks()).toEqual([first])
  // The grid layer stays unmasked.
  expect(masked()).toEqual(['kvr-layer-base', 'kvr-selmarks'])
  // The rectangle covers the second box: from -50 to 50 is a width and height of 100.
  expect(root.querySelector('mask rect')?.outerHTML).toContain('x="-50" y="-50" width="100" height="100"')
  UtilitySvg.removeDiagramViewMask(root)
  expect([masks(), masked()]).toEqual([[], []])
})

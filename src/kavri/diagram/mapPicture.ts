import type { OnMapImage } from '../mapping/services'
import { writeAttributes } from '../shape/elements'
import { Namespace, role } from '../tenum'
import { GeomRect } from '../utility/GeomRect'
import { convertPointsToUserUnits } from '../utility/Utility'
import { createSvgElement, setSelfHashId } from '../utility/UtilitySvg'
import { getAutoWrappedLines, nonBreakingSpace } from '../utility/UtilityText'

export const DEFAULT_MAP_OPACITY = 0.8

const ATTRIBUTION_POINTS = 14
const ATTRIBUTION_LEAST_PIXELS = 20
const ATTRIBUTION_LINES = 5
/** Widths of the three blurs of the halo, in text sizes. */
const HALO = [0.14, 0.3, 0.46]

/** The part of the diagram that a picture is for, and how finely it is shown. */
export interface MapArea {
  rect: GeomRect
  inchesPerPixel: number
  pxPerPt: number
}

function create(
  tag: keyof SVGElementTagNameMap,
  attributes: object = {},
  ...children: (Node | string)[]
): SVGElement {
  const element = document.createElementNS(Namespace.svg, tag)
  writeAttributes(element, { ...attributes })
  element.append(...children)
  return element
}

export function createMapContainer(): SVGElement {
  const container = createSvgElement('g', role.map)
  writeAttributes(container, {
    'pointer-events': 'none',
    'stroke-opacity': 0,
    'stroke-width': 0,
    opacity: DEFAULT_MAP_OPACITY,
  })
  return container
}

/** Milliseconds: a page that isn't shown unpacks nothing. */
const LONGEST_UNPACKING = 300

/** Ahead of the frame that is to show the picture, which would wait for that. It never fails. */
export async function unpackPicture(dataURL: unknown): Promise<void> {
  if (!isPicture(dataURL)) return
  const picture = Object.assign(new Image(), { src: dataURL })
  const patience = new Promise((resolve) => setTimeout(resolve, LONGEST_UNPACKING))
  await Promise.race([picture.decode().catch(() => {}), patience])
}

export const isPicture = (dataURL: unknown): boolean => String(dataURL).startsWith('data:image/')

/** Lays the picture over the area, turned by those degrees, and cuts off what is beyond it. */
export function fillMapContainer(
  container: SVGElement,
  { rect, inchesPerPixel }: MapArea,
  rotation = 0,
  ...[dataURL, width, height, offsetX, offsetY, screenPxPerImagePx]: Parameters<OnMapImage>
): void {
  const clip = create(
    'clipPath',
    {},
    create('rect', { x: rect.left, y: rect.bottom, width: rect.Width(), height: rect.Height() }),
  )
  setSelfHashId('map', clip)
  const scale = screenPxPerImagePx * inchesPerPixel
  const center = rect.Center()
  const [left, top] = [center.x + (offsetX - width / 2) * scale, center.y + (offsetY + height / 2) * scale]
  const turn = rotation ? `rotate(${rotation} ${center.x} ${center.y}) ` : ''
  const image = create('image', {
    width,
    height,
    transform: `${turn}translate(${left} ${top}) scale(${scale} ${-scale})`,
  })
  image.setAttributeNS(Namespace.xlink, 'xlink:href', dataURL)
  container.replaceChildren(create('defs', {}, clip), image)
  container.setAttribute('clip-path', `url(#${clip.id})`)
}

/** Adds the text that names the map's source, in the bottom right corner of the area. */
export function addAttribution(
  layer: SVGElement,
  { rect, inchesPerPixel, pxPerPt }: MapArea,
  text: string,
): void {
  const size = convertPointsToUserUnits(ATTRIBUTION_POINTS, inchesPerPixel, pxPerPt, ATTRIBUTION_LEAST_PIXELS)
  const halo = createHalo(size)
  const group = createSvgElement('g', role.attributionText)
  writeAttributes(group, {
    transform: 'scale(1,-1)',
    'font-size': size,
    'font-weight': 'bold',
    direction: 'ltr',
    fill: '#1a1a1a',
    'stroke-width': 0,
    'pointer-events': 'none',
    filter: `url(#${halo.id})`,
  })
  layer.append(group)
  const room = new GeomRect({ x: 0, y: 0 }, { x: 0.9 * rect.Width(), y: ATTRIBUTION_LINES * size })
  const lines = getAutoWrappedLines(text, room, group).map((line, i, { length }) => {
    const place = { x: rect.right - size, y: -(rect.bottom + (length - i) * size), 'text-anchor': 'end' }
    return create('text', line ? place : { ...place, fill: 'none' }, line || nonBreakingSpace)
  })
  group.append(create('defs', {}, halo), ...lines)
}

/** The text of such a group, for another area. */
export function readAttribution(group: Element): string {
  return Array.from(group.querySelectorAll('text'), ({ textContent }) => textContent)
    .join(' ')
    .trim()
}

/** Light around dark letters: they can be read on any picture. */
function createHalo(size: number): SVGElement {
  const invert = '-1 0 0 0 1 0 -1 0 0 1 0 0 -1 0 1 0 0 0 100 0'
  const merged = ['blur0', 'blur0', 'blur0', 'blur1', 'blur2', 'SourceGraphic']
  const filter = create(
    'filter',
    // The usual margin is a tenth of the height: too little for the halo of one line.
    { y: '-100%', height: '300%' },
    create('feColorMatrix', { type: 'saturate', values: 0 }),
    create('feColorMatrix', { type: 'matrix', values: invert, result: 'light' }),
    ...HALO.map((width, i) =>
      create('feGaussianBlur', { in: 'light', stdDeviation: width * size, result: `blur${i}` }),
    ),
    create('feMerge', {}, ...merged.map((name) => create('feMergeNode', { in: name }))),
  )
  setSelfHashId('map-attribution', filter)
  return filter
}

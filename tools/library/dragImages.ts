/** The pictures that the pointer carries while a copy of a wall, door or window is dragged. */
import {
  cluster,
  controllingBox,
  element,
  group,
  jointedPart,
  layer,
  metadata,
  partsContainer,
  rounded,
  svgDocument,
  type Values,
  viewport,
} from './markup'

const [SILVER, GREY, BLACK] = ['#C0C0C0', '#808080', '#000000']

const px = (values: Record<string, number>) =>
  Object.fromEntries(Object.entries(values).map(([key, value]) => [key, `${rounded(value)}px`]))
const pen = (width: number, stroke?: string) => ({ stroke, 'stroke-width': width })
const figure = (name: string, attributes: Values) =>
  element(name, attributes, metadata({ version: 1, strokePattern: 'solid' }))

const panel = (x: number, y: number, width: number, height: number, style: Values, fill = SILVER) =>
  figure('rect', {
    ...px({ x: x - width / 2, y: y - height / 2, width, height }),
    rx: 0.1,
    ry: 0.1,
    fill,
    ...style,
  })

const cross = (x: number, y: number, width: number, height: number, style: Values) =>
  figure('line', { ...px({ x1: x - width / 2, y1: y, x2: x + width / 2, y2: y }), ...style }) +
  figure('line', { ...px({ x1: x, y1: y - height / 2, x2: x, y2: y + height / 2 }), ...style })

const knob = (x: number, height = 3) =>
  panel(x, -3, 3, height, pen(1, GREY)) + cross(x, -3, 3, height, pen(0.6, GREY))

function frame(x: number, width: number, bottom: number, height: number, style: Values): string {
  const [left, right, top] = [x - width / 2, x + width / 2, bottom + height].map(rounded)
  const d = `M${left},${bottom} L${left},${top} L${right},${top} L${right},${bottom}`
  return figure('path', { 'kvr-agent': 'polyArc', d, fill: 'none', ...style })
}

const twice = (x: number, draw: (x: number) => string) => draw(-x) + draw(x)

const IMAGES: Record<string, [viewBox: number[], picture: string]> = {
  Add_24in_Window: [
    [-12.02, -17.57, 24.03, 35.15],
    panel(0, 0, 22.2, 33.32, pen(1.8)) + cross(0, 0, 22.2, 33.32, pen(1.8)),
  ],
  Add_30in_Door: [[-15.01, -31.31, 30.02, 62.61], panel(0, 0, 27.5, 60.09, pen(2.5)) + knob(8)],
  Add_30in_Doorway: [
    [-17.54, -31.29, 35.09, 62.58],
    frame(0, 32.66, -30.08, 60.16, pen(2.39, GREY)) + frame(0, 27.88, -30.08, 57.77, pen(2.39)),
  ],
  Add_30in_Pocket_Door_Right: [
    [-21.24, -32.49, 42.49, 64.98],
    panel(-5, -1.2, 30.02, 60.16, pen(2.39, GREY)) + knob(-14) + frame(6.24, 27.59, -31.28, 62.56, pen(2.39)),
  ],
  Add_48in_French_Door: [
    [-24, -27.23, 48, 54.46],
    twice(12, (x) => panel(x, 0, 21.89, 52.35, pen(2.09))) + twice(5.5, knob),
  ],
  Add_60in_Sliding_Door: [
    [-30.16, -32.71, 60.31, 65.42],
    twice(15.07, (x) => panel(x, 0, 27.56, 62.8, pen(2.6))) + knob(24, 7),
  ],
  Add_9_Ft_Single_Garage_Door: [
    [-54.02, -38.44, 108.03, 76.88],
    panel(0, 0, 105.01, 73.86, pen(3)) +
      twice(24, (x) => panel(x, 20, 30.83, 9.29, pen(2), 'none')) +
      panel(0, -16, 12.41, 6.14, pen(1.5, GREY), BLACK),
  ],
  Add_Wall_Horizontal: [[-60.02, -5.01, 120.03, 10.02], panel(0, 0, 120, 9.98, { stroke: 'none' }, BLACK)],
}

function dragImage(source: string, viewBox: number[], picture: string): string {
  const isWall = source === 'Add_Wall_Horizontal'
  const line = isWall ? 0.1 : 1
  const [left, top, width, height] = viewBox
  const data = metadata({
    version: 2,
    strokePattern: 'solid',
    source,
    resizeHandleType: 'all',
    stretchLimits: 'fixed',
    showResizeHandles: true,
    canSelectComponents: false,
    txtPosition: 0,
  })
  const box = controllingBox({ left, right: left + width, top: -top, bottom: -top - height }, 0.1)
  const style = { 'stroke-width': isWall ? undefined : 0.1 }
  const part = jointedPart(1, {}, cluster('core', style, { version: 1, showResizeHandles: !isWall }, picture))
  const shape = group('articulating', undefined, { 'stroke-width': line }, data, box, partsContainer(part))
  const converter = metadata({ quorbinVerConverted: '25.1.0.0' })
  return svgDocument(6, viewBox, converter, viewport(layer('symbol', shape), line)).replaceAll('\n', '\r\n')
}

/** The documents by name. The engine holds them as texts, so they are kept with its sources. */
export const dragImages = Object.fromEntries(
  Object.entries(IMAGES).map(([name, image]) => [name, dragImage(name, ...image)]),
)

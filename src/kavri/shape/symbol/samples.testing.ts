import { kavri } from '../../kavri'
import { type AttachmentType, attachmentType } from '../../tenum'
import { GeomRect } from '../../utility/GeomRect'
import { createSvgElement, symbolTextToSvgShape } from '../../utility/UtilitySvg'
import { agentOf } from '../agents'
import type { Articulating } from './articulating'
import { createArticulatingShape } from './articulating/create'
import { createAttachmentShape } from './attachment/create'

/** A document of the library. */
export const symbolDocument = (shape: string) =>
  `<svg xmlns="http://www.w3.org/2000/svg"><g kvr-agent="layer"><metadata slayer="symbol"/>${shape.replace(/>\s+</g, '><')}</g></svg>`

const rectangle = (left: number, right: number, height: number) =>
  `<rect kvr-role="core" x="${left}" y="${-height / 2}" width="${right - left}" height="${height}"/>`

/** A block from `left` to `right` on the x axis; `joint` holds attributes of its metadata. */
export const part = (key: number, left: number, right: number, joint = '', height = 40) =>
  `<g kvr-agent="articulatingNode" kvr-key="${key}"><metadata nversion="2" ${joint}/>
    <g kvr-agent="cluster" kvr-role="core"><metadata nversion="3"/><g kvr-role="core">
      <path d="M${left},${-height / 2}H${right}V${height / 2}H${left}Z"/></g></g></g>`

/** Its box is `width` by `height` about the origin. */
export function multiPart({
  width = 180,
  height = 70,
  metadata = '',
  attributes = '',
  parts = '',
  rest = '',
}) {
  return symbolDocument(`<g kvr-agent="articulating" ${attributes}>
    <metadata ${metadata.includes('nversion') ? '' : 'nversion="3"'} sresizeHandleType="all" ${metadata}/>
    <g kvr-role="core" kvr-agent="articulatingCore" stroke-opacity="0" fill="transparent" pointer-events="none">
      <metadata nversion="1"/>${rectangle(-width / 2, width / 2, height)}</g>
    <g kvr-role="content" kvr-agent="articulatingContent"><metadata nversion="1"/>
      ${parts || part(1, -width / 2, width / 2, '', height)}</g>${rest}</g>`)
}

export function singlePart({ width = 180, height = 70, metadata = '', attributes = '', rest = '' }) {
  return symbolDocument(`<g kvr-agent="cluster" ${attributes}>
    <metadata ${metadata.includes('nversion') ? '' : 'nversion="3"'} ${metadata}/>
    <g kvr-role="core">${rectangle(-width / 2, width / 2, height)}${rest}</g></g>`)
}

export const CAR = multiPart({
  metadata: 'ssource="Car" ssymbolClass="unit" ssymbolSubClass="top" ssymbolAlign="lane"',
})

const aspect = (name: string, subClass: string) =>
  `ssource="${name}" ssymbolClass="unit" ssymbolSubClass="${subClass}"`

/** A ring of every kind of step: the side is turned and has room for a label, the ends have a single part. */
export const CAR_ASPECTS = {
  Car: CAR,
  Car_Side: multiPart({
    height: 55,
    metadata: `${aspect('Car_Side', 'side')} nrotateExtra="180" stxtRectangle="-40,10,40,-10"`,
  }),
  Car_Front: singlePart({ width: 70, height: 55, metadata: aspect('Car_Front', 'front') }),
  Car_Under: singlePart({ metadata: aspect('Car_Under', 'bottom'), attributes: 'fill="#808080"' }),
  Car_Rear: singlePart({ width: 70, height: 55, metadata: aspect('Car_Rear', 'rear') }),
}

/** The trailer, 48 long, hangs at the origin and reaches 6 beyond its pin and its handle. */
export const TRUCK = multiPart({
  width: 84,
  height: 40,
  metadata: 'ssymbolClass="unit" sstretchLimits="unlocked"',
  parts:
    part(1, -4, 42, 'sptPin="42,0"') +
    part(2, -42, 6, 'nparentKey="1" sptPin="0,0" sptHandle="-36,0" nedgeToPin="6" nedgeToHandle="6"', 30),
})

/** An arm leads from the middle of its right side to (100, 0). */
export const SIGNAL = multiPart({
  width: 40,
  height: 40,
  rest: `<g kvr-agent="projectingNode" kvr-role="projection" kvr-key="3"><metadata nversion="1" sptPin="20,0"/>
    <g kvr-agent="axial" kvr-role="core">
      <metadata nversion="3" sterminatorType="stopOnly" sterminatorStyle="arrowSimple" nterminatorWidth="8"/>
      <line kvr-role="core" x1="20" y1="0" x2="100" y2="0" stroke-opacity="0"/></g></g>`,
})

/** For tests: adds the symbol of the document at the point, and selects it. */
export function placeSymbol<Agent extends object = Articulating>(text: string, x = 0, y = 0): Agent {
  const shape = symbolTextToSvgShape(text)!
  kavri.transactor.shapeAddOrdered(shape, x, y)
  kavri.diagramManager.shapesSelect([shape.id])
  return agentOf<Agent>(shape)
}

function addCarWithData(): SVGElement {
  const car = placeSymbol(CAR, 100, 50)
  car.setData([
    { name: 'Make', value: 'Ford', show: true },
    { name: 'Color', value: 'red', show: true },
  ])
  return car.node
}

/** Of a signal, and of a symbol that takes labels. */
function addGroup(): SVGElement {
  const members = createSvgElement('g', 'core')
  const tag = singlePart({ width: 30, height: 100, metadata: 'sdropTarget="unit"' })
  members.append(symbolTextToSvgShape(SIGNAL)!, symbolTextToSvgShape(tag)!)
  const group = createArticulatingShape([members], new GeomRect({ x: -20, y: -50 }, { x: 100, y: 50 }))
  kavri.transactor.shapeAddOrdered(group, 100, 50)
  return group
}

function addIcon(type: AttachmentType): SVGElement {
  const icon = createAttachmentShape(type)
  kavri.transactor.shapeAddOrdered(icon, 100, 50)
  return icon
}

export const symbolSamples: Record<string, () => SVGElement> = {
  'car with data': addCarWithData,
  truck: () => placeSymbol(TRUCK, 100, 50).node,
  group: addGroup,
  ...Object.fromEntries(Object.values(attachmentType).map((type) => [`${type} icon`, () => addIcon(type)])),
}

import { folder } from '../catalog'
import { flat } from '../figures'
import { letters } from '../letters'
import { element, group, metadata, rounded, type Values } from '../markup'
import { recorded } from '../recorded'
import { referencePoint } from './commands'

const BLUE = '#0000FF'
const [HEAD, TAIL, ARM] = [180, 36, 72]

const zero = element('circle', {
  'kvr-role': 'zero',
  'kvr-agent': 'circle',
  cx: 0,
  cy: 0,
  r: 9,
  fill: 'none',
})
const drawPath = (d: string) =>
  element('path', { 'kvr-role': 'drawPath', 'kvr-agent': 'polyArc', d, fill: 'none' })

/** The labels of the cross are too small for a thumbnail: `caption` stands beside it there. */
function cross(name: string, agent: string, rotation: number, caption: string, own: Values = {}) {
  const [x, y] = [Math.cos, Math.sin].map((part) => rounded(part((rotation * Math.PI) / 180)))
  const ends = { x1: x * HEAD, y1: y * HEAD, x2: -x * TAIL, y2: -y * TAIL }
  const data = {
    version: 1,
    ptZero: '0,0',
    rotation,
    lenZeroHead: HEAD,
    lenZeroTail: TAIL,
    alignToGrid: true,
  }
  const text = { 'font-size': 11, fill: '#000000', stroke: 'none', transform: 'scale(1,-1)' }
  const markup = group(
    agent,
    undefined,
    { stroke: BLUE, 'stroke-width': 1 },
    metadata({ ...data, ...own }),
    element('line', { 'kvr-role': 'core', ...ends, 'stroke-opacity': 0, 'stroke-width': 0 }),
    zero,
    group(undefined, 'text', text, element('text', {}).repeat(4)),
  )
  const backdrop = y
    ? letters(caption, 190, y * 72, 130, flat(BLUE), 240)
    : letters(caption, x * 100, 58, 74, flat(BLUE))
  return recorded(name, { kind: 'bare', markup }, { backdrop })
}

const stationLine = (name: string, headDirection: string, rotation: number) =>
  cross(name, 'stationLine', rotation, headDirection, { headDirection, lenStation: 0 })

const base = group(
  'axial',
  'core',
  {},
  metadata({ version: 3, strokePattern: 'solid' }),
  element('line', { 'kvr-role': 'core', x1: 0, y1: 0, x2: 0, y2: ARM }),
)

const angle = group(
  'angleMeasurement',
  undefined,
  { stroke: BLUE, 'stroke-width': 1 },
  metadata({ version: 1, ptZero: '0,0', lenBase: ARM, lenLeg: ARM, angle: 90, rotation: 90 }),
  base,
  zero.replace('r="9"', 'r="3"'),
  drawPath(`M0,0L0,${ARM}`),
)

const SHARED = { collection: 'FieldMeasurements' }

export const measurements = [
  folder(
    'Station Line',
    { ...SHARED, tip: 'Drop it on the zero point, then enter stations and offsets in its properties.' },
    stationLine('North Station Line', 'N', 90),
    stationLine('South Station Line', 'S', 270),
    stationLine('East Station Line', 'E', 0),
    stationLine('West Station Line', 'W', 180),
  ),
  folder(
    'Triangulation',
    { ...SHARED, tip: 'Drop it on each point that you measured from.' },
    referencePoint,
  ),
  folder(
    'Angle Measurement',
    { ...SHARED, tip: 'Drop it on the corner of the angle.' },
    recorded('Angle Measurement', { kind: 'bare', markup: angle }),
  ),
  folder(
    'X-Y Measurement',
    { ...SHARED, tip: 'Drop it on the zero point, then enter X and Y in its properties.' },
    cross('X-Y Measurement', 'xyMeasurement', 90, 'XY'),
  ),
]

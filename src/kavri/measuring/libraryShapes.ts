import { type Compass, compassAround, pointInFrame } from './markers'

// The measurements of the symbol library as markup, with their zero point at the origin and y up. Lines
// and letters are heavy, for the thumbnail: once it is placed, a shape sizes them itself.

const COLOR = '#1E90FF'
const HEAD = 180
const TAIL = 36
const ZERO_RADIUS = 9
const FONT_SIZE = 36

const ROTATIONS: Readonly<Record<Compass, number>> = { E: 0, N: 90, W: 180, S: 270 }

function axesMarkup(agent: string, rotation: number, labels: readonly string[], metadata = ''): string {
  const at = (along: number, left = 0) => pointInFrame({ zero: { x: 0, y: 0 }, rotation }, along, left)
  const [head, tail, bar] = [at(HEAD), at(-TAIL), 4 * ZERO_RADIUS]
  const gap = 0.75 * FONT_SIZE
  const places = [at(HEAD + gap), at(-TAIL - gap), at(0, bar + gap), at(0, -bar - gap)]
  const texts = places.map(({ x, y }, i) => `<text x="${x}" y="${FONT_SIZE / 3 - y}">${labels[i]}</text>`)
  return [
    `<g kvr-agent="${agent}" stroke="${COLOR}" stroke-width="4" fill="none">`,
    metadata,
    `<line kvr-role="core" x1="${head.x}" y1="${head.y}" x2="${tail.x}" y2="${tail.y}" stroke="none"/>`,
    `<circle kvr-role="zero" cx="0" cy="0" r="${ZERO_RADIUS}"/>`,
    `<path kvr-role="drawPath" d="M${at(HEAD - 36)} L${tail} M${at(0, bar)} L${at(0, -bar)}"/>`,
    `<g kvr-role="text" font-size="${FONT_SIZE}" text-anchor="middle" direction="ltr" fill="#000000"`,
    ` stroke="none" transform="scale(1, -1)">${texts.join('')}</g>`,
    `<g kvr-role="startTerminator" fill="${COLOR}" stroke="none">`,
    `<path d="M${head} L${at(HEAD - 36, 12)} L${at(HEAD - 36, -12)} Z"/></g>`,
    '</g>',
  ].join('')
}

export function xyMeasurementMarkup(): string {
  return axesMarkup('xyMeasurement', 90, ['Y+', 'Y-', 'X-', 'X+'])
}

export function stationLineMarkup(direction: Compass): string {
  const rotation = ROTATIONS[direction]
  const metadata =
    `<metadata nlenStation="0" nlenZeroHead="${HEAD}" nlenZeroTail="${TAIL}" sheadDirection="${direction}"` +
    ` sptZero="0,0" nrotation="${rotation}" balignToGrid="true" nversion="1"/>`
  return axesMarkup('stationLine', rotation, compassAround(direction), metadata)
}

/** A right angle whose base points up. */
export function angleMeasurementMarkup(): string {
  return [
    `<g kvr-agent="angleMeasurement" stroke="${COLOR}" stroke-width="1.5" fill="none">`,
    '<g kvr-role="core" kvr-agent="axial" stroke-linecap="butt">',
    '<line kvr-role="core" x1="0" y1="0" x2="0" y2="72" stroke-opacity="0"/>',
    '<line kvr-role="visibleCore" x1="0" y1="0" x2="0" y2="72"/></g>',
    '<circle kvr-role="zero" cx="0" cy="0" r="2"/>',
    '<path kvr-role="drawPath" d="M0,72 L0,0 L-72,0" stroke="none"/>',
    '<path kvr-role="legPath" kvr-agent="polyArc" d="M0,0 L-72,0"/>',
    '<g kvr-role="indicator"><path d="M0,22 L-22,22 L-22,0"/></g>',
    '</g>',
  ].join('')
}

/*
 * Checks how given options become complete ones, and what output sizes then do to rectangles. The
 * first tests cover defaults, conversions and refusals in parseOutputOptions. The later ones hand
 * made-up sizes straight to the functions that fit a drawing into an output. Some expected values,
 * such as a picture's 1200 by 1200 pixels, come from the user settings and not from the parser.
 */
import { expect, test } from 'vitest'
import { GeomRect } from '../utility/GeomRect'
import { pictureMapper } from './attachmentPositions'
import { displayResolution, growToMinimum, matchOutput } from './outputArea'
import { type ParsedOutputOptions, parseOutputOptions } from './outputOptions'

const plain = {
  doStreetRecompute: false,
  image: false,
  ignoreMapError: false,
  keepMap: false,
  includeFieldMeasurements: false,
  includeAttachments: false,
  excludeExternalLinks: false,
  includeViews: true,
  suppressMap: false,
  resolutionPixels: 96,
  resolutionUnit: 'in',
  resolution: 96,
  pxPerPt: 96 / 72,
}

test('output options: what is not given', () => {
  expect(parseOutputOptions({})).toEqual(plain)
  // pxPerPt doesn't follow the resolution of 75 here: 1200 pixels over 8 inches make 150 an inch.
  expect(parseOutputOptions({ image: 1 })).toEqual({
    ...plain,
    image: true,
    resolutionPixels: 75,
    resolutionUnit: 'inch',
    resolution: 75,
    pxPerPt: 150 / 72,
    width: 1200,
    height: 1200,
    margin: 10,
    format: 'image/png',
    imageQuality: 0.75,
    includePrefix: true,
    trim: false,
    captureDelay: 0,
  })
})

// Text is multiplied by the resolution, 8 × 100 = 800, and pxPerPt then follows the resolution
// too. Numbers are pixels: 1152 / 8 / 72 = 2, while 90 would give less than 1 and is raised to it.
// With 96 pixels to a centimetre, 96 × 2.54 = 243.84 rounds to 244.
test.each([
  [
    { image: true, width: '8in', height: '6in', resolutionPixels: 100 },
    { width: 800, height: 600, margin: 10, pxPerPt: 100 / 72 },
  ],
  [
    { image: true, width: 576, height: 1152, resolutionPixels: 300 },
    { resolution: 300, pxPerPt: 2 },
  ],
  [{ image: true, width: 90, height: 60 }, { pxPerPt: 1 }],
  [
    { width: 30.4, height: 20 },
    { width: 30, height: 20, margin: 0 },
  ],
  [{ resolutionPixels: 96, resolutionUnit: 'cm' }, { resolution: 244 }],
  [{ image: true, format: 'IMAGE/JPEG' }, { format: 'image/jpeg' }],
  [{ image: true, captureDelay: 999.6 }, { captureDelay: 1000 }],
  [{ image: true, captureDelay: -0.6 }, { captureDelay: -1 }],
  [{ context: 1, format: 'anything' }, plain],
])('output options: %j', (options, expected) => {
  expect(parseOutputOptions(options)).toMatchObject(expected)
})

// Ranges are checked before rounding, so 1000.4 is refused although it would round to 1000. The
// margin may be at most half the shorter side, 20 / 2 = 10.
test.each([
  [{ foo: 1 }, 'foo'],
  [{ width: 800 }, 'height must be a number'],
  [{ width: 'wide', height: 10 }, 'width is not a valid measurement'],
  [{ image: true, width: 20, height: 100, margin: 11 }, 'margin must be between 0 and 10'],
  [{ image: true, width: 10001, height: 100 }, 'width must be between 1 and 10000'],
  [{ image: true, format: 'image/gif' }, 'format must be "image/png" or "image/jpeg"'],
  [{ image: true, captureDelay: 1000.4 }, 'captureDelay must be between -1 and 1000'],
  [{ resolutionUnit: 'potato' }, 'resolutionUnit must be a valid linear unit-of-measure'],
  [{ resolutionPixels: 0 }, 'resolutionPixels must be between 1 and 100000000'],
  [{ uom: 'feet' }, 'uom must be "feetAndTenths", "feetAndInches", or "meters"'],
  [
    { zoomTo: { top: 0, left: 0, width: 0, height: 1 } },
    'zoomTo must be a rectangle of the form { top: <number>, left: <number>, width: <number>, height: <number> }',
  ],
])('wrong output options: %j', (options, message) => {
  expect(parseOutputOptions(options)).toEqual(new Error(`Invalid output option: ${message}`))
})

const rect = (width: number, height: number) => new GeomRect({ x: 0, y: 0, width, height })
const size = (width?: number, height?: number, margin?: number) =>
  ({ width, height, margin, resolution: 100 }) as ParsedOutputOptions

test('inches for each pixel: the tighter side decides', () => {
  expect(displayResolution(rect(1000, 500), size())).toBe(1)
  expect(displayResolution(rect(1000, 500), size(500, 500))).toBe(2)
  // The margins leave 500 of the 520 pixels, and the height decides: 1000 / 500 = 2.
  expect(displayResolution(rect(500, 1000), size(520, 520, 10))).toBe(2)
})

test('an output takes on the proportions of the picture, and a small map its least size', () => {
  const drawing = rect(1200, 600)
  matchOutput(drawing, size(1200, 1200, 10))
  expect([drawing.Width(), drawing.Height(), drawing.Center().y]).toEqual([1200, 1200, 300])
  const map = rect(0, 3000)
  growToMinimum(map, 2400, 2400)
  expect([map.left, map.right, map.Height()]).toEqual([-1200, 1200, 3000])
})

test.each([
  ['centred in the picture', { trim: false }, [10, 60, 260, 185]],
  ['in a trimmed picture', { trim: true }, [10, 10, 260, 135]],
])('where an icon lands: %s', (_, options, expected) => {
  // At 1000 / 500 = 2 inches for each pixel the picture is 375 pixels high, so centring puts its
  // top at (495 - 375) / 2 = 60, and trimming at the margin. The part of the icon inside the
  // picture, 500 by 250 inches, becomes 250 by 125 pixels.
  const place = pictureMapper(rect(1000, 750), { width: 520, height: 495, margin: 10, ...options })
  const { left, top, right, bottom } = place(new GeomRect({ x: -100, y: 500, width: 600, height: 900 }))!
  expect([left, top, right, bottom]).toEqual(expected)
  expect(place(new GeomRect({ x: 2000, y: 0, width: 10, height: 10 }))).toBeUndefined()
})

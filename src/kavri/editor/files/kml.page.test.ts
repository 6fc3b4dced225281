import { expect, test } from 'vitest'
import { decodeXml, readKml } from './kml'

const place = (name: string, shape: string) => `<Placemark><name>${name}</name>${shape}</Placemark>`
const coordinates = (text: string) => `<coordinates> ${text}\n</coordinates>`

test('points, lines and areas of a map file', () => {
  const { record } = readKml(`<kml xmlns="http://www.opengis.net/kml/2.2"><Document><Folder>
    ${place('Épave', `<Point>${coordinates('-94.5,39.1,0')}</Point>`)}
    ${place('', `<LineString>${coordinates('1,2,0 3,4,0')}</LineString>`)}
    ${place('too short', `<LineString>${coordinates('1,2,0')}</LineString>`)}
    ${place('Lot', `<Polygon><LinearRing>${coordinates('1,2 3,4\n 5,6 1,2')}</LinearRing></Polygon>`)}
    </Folder></Document></kml>`)
  expect(record.symbols).toEqual([
    { symbolName: 'Lateral_Marker_Green', point: { lat: '39.1', lon: '-94.5' }, name: 'Épave' },
  ])
  expect(record.connectedLines).toEqual([
    {
      path: [
        { lat: '2', lon: '1' },
        { lat: '4', lon: '3' },
      ],
    },
  ])
  expect(record.closedShapes).toMatchObject([{ name: 'Lot', path: { length: 4 } }])
})

test('a placemark of several parts keeps them all, and an area its holes', () => {
  const ring = (text: string) => `<LinearRing>${coordinates(text)}</LinearRing>`
  const { record } = readKml(
    `<kml>${place(
      'Skid marks',
      `<MultiGeometry><LineString>${coordinates('1,2 3,4')}</LineString>
     <LineString>${coordinates('5,6 7,8 9,9')}</LineString>
     <Point>${coordinates('1,1')}</Point><Point>${coordinates('2,2')}</Point>
     <Polygon><outerBoundaryIs>${ring('0,0 9,0 9,9 0,0')}</outerBoundaryIs>
     <innerBoundaryIs>${ring('1,1 2,1 2,2 1,1')}</innerBoundaryIs></Polygon>${ring('3,3 4,3 4,4 3,3')}
     <gx:Track xmlns:gx="x"><when/><gx:coord>1 2 0</gx:coord><gx:coord/><gx:coord>3 4 0</gx:coord></gx:Track>
     </MultiGeometry>`,
    )}<GroundOverlay/></kml>`,
  )
  const { symbols, connectedLines, closedShapes } = record
  expect(connectedLines.map(({ name, path }) => [name, path.length])).toEqual([
    ['Skid marks', 2],
    ['Skid marks', 3],
    ['Skid marks', 2],
  ])
  expect(symbols.map(({ point }) => point.lon)).toEqual(['1', '2'])
  expect(closedShapes.map(({ name, path }) => [name, path[0].lon])).toEqual([
    ['Skid marks', '0'],
    [undefined, '1'],
    ['Skid marks', '3'],
  ])
})

test.each([
  ['its first line', '<?xml version="1.0" encoding="ISO-8859-1"?><a>Stra\xdfe</a>', 'Straße'],
  ['its first line', "<?xml version='1.0' encoding='Big5'?><a>\xb8\xf4</a>", '路'],
  ['a mark', '\xff\xfe<\0a\0>\0\xdf\0<\0/\0a\0>\0', 'ß'],
  ['a mark', '\xef\xbb\xbf<?xml version="1.0" encoding="ISO-8859-1"?><a>\xc3\x9f</a>', 'ß'],
  ['nothing', '<a>\xc3\x9f</a>', 'ß'],
  ['a name that nobody knows', '<?xml version="1.0" encoding="ANSI"?><a>\xdf</a>', 'ß'],
])('%s tells how a file is written: %j', (_, bytes, text) => {
  expect(decodeXml(Uint8Array.from(bytes, (sign) => sign.charCodeAt(0)))).toContain(`<a>${text}</a>`)
})

test.each([
  ['Épave', 'Épave'],
  ['', 'Placemark 2'],
])('a coordinate that is none is told with its placemark: "%s"', (name, told) => {
  const marks = [
    place('Good', `<Point>${coordinates('1,2')}</Point>`),
    place(name, `<Point>${coordinates('1,x')}</Point>`),
  ]
  expect(() => readKml(`<kml>${marks.join('')}</kml>`)).toThrow(`(${told})`)
})

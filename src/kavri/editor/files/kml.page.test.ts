import { expect, test } from 'vitest'
import { readKml } from './kml'

const place = (name: string, shape: string) => `<Placemark><name>${name}</name>${shape}</Placemark>`
const coordinates = (text: string) => `<coordinates> ${text}\n</coordinates>`

test('points, lines and areas of a map file', () => {
  const record = readKml(`<kml xmlns="http://www.opengis.net/kml/2.2"><Document><Folder>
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

test('a placemark of several parts keeps them all, and an area its outer ring', () => {
  const ring = (text: string) => `<LinearRing>${coordinates(text)}</LinearRing>`
  const { symbols, connectedLines, closedShapes } = readKml(
    `<kml>${place(
      'Skid marks',
      `<MultiGeometry><LineString>${coordinates('1,2 3,4')}</LineString>
     <LineString>${coordinates('5,6 7,8 9,9')}</LineString>
     <Point>${coordinates('1,1')}</Point><Point>${coordinates('2,2')}</Point>
     <Polygon>${ring('0,0 9,0 9,9 0,0')}${ring('1,1 2,1 2,2 1,1')}</Polygon>${ring('3,3 4,3 4,4 3,3')}</MultiGeometry>`,
    )}</kml>`,
  )
  expect(connectedLines.map(({ name, path }) => [name, path.length])).toEqual([
    ['Skid marks', 2],
    ['Skid marks', 3],
  ])
  expect(symbols.map(({ point }) => point.lon)).toEqual(['1', '2'])
  expect(closedShapes.map(({ path }) => path[0].lon)).toEqual(['0', '3'])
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

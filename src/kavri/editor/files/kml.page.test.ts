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

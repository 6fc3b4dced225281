import { beforeEach, describe, expect, test } from 'vitest'
import { useStandIn } from '../../dev/standIn/page.testing'
import { MAIN_AND_FIFTH, WRONG_KEY } from '../../dev/standIn/session.testing'
import { autodraw } from '../autodraw/autodraw'
import type { SchemeOptions } from '../mapping/configuration'
import type { MapRequest } from '../mapping/services'
import { Topic } from '../tenum'
import { releaseAll, subscribe } from '../topic'
import { gis } from './gis'

let standIn: ReturnType<typeof useStandIn>
let told: string[]
let logged: unknown[]

beforeEach(() => {
  releaseAll()
  standIn = useStandIn()
  for (const registry of [gis, autodraw]) {
    registry.destroy()
    registry.startup()
  }
  told = []
  logged = []
  const lists = ['locationServicesUpdate', 'mapServicesUpdate', 'dataSourcesUpdate'] as const
  for (const name of lists) subscribe(Topic[name], (list) => told.push(`[${list.map(({ label }) => label)}]`))
  for (const name of ['currentLocationServiceChanged', 'currentMapServiceChanged'] as const)
    subscribe(Topic[name], (label, index) => told.push(`${label} ${index}`))
  subscribe(Topic.exceptionOccurred, (error, ...rest) =>
    logged.push((error as Error).stack, JSON.stringify(error), ...rest),
  )
})

const osm = { schemeId: 'OSM' }
const esri = { schemeId: 'ESRI Base Layer', displayName: 'Aerial' }
const google = { schemeId: 'Google', options: { key: 'k' } }

describe('the registries', () => {
  test('a configuration is told once; the current map stays current while it is there', () => {
    gis.setGisConfiguration({ geoCodeScheme: { schemeId: 'ESRI' }, mapSchemes: [osm, esri] })
    expect(told.splice(0)).toEqual(['[ESRI]', 'ESRI 0', '[Open Street Map,Aerial]'])
    gis.setCurrentMapService(1)
    gis.setGisConfiguration({ geoCodeScheme: { schemeId: 'ESRI' }, mapSchemes: [google, esri, google] })
    expect(told.splice(0)).toEqual(['ESRI Base Layer 1', '[Aerial,Google]', 'ESRI Base Layer 0'])
    gis.setGisConfiguration({ geoCodeScheme: google, mapSchemes: [google] })
    expect(told.splice(0)).toEqual(['[Google]', 'Google 0', '[Google]', 'undefined -1'])
    gis.setCurrentMapService(0)
    gis.setGisConfiguration(null)
    expect(told).toEqual(['Google 0', '[]', 'undefined -1', '[]', 'undefined -1'])
    expect(() => gis.setCurrentMapService(0)).toThrow('Unable to set current map service.')
  })

  test.each([
    [{ mapSchemes: [{ schemeId: 'Bing', options: {} }] }],
    [{ mapSchemes: [{ schemeId: 'Tiled', options: { maxZoomLevel: 17 } }] }],
    [{ mapSchemes: [{ schemeId: 'ESRI Custom', options: { layerUrls: [] } }] }],
    [{ mapSchemes: [{ schemeId: 'Mine' }] }],
    [{ geoCodeScheme: { schemeId: 'ESRI', options: { additionalOptions: { street: 'A' } } } }],
    [[]],
  ])('%j is refused and changes nothing', (config) => {
    gis.setGisConfiguration({ mapSchemes: [osm] })
    expect(() => gis.setGisConfiguration(config)).toThrow('The map configuration is invalid.')
    expect(told).toEqual(['[Open Street Map]'])
  })

  test('an unknown scheme ends a configuration, and what was made by then is told', () => {
    expect(() => gis.setGisConfiguration({ mapSchemes: [esri, {}, osm] })).toThrow(
      'Unknown map scheme, id: undefined.',
    )
    expect(told).toEqual(['[Aerial]'])
    expect(() => gis.declareMapScheme('OSM', {})).toThrow('Duplicate map scheme declaration, id: OSM.')
  })

  test('sources of auto-draw are told when they change; the mark stays on its position', () => {
    const configure = (include: object, displayName = 'Tiles') =>
      autodraw.setAutoDrawConfiguration({
        dataSources: [
          { schemeId: 'OSM', options: { include } },
          { schemeId: 'VectorTile', displayName },
        ],
      })
    configure({})
    const tiles = autodraw.createDataSource('VectorTile', 'Tiles')
    configure({})
    configure({}, 'Other')
    configure({ parking: true }, 'Other')
    expect(told).toEqual(['[Open Street Map,Tiles]', '[Open Street Map,Other]', '[Other,Open Street Map]'])
    expect(autodraw.getCurrentDataSource()).toBe(tiles)
    expect(() => autodraw.setAutoDrawConfiguration({ dataSources: [{ schemeId: 'X' }] })).toThrow(
      'Unknown data source scheme, id: X.',
    )
    autodraw.setAutoDrawConfiguration(null)
    expect(autodraw.getCurrentDataSource()).toBeUndefined()
  })

  test('a stored map is found by its layer, whatever its language and key', () => {
    const [short, long] = ['https://a/{z}', 'https://a/{z}?b'].map((layerUrl) =>
      gis.createMapService('Tiled', '', { layerUrl, apiKey: 'secret' }),
    )
    const own = gis.createMapService('OSM', '', { layerUrl: 'https://a/{z}' })
    expect([short.getServiceId(), own.getServiceId()]).toEqual([
      '"Tiled Maphttps://a/{z}undefined"',
      '"Open Street Map"https://a/{z}',
    ])
    expect(gis.findStoredMapService('Tiled', '"Mapahttps://a/{z}oldKey"')).toBe(short)
    expect(gis.findStoredMapService('Tiled', '"Mapahttps://a/{z}?boldKey"')).toBe(long)
    expect(gis.findStoredMapService('OSM', '"Mapa"https://a/{z}')).toBe(own)
    expect(gis.findStoredMapService('OSM', '"Mapa"https://a/{z}?b')).toBeUndefined()
  })
})

/** The size and offset of the picture, or the message of the failure. */
function askForMap(schemeId: string, options?: SchemeOptions, ...[latitude = 45, side = 100]: number[]) {
  const service = gis.createMapService(schemeId, undefined, options)
  return new Promise<unknown>((resolve) => {
    const onImage: MapRequest[5] = (dataURL, ...rest) => resolve([dataURL.slice(0, 15), ...rest])
    service.updateMap(latitude, -90, side, side / 2, 0.5, onImage, ({ message }) => resolve(message))
  })
}

describe('maps', () => {
  test.each([
    [
      'Azure',
      '/azure/map/static?api-version=2024-04-01&subscription-key=k&center=-90%2C45&zoom=17&width=237&height=119&tilesetid=microsoft.imagery',
    ],
    ['Bing', '/bing/REST/v1/Imagery/Map/Aerial/45,-90/18?mapSize=237,119&format=jpeg&key=k'],
    [
      'Google',
      '/google/staticmap?key=k&maptype=satellite&center=45,-90&zoom=18&size=237x119&format=jpeg&style=feature:administrative.land_parcel|element:geometry.stroke|color:0x0000ff|weight:1&scale=2',
    ],
    ['NearMap', '/staticmap?center=45,-90&size=237x119&zoom=18&httpauth=false&apikey=k'],
  ])('%s is asked', async (schemeId, url) => {
    await askForMap(schemeId, { key: 'k' })
    expect((await standIn.heard())[0].url).toContain(url)
  })

  test.each([
    ['Azure', 'Unable to get map. Invalid Azure Maps key'],
    ['Bing', 'Unable to get map. Invalid Bing Maps key.'],
    ['Google', 'Unable to get map. Invalid Google Maps key.'],
    ['NearMap', 'Unable to get map. Invalid NearMap API key.'],
    ['Tiled', 'Unable to get map from server.'],
  ])('%s refuses a key, which nobody repeats', async (schemeId, message) => {
    const layerUrl = `${standIn.base}/osm/{z}/{x}/{y}.png?key={key}`
    expect(await askForMap(schemeId, { key: WRONG_KEY, apiKey: WRONG_KEY, layerUrl })).toBe(message)
    expect(logged.join()).not.toContain(WRONG_KEY)
  })

  test('three layers are fetched six tiles at a time, and name their source once', async () => {
    await standIn.behave({ delay: 30 })
    const picture = await askForMap(
      'ESRI Base Layer',
      { mapType: 'ImageryAndLabels', mapFormat: 'jpeg' },
      45,
      300,
    )
    expect(picture).toEqual([
      'data:image/jpeg',
      711,
      356,
      0,
      0,
      expect.closeTo(0.8445, 3),
      expect.stringMatching(/^Esri(?!.*Esri)/),
    ])
    const heard = await standIn.heard()
    expect(new Set(heard.map(({ url }) => url.split('/MapServer')[0])).size).toBe(3)
    expect(Math.max(...heard.map(({ open }) => open))).toBeLessThanOrEqual(6)
  })

  test.each([
    ['/VECTORTILESERVER', undefined, 'appears to be a vector tile server.'],
    ['/MapServer', { error: { code: 499 } }, 'Unable to validate map layer'],
    ['/MapServer', { spatialReference: { wkid: 10213 } }, 'uses an unsupported geospatial reference system.'],
    ['/MapServer', { spatialReference: { wkid: 102113 } }, 'Unable to get map from server http'],
  ])('a layer at %s that describes itself as %j fails', async (path, answer, message) => {
    await standIn.behave({ answer })
    expect(await askForMap('ESRI Custom', { layerUrls: [standIn.base + path] })).toContain(message)
  })

  test.each([
    ['jpeg', -90, 404, [170, 215, 170, 255], [255, 255, 255, 255]],
    ['png', -90, 404, [170, 215, 170, 255], [0, 0, 0, 0]],
    ['png', -90, 204, [170, 215, 170, 255], [0, 0, 0, 0]],
    ['png', -90, 500, 'Unable to get map from server.'],
    ['png', -91, 404, 'Unable to get map from server.'],
  ])(
    'a map (%s) of which the tiles east of %i get status %i',
    async (mapFormat, longitude, status, ...outcome) => {
      await standIn.behave({ place: [], beyond: { longitude, status } })
      const service = gis.createMapService('ESRI Base Layer', undefined, { mapFormat })
      const answer = await new Promise<string>((resolve) =>
        service.updateMap(45, -90, 300, 150, 0.5, resolve, ({ message }) => resolve(message)),
      )
      if (!answer.startsWith('data:')) return expect([answer]).toEqual(outcome)
      const image = Object.assign(new Image(), { src: answer })
      await image.decode()
      const { width, height } = image
      const context = new OffscreenCanvas(width, height).getContext('2d')!
      context.drawImage(image, 0, 0)
      const colors = [5, width - 5].map((x) => [...context.getImageData(x, 5, 1, 1).data])
      const near = (color: unknown) => (color as number[]).map((part) => expect.closeTo(part, -1))
      expect(colors).toEqual(outcome.map(near))
    },
  )

  test('a list of empty addresses gives no blank map', async () => {
    expect(await askForMap('ESRI Custom', { layerUrls: ['', ''] })).toBe('Unable to get map from server.')
  })

  test('an area too large is unavailable, a tiny one gets the least picture, a known one comes from the cache', async () => {
    const options = { key: 'k', maxCacheSize: 1e7 }
    expect(await askForMap('Google', options, 45, 20_000)).toBe(
      'Map unavailable for the location or resolution.',
    )
    expect(await askForMap('Google', options, 10, 1)).toMatchObject({ 1: 32, 2: 32 })
    await askForMap('Google', options)
    expect(await askForMap('Google', options, 45.0001, 20)).toMatchObject({
      1: 237,
      2: 119,
      3: 0,
      4: expect.closeTo(-26.4, 1),
    })
    expect(await standIn.heard()).toHaveLength(2)
  })
})

function search(schemeId: string, text: string, options?: SchemeOptions) {
  const service = gis.createLocationService(schemeId, options)
  return new Promise((resolve) =>
    service.searchForLocations(text, resolve, ({ message }) => resolve(message)),
  )
}

describe('places', () => {
  test.each([
    [
      'Azure',
      { countryRegion: 'U&S' },
      '/geocode?api-version=2025-01-01&subscription-key=k&query=A%20%26%20%231&countryRegion=U%26S&top=20',
    ],
    ['Bing', {}, '/Locations?q=A%20%26%20%231&maxResults=20&key=k&jsonp='],
    ['Bing', { locality: 'B' }, '/Locations?addressLine=A%20%26%20%231&locality=B&maxResults=20&key=k'],
    [
      'Google',
      { route: 'B C', postal_code: '1' },
      'address=A%20%26%20%231&key=k&components=route:B%20C|postal_code:1',
    ],
    ['ESRI', {}, '/findAddressCandidates?f=json&outSR=4326&SingleLine=A%20%26%20%231'],
    ['ESRI', { route: 'X', city: 'B' }, '&address=A%20%26%20%231&city=B'],
  ])('%s with %j finds', async (schemeId, additionalOptions, url) => {
    const options = { key: 'k', additionalOptions }
    expect(await search(schemeId, 'A & #1', options)).toEqual([
      MAIN_AND_FIFTH,
      { latitude: 10, longitude: 20, description: 'A & #1' },
    ])
    expect((await standIn.heard())[0].url).toContain(url)
    expect(await search(schemeId, 'nowhere', options)).toEqual([])
  })

  test('an own ESRI server is asked once what it calls an address', async () => {
    const options = { serverURL: `${standIn.base}/GeocodeServer/` }
    for (const text of 'ab') await search('ESRI', text, options)
    expect((await standIn.heard()).map(({ url }) => url.split('&').at(-1))).toEqual([
      '/GeocodeServer?f=json',
      'Address=a',
      'Address=b',
    ])
  })

  test.each([
    ['Azure', {}, 'Invalid Azure Maps key'],
    ['Bing', {}, 'Invalid Bing Maps key.'],
    ['Google', {}, 'The key *** is invalid.'],
    ['Google', { answer: { status: 'OVER_QUERY_LIMIT' } }, 'OVER_QUERY_LIMIT'],
    ['ESRI', { answer: { error: { code: 400, message: 'Bad', details: ['No address'] } } }, 'No address'],
    [
      'ESRI',
      { answer: { error: { code: 500, message: 'Bad' } } },
      'Unable to connect to geo-location service.',
    ],
    ['ESRI', { mode: 'refuse' }, 'HTTP error 504 occurred while processing your last action.'],
    ['ESRI', { mode: 'rubbish' }, 'Invalid response from geo-location service.'],
    ['Bing', { mode: 'rubbish' }, 'Invalid response from geo-location service.'],
    [
      'ESRI',
      { answer: { candidates: [{ location: { x: 2, y: 1 } }] } },
      [{ latitude: 1, longitude: 2, description: '[1,2]' }],
    ],
  ] as const)('%s with a wrong key and %j', async (schemeId, behaviour, outcome) => {
    await standIn.behave(behaviour)
    expect(await search(schemeId, 'A', { key: WRONG_KEY })).toEqual(outcome)
    expect(logged.join()).not.toContain(WRONG_KEY)
  })
})

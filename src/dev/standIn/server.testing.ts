/*
 * Runs an HTTP server that answers like several map, tile and geocoding services. The first part
 * of a request's path names a session, which is created when first heard of, and the rest selects
 * a handler in `SERVICES`. `/behave` changes how a session answers and `/heard` returns the
 * requests it has had. Handlers only return an `Answer`; the callback of `createServer` turns it
 * into the response, so delays, failures and headers are dealt with in one place.
 */
import { once } from 'node:events'
import { readFileSync } from 'node:fs'
import { createServer, type IncomingMessage, type ServerResponse } from 'node:http'
import type { AddressInfo } from 'node:net'
import { text } from 'node:stream/consumers'
import { setTimeout } from 'node:timers/promises'
import { gzipSync } from 'node:zlib'
import type { OsmElement } from '../../kavri/mapping/osm'
import { drawPicture, toPixel } from './pictures.testing'
import { type Behaviour, crossroads, type Heard, MAIN_AND_FIFTH, WRONG_KEY } from './session.testing'
import { cutIntoTiles } from './vectorTiles.testing'

const REAL_PLACES = new URL('places/', import.meta.url)

interface Session extends Behaviour {
  place: OsmElement[]
  heard: Heard[]
  /**
   * Counts requests whose response hasn't closed yet.
   */
  open: number
  /**
   * Made at the first request for a vector tile and cleared by `behave`, because it depends on the
   * place.
   */
  tiles?: ReturnType<typeof cutIntoTiles>
}

interface Answer {
  status?: number
  type?: string
  body?: string | Uint8Array
  headers?: Record<string, string>
}

/**
 * The parts are the pattern's groups in the order of the path, which is why some handlers take z,
 * y, x and others z, x, y.
 */
type Service = (session: Session, query: Record<string, string>, ...parts: string[]) => Answer

const json = (content: unknown): Answer => ({ type: 'application/json', body: JSON.stringify(content) })
/**
 * Reads pairs and sizes alike: "45,-90" gives 45 and -90, "600x400" gives 600 and 400.
 */
const numbers = (list: string) => list.split(/[,x]/).map(Number)

function tile({ place, beyond }: Session, z: string, x: string, y: string): Answer {
  // Compares the tile's western edge: x 1 at zoom 2 begins at 1 / 4 * 360 - 180 = -90, so a limit
  // of -91 refuses it and a limit of -90 doesn't.
  if (beyond && (+x / 2 ** +z) * 360 - 180 > beyond.longitude) return { status: beyond.status }
  const body = drawPicture(
    { world: 256 * 2 ** +z, corner: [256 * +x, 256 * +y], width: 256, height: 256 },
    place,
  )
  return { type: 'image/png', body, headers: { 'cache-control': 'max-age=600' } }
}

function picture(
  { place }: Session,
  [latitude, longitude]: number[],
  zoom: number,
  [width, height]: number[],
): Answer {
  // The world doubles in width with each zoom. The Google entry therefore turns scale 2 into one
  // more zoom and doubled sides, which shows the same ground in twice the pixels each way.
  const world = 256 * 2 ** zoom
  const [x, y] = toPixel(latitude, longitude, world)
  return {
    type: 'image/png',
    body: drawPicture({ world, corner: [x - width / 2, y - height / 2], width, height }, place),
  }
}

/** Latitude, longitude and name. A text that is a position finds that, "nowhere" nothing. */
function search(address: string): [number, number, string][] {
  // "45, -90" is taken as a position and comes back as its own name. Other texts get two results,
  // so a caller has something to choose from.
  if (/^[-\d., ]+$/.test(address)) return [[numbers(address)[0], numbers(address)[1], address]]
  const { latitude, longitude, description } = MAIN_AND_FIFTH
  return address === 'nowhere'
    ? []
    : [
        [latitude, longitude, description],
        [10, 20, address],
      ]
}

/**
 * The answer is a function, so nothing is drawn for a refused key. Any other key passes, and so
 * does a missing one.
 */
const withKey = (key: string, status: number, answer: () => Answer) =>
  key === WRONG_KEY ? { status } : answer()

const WEB_MERCATOR = { wkid: 102100, latestWkid: 3857 }

/**
 * The first pattern that matches wins. `/moved/a/b` redirects to `../../a/b`, which is relative
 * because handlers don't see the session's name: the client resolves it to `/a/b` within the same
 * session.
 */
const SERVICES: [RegExp, Service][] = [
  [
    /^\/moved(.*)/,
    (_session, _query, path) => ({
      status: 302,
      headers: { location: `${'../'.repeat(path.split('/').length - 1)}${path.slice(1)}` },
    }),
  ],
  [
    /^\/osm\/(\d+)\/(\d+)\/(\d+)\.png$/,
    (session, { key }, z, x, y) => withKey(key, 401, () => tile(session, z, x, y)),
  ],
  [/\/MapServer\/tile\/(\d+)\/(\d+)\/(\d+)$/, (session, _query, z, y, x) => tile(session, z, x, y)],
  [/\/MapServer$/, () => json({ spatialReference: WEB_MERCATOR, copyrightText: 'County GIS' })],
  [
    /^\/azure\/map\/static$/,
    (session, { center, zoom, width, height, ...rest }) =>
      withKey(rest['subscription-key'], 401, () =>
        picture(session, numbers(center).reverse(), +zoom + 1, [+width, +height]),
      ),
  ],
  [
    /^\/bing\/REST\/v1\/Imagery\/Map\/\w+\/([^/]+)\/(\d+)$/,
    (session, { key, mapSize }, center, zoom) =>
      withKey(key, 401, () => picture(session, numbers(center), +zoom, numbers(mapSize))),
  ],
  [
    /^\/google\/staticmap$/,
    (session, { key, center, zoom, size, scale = 1 }) =>
      withKey(key, 403, () =>
        picture(
          session,
          numbers(center),
          +zoom + Math.log2(+scale),
          numbers(size).map((side) => side * +scale),
        ),
      ),
  ],
  [
    /^\/nearmap\/(?:us|au)[0-3]\/staticmap$/,
    (session, { apikey, center, zoom, size }) =>
      withKey(apikey, 401, () => picture(session, numbers(center), +zoom, numbers(size))),
  ],
  [/^\/GeocodeServer$/, () => json({ singleLineAddressField: { name: 'Address' } })],
  [
    /^\/GeocodeServer\/findAddressCandidates$/,
    (_session, { SingleLine, Address, address }) =>
      json({
        candidates: search(SingleLine ?? Address ?? address).map(([y, x, address]) => ({
          address,
          location: { x, y },
        })),
      }),
  ],
  [
    /^\/azure\/geocode$/,
    (_session, { query, ...rest }) => {
      // GeoJSON puts longitude first, the reverse of what `search` returns.
      const features = search(query).map(([latitude, longitude, formattedAddress]) => ({
        geometry: { coordinates: [longitude, latitude] },
        properties: { address: { formattedAddress } },
      }))
      return withKey(rest['subscription-key'], 401, () => json({ features }))
    },
  ],
  [
    /^\/bing\/REST\/v1\/Locations$/,
    (_session, { q, addressLine, key, jsonp }) => {
      const resources = search(q ?? addressLine).map(([latitude, longitude, name]) => ({
        name,
        point: { coordinates: [latitude, longitude] },
      }))
      // The refusal travels in the body with HTTP status 200, since a page that loads this as a
      // script can't read a status.
      const answer =
        key === WRONG_KEY
          ? { errorDetails: ['Access was denied.'], statusCode: 401 }
          : { resourceSets: [{ resources }] }
      return { type: 'application/javascript', body: `${jsonp}(${JSON.stringify(answer)})` }
    },
  ],
  [
    /^\/google\/geocode\/json$/,
    (_session, { address, key }) => {
      // Here too a refused key gets HTTP status 200, and the word in `status` tells the outcome.
      if (key === WRONG_KEY)
        return json({ results: [], status: 'REQUEST_DENIED', error_message: `The key ${key} is invalid.` })
      const results = search(address).map(([lat, lng, name]) => ({
        formatted_address: name,
        geometry: { location: { lat, lng } },
      }))
      return json({ results, status: results.length > 0 ? 'OK' : 'ZERO_RESULTS' })
    },
  ],
  [/^\/overpass$/, ({ place }) => json({ elements: place })],
  [
    /^\/VectorTileServer$/,
    () => {
      const tileInfo = { rows: 512, cols: 512, format: 'pbf', spatialReference: WEB_MERCATOR }
      return json({ tiles: ['tile/{z}/{y}/{x}.pbf'], maxLOD: 16, maxzoom: 22, tileInfo })
    },
  ],
  [
    /^\/VectorTileServer\/tile\/(\d+)\/(\d+)\/(\d+)\.pbf$/,
    (session, _query, z, y, x) => {
      session.tiles ??= cutIntoTiles(session.place)
      const bytes = +z > (session.deepestTiles ?? 16) ? undefined : session.tiles(+z, +x, +y)
      // Tiles with an odd x are gzipped, without a header that says so. The browser leaves them
      // packed, and the reader has to recognize them by their bytes.
      return bytes ? { body: +x % 2 ? gzipSync(bytes) : bytes } : { status: 404 }
    },
  ],
]

function behave(session: Session, { place = session.place, ...behaviour }: Behaviour): Answer {
  const elements =
    typeof place === 'string'
      ? JSON.parse(readFileSync(new URL(`${place}.json`, REAL_PLACES), 'utf8')).elements
      : place
  // Later objects win: the defaults end the previous behaviour, the new one overrides them, and
  // the elements replace a place given by name. Without a new place the session keeps its old one.
  Object.assign(
    session,
    { mode: 'work', answer: undefined, beyond: undefined, tiles: undefined },
    behaviour,
    {
      place: elements,
    },
  )
  return {}
}

function serve(session: Session, { pathname, searchParams }: URL): Answer {
  const { mode, answer } = session
  // A fixed answer comes before every mode handled here, and null counts as one.
  if (answer !== undefined) return json(answer)
  if (mode === 'refuse') return { status: 504 }
  if (mode === 'rubbish' || mode === 'fake picture')
    return { type: mode === 'rubbish' ? 'text/html' : 'image/png', body: '<html>Please log in</html>' }
  for (const [pattern, service] of SERVICES) {
    const [found, ...parts] = pattern.exec(pathname) ?? []
    if (found) return service(session, Object.fromEntries(searchParams), ...parts)
  }
  return { status: 404 }
}

/** Speaks for all outside services, on a free port. Without `cors` no page could read its answers by itself. */
export async function startStandIn({ cors = true } = {}) {
  const sessions = new Map<string, Session>()
  const respond = async (request: IncomingMessage, response: ServerResponse): Promise<Answer | undefined> => {
    // "/abc/osm/1/0/0.png?key=k" splits into the session "abc" and the url "/osm/1/0/0.png?key=k".
    const [, name = '', url = '/'] = /^\/(\w+)(\/.*)$/.exec(request.url!) ?? []
    const session = sessions.get(name) ?? { place: crossroads, heard: [], open: 0 }
    sessions.set(name, session)
    const body = await text(request)
    // These two are answered before the request is noted, so they don't show up in `heard`, and
    // neither mode nor delay affects them.
    if (url === '/behave') return behave(session, JSON.parse(body))
    if (url === '/heard') return json(session.heard)
    session.heard.push({ url, headers: request.headers, body, open: ++session.open })
    // Has to be registered before `destroy` below, so that dropped requests are counted down as
    // well.
    response.on('close', () => session.open--)
    if (session.mode === 'drop') response.destroy()
    // Without an answer nothing is written, so a stalled request stays open until the client gives
    // up or the server closes.
    if (session.mode === 'drop' || session.mode === 'stall') return undefined
    const answer = serve(session, new URL(url, 'http://stand.in'))
    return session.delay ? setTimeout(session.delay, answer) : answer
  }
  const server = createServer(async (request, response) => {
    // A failure, such as a place whose file can't be read, becomes status 500 with its text, which
    // the session's `behave` throws in the test.
    const answer = await respond(request, response).catch(
      (error): Answer => ({ status: 500, body: `${error}` }),
    )
    if (!answer) return
    const { status = 200, type = 'application/octet-stream', body, headers } = answer
    const allowed = cors && { 'access-control-allow-origin': '*' }
    response.writeHead(status, { 'content-type': type, ...headers, ...allowed }).end(body)
  })
  // Port 0 lets the system choose, so the address is known only once the server listens.
  await once(server.listen(0, '127.0.0.1'), 'listening')
  return {
    address: `http://127.0.0.1:${(server.address() as AddressInfo).port}`,
    close() {
      server.close()
      // `close` alone would leave stalled requests open, and the server would wait for them.
      server.closeAllConnections()
    },
  }
}

/*
 * Describes the sources that deliver a map as one finished picture. WebMapScheme.updateMap calls
 * the shared getPicture with a centre, size and zoom; this takes an address from the scheme's
 * getMapImageUrl, fetches it and turns the answer into a data address. A failed request becomes an
 * error in words for the user, with a text of its own when the status is the one in refusal.
 */
import type { MapView } from '../../mapping/mercator'
import type { Declaration, SchemeProperties } from '../../mapping/ServiceRegistry'
import { format, nls } from '../../nls'
import { readDataAddress } from '../../utility/dataAddress'
import { askOutside, serviceAddresses } from '../../utility/outside'
import { handleError, type RequestError } from '../../utility/UtilityXhr'
import type { MapTypes } from './MapTypeDialog'
import { type MapPicture, sizeLimits, WebMapScheme } from './WebMapScheme'

/**
 * Labels and messages are read while this module loads, so nls must have its texts by then.
 */
const { core, nlsGis: texts } = nls

/** A service that makes the whole picture. */
interface PictureScheme extends WebMapScheme {
  key?: string
  region?: string
  /** The status by which the service refuses a key, and what the user reads then. */
  refusal: readonly [status: number, message: string]
  getMapImageUrl(view: MapView): string
}

async function getPicture(this: PictureScheme, view: MapView): Promise<MapPicture> {
  try {
    const answer = await askOutside(this.getMapImageUrl(view), { handleAs: 'blob', secret: this.key })
    // An answer that can't be decoded as a picture is replaced by an empty blob, so the request
    // still succeeds, without picture data.
    return { dataURL: await readDataAddress((await isPicture(answer)) ? answer : new Blob()) }
  } catch (failure) {
    const { errorNumber, message } = handleError(failure as RequestError, false, true)
    const [status, refused] = this.refusal
    throw new Error(
      format(texts.getRESTMapImageError, { message: errorNumber === status ? refused : message }),
    )
  }
}

/** Whatever the service calls it. */
async function isPicture(answer: Blob): Promise<boolean> {
  // createImageBitmap rejects what it can't decode, and that becomes undefined. The bitmap served
  // only as a test, so its memory is given back at once.
  const picture = await createImageBitmap(answer).catch(() => undefined)
  picture?.close()
  return picture !== undefined
}

/**
 * The properties come last and so win over the defaults before them, such as the format jpeg.
 */
const scheme = (label: string, properties: SchemeProperties<PictureScheme>): Declaration<WebMapScheme> => [
  [WebMapScheme],
  { mapFormat: 'jpeg', getLabel: () => label, getPicture, ...properties },
]

/** Type and format come with a diagram: they must stay values. */
const encode = (value: string | undefined) => encodeURIComponent(value ?? '')

const aerialOrRoad = (name: string, photographs: 'png' | 'jpeg'): MapTypes => ({
  name,
  choices: [
    ['AerialWithLabels', core.aerialWithLabels, photographs],
    ['Aerial', core.aerial, photographs],
    ['Road', core.roads, 'png'],
  ],
})

/**
 * Aerial isn't listed: it takes the fallback in getMapImageUrl, and so does an unknown or missing
 * type.
 */
const AZURE_TILESETS = new Map([
  ['Road', 'microsoft.base.road'],
  ['AerialWithLabels', 'microsoft.imagery.hybrid'],
])

const GOOGLE_PARCELS = 'feature:administrative.land_parcel|element:geometry.stroke|color:0x0000ff|weight:1'
const NEAR_MAP_HOSTS = 4

/**
 * In Azure and Bing, maxHeightPx must stay after the spread of sizeLimits, where it lowers 2000 to
 * 1500.
 */
export const pictureSchemes: Readonly<Record<string, Declaration<WebMapScheme>>> = {
  Azure: scheme(texts.azureMapSchemeLabel, {
    ...sizeLimits(80, 2000),
    maxHeightPx: 1500,
    maxZoomLevel: 20,
    mapType: 'Aerial',
    mapTypes: aerialOrRoad('azure', 'png'),
    refusal: [401, texts.invalidAzureMapsKey],
    // Longitude goes first in center, unlike in the other schemes. URLSearchParams encodes the
    // values, so encode isn't used here. A view at zoom 18 is asked for at 17.
    getMapImageUrl({ latitude, longitude, widthPx, heightPx, zoom }) {
      const query = new URLSearchParams({
        'api-version': '2024-04-01',
        'subscription-key': this.key ?? '',
        center: `${longitude},${latitude}`,
        // Its tiles are twice as large as those of the others.
        zoom: `${zoom - 1}`,
        width: `${widthPx}`,
        height: `${heightPx}`,
        tilesetid: AZURE_TILESETS.get(this.mapType ?? '') ?? 'microsoft.imagery',
      })
      return `${serviceAddresses.azure}/map/static?${query}`
    },
  }),

  Bing: scheme(texts.bingMapSchemeLabel, {
    ...sizeLimits(80, 2000),
    maxHeightPx: 1500,
    maxZoomLevel: 20,
    mapType: 'Aerial',
    mapTypes: aerialOrRoad('bing', 'jpeg'),
    refusal: [401, texts.invalidBingMapsKey],
    getMapImageUrl({ latitude, longitude, widthPx, heightPx, zoom }) {
      const path = `/REST/v1/Imagery/Map/${encode(this.mapType)}/${latitude},${longitude}/${zoom}`
      const query = `mapSize=${widthPx},${heightPx}&format=${encode(this.mapFormat)}&key=${encode(this.key)}`
      return `${serviceAddresses.bing}${path}?${query}`
    },
  }),

  Google: scheme(texts.googleMapSchemeLabel, {
    ...sizeLimits(32, 640),
    maxZoomLevel: 21,
    mapType: 'satellite',
    mapTypes: {
      name: 'google',
      topId: 'kvr-options-google-top',
      choices: [
        ['hybrid', core.aerialWithLabels, 'jpeg'],
        ['satellite', core.aerial, 'jpeg'],
        ['roadmap', core.roads, 'png'],
        ['terrain', core.terrain, 'jpeg'],
      ],
    },
    refusal: [403, texts.invalidGoogleMapsKey],
    // With scale=2 the service sends twice the pixels for the same ground: a size of 640 gives
    // 1280 a side, while WebMapScheme goes on counting 640.
    getMapImageUrl({ latitude, longitude, widthPx, heightPx, zoom }) {
      const query = [
        `key=${encode(this.key)}&maptype=${encode(this.mapType)}&center=${latitude},${longitude}&zoom=${zoom}`,
        `size=${widthPx}x${heightPx}&format=${encode(this.mapFormat)}&style=${GOOGLE_PARCELS}&scale=2`,
      ]
      return `${serviceAddresses.google}/staticmap?${query.join('&')}`
    },
  }),

  NearMap: scheme(texts.nearMapSchemeLabel, {
    ...sizeLimits(80, 3000),
    maxZoomLevel: 22,
    mapType: 'n/a',
    region: 'us',
    refusal: [401, texts.invalidNearMapKey],
    getMapImageUrl({ latitude, longitude, widthPx, heightPx, zoom }) {
      // Spreads the requests over hosts 0 to 3: a random 0.8 gives 3.2 and so host 3.
      const host = Math.floor(Math.random() * NEAR_MAP_HOSTS)
      const query = `center=${latitude},${longitude}&size=${widthPx}x${heightPx}&zoom=${zoom}&httpauth=false`
      const address = format(serviceAddresses.nearMap, { region: this.region, host })
      return `${address}/staticmap?${query}&apikey=${encode(this.key)}`
    },
  }),
}

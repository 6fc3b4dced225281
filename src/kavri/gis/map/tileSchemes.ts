/*
 * Describes the sources whose maps are put together from tiles. The shared getPicture asks the
 * scheme's getLayers for templates, has composeTiles draw them from the lowest up, and joins their
 * attributions into one line. Some schemes also make their service id from the addresses of their
 * tiles, and getLikeness then tells how well a stored id fits a service whose own id differs.
 */
import { isWebMercator, type MapView } from '../../mapping/mercator'
import type { Declaration, SchemeProperties } from '../../mapping/ServiceRegistry'
import { format, nls } from '../../nls'
import { serviceAddresses } from '../../utility/outside'
import { describeEsriService, esriAddress } from '../esri'
import { composeTiles, type TileLayer } from './composeTiles'
import { type MapPicture, sizeLimits, WebMapScheme } from './WebMapScheme'

const { core, nlsGis: texts } = nls

/** A service whose pictures are put together from tiles. */
interface TileScheme extends WebMapScheme {
  layerUrl?: string
  layerUrls: string[]
  attribution?: string
  apiKey?: string
  /** Those that have passed the check. */
  checkedLayers?: TileLayer[]
  getLayers(): TileLayer[] | Promise<TileLayer[]>
}

async function getPicture(this: TileScheme, view: MapView): Promise<MapPicture> {
  const { mapFormat } = this
  const layers = await this.getLayers()
  // composeTiles names its first layer when it fails, so it can't be called with none.
  if (layers.length === 0) throw new Error(texts.getLeafletMapImageError)
  // The set keeps one of each text: the three layers of ImageryAndLabels share theirs, which
  // appears once.
  const attributions = new Set(layers.map(({ attribution }) => textOf(attribution)).filter(Boolean))
  return {
    dataURL: await composeTiles(layers, view, mapFormat),
    attribution: [...attributions].join(', ') || undefined,
  }
}

/** Attributions are published as markup, with links. */
function textOf(markup = ''): string {
  return new DOMParser().parseFromString(markup, 'text/html').body.textContent.trim()
}

const scheme = (label: string, properties: SchemeProperties<TileScheme>): Declaration<WebMapScheme> => [
  [WebMapScheme],
  {
    ...sizeLimits(50, 2000),
    maxZoomLevel: 19,
    mapType: 'n/a',
    getLabel: () => label,
    getPicture,
    ...properties,
  },
]

/** Row before column. */
const ESRI_TILE = '/tile/{z}/{y}/{x}'
const ESRI_PHOTOGRAPHS = 'Esri, Maxar, Earthstar Geographics'
const ESRI_DRAWINGS = 'Esri, HERE, Garmin'

/** The services that make each type of base map, the lowest first. */
const ESRI_BASE_MAPS = new Map<string | undefined, [attribution: string, ...services: string[]]>([
  ['Imagery', [ESRI_PHOTOGRAPHS, 'World_Imagery']],
  [
    'ImageryAndLabels',
    [
      `${ESRI_PHOTOGRAPHS}, HERE, Garmin`,
      'World_Imagery',
      'Reference/World_Boundaries_and_Places',
      'Reference/World_Transportation',
    ],
  ],
  ['Streets', [ESRI_DRAWINGS, 'World_Street_Map']],
  ['Topographic', [ESRI_DRAWINGS, 'World_Topo_Map']],
])

/**
 * Refuses vector tiles by their address before asking the service, then a layer whose description
 * can't be had or names another projection. A description without a spatial reference passes.
 */
async function checkEsriLayer(url: string): Promise<TileLayer> {
  // The query may hold a token.
  const [name] = url.split('?')
  const refuse = (text: string) => {
    throw new Error(format(text, { url: name }))
  }
  if (/\/vectortileserver/i.test(url)) refuse(texts.validateLeafletMapLayerIsVector)
  const { spatialReference, copyrightText } = await describeEsriService(url).catch(() =>
    refuse(texts.validateLeafletMapLayerErrorUrl),
  )
  if (spatialReference && !isWebMercator(spatialReference))
    refuse(texts.validateLeafletMapLayerInvalidProjectionUrl)
  // The template is made from the full address with its query; url, which error texts show, has
  // only the part before the question mark.
  return { template: esriAddress(url, ESRI_TILE), url: name, attribution: copyrightText || 'Esri' }
}

const osmTemplate = ({ layerUrl }: TileScheme) => layerUrl || `${serviceAddresses.osmTiles}/{z}/{x}/{y}.png`

export const tileSchemes: Readonly<Record<string, Declaration<WebMapScheme>>> = {
  'ESRI Base Layer': scheme(texts.esriBaseLayer, {
    mapType: 'Imagery',
    mapTypes: {
      name: 'esri',
      choices: [
        ['Imagery', core.imagery, 'jpeg'],
        ['ImageryAndLabels', core.imageryAndLabels, 'png'],
        ['Streets', core.streets, 'png'],
        ['Topographic', core.topographic, 'png'],
      ],
    },
    getLayers() {
      const [attribution, ...services] = ESRI_BASE_MAPS.get(this.mapType) ?? ESRI_BASE_MAPS.get('Imagery')!
      return services.map((name) => ({
        template: `${serviceAddresses.esriMaps}/${name}/MapServer${ESRI_TILE}`,
        attribution,
      }))
    },
  }),

  'ESRI Custom': scheme(texts.esriCustomSchemeLabel, {
    layerUrls: [],
    getServiceId() {
      // JSON keeps the addresses apart and in order, so other layers or another order give another
      // id.
      return JSON.stringify(this.layerUrls)
    },
    async getLayers() {
      // Assigned only when every check passes: after a failure the next picture checks again. The
      // order of the addresses is kept, as it decides which layer lies on top.
      this.checkedLayers ??= await Promise.all(this.layerUrls.filter((url) => url.trim()).map(checkEsriLayer))
      return this.checkedLayers
    },
  }),

  OSM: scheme(texts.osmMapSchemeLabel, {
    attribution: '© OpenStreetMap contributors',
    getServiceId() {
      return JSON.stringify(this.getLabel()) + osmTemplate(this)
    },
    getLikeness(storedId) {
      // The quote that ends the label marks where the address begins, so the match ignores the
      // label but needs the whole address.
      return Number(storedId.endsWith(`"${osmTemplate(this)}`))
    },
    getLayers() {
      return [{ template: osmTemplate(this), attribution: this.attribution }]
    },
  }),

  Tiled: scheme(texts.tiledMapSchemeLabel, {
    mapType: undefined,
    /** Always as that of a service without a key: diagrams go to strangers. */
    getServiceId() {
      return JSON.stringify(`${this.getLabel()}${this.layerUrl}undefined`)
    },
    /** Label, address and key were run together, and one address may begin like another. */
    getLikeness(storedId) {
      // Escaped as in the stored id, less the outer quotes. The length is the likeness: for an id
      // that holds abc, the addresses ab and abc give 2 and 3, so the longer counts as surer, and
      // an empty one gives 0.
      const address = JSON.stringify(this.layerUrl ?? '').slice(1, -1)
      return storedId.includes(address) ? address.length : 0
    },
    getLayers() {
      const { layerUrl, apiKey, attribution } = this
      if (!layerUrl) return []
      // A function as the replacement puts the key in as it is; in a plain text, replace would
      // read $& as a pattern.
      return [{ template: apiKey ? layerUrl.replace('{key}', () => apiKey) : layerUrl, attribution }]
    },
  }),
}

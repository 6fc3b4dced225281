import { frozen, type ValueOf } from './frozen'

/** The engine's own attributes on SVG elements. */
export const kvrAttr = frozen({
  agent: 'kvr-agent',
  role: 'kvr-role',
  linkId: 'kvr-link',
  key: 'kvr-key',
  idShapeNext: 'kvr-idshapenext',
  diagramVersion: 'diagramVersion',
  serialize: 'data-kvr-serialize',
  damaged: 'data-kvr-damaged',
  ownFillOpacity: 'kvr-fill-opacity',
  ownStrokeOpacity: 'kvr-stroke-opacity',
})

/** Layers of the live drawing, an output copy (`topmost`) and a stored symbol (`symbol`). */
export const layerName = frozen({
  map: 'map',
  base: 'base',
  structures: 'structures',
  symbols: 'symbols',
  measurement: 'measurement',
  views: 'views',
  watermark: 'watermark',
  grid: 'grid',
  topmost: 'topmost',
  symbol: 'symbol',
})

export type LayerName = ValueOf<typeof layerName>

/** The stored layers from bottom to top. */
export const diagramLayerNames = frozen(['map', 'base', 'structures', 'symbols', 'measurement', 'views'])

export const Namespace = frozen({
  svg: 'http://www.w3.org/2000/svg',
  xlink: 'http://www.w3.org/1999/xlink',
  kavri: 'urn:kavri:diagram',
})

export const svgAttr = frozen({
  cx: 'cx',
  cy: 'cy',
  strokeDashArray: 'stroke-dasharray',
  stroke: 'stroke',
  strokeWidth: 'stroke-width',
  strokeOpacity: 'stroke-opacity',
  strokeLineCap: 'stroke-linecap',
  strokeLineJoin: 'stroke-linejoin',
  strokeMiterLimit: 'stroke-miterlimit',
  direction: 'direction',
  fill: 'fill',
  fillOpacity: 'fill-opacity',
  fillRule: 'fill-rule',
  patternTransform: 'patternTransform',
  pointerEvents: 'pointer-events',
  transform: 'transform',
  classAttr: 'class',
  fontSize: 'font-size',
  fontStyle: 'font-style',
  fontWeight: 'font-weight',
  fontFamily: 'font-family',
  textAnchor: 'text-anchor',
  textDecoration: 'text-decoration',
  textLength: 'textLength',
  r: 'r',
  rx: 'rx',
  ry: 'ry',
  opacity: 'opacity',
  display: 'display',
  filter: 'filter',
  mask: 'mask',
  id: 'id',
  d: 'd',
  clipPath: 'clip-path',
  viewBox: 'viewBox',
  x: 'x',
  y: 'y',
  width: 'width',
  height: 'height',
  patternUnits: 'patternUnits',
})

/** Attributes that a shape copies from one of its elements to another, in this order. */
export const svgStyleAttr = frozen(['stroke', 'stroke-width', 'stroke-dasharray', 'fill'])

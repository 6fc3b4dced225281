import { registerLayer } from '../shape/agents'
import { agentName, customColor, Namespace } from '../tenum'
import type { GeomRect } from '../utility/GeomRect'
import { convertPointsToUserUnits } from '../utility/Utility'
import { createSvgElement, setSelfHashId } from '../utility/UtilitySvg'
import { _LayerBase, createLayerElement } from './_LayerBase'
import type { ParsedOutputOptions } from './outputOptions'
import { layOutTiles, TILT, type WatermarkTiles } from './watermarkTiles'

const POINTS = 11
const MIN_PIXELS = 10

/** Covers an output with a text. On the screen it stays empty. */
export class WatermarkLayer extends _LayerBase {
  override version = 1
  enabled = false

  static createLayer(name: string): SVGGElement {
    const layer = createLayerElement(agentName.watermarkLayer, name)
    layer.setAttribute('pointer-events', 'none')
    return layer
  }

  override layerReady(): void {
    this.hide()
  }

  override beforeStore(
    rect: GeomRect,
    _topmost: SVGElement[],
    options: ParsedOutputOptions,
    unitsPerPixel: number,
  ): void {
    const { watermarkText, pxPerPt = 1 } = options
    this.enable(Boolean(watermarkText))
    if (!watermarkText) return
    const fontSize = convertPointsToUserUnits(POINTS, unitsPerPixel, pxPerPt, MIN_PIXELS)
    const tiles = layOutTiles(rect, watermarkText.length, fontSize)
    const text = createText(watermarkText, tiles)
    const definitions = createSvgElement('defs')
    definitions.append(text)
    this.node.append(definitions, createTiles(rect, text.id, tiles))
  }

  enable(isEnabled: boolean): void {
    this.enabled = isEnabled
    super.erase(false)
    if (isEnabled) this.show()
    else this.hide()
  }

  override erase(_notify: boolean): void {}

  override isEmpty(): boolean {
    return true
  }
}

/** Each tile refers to this one text. */
function createText(content: string, { fontSize, width, height }: WatermarkTiles): SVGTextElement {
  const [x, y] = [width / 2, height / 2]
  const text = createSvgElement('text')
  const attributes = {
    'text-anchor': 'middle',
    x,
    y,
    'font-family': 'Arial,Helvetica,sans-serif',
    'font-weight': 'normal',
    'font-size': fontSize,
    'stroke-width': 0,
    'fill-opacity': 0.6,
    fill: customColor.watermarkText,
    transform: `scale(1 -1) rotate(${TILT} ${x} ${y})`,
  }
  for (const [name, value] of Object.entries(attributes)) text.setAttribute(name, String(value))
  text.textContent = content
  setSelfHashId('wmt', text)
  return text
}

function createTiles(rect: GeomRect, textId: string, { width, height, columns, rows }: WatermarkTiles) {
  const tiles = createSvgElement('g')
  for (let row = 0; row < rows; row++) {
    for (let column = 0; column < columns; column++) {
      const tile = createSvgElement('use')
      tile.setAttribute('x', String(rect.left + column * width))
      tile.setAttribute('y', String(rect.top - row * height))
      tile.setAttributeNS(Namespace.xlink, 'xlink:href', `#${textId}`)
      tiles.append(tile)
    }
  }
  return tiles
}

registerLayer('WatermarkLayer', WatermarkLayer)

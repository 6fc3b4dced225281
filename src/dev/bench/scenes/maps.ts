/*
 * Times the drawing of streets from map data, the composing of tiles into one picture, and the
 * panning of a map. The streets and the map lie about latitude and longitude 0, and the tiles are
 * pictures made on the spot, so no map service is asked for them. showMap also serves scenes that
 * need a map behind their shapes.
 */
import { composeTiles } from '../../../kavri/gis/map/composeTiles'
import { kavri } from '../../../kavri/kavri'
import type { GeographicShapes } from '../../../kavri/mapping/record'
import { agentName, layerName } from '../../../kavri/tenum'
import { editor } from '../../plainEditor'
import { dragFrames, type Scenes, settle, time } from '../stopwatch'

/** Degrees of a foot at the equator. */
const FOOT = 12 / 4_382_657
/** Feet. */
const BLOCK = 400

/**
 * Near the equator one factor does for both directions. A block of 400 ft comes to 4,800 /
 * 4,382,657, about 0.0011 degrees.
 */
const at = (x: number, y: number) => ({ lon: x * FOOT, lat: y * FOOT })

/** Fifty crossroads, whose two roads each change their number of lanes beside the crossing. */
function town(): GeographicShapes {
  const streets = Array.from({ length: 50 }, (_, i) => {
    // Ten crossings to a row: number 23 is at 1200, 800. The roads reach 190 ft each way, which
    // leaves 20 ft between neighbors.
    const [x, y] = [(i % 10) * BLOCK, Math.floor(i / 10) * BLOCK]
    const way = (laneCount: number, name: string, ...path: ReturnType<typeof at>[]) => ({
      name,
      laneCount,
      path,
    })
    // The two ways of a road share a name and an end point, where 2 lanes meet 3. Each crossing so
    // gives 4 streets and 2 transitions, which is the 200 and 100 that measureImport expects.
    return [
      way(2, `Street ${i}`, at(x - 190, y), at(x - 100, y + 3), at(x + 40, y)),
      way(3, `Street ${i}`, at(x + 40, y), at(x + 120, y - 2), at(x + 190, y)),
      way(3, `Avenue ${i}`, at(x, y - 190), at(x + 3, y - 100), at(x, y + 70)),
      way(2, `Avenue ${i}`, at(x, y + 70), at(x, y + 190)),
    ]
  })
  return { source: 'Bench', streets: streets.flat() }
}

function startOver(): void {
  editor.eraseDiagram()
  kavri.diagramManager.setActiveLayer(layerName.base)
  kavri.diagramManager.getMapLayer().setLocation({ latitude: 0, longitude: 0 })
}

/** As grainy as a photograph, which packs badly. */
async function createTile(): Promise<string> {
  const canvas = new OffscreenCanvas(256, 256)
  // The alpha is 255 throughout, and the colors lie between 90 and 140.
  const grain = Uint8ClampedArray.from({ length: 4 * 256 * 256 }, (_, i) =>
    i % 4 === 3 ? 255 : 90 + 50 * Math.random(),
  )
  canvas.getContext('2d')!.putImageData(new ImageData(grain, 256), 0, 0)
  return URL.createObjectURL(await canvas.convertToBlob({ type: 'image/jpeg', quality: 0.8 }))
}

export async function showMap(): Promise<void> {
  const options = {
    layerUrl: await createTile(),
    attribution: 'Esri, Maxar, Earthstar Geographics, HERE, Garmin',
  }
  kavri.gis.setGisConfiguration({ mapSchemes: [{ schemeId: 'Tiled', options }] })
  kavri.transactor.getMap({ latitude: 0, longitude: 0 })
  // Nothing is measured before an image is in the viewport; the last settle lets the rest of the
  // work end.
  while (!kavri.diagramManager.viewport.querySelector('image')) await settle()
  await settle()
}

async function measureImport() {
  const json = JSON.stringify(town())
  const draw = () => new Promise<void>((resolve, reject) => editor.addShapesFromJSON(json, resolve, reject))
  const figures = { '200 streets, 100 transitions': await time(draw, startOver) }
  const count = (name: string) => kavri.diagramManager.findShapesByAgentName(name).length
  if (count(agentName.street) !== 200 || count(agentName.streetTransition) !== 100)
    throw new Error('Another town was drawn.')
  return figures
}

async function measureMap() {
  // The address has no placeholders, so the same picture stands for each tile.
  const layerUrl = await createTile()
  const view = { latitude: 45, longitude: 7, widthPx: 2000, heightPx: 2000, zoom: 19 }
  const compose = (format: string) => time(() => composeTiles([{ template: layerUrl }], view, format))
  const composing = {
    '2,000² pixels as JPEG': await compose('jpeg'),
    '2,000² pixels as PNG': await compose('png'),
  }
  startOver()
  await showMap()
  const pan = await dragFrames(kavri.diagramManager.svgroot, 300, 300)
  return { ...composing, 'frame of a pan': pan.median }
}

export default { 'auto-draw': measureImport, map: measureMap } satisfies Scenes

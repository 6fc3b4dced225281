import { storedText } from '../../kavri/diagram/drawing.testing'
import { drawStreets, joinAll } from '../../kavri/diagram/streets/layouts.testing'
import { startEditor } from '../../kavri/editor/host.testing'
import { kavri } from '../../kavri/kavri'
import { agentOf } from '../../kavri/shape/agents'
import { createRectangle } from '../../kavri/shape/basic/closed/create'
import type { WithCore } from '../../kavri/shape/mixins/_MixinCore'
import { createCrosswalkShape } from '../../kavri/shape/road/crosswalk/create'
import type { ParkingStalls } from '../../kavri/shape/road/parkingStalls'
import { createParkingStallsShape } from '../../kavri/shape/road/parkingStalls/create'
import type { Street } from '../../kavri/shape/road/street'
import { createWrapper } from '../../kavri/shape/symbol/cluster/create'
import { layerName, type StripePattern } from '../../kavri/tenum'
import { GeomPoint } from '../../kavri/utility/GeomPoint'
import { builtInTemplates } from './builtIn'
import { addBuilding } from './drawBuilding'
import { addLines, addSymbols, readSymbols } from './drawSymbols'

const FOOT = 12

/** Draws each built-in template in an editor of its own; answers what their files are to hold. */
export async function drawTemplates() {
  const documents = await readSymbols(builtInTemplates)
  return builtInTemplates.map(({ groupName, name, description, keywords, ...content }) => {
    const { grounds = [], streets = [], centreLines = [], crosswalks = [], stalls = [] } = content
    startEditor({ userSettings: { uom: 'feetAndInches' } })
    kavri.diagramManager.setActiveLayer(layerName.base)
    for (const ground of grounds) addGround(ground)
    const drawn = drawStreets(...streets)
    for (const [index, pattern] of centreLines.entries()) setCentreLine(drawn[index], pattern)
    joinAll()
    for (const line of crosswalks) add(createCrosswalkShape, line)
    for (const line of stalls) addStalls(line)
    addLines(content.lines ?? {}, documents)
    addSymbols(content.markings ?? {}, documents)
    kavri.diagramManager.setActiveLayer(layerName.structures)
    addBuilding(content)
    kavri.diagramManager.setActiveLayer(layerName.symbols)
    addSymbols(content.symbols ?? {}, documents)
    const templateId = name.toLowerCase().replace(/\W+/g, '-')
    return { templateId, groupName, name, description, keywords, templateSvg: storedText() }
  })
}

function add(create: typeof createCrosswalkShape, feet: number[]): SVGElement {
  const [x1, y1, x2, y2] = feet.map((value) => FOOT * value)
  const shape = create(new GeomPoint(x1, y1), new GeomPoint(x2, y2))
  kavri.transactor.shapeAddOrdered(shape)
  agentOf<WithCore>(shape).refreshNonCoreElements()
  return shape
}

function addStalls(line: number[]): void {
  const row = agentOf<ParkingStalls>(add(createParkingStallsShape, line))
  if (line[4]) row.setStallWidth(FOOT * line[4])
}

/** Reads "0,0 30,4 #C79F6B". */
function addGround(text: string): void {
  const [[left, bottom], [right, top], [color]] = text.split(' ').map((part) => part.split(','))
  const corner = new GeomPoint(FOOT * Number(left), FOOT * Number(bottom))
  const size = [Number(right) - Number(left), Number(top) - Number(bottom)].map((feet) => FOOT * feet)
  const ground = createWrapper(createRectangle(corner, size[0], size[1]))
  ground.setAttribute('fill', color)
  kavri.transactor.shapeAddOrdered(ground)
}

function setCentreLine(street: Street, pattern: StripePattern): void {
  const stripes = street.getStripes()
  street.setStripePatternByKey(pattern, stripes[Math.floor((stripes.length - 1) / 2)].key)
}

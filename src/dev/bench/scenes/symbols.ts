/*
 * Measures an editor with 5000 shapes of which every tenth is replaced by a truck. `measureEditor`
 * gets `parkTrucks` passed in and answers the general figures; to these are added the drags of a
 * trailer and of a table, and the undo of an edit to 100 trucks at once.
 */
import { kavri } from '../../../kavri/kavri'
import { agentOf, shapesIn } from '../../../kavri/shape/agents'
import { Articulating } from '../../../kavri/shape/symbol/articulating'
import { TRUCK } from '../../../kavri/shape/symbol/samples.testing'
import { layerName } from '../../../kavri/tenum'
import { symbolTextToSvgShape } from '../../../kavri/utility/UtilitySvg'
import { type Figures, type Scenes, time } from '../stopwatch'
import { dragHandle, measureEditor } from './shapes'

const shapes = () => shapesIn(kavri.diagramManager.getLayer(layerName.base)!)

/** One of fifty kinds of trucks, each of twenty paths. */
function createTruck(kind: number): SVGElement {
  const curves = Array.from({ length: 9 }, (_, i) => {
    // The kind shifts the curves by less than one unit, 0.98 for kind 49, which is enough to make
    // the markup of each kind different.
    const x = 4 * i + kind / 50
    return `<path d="M${x},-12C${x + 2},-6 ${x + 2},6 ${x},12Q${x - 1},0 ${x},-12Z" fill="#CCDDEE"/>`
  })
  return symbolTextToSvgShape(TRUCK.replaceAll('Z"/>', `Z"/>${curves.join('')}`))!
}

/** Every tenth shape becomes a truck with a name; every fifth of those shows a table. */
function parkTrucks(): void {
  for (const [i, shape] of shapes().entries()) {
    if (i % 10 !== 9) continue
    // The center has to be read while the old shape still stands in the layer.
    const { x, y } = agentOf(shape).getCenter()
    // Shapes 9 and 509 both get kind 0; 500 trucks make ten of each kind.
    const element = createTruck(Math.floor(i / 10) % 50)
    element.id = shape.id
    shape.replaceWith(element)
    const truck = agentOf(element, Articulating)
    truck.offset(x, y)
    truck.setRotation(i % 360)
    truck.setTextContent(`${i}`)
    if (i % 50 === 9)
      truck.setData(['Year', 'Make', 'Model'].map((name) => ({ name, value: 'Value', show: true })))
  }
}

async function measure(): Promise<Figures> {
  const figures = await measureEditor(5000, parkTrucks)
  const { diagramManager, transactor } = kavri
  const trucks = () => diagramManager.findShapesByAgentName('articulating')
  // In the order of parking, truck 255 was shape 2559, and 2559 % 50 is 9, so it has the table
  // that is moved below.
  const truck = trucks()[255]
  // Makes the truck 40 pixels high on the screen, whatever the zoom is by now.
  agentOf(truck, Articulating).setHeight(40 * diagramManager.getUserUnitsPerPixel())
  figures['swing a trailer'] = await dragHandle(truck, '102')
  figures['move a table'] = await dragHandle(truck, '-grid-2')
  figures['undo of 100 trucks'] = await time(
    () => transactor.transactionUndo(true),
    () => {
      diagramManager.shapesSelect(
        trucks()
          .slice(0, 100)
          .map(({ id }) => id),
      )
      transactor.selectedShapesOffset(10, 10)
      diagramManager.shapesUnselectAll()
    },
  )
  return figures
}

export default { '500 vehicles among 5000 shapes': measure } satisfies Scenes

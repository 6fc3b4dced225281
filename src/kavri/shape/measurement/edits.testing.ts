/*
 * A table of named random edits, each of which draws its choices from the Chance it is given and
 * then acts through a property change, the transactor or a topic. Edits of shapes look for a
 * fitting one at the moment they run and do nothing if there is none, so they can run in any order
 * and on an empty drawing.
 */
import { kavri } from '../../kavri'
import { agentName, layerName, Topic } from '../../tenum'
import { publish } from '../../topic'
import { addReferencePoints, change } from './samples.testing'

interface Chance {
  around(center: number, reach: number): number
  of<Item>(items: readonly Item[]): Item
}

/** An edit of some shape of these kinds, if there is one. */
const onOneOf = (kinds: string[], edit: (node: SVGElement, chance: Chance) => void) => (chance: Chance) => {
  const node = chance.of(kavri.diagramManager.findShapesByAgentName(...kinds))
  if (node) edit(node, chance)
}

const WITH_AXES = [agentName.xyMeasurement, agentName.stationLine]

/**
 * The -1 keeps the list from being empty while no view is defined, and also tries the edits with a
 * key that is not taken from a view.
 */
const someView = (chance: Chance) =>
  chance.of([-1, ...kavri.diagramManager.getViewDefs().map(({ key }) => key)])

/** For tests: what users do to measurements and views besides moving, turning and deleting them. */
export const measurementEdits: Readonly<Record<string, (chance: Chance) => void>> = {
  'enter points': onOneOf(WITH_AXES, (node, chance) => {
    // One record serves both kinds of shape: station repeats y and offset repeats x, so each finds
    // the coordinates it reads.
    const marker = (markerId: string) => {
      const [x, y] = [chance.around(0, 900), chance.around(0, 900)]
      return { markerId, description: '', x, y, station: y, offset: x }
    }
    // The lists clear the markers, set a single one, or set three with an unnamed one in the
    // middle.
    change({ node }, 'Markers', { markers: chance.of([[], ['1'], ['1', '', 'C']]).map(marker) })
  }),
  'divide a line': onOneOf([agentName.stationLine], (node, chance) => {
    change({ node }, 'StationLength', chance.of([0, 600, 1181.1]))
  }),
  'align the grid': onOneOf(WITH_AXES, (node) => {
    // Read before the alignment, which may change the origin that is passed on as the previous
    // one.
    const previouslySelectedId = kavri.diagramManager.getMeasurementLayer().getGridOrigin()
    kavri.diagramManager.shapesSelect([node.id])
    kavri.transactor.alignGridToShape({ attributeName: 'AlignToGrid', value: true, previouslySelectedId })
  }),
  'name an angle': onOneOf([agentName.angleMeasurement], (node, chance) => {
    change({ node }, 'Name', chance.of(['', 'Skid']))
  }),
  'drop a reference point': (chance) => {
    const isReady = kavri.diagramManager.getActiveLayerName() === layerName.measurement
    if (isReady) addReferencePoints([chance.around(0, 200), chance.around(0, 200)])
  },
  'capture a view': () => publish(Topic.cmdAddView),
  'hide the map in a view': (chance) =>
    publish(Topic.cmdSetViewSuppressMap, someView(chance), chance.of([true, false])),
  'activate a view': (chance) => kavri.transactor.setActiveView(someView(chance)),
  'make a view primary': (chance) => kavri.transactor.setPrimaryView(someView(chance)),
  'delete a view': (chance) => publish(Topic.cmdDeleteView, someView(chance)),
}

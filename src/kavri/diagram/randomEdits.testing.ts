/*
 * Makes random but repeatable edits to the open drawing, each under a name that says what a user
 * would be doing. An edit gets a seeded Chance, draws its shapes, values and points from it, and
 * acts through the shared `kavri` transactor and diagram manager. Wrappers such as onShape,
 * onSelection, onPart and onBuilding choose or select the target before the action runs. The
 * drawing, its selection and its history carry over from one edit to the next, so repeating a run
 * needs the same start and the same names and seeds in the same order.
 */
import { ShapeChangeAttribute } from '../command/ShapeChangeAttribute'
import type { AttributeName } from '../shape/attributes'
import '../shape/allShapes'
import { kavri } from '../kavri'
import { agentOf, shapesIn } from '../shape/agents'
import { createPolyLine } from '../shape/basic/polyArc/create'
import { measurementEdits } from '../shape/measurement/edits.testing'
import { asStreet } from '../shape/road/roles'
import { createStreetShapeWithAxis } from '../shape/road/street/create'
import { asStructure } from '../shape/roles'
import { samples } from '../shape/samples.testing'
import { STRUCTURE_ATTRIBUTES, STRUCTURE_ITEMS, samplePart } from '../shape/structure/samples.testing'
import { CAR_ASPECTS } from '../shape/symbol/samples.testing'
import type { ShapeAgent } from '../shape/types'
import {
  Color,
  DividerType,
  directionOfTravel,
  flipType,
  id,
  layerName,
  shapeDimensionName,
  stripePattern,
  strokePattern,
  surfaceType,
  Topic,
} from '../tenum'
import { publish } from '../topic'
import { GeomPoint } from '../utility/GeomPoint'
import { GeomSize } from '../utility/GeomSize'
import { serializeShapes } from '../utility/UtilitySvg'
import { aerialEdits } from './aerialEdits.testing'
import { storedText } from './drawing.testing'
import { dropFromLibrary, libraryAtHand } from './libraryDrops.testing'
import { useSomeField } from './pageEdits.testing'
import { record } from './record.testing'
import { layAcross, pullStopLine } from './streets/stopLines.testing'

/** A repeatable source of chance. */
export class Chance {
  /**
   * The state is all the memory there is: two instances started with the same number answer the
   * same calls alike. Every draw moves it on, so a draw added or left out changes the ones after
   * it.
   */
  constructor(private state: number) {}

  /**
   * Answers a number from 0 up to, but not including, a positive limit. The mixed bits become an
   * unsigned number below 2 ** 32 and are scaled: 2 ** 31 with a limit of 4 gives 2. A limit of 0
   * gives 0 and still uses up a draw.
   */
  upTo(limit: number): number {
    // `| 0` wraps the sum to 32 bits, so the state stays a whole number within range however many
    // draws are made.
    this.state = (this.state + 0x6d2b79f5) | 0
    let mixed = Math.imul(this.state ^ (this.state >>> 15), 1 | this.state)
    mixed = (mixed + Math.imul(mixed ^ (mixed >>> 7), 61 | mixed)) ^ mixed
    return (((mixed ^ (mixed >>> 14)) >>> 0) / 2 ** 32) * limit
  }

  /**
   * around(0, 500) reaches from -500 to just under 500: a draw of 730 out of 1000 becomes 230.
   */
  around(center: number, reach: number): number {
    return center - reach + this.upTo(2 * reach)
  }

  /**
   * With five items a draw of 3.7 picks index 3. An empty list gives undefined although the type
   * says Item, so where a list may be empty the list or the answer has to be tested.
   */
  of<Item>(items: readonly Item[]): Item {
    return items[Math.floor(this.upTo(items.length))]
  }
}

const LAYERS = [layerName.base, layerName.structures, layerName.symbols, layerName.measurement]

/**
 * Object.entries types the keys as plain strings, and the cast brings the attribute names back.
 * Drawing a pair first and a value from its list second gives an attribute with two values the
 * same odds as one with many.
 */
const attributesIn = <Values>(table: Readonly<Record<string, Values>>) =>
  Object.entries(table) as [AttributeName, Values][]

const ALIGN_KINDS = ['top', 'bottom', 'left', 'right', 'middle', 'center'] as const
const PROFILES = ['line', 'arc', 'doublearc', 'triplearc', 'offsetarc', 'closedpathcircle']
const COLORS = Object.values(Color)
const ATTRIBUTES: Readonly<Record<string, readonly unknown[]>> = {
  PrimaryColor: COLORS,
  LineWidth: [1, 3, 12],
  StrokePattern: Object.values(strokePattern),
  TextSize: [6, 12.5],
  TextPosition: [0, 1, 2, 3, 4],
  TextBold: [true, false],
}

/** Of a street, and of the part of it that is picked. */
const STREET_ATTRIBUTES: Readonly<Record<string, readonly unknown[]>> = {
  LaneCount: [1, 2, 3, 6],
  DividerType: Object.values(DividerType),
  LaneWidthDefault: [100, 144],
  SelectedRegionWidth: [36, 200],
  DirectionOfTravel: Object.values(directionOfTravel),
  StripePattern: Object.values(stripePattern),
  StripeDashLength: [24, 120],
  StripeWidth: [4, 8],
  FillColor: Object.values(Color),
  Transparency: [0, 50],
}

/**
 * Each list holds alternatives. Those for `Data` are lists themselves: an empty one and one with a
 * single entry.
 */
const VEHICLE_ATTRIBUTES: Readonly<Record<string, readonly unknown[]>> = {
  Data: [[], [{ name: 'Color', value: 'blue', show: true }]],
  VIN: ['', '1FTFW1ET5DFC10312'],
  ShowVIN: [true, false],
  ShowVehicleData: [true, false],
  ShowVehicleDataText: [true, false],
  VehicleDataTextSize: [8, 20],
}

/**
 * Command and argument, in the order in which isDropTarget and onDropCommand take them.
 */
const STREET_TOOLS = [
  ['laneadd', 'travel'],
  ['laneadd', 'bike'],
  ['laneadd', 'shoulders'],
  ['divideradd', 'grass'],
  ['regiondelete', ''],
]

/**
 * Whatever varies in an edit has to come from the chance it is given. Math.random or the clock
 * would keep a run from being repeated by its seeds.
 */
type Edit = (chance: Chance) => void

/** Those of the active layer that a user can take hold of. */
const shapesAtHand = () =>
  shapesIn(kavri.diagramManager.getActiveLayer()!).filter((shape) => agentOf(shape).isSelectable())

/** An edit of some shape of the active layer. */
function onShape(edit: (shape: SVGElement, chance: Chance) => void): Edit {
  // The shapes are looked up when the edit runs, not when the table is built, because earlier
  // edits add and delete shapes and change the active layer.
  return (chance) => {
    const shapes = shapesAtHand()
    if (shapes.length) edit(chance.of(shapes), chance)
  }
}

/** An edit of some of the active layer's shapes. */
function onSelection(edit: (transactor: typeof kavri.transactor, chance: Chance) => void): Edit {
  return (chance) => {
    const shapes = shapesAtHand()
    // Each shape is kept with odds of 2 in the number of shapes, so about two are chosen on
    // average. One or two shapes are always all chosen; of eight, each has one chance in four, and
    // none at all may be left.
    const chosen = shapes.filter(() => chance.upTo(shapes.length) < 2)
    kavri.diagramManager.shapesSelect(chosen.map((shape) => shape.id))
    // Runs even when nothing was chosen, so the transactor also meets an empty selection.
    edit(kavri.transactor, chance)
  }
}

/** Of one kind they have all their pages in common. */
function selectSeveral(chance: Chance): void {
  const shapes = shapesAtHand()
  // Three times out of four the property UI of one random shape sets the kind. Otherwise, or with
  // no shapes, kind stays undefined and the filter below lets everything pass.
  const kind = chance.upTo(4) < 3 && shapes.length ? agentOf(chance.of(shapes)).getPropertyUI() : undefined
  const chosen = shapes.filter((shape) => !kind || agentOf(shape).getPropertyUI() === kind)
  // At most five, the first ones in the order of the layer.
  kavri.diagramManager.shapesSelect(chosen.slice(0, 5).map(({ id }) => id))
}

/** What was set last is set with one shape more selected, or one less: that is a step of its own. */
function setAgain(chance: Chance): void {
  const shapes = shapesAtHand()
  if (!shapes.length) return
  const commands = kavri.transactor.transactionHistory.getNewestApplied()?.commands ?? []
  // Only attribute changes count, and only for shapes still at hand on the active layer. If the
  // newest transaction was of another sort, the list is empty.
  const last = commands
    .filter((command) => command instanceof ShapeChangeAttribute)
    .filter(({ idShape }) => shapes.some(({ id }) => id === idShape))
  const ids = new Set(last.map(({ idShape }) => idShape))
  const { id } = chance.of(shapes)
  // Toggles the drawn shape. After a change to A and B, drawing B leaves A, while drawing C gives
  // A, B and C. If A alone was changed and is drawn, nothing stays selected.
  if (!ids.delete(id)) ids.add(id)
  kavri.diagramManager.shapesUnselectAll()
  kavri.diagramManager.shapesSelect([...ids])
  // Repeats the first matching change exactly, name and value. With none to repeat, a random
  // primary color is set; that color is drawn only in this case.
  const { attributeName, value } = last[0] ?? { attributeName: 'PrimaryColor', value: chance.of(COLORS) }
  kavri.transactor.changeAttributeSelectedShapes({ attributeName, value: value as never })
}

/** An edit of what a click on the selected shape picks. */
function onPart(edit: (transactor: typeof kavri.transactor, chance: Chance) => void): Edit {
  // The shape is selected before the mouse-up is reported, since the click is meant for a shape
  // that is already selected. The point is random within its box, so different parts can be hit
  // from one run to the next.
  return onShape((shape, chance) => {
    kavri.diagramManager.shapesSelect([shape.id])
    kavri.diagramManager.shapeNotifyMouseUp({ kavriUserPt: pointNear(shape, chance) }, shape.id)
    edit(kavri.transactor, chance)
  })
}

function pointNear(shape: SVGElement, chance: Chance): GeomPoint {
  const box = kavri.diagramManager.getShapesBBox([shape])
  // Adding the height to `bottom` takes it as the smaller y, with y growing upwards. The point
  // lies in the bounding box but not necessarily on the shape: a slanted line leaves most of its
  // box empty.
  return new GeomPoint(box.left + chance.upTo(box.Width()), box.bottom + chance.upTo(box.Height()))
}

/**
 * Reads the transactor at the time of the edit and leaves the selection as earlier edits made it.
 */
const onDocument =
  (edit: (transactor: typeof kavri.transactor, chance: Chance) => void): Edit =>
  (chance) =>
    edit(kavri.transactor, chance)

function transform(change: (agent: ShapeAgent, chance: Chance) => void): Edit {
  // The change goes in as a callback because `record` has to copy the shape and its state before
  // anything moves.
  return onShape((shape, chance) => record(shape, () => change(agentOf(shape), chance)))
}

/** An edit of what a click on a wall picks. */
function onBuilding(
  edit: (transactor: typeof kavri.transactor, chance: Chance, shape: SVGElement) => void,
): Edit {
  return (chance) => {
    // An empty list gives undefined here, which the next line turns into an edit that does
    // nothing.
    const shape = chance.of(shapesAtHand().filter(asStructure))
    if (!shape) return
    kavri.diagramManager.shapesSelect([shape.id])
    // Two fractions from 0 to just under 1 tell samplePart where to go; the mouse-up then happens
    // at the point it answers.
    const kavriUserPt = samplePart(shape, chance.upTo(1), chance.upTo(1))
    kavri.diagramManager.shapeNotifyMouseUp({ kavriUserPt }, shape.id)
    edit(kavri.transactor, chance, shape)
  }
}

/** Corners come with the streets that cross. */
const drawn = Object.entries(samples).flatMap(([name, draw]) => (name === 'corner' ? [] : [draw]))

/** Long enough to cross the others. */
function layStreet(chance: Chance): void {
  // Two points come up twice as often as three. Each coordinate lies between -1500 and 1500.
  const points = Array.from(
    { length: chance.of([2, 2, 3]) },
    () => new GeomPoint(chance.around(0, 1500), chance.around(0, 1500)),
  )
  // `paved` is in the list twice, once by itself and once among all the values, which doubles its
  // odds.
  const surface = chance.of([surfaceType.paved, ...Object.values(surfaceType)])
  kavri.transactor.shapeAddOrdered(createStreetShapeWithAxis(createPolyLine(points)!, surface))
}

/** On a shape, if there is one: commands and labels need it, and symbols turn to it. */
function dropItem(chance: Chance): void {
  // Both are drawn before either is tested, so the number of draws is the same whether or not
  // there is a target.
  const [thumbnail, target] = [chance.of(libraryAtHand()), chance.of(shapesAtHand())]
  const point = target ? pointNear(target, chance) : new GeomPoint(0, 0)
  if (thumbnail) dropFromLibrary(thumbnail, point, target)
}

/** No edit, but a redo must not depend on what is in view. */
function zoomAndPan(chance: Chance): void {
  const scale = chance.of([0.1, 0.4, 1, 3])
  // The negative fourth number turns y over, as the drawing counts it upwards and the screen
  // downwards. In the template the array is joined by commas, for example
  // `matrix(0.4,0,0,-0.4,500,20)`.
  const matrix = [scale, 0, 0, -scale, chance.upTo(800), chance.upTo(600)]
  kavri.diagramManager.findById(id.host)!.setAttribute('transform', `matrix(${matrix})`)
  // The topics are published after the attribute is set, so listeners that read the transform find
  // the new one.
  publish(Topic.viewportChange)
  publish(Topic.zoomPan, true, true, true)
}

/** For tests: the name of some edit. Often a user goes on with the last one. */
export const someEdit = (chance: Chance): string =>
  chance.upTo(4) < 1 ? 'set it again' : chance.of(Object.keys(randomEdits))

/** For tests: edits as users make them, by what they do. */
export const randomEdits: Readonly<Record<string, Edit>> = {
  // Names are drawn with equal odds, so listing an edit again under another name is what makes it
  // more frequent.
  add: (chance) => void chance.of(drawn)(),
  'add again': (chance) => void chance.of(drawn)(),
  'lay a street': layStreet,
  'lay another street': layStreet,
  'drop from the library': dropItem,
  'drop another item': dropItem,
  'drop a third item': dropItem,
  move: transform((agent, chance) => agent.offset(chance.around(0, 500), chance.around(0, 500))),
  turn: transform((agent, chance) => agent.rotate(chance.of([90, 45, chance.upTo(360)]))),
  'turn about a point': transform((agent, chance) =>
    agent.rotate(chance.upTo(360), new GeomPoint(chance.upTo(500), chance.upTo(500))),
  ),
  'drag a handle': transform((agent, chance) => {
    // An agent without handles gives undefined, and nothing is dragged; touchEnd is called all the
    // same, before the change is recorded.
    const handle = chance.of(agent.getDragHandleDefs())
    const [dx, dy] = [chance.around(0, 50), chance.around(0, 50)]
    if (handle) agent.dragHandle(agent.getPosition(), handle, dx, dy, { bFinal: true })
    kavri.diagramManager.touchEnd()
  }),
  'lay a street across': layAcross,
  'pull a stop line': (chance) => {
    // Keeps streets that have at least one intersection area: a shape that is no street gives
    // undefined, and a length of 0 is dropped as well.
    const street = chance.of(shapesAtHand().filter((shape) => asStreet(shape)?.getIntersectionAreas().length))
    if (street) pullStopLine(asStreet(street)!, chance)
  },
  select: onShape((shape) => kavri.diagramManager.shapeSelectById(shape.id)),
  'zoom and pan': zoomAndPan,
  'select all': () => kavri.diagramManager.shapesSelectAll(),

  align: onSelection((t, chance) => t.selectedShapesAlign(chance.of(ALIGN_KINDS))),
  nudge: onSelection((t, chance) => t.selectedShapesOffset(chance.around(0, 9), chance.around(0, 9))),
  'go far': onSelection((t, chance) => t.selectedShapesOffset(chance.around(0, 200000), 0)),
  flip: onSelection((t, chance) => t.selectedShapesFlip(chance.of(Object.values(flipType)))),
  'turn together': onSelection((t, chance) => t.selectedShapesRotate(chance.of([15, 90, 180]))),
  'turn to': onSelection((t, chance) => t.selectedShapesRotateAbsolute(chance.of([0, 30, 270]))),

  style: onSelection((t, chance) => {
    const [attributeName, value] = chance.of(attributesIn(ATTRIBUTES))
    t.changeAttributeSelectedShapes({ attributeName, value: chance.of(value) as never })
  }),
  'change a part': onPart((t, chance) => {
    // The part was picked by the click in onPart, on whatever shape was drawn, so these attributes
    // are also set on shapes that are not streets.
    const [attributeName, values] = chance.of(attributesIn(STREET_ATTRIBUTES))
    t.changeAttributeSelectedShapes({ attributeName, value: chance.of(values) as never })
  }),
  'delete a part': onPart((t) => t.selectedShapesDelete()),
  'delete a lane': onPart((t) => t.selectedShapeSelectedComponentDelete()),
  'drop a street tool': onShape((shape, chance) => {
    const [[command, argument], point] = [chance.of(STREET_TOOLS), pointNear(shape, chance)]
    // The shape is asked first, and a tool it does not accept at this point is not dropped.
    if (agentOf(shape).isDropTarget(command, argument, point))
      kavri.transactor.onDropCommand(shape, command, argument, point)
  }),
  'drop into a building': onBuilding((t, chance, shape) => {
    const [command, argument] = chance.of(STRUCTURE_ITEMS)
    // A wall may go anywhere in the building's box; the other items go to a point that samplePart
    // answers.
    const point =
      command === 'addWall' ? pointNear(shape, chance) : samplePart(shape, chance.upTo(1), chance.upTo(1))
    t.onDropCommand(shape, command, argument, point)
  }),
  'change a wall or a door': onBuilding((t, chance) => {
    const [attributeName, values] = chance.of(attributesIn(STRUCTURE_ATTRIBUTES))
    t.changeAttributeSelectedComponents({ attributeName, value: chance.of(values) as never })
  }),
  'drag a wall or a door': onBuilding((_t, chance, shape) => {
    const agent = agentOf(shape)
    const move = new GeomSize(chance.around(0, 100), chance.around(0, 100))
    // The added undefined stands for dragging without a handle. With three handles that happens
    // one time in four, and with none it happens every time.
    const handle = chance.of([undefined, ...agent.getDragHandleDefs()])
    record(shape, () => {
      if (handle) agent.dragHandle(agent.getPosition(), handle, move.cx, move.cy, { bFinal: true })
      else agent.dragShape(move, move, agent.getPosition(), true, { isAlone: true })
    })
  }),
  'delete a wall or a door': onBuilding((t) => t.selectedShapesDelete()),
  overpass: onSelection((t) => t.selectedStreetOverpassToggle()),
  'inner stripes': onPart((t) => t.selectedStreetInnerStripeVisibilityToggle()),
  inflate: onSelection((t, chance) => t.selectedStreetsInflate(chance.of([10, -10]))),
  'make a street': onSelection((t, chance) => {
    // Only the first selected agent is asked; with nothing selected it is undefined and the edit
    // ends here.
    const [shape] = kavri.diagramManager.getSelectedAgents()
    if (shape?.canConvertToStreet()) t.replaceSelectedShapeWithStreet(chance.of(Object.values(surfaceType)))
  }),
  'give a street another surface': (chance) => {
    const street = chance.of(shapesAtHand().filter(asStreet))
    if (!street) return
    kavri.diagramManager.shapesSelect([street.id])
    kavri.transactor.replaceSelectedShapeWithStreet(chance.of(Object.values(surfaceType)))
  },
  'split a street': onSelection((t, chance) =>
    t.selectedStreetSplit(new GeomPoint(chance.upTo(400), chance.upTo(300))),
  ),
  'join two streets': (chance) => {
    const streets = shapesAtHand().filter((shape) => agentOf(shape).canConnectWithStreets())
    // The same street may be drawn twice, and the set then holds one entry, so no join is tried.
    // An empty list gives undefined twice and stops at the same check.
    const chosen = new Set([chance.of(streets), chance.of(streets)])
    if (!streets.length || chosen.size < 2) return
    kavri.diagramManager.shapesSelect([...chosen].map((street) => street.id))
    kavri.transactor.selectedStreetsConnect()
  },
  size: onSelection((t, chance) => {
    const dimensionName = chance.of(Object.values(shapeDimensionName))
    // Values run from 10 to just under 210, so a dimension is never set to zero or below.
    t.changeDimensionSelectedShapes({ dimensionName, value: 10 + chance.upTo(200) })
  }),
  write: onSelection((t, chance) =>
    t.selectedShapesUpdateText(chance.of(['', 'Unit 1', 'Point of\nimpact'])),
  ),
  type: onSelection((t, chance) => {
    const key = chance.of(['a', ' ', 'Enter', 'Backspace'])
    t.selectedShapeKeyPress(new KeyboardEvent('keypress', { key }))
  }),
  'use a property page': (chance) => {
    selectSeveral(chance)
    // Comes after selectSeveral, so the field is used with the new selection in place.
    useSomeField(chance)
  },
  'use another page': (chance) => {
    selectSeveral(chance)
    useSomeField(chance)
  },
  'set it again': setAgain,
  'show handles': onSelection((t) => t.selectedShapeToggleResizeHandles()),
  outline: onSelection((t) => t.selectedShapeShowOutlineOnly()),
  'size all text': onDocument((t, chance) => (chance.upTo(2) < 1 ? t.textMakeLarger() : t.textMakeSmaller())),

  'bring to front': onSelection((t) => t.selectedShapesBringToFront()),
  'send to back': onSelection((t) => t.selectedShapesSendToBack()),
  delete: onSelection((t) => t.selectedShapesDelete()),
  copy: onSelection((t, chance) => {
    // Shapes that refuse to be cut or copied are left out; if none remain, nothing is pasted.
    const shapes = kavri.diagramManager.getSelectedShapes().filter((shape) => agentOf(shape).canCutCopy())
    if (shapes.length === 0) return
    // The text is made from duplicates, not from the selected shapes themselves.
    const value = serializeShapes(shapes.map((shape) => agentOf(shape).duplicate()))
    t.pasteClipboardContent({ type: 'shapes', value }, chance.of([1, { x: 300, y: 200 }]))
  }),
  'paste text': onDocument((t) => t.pasteClipboardContent({ type: 'text', value: 'Witness 1' }, 1)),
  group: onSelection((t) => t.selectedShapesGroup()),
  'describe a vehicle': onSelection((t, chance) => {
    const [attributeName, values] = chance.of(attributesIn(VEHICLE_ATTRIBUTES))
    t.changeAttributeSelectedShapes({ attributeName, value: chance.of(values) as never })
  }),
  'change the aspect': onShape((shape, chance) => {
    const drawing = chance.of(Object.values(CAR_ASPECTS))
    // Only a shape whose `source` is a key of CAR_ASPECTS gets a new drawing. That drawing is
    // drawn before the test, so skipped shapes use up chance too.
    if (Object.hasOwn(CAR_ASPECTS, agentOf(shape).getMetadata<string>('source') ?? ''))
      kavri.transactor.ringNextAllReady(new Map([[shape.id, drawing]]))
  }),
  ungroup: onSelection((t) => t.selectedShapeUngroup()),
  profile: onSelection((t, chance) => t.selectedShapeSetProfile(chance.of(PROFILES))),
  'delete a segment': onSelection((t, chance) => t.selectedShapeSegmentDelete(Math.floor(chance.upTo(3)))),
  'merge segments': onSelection((t, chance) => t.selectedShapeSegmentMerge(Math.floor(chance.upTo(3)))),
  'split a segment': onSelection((t, chance) => t.selectedShapeSegmentSplit(Math.floor(chance.upTo(2)))),
  smooth: onSelection((t) => t.selectedShapeSmoothPath()),
  close: onSelection((t) => t.selectedShapeClosePath()),

  ...measurementEdits,
  ...aerialEdits,
  'change the layer': onDocument((t, chance) => t.changeLayer(chance.of(LAYERS))),
  locate: onDocument((t, chance) => t.setLocation({ latitude: chance.upTo(90), longitude: chance.upTo(90) })),
  'use a template': onDocument((t, chance) => {
    // Goes ahead about one time in five.
    if (chance.upTo(5) < 1) t.templateSelect(storedText(), chance.of([0, 90, 30]))
  }),
  'start over': onDocument((t, chance) => {
    // Goes ahead about one time in ten, so that drawings have time to grow between erasures.
    if (chance.upTo(10) < 1) t.eraseAndStartOver()
  }),
}

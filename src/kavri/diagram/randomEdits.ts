/*
 * Makes repeatable random edits to the active layer, mostly by building command objects and
 * running them inside a transaction. A seeded Chance supplies each choice; onShape picks the
 * target, and `record` hands the transactor a callback that carries out the change and returns its
 * commands. Drags go another way: the shape is changed first and then recorded from copies taken
 * before. All edits share the drawing held by `kavri`, so the same seeds repeat a run only from
 * the same start and in the same order.
 */
import type { _CommandBase } from '../command/_CommandBase'
import { EraseAndStartOver } from '../command/EraseAndStartOver'
import { LayerChange } from '../command/LayerChange'
import { ShapeArrange } from '../command/ShapeArrange'
import { ShapeChange, type ShapeChangeOptions } from '../command/ShapeChange'
import { ShapeChangeAttribute } from '../command/ShapeChangeAttribute'
import { TextGlobalResize } from '../command/TextGlobalResize'
import { kavri } from '../kavri'
import '../shape/allShapes'
import { registeredShapes } from '../shape/agents'
import { samples } from '../shape/samples'
import { Color, layerName, TransactionType } from '../tenum'
import { GeomPoint } from '../utility/GeomPoint'
import { agentOf, type ShapeAgent, shapesIn } from './agents'

/** A repeatable source of chance. */
export class Chance {
  /**
   * Advanced by every draw, so the order and number of calls decide what each one answers.
   */
  constructor(private state: number) {}

  /**
   * The limit itself is not reached: upTo(3) under Math.floor gives 0, 1 or 2.
   */
  upTo(limit: number): number {
    this.state = (this.state + 0x6d2b79f5) | 0
    let mixed = Math.imul(this.state ^ (this.state >>> 15), 1 | this.state)
    mixed = (mixed + Math.imul(mixed ^ (mixed >>> 7), 61 | mixed)) ^ mixed
    return (((mixed ^ (mixed >>> 14)) >>> 0) / 2 ** 32) * limit
  }

  /**
   * Takes one draw over twice the reach and shifts it: around(0, 50) with a draw of 80 gives 30.
   */
  around(center: number, reach: number): number {
    return center - reach + this.upTo(2 * reach)
  }

  /**
   * Gives undefined for an empty list, since index 0 is then missing.
   */
  of<Item>(items: readonly Item[]): Item {
    return items[Math.floor(this.upTo(items.length))]
  }
}

const LAYERS = [layerName.base, layerName.structures, layerName.symbols]

type Edit = (chance: Chance) => void

/** An edit of some shape of the active layer. */
function onShape(edit: (shape: SVGElement, chance: Chance) => void): Edit {
  return (chance) => {
    const shapes = shapesIn(kavri.diagramManager.getActiveLayer()!)
    // On an empty layer the edit does nothing and draws nothing.
    if (shapes.length) edit(chance.of(shapes), chance)
  }
}

/**
 * The callback does the work while the transaction runs and answers the commands that belong to
 * it, or false when a command was not carried out.
 */
function record(type: keyof typeof TransactionType, edit: () => _CommandBase[] | false): void {
  kavri.transactor.run(TransactionType[type], edit)
}

/** As a drag does: the change comes first, its record at the end. */
function transform(change: (agent: ShapeAgent, chance: Chance) => void): Edit {
  return onShape((shape, chance) => {
    const agent = agentOf(shape)
    // Copy and state are taken before the change; taken later, they would already show the new
    // place and the record would hold no difference.
    const copies = new Map([[shape.id, agent.cloneShape()]])
    const states = new Map([[shape.id, agent.getState()]])
    change(agent, chance)
    kavri.transactor.shapesTransform(copies, states, TransactionType.shapeDrag)
  })
}

function change(options: (shape: SVGElement, chance: Chance) => Omit<ShapeChangeOptions, 'idShape'>): Edit {
  return onShape((shape, chance) => {
    // The options are drawn outside the transaction, before it begins.
    const command = new ShapeChange({ idShape: shape.id, ...options(shape, chance) })
    record('shapeChange', () => command.execute() && [command])
  })
}

function arrange(move: 'shapeBringToFront' | 'shapeSendToBack'): Edit {
  return onShape((shape) =>
    record('shapeArrange', () => {
      // The command is made while the shape is still in its old place. The manager then does the
      // move, and the command is returned without being executed here.
      const command = new ShapeArrange({ idShape: shape.id })
      kavri.diagramManager[move](shape)
      return [command]
    }),
  )
}

/** For tests: edits as users make them, by what they do. */
export const randomEdits: Readonly<Record<string, Edit>> = {
  add: (chance) => void chance.of(Object.values(samples))(),
  'add again': (chance) => void chance.of(Object.values(samples))(),
  move: transform((agent, chance) => agent.offset(chance.around(0, 500), chance.around(0, 500))),
  turn: transform((agent, chance) => agent.rotate(chance.of([90, 45, chance.upTo(360)]))),
  'turn about a point': transform((agent, chance) =>
    agent.rotate(chance.upTo(360), new GeomPoint(chance.upTo(500), chance.upTo(500))),
  ),
  'drag a handle': transform((agent, chance) => {
    // Undefined when the agent has no handles; the transform is then recorded without a change.
    const handle = chance.of(agent.getDragHandleDefs())
    const [dx, dy] = [chance.around(0, 50), chance.around(0, 50)]
    if (handle) agent.dragHandle(agent.getPosition(), handle, dx, dy, { bFinal: true })
  }),
  color: onShape((shape, chance) => {
    const value = chance.of(Object.values(Color))
    const command = new ShapeChangeAttribute({ idShape: shape.id, attributeName: 'PrimaryColor', value })
    record('shapeChange', () => command.execute() && [command])
  }),
  write: change((_, chance) => ({
    action: registeredShapes().includes('text') ? 'setTextContent' : 'getTextContent',
    args: [`Unit ${Math.floor(chance.upTo(100))}`],
  })),
  flip: change((_, chance) => ({ action: 'flip', args: [chance.of(['vertical', 'horizontal'])] })),
  'bring to front': arrange('shapeBringToFront'),
  'send to back': arrange('shapeSendToBack'),
  select: onShape((shape) => kavri.diagramManager.shapeSelectById(shape.id)),
  'select all': () => kavri.diagramManager.shapesSelectAll(),
  delete: onShape((shape) => {
    const manager = kavri.diagramManager
    // Deleting a selected shape takes the whole selection with it; an unselected one goes alone.
    const shapes = manager.isShapeSelected(shape.id) ? manager.getSelectedShapes() : [shape]
    record('shapeDelete', () => {
      const commands: _CommandBase[] = []
      // All agents add to one list before anything runs, so each prepares its commands with the
      // shapes still in place.
      for (const each of shapes) agentOf(each).deletionCommandsPrepare(commands as never)
      for (const command of commands) if ('execute' in command) (command as ShapeChange).execute()
      return commands
    })
  }),
  'change the layer': (chance) => {
    const selectedLayerName = chance.of(LAYERS)
    // Read before the switch, because afterwards the old name could no longer be asked for.
    const previousLayerName = kavri.diagramManager.getActiveLayerName()
    kavri.diagramManager.setActiveLayer(selectedLayerName)
    record('layerChange', () => [new LayerChange({ previousLayerName, selectedLayerName })])
  },
  'size all text': (chance) => {
    const command = new TextGlobalResize({ bSizeIncrease: chance.upTo(2) < 1 })
    record('textSize', () => {
      command.execute()
      return [command]
    })
  },
  'start over': (chance) => {
    // Carries on only for draws up to 1, about one time in ten.
    if (chance.upTo(10) > 1) return
    record('eraseAndStartOver', () => {
      const command = new EraseAndStartOver()
      command.execute()
      return [command]
    })
  },
}

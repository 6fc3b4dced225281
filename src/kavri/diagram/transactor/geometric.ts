import { Journal } from '../../command/Journal'
import { ShapeTransform } from '../../command/ShapeTransform'
import type { Transaction } from '../../command/Transaction'
import { kavri } from '../../kavri'
import { agentOf } from '../../shape/agents'
import { Axial } from '../../shape/basic/axial'
import { changePicture, pictureIn } from '../../shape/basic/image/role'
import { asStreet } from '../../shape/road/roles'
import { asAlignedToMap, asView, finder, playing } from '../../shape/roles'
import type { WithEvidence } from '../../shape/symbol/mixins/_MixinEvidence'
import type { ShapeAgent } from '../../shape/types'
import {
  type FlipType,
  flipType,
  type TransactionKind,
  TransactionType,
  type TransformType,
  transformType,
} from '../../tenum'
import type { GeomPoint } from '../../utility/GeomPoint'
import { GeomRect } from '../../utility/GeomRect'
import type { Transactor } from '.'
import { type AlignKind, alignmentMove } from './alignment'

const asSymbol = finder<WithEvidence>('getBodyCorners')

/** Around a symbol itself: its name and its table may stand anywhere. Of a picture that is being cropped, its frame. */
function bodyBox(agent: ShapeAgent): GeomRect | undefined {
  const picture = pictureIn(agent)
  const corners = picture?.isCropInProgress
    ? picture.getControllingRect().getTransformedVertices(picture.getTransformMatrix())
    : asSymbol(agent.node)?.getBodyCorners()
  if (!corners?.length) return agent.getBoundingBox()
  const box = new GeomRect({ x: corners[0].x, y: corners[0].y })
  for (const corner of corners) box.IncludePoint(corner)
  return box
}

/** What happens to each shape of an edit, in this order. */
type Changes = Map<ShapeAgent, () => void>

/** The selected shapes, each with those that move along with it, as crosswalks do with their street. */
type Participants = ReadonlyMap<ShapeAgent, readonly ShapeAgent[]>

/** Moves, aligns, flips, rotates and rescales the selected shapes. */
export const geometric = {
  /** Lines the selected shapes up inside the box around all of them. */
  selectedShapesAlign(kind: AlignKind): void {
    const around = new GeomRect()
    for (const agent of kavri.diagramManager.getSelectedAgents()) {
      const box = bodyBox(agent)
      if (box) around.AccumRect(box)
    }
    transformSelected(this, transformType.align, TransactionType.shapeOffset, (participants) =>
      changeEach(participants, (agent) => {
        const box = agent.isInsideCanvasLimits() && bodyBox(agent)
        const move = box && alignmentMove(kind, box, around)
        return move && ((each) => shift(each, ...move))
      }),
    )
  },

  /** Inches. */
  selectedShapesOffset(dx: number, dy: number): void {
    if (!dx && !dy) return
    transformSelected(this, transformType.offset, TransactionType.shapeOffset, (participants) => {
      const scope = { isAlone: participants.size === 1 }
      return changeEach(participants, () => (each) => {
        each.nudge(dx, dy, scope)
        each.onShapeMove?.()
      })
    })
  },

  /** Each shape is mirrored in its place. */
  selectedShapesFlip(kind: FlipType): void {
    const agents = kavri.diagramManager.getSelectedAgents().filter((agent) => agent.canFlip())
    transform(
      this,
      TransactionType.shapeFlip,
      new Map(agents.map((agent) => [agent, () => agent.flip(kind)])),
    )
  },
  selectedShapesFlipVertical(): void {
    this.selectedShapesFlip(flipType.vertical)
  },
  selectedShapesFlipHorizontal(): void {
    this.selectedShapesFlip(flipType.horizontal)
  },

  /** Degrees, counter-clockwise. Several shapes turn as one. */
  selectedShapesRotate(angle: number): void {
    if (!angle) return
    const shapes = String(kavri.diagramManager.idsSelectedShapes)
    const last = this.transactionHistory.getNewestChange()
    const turned = last && turns.get(last)
    let pivot: GeomPoint | undefined
    const isRecorded = transformSelected(this, transformType.rotate, TransactionType.shapeRotate, (all) => {
      pivot = turned?.shapes === shapes ? turned.pivot : findPivot(all)
      return changeEach(all, () => (each) => each.rotate(angle, pivot))
    })
    if (isRecorded) turns.set(this.transactionHistory.getNewestChange()!, { shapes, pivot })
  },

  /** Gives each selected shape that rotation; its companions turn with it. */
  selectedShapesRotateAbsolute(target: number): void {
    transformSelected(this, transformType.rotateAbsolute, TransactionType.shapeRotate, (participants) =>
      changeEach(participants, (agent) => {
        const turn = target - agent.getRotation()
        return (each) => each.rotate(turn, each === agent ? undefined : agent.getCenter())
      }),
    )
  },

  /**
   * Turns the whole drawing, unless a shape would leave the canvas. Records nothing: answers the copies
   * from before, by shape id.
   */
  prepareAllShapesRotate(angle: number): ReadonlyMap<string, SVGElement> | undefined {
    const agents: ShapeAgent[] = []
    kavri.diagramManager.forEachShape((shape) => agents.push(agentOf(shape)))
    const turning = agents.filter((agent) => agent.supportsFullShapeEditorOps())
    if (!turning.length) return undefined
    const copies = new Map(turning.map((agent) => [agent.getId(), agent.cloneShape()]))
    const pivot = turning.length > 1 ? kavri.diagramManager.getDiagramBBox().Center() : undefined
    const journal = new Journal(kavri.diagramManager)
    try {
      for (const agent of turning) agent.rotate(angle, pivot)
      if (pivot)
        for (const view of playing(asView, kavri.diagramManager.findViewShapes()))
          view.followDrawing(angle, pivot)
      if (!areOnCanvas(turning)) journal.takeBack()
    } finally {
      journal.close()
    }
    return copies
  },

  /** Gives imported pictures their real size. */
  selectedShapesResetScale(): void {
    const agents = kavri.diagramManager.getSelectedAgents().filter(pictureIn)
    const reset = (agent: ShapeAgent) => changePicture(agent, (picture) => picture.applyOriginalScale())
    transform(this, TransactionType.shapeScale, new Map(agents.map((agent) => [agent, () => reset(agent)])))
  },

  /** Lays pictures that know their place on earth onto the map. */
  selectedShapeAlignToMap(): void {
    const agents = kavri.diagramManager.getSelectedAgents().filter((agent) => agent.canAlignToMap())
    const align = (agent: ShapeAgent) => asAlignedToMap(agent.node)?.alignToMap()
    transform(
      this,
      TransactionType.shapeTransform,
      new Map(agents.map((agent) => [agent, () => align(agent)])),
    )
  },
} satisfies ThisType<Transactor>

/**
 * By undo step: the shapes that it has turned, and about which point. Their box has another middle then, but whoever
 * turns them on, or back, goes on about the same point.
 */
const turns = new WeakMap<Transaction, { shapes: string; pivot?: GeomPoint }>()

/** Without a pivot, a shape turns in place. */
function findPivot(participants: Participants): GeomPoint | undefined {
  const [[agent, companions] = []] = participants
  if (participants.size > 1) return middleOf(participants.keys())
  if (companions?.length || asStreet(agent?.node)) return agent?.getCenter()
  return agent instanceof Axial ? agent.coreAgent.getCenter() : undefined
}

function middleOf(agents: Iterable<ShapeAgent>): GeomPoint {
  const around = new GeomRect()
  for (const agent of agents) {
    const box = agent.getTurningBox()
    if (box) around.AccumRect(box)
  }
  return around.Center()
}

/** Changes the shapes as one undo step, or none of them when one would leave the canvas. */
function transform(
  transactor: Transactor,
  type: TransactionKind,
  changes: Changes,
  isMergeable = false,
): boolean {
  return transactor.run(type, () => {
    const commands = Array.from(changes, ([agent, change]) => {
      const command = new ShapeTransform({
        idShape: agent.getId(),
        preTransformShape: agent.cloneShape(),
        preTransformState: agent.getState(),
        isMergeable,
      })
      change()
      return command
    })
    if (!areOnCanvas(changes.keys())) return false
    kavri.diagramManager.refreshSelectedShapes()
    const isIdle = type === TransactionType.shapeOffset && commands.every(isAsBefore)
    return isIdle ? [] : commands
  })
}

/** As a wall is that was nudged along itself. */
function isAsBefore({ idShape, preTransformShape }: ShapeTransform): boolean {
  return agentOf(kavri.diagramManager.findById(idShape)!).cloneShape().isEqualNode(preTransformShape)
}

/** The same for the selected shapes and their companions. */
function transformSelected(
  transactor: Transactor,
  kind: TransformType,
  type: TransactionKind,
  plan: (participants: Participants) => Changes,
): boolean {
  const selected = kavri.diagramManager.getSelectedAgents()
  const participants = new Map(
    selected.map((agent) => [agent, agent.startTransform(kind)?.map((shape) => agentOf(shape)) ?? []]),
  )
  try {
    const changes = Array.from(plan(participants))
    const allowed = new Map(changes.filter(([agent]) => agent.supportsFullShapeEditorOps()))
    // An angle is typed, and a button for it can be held.
    return transform(transactor, type, allowed, kind === transformType.rotateAbsolute)
  } finally {
    for (const agent of selected) agent.endTransform()
  }
}

/**
 * What a selected shape does, its companions do too. One that is selected itself, or goes with several,
 * changes once.
 */
function changeEach(
  participants: Participants,
  findChange: (selected: ShapeAgent) => ((each: ShapeAgent) => void) | false | undefined,
): Changes {
  const changes: Changes = new Map()
  for (const [agent, companions] of participants) {
    const change = findChange(agent)
    if (!change) continue
    changes.set(agent, () => change(agent))
    for (const companion of companions) {
      if (!participants.has(companion)) changes.set(companion, () => change(companion))
    }
  }
  return changes
}

function shift(agent: ShapeAgent, dx: number, dy: number): void {
  agent.offset(dx, dy)
  agent.onShapeMove?.()
}

function areOnCanvas(agents: Iterable<ShapeAgent>): boolean {
  return Array.from(agents).every((agent) => agent.isInsideCanvasLimits())
}

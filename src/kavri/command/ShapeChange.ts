import { agentOf } from '../shape/agents'
import type { ShapeAgent } from '../shape/types'
import type { _CommandBase } from './_CommandBase'
import { _ShapeCommandBase } from './_ShapeCommandBase'
import { replaceShape } from './replaceShape'

/** Runs on the shape's agent as `this`. False means that the shape refuses the change. */
export type ShapeAction = (this: ShapeAgent, ...args: never[]) => unknown

export interface ShapeChangeOptions {
  idShape: string
  /** The name of an operation of the agent, or a function that runs on the agent. */
  action: string | ShapeAction
  args?: readonly unknown[]
  /** Runs after an undo. */
  undoAction?: () => void
}

/** A change that an operation of the shape makes; made first and then executed. */
export class ShapeChange extends _ShapeCommandBase {
  action: string | ShapeAction
  args?: readonly unknown[]
  undoAction?: () => void
  /** The shape follows another one that is changed, as crosswalks do their street, and goes on with that change. */
  isFollowing = false
  savedShape: SVGElement | null = null
  savedState: unknown
  /** While it is undone: the shape as the change had left it. */
  private changedShape: SVGElement | null = null

  constructor({ idShape, action, args, undoAction }: ShapeChangeOptions) {
    super(idShape)
    this.action = action
    this.args = args
    this.undoAction = undoAction
  }

  /** Whether the shape took the change and still lies on the canvas. */
  execute(): boolean {
    const shape = this.getShape()
    if (!shape) return false
    const agent = agentOf(shape)
    this.save(agent)
    const accepted = this.run(agent)
    agent.saveMetadata()
    return agent.checkConstraints() && accepted
  }

  undo(): void {
    const shape = this.getShape()
    if (!shape || !this.savedShape) return
    this.changedShape = agentOf(shape).cloneShape()
    replaceShape(shape, this.savedShape, this.savedState).onChangeUndo?.()
    this.undoAction?.()
  }

  redo(): void {
    const shape = this.getShape()
    if (!shape) return
    const agent = agentOf(shape)
    if (this.savedState) agent.setState(this.savedState)
    this.run(agent)
    agent.saveMetadata()
    agent.onChangeRedo?.()
    // The action may come out otherwise now: at another zoom, or without the changes that it was merged with.
    const { changedShape } = this
    if (changedShape && !shape.isEqualNode(changedShape)) replaceShape(shape, changedShape, agent.getState())
    this.changedShape = null
  }

  override canMerge(other: _CommandBase): boolean {
    return this.isFollowing && other instanceof ShapeChange && other.isFollowing && this.canMergeShape(other)
  }
  override merge(other: _CommandBase): void {
    if (this.getShape() && this.canMerge(other)) this.args = (other as ShapeChange).args
  }

  canMergeShape(other: ShapeChange): boolean {
    return (
      this.idShape === other.idShape && JSON.stringify(this.savedState) === JSON.stringify(other.savedState)
    )
  }

  protected save(agent: ShapeAgent): void {
    this.savedShape = agent.cloneShape()
    this.savedState = agent.getState()
  }

  protected run(agent: ShapeAgent): boolean {
    const all = this.args && this.savedState ? [...this.args, this.savedState] : (this.args ?? [])
    const action = typeof this.action === 'string' ? operationOf(agent, this.action) : this.action
    const result = action?.apply(agent, all as never[])
    return result === undefined || result === null || Boolean(result)
  }
}

export function operationOf(agent: ShapeAgent, name: string): ShapeAction | undefined {
  const operation: unknown = Reflect.get(agent, name)
  return typeof operation === 'function' ? (operation as ShapeAction) : undefined
}

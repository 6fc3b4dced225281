import { EditorState } from '../EditorState'
import { nls } from '../nls'
import type { Observer } from '../observer/_ObserverBase'
import { Topic } from '../tenum'
import { publish } from '../topic'
import { raiseException } from '../utility/Utility'
import type { ModeName, Modes } from './modes'

/** Keeps one interaction mode active. */
export class ModeSwitcher {
  activeName: ModeName | null = null
  private isLeaving = false

  constructor(readonly modes: Modes) {}

  get active(): Observer | null {
    return this.activeName && this.modes[this.activeName]
  }

  /** What a mode announces while it is being left doesn't change where the switch leads. */
  activate(name: ModeName): void {
    if (name === this.activeName || this.isLeaving) return
    this.isLeaving = true
    try {
      this.active?.deactivate()
    } finally {
      this.isLeaving = false
    }
    this.activeName = EditorState.activeObserverName = name
    this.modes[name].activate()
    publish(Topic.refreshActionButton)
  }

  /** A failure in the handler is reported, and ends what was under way. */
  guard<Values extends unknown[]>(handler: (...values: Values) => void): (...values: Values) => void {
    return (...values) => {
      try {
        handler(...values)
      } catch (error) {
        raiseException(1140, nls.errorMessages.eventHandler1140, error)
        this.recover()
      }
    }
  }

  /** The mode may be the cause of the failure, and fail again when it is asked to give up. */
  private recover(): void {
    const { active } = this
    for (const giveUp of [() => active?.cancel?.(), () => active?.deactivate()]) {
      try {
        giveUp()
      } catch (error) {
        raiseException(1140, nls.errorMessages.eventHandler1140, error)
      }
    }
    this.activeName = null
    this.activate('ready')
  }
}

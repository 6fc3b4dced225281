import { kavri } from '../kavri'
import { _CommandBase } from './_CommandBase'

type ViewKey = number | null | undefined

/** Another view, or none, that has become the active one. */
export class ViewActivate extends _CommandBase {
  override isDirtying = false
  readonly previousViewKey: ViewKey
  readonly activatedViewKey: ViewKey

  constructor(keys: { previousViewKey?: ViewKey; activatedViewKey?: ViewKey }) {
    super()
    this.previousViewKey = keys.previousViewKey
    this.activatedViewKey = keys.activatedViewKey
  }

  undo(): void {
    kavri.diagramManager.setActiveView(this.previousViewKey)
  }

  redo(): void {
    kavri.diagramManager.setActiveView(this.activatedViewKey)
  }
}

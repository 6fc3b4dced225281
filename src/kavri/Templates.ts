import { kavri } from './kavri'
import { nls } from './nls'
import { type Handler, HostService } from './service/HostService'
import { notAvailable } from './service/unbuilt'
import { Topic } from './tenum'
import { publish, type Subscription } from './topic'
import { Signal } from './ui'
import { SingletonEvent } from './utility/SingletonEvent'
import { raiseException } from './utility/Utility'

/** A button that the host adds to the template browser. */
export interface TemplateAction {
  label: string
  action: (templateId: string) => void
}

const MAX_ACTIONS = 3

const createEvents = () => ({
  selectTemplate: new SingletonEvent(() => {
    const error = new Error(notAvailable('The template browser'))
    raiseException(1150, nls.errorMessages.templateManagerError1150, error)
  }),
  manageTemplates: new SingletonEvent(),
})

/** Choosing, applying and managing templates. */
class TemplatesService extends HostService<ReturnType<typeof createEvents>> {
  /** A host has registered a handler. */
  readonly offerChanged = new Signal<[]>()
  private actions: TemplateAction[] = []

  constructor() {
    const notInitialized = 'Templates not initialized'
    super({ notInitialized, initializedTwice: 'Templates already initialized' }, createEvents)
  }

  initialize(): void {
    this.start()
    this.actions = []
    this.subscriptions.subscribe(Topic.cmdManageTemplates, () => void this.events.manageTemplates.fire())
    this.subscriptions.subscribe(Topic.cmdTemplateSelect, (text, rotation) =>
      this.apply(text as string, rotation as number),
    )
  }

  override reset(): void {
    super.reset()
    this.actions = []
  }

  override on(eventName: string, handler: Handler): Subscription | undefined {
    const registration = super.on(eventName, handler)
    this.offerChanged.fire()
    return registration
  }

  /** The editor has no template browser of its own yet. */
  get canSelectTemplate(): boolean {
    if (!this.isInitialized) return false
    const { curr, def } = this.events.selectTemplate.handlers
    return curr !== def
  }

  selectTemplate(): void {
    this.events.selectTemplate.fire()
  }

  defineTemplateAction(label: string, action: TemplateAction['action']): void {
    this.checkInitialized()
    if (this.actions.length >= MAX_ACTIONS)
      throw new Error('No more than three template actions are allowed.')
    this.actions.push({ label, action })
  }

  private apply(diagramText: string, rotation: number): void {
    publish(Topic.hideAutoDrawFlyoutContainer, true)
    publish(Topic.activateAutoDrawStartOverBtns, false)
    kavri.transactor.templateSelect(diagramText, rotation)
  }
}

export const Templates = new TemplatesService()

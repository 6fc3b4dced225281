/*
 * Connects the template commands and the host's own calls with the template browser.
 * `selectTemplate` fires an event whose built-in function shows the browser, and a template that
 * is picked comes back as `Topic.cmdTemplateSelect` and is handed to the transactor. The actions a
 * host defines are collected until the browser is first built, so `initialize` comes first, then
 * the actions, then the first showing.
 */
import { getDiagramLocation } from './diagram/location'
import { kavri } from './kavri'
import { nls } from './nls'
import { type TemplateAction, TemplateManager } from './pane/templates'
import { HostService } from './service/HostService'
import { Topic } from './tenum'
import { publish } from './topic'
import { SingletonEvent } from './utility/SingletonEvent'
import { raiseException } from './utility/Utility'

const MAX_ACTIONS = 3

/** Choosing, applying and managing templates. */
class TemplatesService extends HostService<Record<'selectTemplate' | 'manageTemplates', SingletonEvent>> {
  private actions: TemplateAction[] = []
  private browser: TemplateManager | undefined

  constructor() {
    const notInitialized = 'Templates not initialized'
    super({ notInitialized, initializedTwice: 'Templates already initialized' }, () => ({
      selectTemplate: new SingletonEvent(() => this.showBrowser()),
      manageTemplates: new SingletonEvent(),
    }))
  }

  initialize(): void {
    this.start()
    this.actions = []
    this.subscriptions.subscribe(Topic.cmdManageTemplates, () => void this.events.manageTemplates.fire())
    this.subscriptions.subscribe(Topic.cmdTemplateSelect, (text, rotation) =>
      this.apply(text as string, rotation as number),
    )
  }

  /**
   * Drops the browser along with the actions, because it was built with the old list; the next
   * showing builds a new one.
   */
  override reset(): void {
    super.reset()
    this.actions = []
    this.browser?.destroy()
    this.browser = undefined
  }

  selectTemplate(): void {
    this.events.selectTemplate.fire()
  }

  defineTemplateAction(label: string, action: TemplateAction['action']): void {
    this.checkInitialized()
    // Checked before adding, so a fourth action throws and the first three stay.
    if (this.actions.length >= MAX_ACTIONS)
      throw new Error('No more than three template actions are allowed.')
    this.actions.push({ label, action })
  }

  private showBrowser(): void {
    try {
      // Built on the first showing and used again until `reset`; the location, in contrast, is
      // looked up each time it is shown.
      if (!this.browser) {
        this.browser = new TemplateManager({ templateActions: this.actions })
        this.browser.startup()
      }
      this.browser.show(getDiagramLocation())
    } catch (error) {
      raiseException(1150, nls.errorMessages.templateManagerError1150, error)
    }
  }

  private apply(diagramText: string, rotation: number): void {
    publish(Topic.hideAutoDrawFlyoutContainer, true)
    publish(Topic.activateAutoDrawStartOverBtns, false)
    kavri.transactor.templateSelect(diagramText, rotation)
  }
}

export const Templates = new TemplatesService()

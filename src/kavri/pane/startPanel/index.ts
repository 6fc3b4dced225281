import { html, nothing, render, type TemplateResult } from 'lit-html'
import { kavri } from '../../kavri'
import { nls } from '../../nls'
import { id, Topic } from '../../tenum'
import { publish, Subscriptions } from '../../topic'
import { dragManager, registry, Widget, zLevel } from '../../ui'

const FIRST_SHOW_DELAY_MS = 250
const FADE_MS = 500

export interface StartPanelOptions {
  hasTemplates(): boolean
  /** Lets the user choose a template. */
  onTemplate(): void
  /** Arms the tool for streets. */
  onStreet(): void
}

/** Over the top corner of an empty drawing: what to begin with. */
export class StartPanel extends Widget {
  private isCollapsed = false
  private readonly subscriptions = this.own(new Subscriptions())

  constructor(
    domNode: HTMLElement,
    private readonly options: StartPanelOptions,
  ) {
    super({}, domNode)
    domNode.style.zIndex = String(zLevel('autoDrawPanel'))
    domNode.classList.toggle('mapsDisabled', !kavri.config.enableMaps)
    this.visible = false
    const showIfEmpty = () => kavri.diagramManager.updateEmptyDiagramInfoVisibility()
    this.subscriptions.subscribe(Topic.showEmptyDiagramInfo, (isEmpty) => this.show(isEmpty))
    this.subscriptions.subscribe(Topic.hideAutoDrawFlyoutContainer, (hide) => hide && this.show(false))
    this.subscriptions.subscribe(Topic.drawCancel, showIfEmpty)
    this.own(dragManager.started.add(() => publish(Topic.showEmptyDiagramInfo, false)))
    this.own(dragManager.cancelled.add(showIfEmpty))
    const timer = setTimeout(showIfEmpty, FIRST_SHOW_DELAY_MS)
    this.own({ remove: () => clearTimeout(timer) })
  }

  private show(isEmpty: boolean): void {
    if (isEmpty === this.visible) return
    this.isCollapsed = false
    // Keys go on to the drawing when the button that had them goes.
    if (this.domNode.contains(document.activeElement)) this.domNode.parentElement?.focus()
    this.visible = isEmpty
    this.refresh()
    if (isEmpty) this.domNode.animate({ opacity: [0, 1] }, FADE_MS)
  }

  /** Shows what can be chosen by now. */
  refresh(): void {
    if (!this.visible) return
    const toggle = this.isCollapsed ? 'expand' : 'collapse'
    render(
      html`<div id="kavri-autodraw-flyouts">
        <button
          type="button"
          id=${`kavri-flyout-${toggle}`}
          class="kavri-flyout-toggle"
          aria-label=${nls.core.startANewDiagram}
          aria-expanded=${!this.isCollapsed}
          @click=${this.toggle}
        ></button>
        <div id="kavri-autodraw-flyout-container">${this.isCollapsed ? nothing : this.page()}</div>
      </div>`,
      this.domNode,
    )
  }

  /** Only what is there is offered. */
  private page(): TemplateResult {
    const { core } = nls
    const { templateMode, readOnlyMode } = kavri.config
    const { hasTemplates, onTemplate, onStreet } = this.options
    const choices = [
      choice('kavri-street-start', core.startStreet, onStreet),
      hasTemplates() && !templateMode
        ? choice('kavri-template-start', core.startTemplate, onTemplate)
        : nothing,
    ]
    const hasTools = !readOnlyMode && registry.byId(id.kavriHeader) !== undefined
    return html`<div id="kavri-start-blank">
      <div class="kavri-autodraw-title">${core.startANewDiagram}</div>
      <div class="kavri-autodraw-button-grp">${readOnlyMode ? nothing : choices}</div>
      <div id="kavri-start-message">${hasTools ? core.startChooseTool : nothing}</div>
    </div>`
  }

  private readonly toggle = () => {
    this.isCollapsed = !this.isCollapsed
    this.refresh()
    publish(Topic.refreshActionButton)
  }
}

function choice(choiceId: string, label: string, onChosen: () => void): TemplateResult {
  const choose = (event: Event) => {
    if (event instanceof KeyboardEvent && event.key !== 'Enter' && event.key !== ' ') return
    event.preventDefault()
    publish(Topic.activateReady)
    onChosen()
  }
  return html`<div id=${choiceId} class="kavri-autodraw-flyout-btn">
    <a role="button" tabindex="0" @click=${choose} @keydown=${choose}>${label}</a>
  </div>`
}

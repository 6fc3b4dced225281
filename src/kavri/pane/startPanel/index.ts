import { html, nothing, render } from 'lit-html'
import { kavri } from '../../kavri'
import { nls } from '../../nls'
import { Topic } from '../../tenum'
import { publish, Subscriptions } from '../../topic'
import { dragManager, Widget, zLevel } from '../../ui'

const FIRST_SHOW_DELAY_MS = 250
const FADE_MS = 500

export interface StartPanelOptions {
  /** Lets the user choose a template. */
  onTemplate(): void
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
    this.render()
    this.visible = isEmpty
    if (isEmpty) this.domNode.animate({ opacity: [0, 1] }, FADE_MS)
  }

  private render(): void {
    const { core } = nls
    const { templateMode, readOnlyMode } = kavri.config
    const template = html`<div id="kavri-template-start" class="kavri-autodraw-flyout-btn">
      <a role="button" tabindex="0" @click=${this.chooseTemplate} @keydown=${this.chooseByKey}
        >${core.startTemplate}</a
      >
    </div>`
    const page = html`<div id="kavri-start-blank">
      <div class="kavri-autodraw-title">${core.startANewDiagram}</div>
      <div class="kavri-autodraw-button-grp">${templateMode || readOnlyMode ? nothing : template}</div>
      <div id="kavri-start-message">
        ${templateMode ? core.startAddShapesToTemplate : readOnlyMode ? nothing : core.startAddShapes}
      </div>
    </div>`
    const toggle = this.isCollapsed ? 'expand' : 'collapse'
    render(
      html`<div id="kavri-autodraw-flyouts">
        <button
          type="button"
          id=${`kavri-flyout-${toggle}`}
          class="kavri-flyout-toggle"
          aria-label=${core.startANewDiagram}
          aria-expanded=${!this.isCollapsed}
          @click=${this.toggle}
        ></button>
        <div id="kavri-autodraw-flyout-container">${this.isCollapsed ? nothing : page}</div>
      </div>`,
      this.domNode,
    )
  }

  private readonly toggle = () => {
    this.isCollapsed = !this.isCollapsed
    this.render()
    publish(Topic.refreshActionButton)
  }

  private readonly chooseTemplate = () => {
    publish(Topic.activateReady)
    this.options.onTemplate()
  }

  private readonly chooseByKey = (event: KeyboardEvent) => {
    if (event.key !== 'Enter' && event.key !== ' ') return
    event.preventDefault()
    this.chooseTemplate()
  }
}

import { render } from 'lit-html'
import { AutoDrawConfigUI } from '../../autodraw/AutoDrawConfigUI'
import { AutoDrawRequests } from '../../autodraw/AutoDrawRequests'
import { autodraw } from '../../autodraw/autodraw'
import { EditorState } from '../../EditorState'
import { gis } from '../../gis/gis'
import { AutoDrawMapConfigUI } from '../../gis/location/AutoDrawMapConfigUI'
import { AutoDrawMapGeocodeUI } from '../../gis/location/AutoDrawMapGeocodeUI'
import { kavri } from '../../kavri'
import { Templates } from '../../Templates'
import { Topic } from '../../tenum'
import { publish, Subscriptions } from '../../topic'
import { dragManager, Widget, zLevel } from '../../ui'
import { FLYOUT_IDS, type Flyout, type PanelActions, panelMarkup } from './markup'

const FIRST_SHOW_DELAY_MS = 250
const FADE_MS = 500
const WIPE_MS = 200
/** The user sees the source that was picked before the editor is covered. */
const SOURCE_DELAY_MS = 500

const map = () => kavri.diagramManager.getMapLayer()
const isEmpty = () => kavri.diagramManager.isDiagramEmpty()
const countSources = () => autodraw.getDataSourceSelections().length

/** Over the top corner of the drawing: what to begin with, and the steps and buttons of auto-draw. */
export class StartPanel extends Widget {
  /** The one that the card holds, whether the card is shown or not. */
  private flyout: Flyout | undefined
  private isCardShown = false
  private isCollapsed = false
  private canStartOver = false
  private canDelete = false
  private readonly requests = this.own(new AutoDrawRequests())
  private readonly search = this.own(new AutoDrawMapGeocodeUI())
  private readonly mapChoice = this.own(new AutoDrawMapConfigUI())
  private readonly sourceChoice = this.own(new AutoDrawConfigUI(() => this.drawFromChosenSource()))

  /** @param guard reports what a button's work throws */
  constructor(
    domNode: HTMLElement,
    private readonly guard: (run: () => void) => () => void,
  ) {
    super({}, domNode)
    domNode.style.zIndex = String(zLevel('autoDrawPanel'))
    domNode.classList.toggle('mapsDisabled', !kavri.config.enableMaps)
    this.followDrawing(this.own(new Subscriptions()))
    this.followServices(this.own(new Subscriptions()))
    const timer = setTimeout(() => this.flyout ?? this._showEmptyDiagramInfo(isEmpty()), FIRST_SHOW_DELAY_MS)
    this.own({ remove: () => clearTimeout(timer) })
  }

  private followDrawing(on: Subscriptions): void {
    const showIfEmpty = () => kavri.diagramManager.updateEmptyDiagramInfoVisibility()
    on.subscribe(Topic.showEmptyDiagramInfo, (show) => this._showEmptyDiagramInfo(show))
    on.subscribe(Topic.hideAutoDrawFlyoutContainer, (hide) => this.showCard(!hide))
    on.subscribe(Topic.activateAutoDrawStartOverBtns, (show) => this.offerStartOver(show && isEmpty()))
    on.subscribe(Topic.showAutoDrawUIStep, (step) => this.open(step === 1 ? 'step1' : 'step2'))
    on.subscribe(Topic.enableAutoDrawUI, () => this.toggleAll())
    on.subscribe(Topic.drawCancel, showIfEmpty)
    this.own(dragManager.cancelled.add(showIfEmpty))
    this.own(
      dragManager.started.add(() => {
        publish(Topic.showEmptyDiagramInfo, false)
        publish(Topic.hideAutoDrawFlyoutContainer, true)
      }),
    )
  }

  private followServices(on: Subscriptions): void {
    on.subscribe(Topic.mapServicesUpdate, () => this.refresh())
    on.subscribe(Topic.locationServicesUpdate, () => this.refresh())
    on.subscribe(Topic.mapLocationChanged, () => {
      if (!map().hasLocation()) this.isCardShown &&= isEmpty() && this.flyout !== 'sources'
      else if (this.flyout === 'step1') this.flyout = 'map'
      this.refresh()
    })
    on.subscribe(Topic.dataSourcesUpdate, (sources) => {
      if (sources.length < 2 && this.flyout === 'sources') this.close()
      else this.refresh()
    })
  }

  get isStartShown(): boolean {
    return this.flyout === 'start'
  }

  /** Beside a diagram that is there already, a template would replace it. */
  private get beginsDiagram(): boolean {
    return this.isStartShown || this.flyout === 'templates'
  }

  private _showEmptyDiagramInfo(show: boolean): void {
    if (show && !this.isStartShown) {
      this.canDelete = false
      this.open('start')
    } else if (!show && this.beginsDiagram) this.close()
    if (show !== this.canStartOver) this.offerStartOver(show)
  }

  private offerStartOver(isOffered: boolean): void {
    this.canStartOver = isOffered
    this.refresh()
  }

  private open(flyout: Flyout): void {
    this.flyout = flyout
    this.isCollapsed = false
    this.showCard(true)
    this.find(FLYOUT_IDS[flyout]).animate({ opacity: [0, 1] }, FADE_MS)
    if (flyout === 'step1') this.search.focus()
  }

  private close(): void {
    this.flyout = undefined
    this.showCard(false)
  }

  private toggle(flyout: Flyout): void {
    if (this.flyout === flyout && this.isCardShown) this.close()
    else this.open(flyout)
  }

  private showCard(isShown: boolean): void {
    this.isCardShown = isShown
    this.refresh()
    publish(Topic.refreshActionButton)
  }

  private toggleAll(): void {
    const { domNode } = this
    domNode.inert = !domNode.inert
    domNode.style.opacity = domNode.inert ? '0' : '1'
  }

  private find(elementId: string): HTMLElement {
    return this.domNode.querySelector<HTMLElement>(`#${elementId}`)!
  }

  private refresh(): void {
    const { flyout, isCollapsed, canStartOver, canDelete, domNode } = this
    const hadFocus = domNode.contains(document.activeElement)
    const location = map().getLocation()
    const hasMaps = gis.getMapServiceSelections().length > 0
    const canSearch = gis.locationServiceIsAvailable()
    const view = {
      flyout,
      isCardShown: this.isCardShown && flyout !== undefined,
      isCollapsed,
      canStartOver,
      canDelete,
      canGetMap: hasMaps && (canSearch || location !== undefined),
      canAutoDraw: countSources() > 0,
      canChooseSource: countSources() > 1 && location !== undefined,
      place: hasMaps && canSearch ? location?.description : undefined,
      search: this.search.domNode,
      mapChoice: this.mapChoice.domNode,
      sourceChoice: this.sourceChoice.domNode,
    }
    render(
      panelMarkup(view, (name) => this.guard(() => this.actions[name]())),
      domNode,
    )
    this.visible = kavri.config.enableMaps === true || view.isCardShown
    // Keys go on to the drawing when the button that had them goes.
    if (hadFocus && !(domNode.contains(document.activeElement) && document.activeElement?.checkVisibility()))
      kavri.diagramManager.focusCanvas()
  }

  private readonly actions: PanelActions = {
    startOver: () => this._showEmptyDiagramInfo(true),
    collapse: () => this.collapse(true),
    expand: () => this.collapse(false),
    configureMaps: () => this.toggle('map'),
    configureAutoDraw: () => this.toggle('sources'),
    startWithTemplate: () => {
      publish(Topic.activateReady)
      this.open('templates')
      Templates.selectTemplate()
    },
    startWithAutoDraw: () => {
      this.openStep()
      if (map().hasLocation() && !map().hasMap()) map().getMap()
    },
    startWithMap: () => {
      publish(Topic.activateReady)
      publish(Topic.cmdRequestMap)
      publish(Topic.showEmptyDiagramInfo, false)
    },
    autoDrawNow: () => {
      if (this.isCardShown && (this.flyout === 'step1' || this.flyout === 'step2')) this.close()
      else this.openStep()
    },
    autoDraw: () => {
      if (!map().hasLocation()) return this.open('step1')
      this.canDelete = true
      this.close()
      this.requests.redraw()
    },
    deleteShapes: () => {
      this.search.clearContent()
      EditorState.executeCommand('deleteAutoDrawShapes')
      this.mapChoice._updateUI()
      this.canDelete = false
      if (isEmpty()) this.open('start')
      else if (countSources() > 1) this.open('sources')
      else this.close()
    },
  }

  /** The one that comes next. */
  private openStep(): void {
    this.open(map().hasLocation() ? 'step2' : 'step1')
  }

  private drawFromChosenSource(): void {
    this.requests.redraw(SOURCE_DELAY_MS)
    this.canDelete = true
    this.offerStartOver(false)
  }

  private collapse(isCollapsed: boolean): void {
    this.isCollapsed = isCollapsed
    this.showCard(true)
    if (isCollapsed) return
    this.find('kavri-autodraw-flyout-container').animate(
      { clipPath: ['inset(0 0 100%)', 'inset(0)'] },
      WIPE_MS,
    )
  }
}

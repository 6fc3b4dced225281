import { kavri } from '../kavri'
import { registerLayer } from '../shape/agents'
import { createViewShape } from '../shape/measurement/view/create'
import { asView, playing, type View, type ViewState } from '../shape/roles'
import { agentName, Topic } from '../tenum'
import { publish } from '../topic'
import { GeomRect } from '../utility/GeomRect'
import {
  removeDiagramViewMask,
  removeHiddenMapMask,
  setDiagramViewMask,
  setHiddenMapMask,
} from '../utility/UtilitySvg'
import { createLayerElement } from './_LayerBase'
import { Layer } from './Layer'
import { hideViewLabel, showViewLabel } from './viewLabel'

const VIEW_ACTIONS = ['deleteActiveView', 'renameView', 'resizeView', 'setViewSuppressMap']

/** Holds the named areas that are printed and exported. At most one is active: the rest is dimmed. */
export class ViewsLayer extends Layer {
  /** A new agent doesn't know what an earlier one has left. */
  private isMasked = true

  static override createLayer(name: string): SVGGElement {
    return createLayerElement(agentName.viewsLayer, name)
  }

  override connect(): void {
    const on = this.subscriptions
    on.subscribe(Topic.cmdAddView, () => this.addView())
    on.subscribe(Topic.viewAdded, (view) => this._onViewAdded(view))
    on.subscribe(Topic.cmdDeactivateView, () => this.deactivateActiveView())
    on.subscribe(Topic.viewStateChange, () => this.onViewStateChange())
    on.subscribe(Topic.cmdDeleteView, (key) => this.deleteView(key))
    on.subscribe(Topic.cmdDeleteActiveView, () => this.deleteActiveView())
    on.subscribe(Topic.cmdRenameView, (key) => this.renameView(key))
    on.subscribe(Topic.cmdResizeView, (key) => this.resizeView(key))
    on.subscribe(Topic.cmdSetViewSuppressMap, (key, isSuppressed) =>
      this.setViewSuppressMap(key, isSuppressed),
    )
  }

  /** Views are never drawn in an output. */
  override beforeStore(...output: Parameters<Layer['beforeStore']>): void {
    super.beforeStore(...output)
    this.hide()
  }

  /** The primary view becomes active; the host hears of every view. */
  override afterLoad(): void {
    for (const agent of this.getViews()) {
      if (agent.getViewState().isPrimary) agent.setActive(true)
      agent.publishStateChange(Topic.viewStateChange)
    }
    kavri.diagramManager.updateShapeVisibilityForActiveView()
    this.enableViewActions()
  }

  override erase(notify: boolean): void {
    const hadViews = this.getViews().length > 0
    super.erase(notify)
    // The copy that an output works on is none of the editor's business.
    if (!notify) return
    if (hadViews) publish(Topic.viewDeleted)
    publish(Topic.editorActionEnable, VIEW_ACTIONS, false)
  }

  private getViews(): View[] {
    return playing(asView, this.findShapes(agentName.view))
  }

  enableViewActions(): void {
    publish(Topic.editorActionEnable, VIEW_ACTIONS, this.hasActiveView())
  }

  private findView(key: unknown): SVGElement | null {
    return kavri.diagramManager.findViewShapeByKey(key)
  }

  /** Adds a view of what is visible, and makes it the active one. */
  addView(): void {
    const visible = kavri.diagramManager.getVisibleCanvasRect()
    if (!kavri.diagramManager.isRectInCanvasLimits(visible)) return
    const view = createViewShape(visible.PtBottomLeft(), visible.PtTopRight())
    kavri.transactor.shapeAddOrdered(view)
    publish(Topic.viewAdded, asView(view)?.getViewState())
    kavri.diagramManager.updateEmptyDiagramInfoVisibility()
  }

  _onViewAdded(view: ViewState | undefined): void {
    if (view) this.setActiveView(view.key)
  }

  deleteView(key: unknown): void {
    const view = this.findView(key)
    if (view) kavri.transactor.shapesDelete([view])
  }

  deleteActiveView(): void {
    const view = this.getActiveView()
    if (view) kavri.transactor.shapesDelete([view])
  }

  /** A key that no view has leaves none active. */
  setActiveView(key: unknown): void {
    for (const agent of this.getViews()) agent.setActive(agent.getKey() === key)
    kavri.diagramManager.shapesUnselectAll()
    publish(Topic.zoomToFit)
    this.setFilterMask()
    this.enableViewActions()
    kavri.diagramManager.updateShapeVisibilityForActiveView()
  }

  deactivateActiveView(): void {
    const view = this.getActiveView()
    if (view) {
      asView(view)?.setActive(false)
      hideViewLabel()
      publish(Topic.zoomToFit)
    }
    this.setFilterMask()
    this.enableViewActions()
  }

  getActiveView(): SVGElement | null {
    return kavri.diagramManager.findActiveView()
  }

  hasActiveView(): boolean {
    return this.getActiveView() !== null
  }

  renameView(key: unknown): void {
    const view = this.findView(key)
    if (view) kavri.diagramManager.host.askForViewName(view, () => publish(Topic.commandEnd, 'renameView'))
  }

  /** The selected view shows its handles; unselecting it ends the command. */
  resizeView(key: unknown): void {
    const view = this.findView(key)
    if (!view) return
    kavri.diagramManager.shapesUnselectAll()
    kavri.diagramManager.shapeSelectById(view.id)
  }

  setViewSuppressMap(key: unknown, isSuppressed: unknown): void {
    const view = this.findView(key)
    const value = Boolean(isSuppressed)
    if (view) kavri.transactor.changeAttributeShapes([view], { attributeName: 'SuppressMap', value })
  }

  onViewStateChange(): void {
    kavri.diagramManager.updateShapeVisibilityForActiveView()
    this.setFilterMask()
    this.enableViewActions()
  }

  override onZoomPan(isZoomed: boolean, isPanned: boolean): void {
    this.setFilterMask()
    super.onZoomPan(isZoomed, isPanned)
  }

  override onUOMChange(): void {}

  /** Dims what lies outside the active view, and hides the map inside it when the view wants that. */
  setFilterMask(): void {
    const view = this.getActiveView()
    const state = asView(view)?.getViewState()
    if (!state) {
      this.removeFilterMask()
      return
    }
    const { svgroot } = kavri.diagramManager
    const { left, right, top, bottom } = state.viewRect
    const inside = new GeomRect({ x: left, y: top }, { x: right, y: bottom })
    const visible = kavri.diagramManager.getVisibleCanvasRect()
    removeHiddenMapMask(svgroot)
    setDiagramViewMask(svgroot, inside, visible)
    if (state.suppressMap) setHiddenMapMask(svgroot, inside, visible)
    showViewLabel(state)
    this.isMasked = true
  }

  removeFilterMask(): void {
    if (!this.isMasked) return
    this.isMasked = false
    removeHiddenMapMask(kavri.diagramManager.svgroot)
    removeDiagramViewMask(kavri.diagramManager.svgroot)
    hideViewLabel()
  }

  getNextViewKey(): number {
    return Math.max(0, ...this.getViews().map((agent) => agent.getKey() || 0)) + 1
  }

  override canPaste(): boolean {
    return false
  }

  override canCutCopy(): boolean {
    return false
  }

  override showContextMenu(): boolean {
    return false
  }
}

registerLayer('ViewsLayer', ViewsLayer)

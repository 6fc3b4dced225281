import '../shape/allShapes'
import { beforeEach, expect, test, vi } from 'vitest'
import { kavri } from '../kavri'
import { agentOf, registerShape } from '../shape/agents'
import type { ViewState } from '../shape/roles'
import { _ShapeBase } from '../shape/ShapeBase'
import { samples } from '../shape/samples.testing'
import { agentName, layerName, Topic } from '../tenum'
import { publish, subscribe } from '../topic'
import type { GeomPoint } from '../utility/GeomPoint'
import { GeomRect } from '../utility/GeomRect'
import { createSvgElement } from '../utility/UtilitySvg'
import { openTestDrawing, storedText } from './drawing.testing'
import { shapeMakers } from './shapeMakers'

const active = new Set<unknown>()

/** As little of a view as its layer needs. */
class View extends _ShapeBase {
  override constrainedToLayer = () => layerName.views
  getKey = () => this.getMetadata<number>('key')
  isActive = () => active.has(this.getKey())
  setActive = (isActive: boolean) => (isActive ? active.add(this.getKey()) : active.delete(this.getKey()))
  getViewState() {
    return { ...this.getMetadata<object>('state'), key: this.getKey() } as ViewState
  }
  publishStateChange() {}
  computeDefaultFontSize() {}
  override onShapeAdd = () => {
    const layer = kavri.diagramManager.getViewsLayer()
    if (this.getKey() === undefined) this.setMetadata('key', layer.getNextViewKey())
    return true
  }
}

function createView(from: GeomPoint, to: GeomPoint): SVGElement {
  const view = createSvgElement('g', null, agentName.view)
  const { left, right, top, bottom } = new GeomRect(from, to)
  const viewRect = { left, right, top, bottom, width: right - left, height: top - bottom }
  const state = { viewRect, name: 'North', description: 'Approach', isPrimary: false, suppressMap: false }
  agentOf(view).setMetadata('state', state)
  return view
}

beforeEach(() => {
  openTestDrawing()
  active.clear()
  registerShape(agentName.view, View)
  shapeMakers.createViewShape = createView
})

const label = () => document.querySelector<HTMLElement>('#kavri-view-label')
const masked = () => document.querySelectorAll('[id^="kvr-layer-"][mask]').length

test('a new view is what is visible; it becomes active, named and clear, the rest dimmed', () => {
  samples['tool rect']()
  publish(Topic.cmdAddView)
  publish(Topic.cmdAddView)
  expect(kavri.diagramManager.getViewDefs().map(({ key }) => key)).toEqual([1, 2])
  expect(kavri.diagramManager.getActiveViewKey()).toBe(2)
  expect([label()?.textContent, label()?.style.display, masked()]).toEqual(['North - Approach', 'block', 6])
  publish(Topic.cmdDeactivateView)
  expect([label()?.style.display, masked(), kavri.diagramManager.findActiveView()]).toEqual(['none', 0, null])
})

test('storing shows what belongs to the view, and leaves the selection alone', () => {
  publish(Topic.cmdAddView)
  const { id } = samples['tool circle']()
  expect(agentOf(kavri.diagramManager.findById(id)!).getMetadata('view')).toEqual([1])
  publish(Topic.shapeUnselectAll)
  publish(Topic.shapeSelectById, id)
  const isHidden = (text: string) => /<g kvr-agent="cluster"[^>]* display="none"/.test(text)
  expect([storedText(), storedText({ viewKey: 1 })].map(isHidden)).toEqual([true, false])
  expect(storedText({ viewKey: 1 })).toContain('viewBox="0 0 800 600"')
  expect(kavri.diagramManager.idsSelectedShapes).toEqual([id])
})

test('views are stored unless the options leave them out', () => {
  publish(Topic.cmdAddView)
  const enabled = vi.fn()
  subscribe(Topic.editorActionEnable, enabled)
  const views = (text: string) => text.split('kvr-agent="view"').length - 1
  expect([views(storedText()), views(storedText({ includeViews: false }))]).toEqual([1, 0])
  expect(kavri.diagramManager.findViewShapes().length).toBe(1)
  expect(enabled).not.toHaveBeenCalled()
})

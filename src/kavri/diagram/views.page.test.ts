import '../shape/allShapes'
import { beforeEach, expect, test, vi } from 'vitest'
import { kavri } from '../kavri'
import { agentOf } from '../shape/agents'
import { change } from '../shape/measurement/samples.testing'
import { ViewShape } from '../shape/measurement/view'
import { samples } from '../shape/samples.testing'
import { Topic } from '../tenum'
import { publish, subscribe } from '../topic'
import { openTestDrawing, storedText } from './drawing.testing'

beforeEach(() => openTestDrawing())

const activeView = () => agentOf(kavri.diagramManager.findActiveView()!, ViewShape)
const label = () => document.querySelector<HTMLElement>('#kavri-view-label')
const masked = () => document.querySelectorAll('[id^="kvr-layer-"][mask]').length

test('a new view is what is visible; it becomes active, named and clear, the rest dimmed', () => {
  samples['tool rect']()
  publish(Topic.cmdAddView)
  publish(Topic.cmdAddView)
  change(activeView(), 'Description', 'Approach')
  expect(kavri.diagramManager.getViewDefs().map(({ key }) => key)).toEqual([1, 2])
  expect(kavri.diagramManager.getActiveViewKey()).toBe(2)
  expect([label()?.textContent, label()?.style.display, masked()]).toEqual(['View 2 - Approach', 'block', 6])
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

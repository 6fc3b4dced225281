import '../../allShapes'
import { beforeEach, expect, test } from 'vitest'
import { openTestDrawing, select, storedText } from '../../../diagram/drawing.testing'
import { kavri } from '../../../kavri'
import { Topic } from '../../../tenum'
import { publish, subscribe } from '../../../topic'
import { GeomPoint } from '../../../utility/GeomPoint'
import { agentOf } from '../../agents'
import { createAxialShape } from '../../basic/axial/create'
import { asLabelled, asShownByView } from '../../roles'
import { drawWith } from '../../samples.testing'
import { change } from '../samples.testing'
import { ViewShape } from '.'
import { createViewShape } from './create'

beforeEach(() => openTestDrawing())

function addView(width = 1200, height = 600): ViewShape {
  const shape = createViewShape({ x: 0, y: 0 }, { x: width, y: height })
  kavri.transactor.shapeAddOrdered(shape)
  const view = agentOf(shape, ViewShape)
  view.publishStateChange(Topic.viewAdded)
  return view
}

const addLine = (views: number[], x = 100) =>
  change(
    { node: select(createAxialShape('line', { x, y: 50 }, { x: x + 50, y: 50 }))[0] },
    'Visibility',
    views,
  ).node.id
const viewsOf = (idShape: string) =>
  asShownByView(kavri.diagramManager.findById(idShape))!.getMetadata('view') ?? undefined

test('a view says where it is; keys go on from the highest', () => {
  expect(addView(120, 60).getViewState()).toEqual({
    key: 1,
    viewRect: { top: 60, left: 0, width: 120, height: 60, right: 120, bottom: 0 },
    name: 'View 1',
    description: '',
    isPrimary: false,
    isExcluded: false,
    isActive: true,
    suppressMap: false,
  })
  addView()
  addView()
  publish(Topic.cmdDeleteView, 2)
  expect(addView().getName()).toBe('View 4')
})

test.each(['dimensionLine', 'callout', 'textBox'])(
  'a %s that is drawn in a view takes its text size',
  (tool) => {
    addView()
    const shape = asLabelled(drawWith(tool))!
    if (!shape.getTextContent()) shape.setTextContent('Skid')
    expect([shape.getTextSize(), viewsOf(shape.getId())]).toEqual([30, [1]])
  },
)

test('an edge stops before the view is narrower than 50 pixels', () => {
  const view = addView(120, 60)
  const start = view.getPosition()
  const handle = view.getDragHandleDefs().find(({ idHandle }) => idHandle?.endsWith('ml'))!
  for (const dx of [30, 65, 75]) view.dragHandle(start, handle, dx, 9, {})
  expect(view.getViewState().viewRect).toMatchObject({ left: 65, width: 55, height: 60 })
})

test('deleting gives shapes that only it showed to all views; undo brings all back', () => {
  const view = change(addView(), 'OutputOption', 'Excluded')
  addView()
  const lines = [[1], [1, 2], [1, 0], [1, 9]].map((views) => addLine(views))
  const before = storedText()
  let isEnabled: unknown
  subscribe(Topic.editorActionEnable, (ids, flag) => void (ids.includes('renameView') && (isEnabled = flag)))
  publish(Topic.cmdDeleteView, view.getKey())
  expect([lines.map(viewsOf), isEnabled]).toEqual([[undefined, [1, 2], [1, 0], undefined], true])
  publish(Topic.cmdDeleteActiveView)
  expect([viewsOf(lines[1]), isEnabled]).toEqual([undefined, false])
  kavri.transactor.transactionUndo()
  kavri.transactor.transactionUndo()
  expect([storedText(), kavri.diagramManager.getActiveViewKey(), isEnabled]).toEqual([before, 1, true])
})

test('a shape of a view is seen in a file that was stored without the views', () => {
  addView()
  addLine([1])
  kavri.diagramManager.diagramLoad(storedText({ includeViews: false }))
  expect(kavri.diagramManager.findShapesByAgentName('axial')[0].hasAttribute('display')).toBe(false)
})

test('printable content is what the view itself shows, structures too, whichever is active', () => {
  const [first, second] = [addView(), addView()]
  addLine([1])
  addLine([2], 5000)
  kavri.transactor.setActiveView(-1)
  expect([first.shapesInRect(), second.shapesInRect()]).toEqual([true, false])
  kavri.transactor.changeLayer('structures')
  addLine([2])
  expect(second.shapesInRect()).toBe(true)
})

test('a drawing that is given up leaves the active view as it was', () => {
  addView()
  const shape = createViewShape({ x: 5, y: 5 })
  agentOf(shape).drawStart(new GeomPoint(5, 5))
  kavri.transactor.shapeDrawStart(shape)
  kavri.transactor.shapeDrawCancel(shape.id)
  const label = document.querySelector<HTMLElement>('#kavri-view-label')!
  expect([kavri.diagramManager.getActiveViewKey(), label.style.display, label.textContent]).toEqual([
    1,
    'block',
    'View 1',
  ])
})

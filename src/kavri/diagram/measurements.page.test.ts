import '../shape/allShapes'
import { beforeEach, expect, test } from 'vitest'
import { kavri } from '../kavri'
import { addStationLine } from '../shape/measurement/samples.testing'
import { agentName, Topic } from '../tenum'
import { publish } from '../topic'
import { openTestDrawing, storedText } from './drawing.testing'

beforeEach(() => {
  openTestDrawing()
  publish(Topic.enableGrid, true)
  kavri.diagramManager.setActiveLayer('measurement')
})

const partOfGrid = (name: string) => kavri.diagramManager.svgroot.querySelector(`[kvr-role="${name}"]`)!

/** A mark of the upper ruler; the labels stand 4 pixels beside their marks. */
function markAt(text: string): number {
  const labels = Array.from(partOfGrid('horizontalHatchLabels').children)
  return Number(labels.find((label) => label.textContent === text)?.getAttribute('x')) - 4
}
const zeroOfRuler = () => markAt('0 ft')

test('the grid follows a measurement, and after an undo the one before', () => {
  const lines = [30, 200, 400].map((x) => addStationLine('N', x, -40))
  const align = (index: number) => {
    kavri.diagramManager.shapesSelect([lines[index].getId()])
    const aligned: { id?: string } = {}
    publish(Topic.getIdOfCurrentlyAlignedToGrid, aligned)
    kavri.transactor.alignGridToShape({
      attributeName: 'AlignToGrid',
      value: true,
      previouslySelectedId: aligned.id,
    })
    return zeroOfRuler()
  }
  expect([zeroOfRuler(), align(0), align(1)]).toEqual([400, 30, 200])
  kavri.transactor.transactionUndo()
  expect(zeroOfRuler()).toBe(30)
  publish(Topic.clearAlignToGridState)
  publish(Topic.setGridToDiagramZero)
  expect(align(1)).toBe(200)
  kavri.transactor.transactionUndo()
  expect(markAt('10')).toBe(120)
  kavri.transactor.transactionRedo()
  expect(zeroOfRuler()).toBe(200)
  publish(Topic.cmdEraseAndStartOver)
  kavri.transactor.transactionUndo()
  expect(zeroOfRuler()).toBe(200)
})

test('the marks on the rulers follow the pointer while it is over the drawing', () => {
  const tick = partOfGrid('horizontalTick')
  const shownAt = () => tick.getAttribute('display') !== 'none' && tick.getAttribute('x1')
  publish(Topic.onMouseMove, { x: 300, y: -200 })
  expect(shownAt()).toBe('300')
  publish(Topic.keyboardPan)
  publish(Topic.zoomPan, false, true, false)
  expect(shownAt()).toBe(false)
  publish(Topic.onMouseMove, { x: 300, y: -10 })
  expect(shownAt()).toBe(false)
})

test('the layer has one network, which without reference points is neither content nor stored', () => {
  const manager = kavri.diagramManager
  manager.setActiveLayer('measurement', true)
  expect(storedText({ includeFieldMeasurements: true })).not.toContain(agentName.triangulationNetwork)
  expect(manager.findShapesByAgentName(agentName.triangulationNetwork)).toHaveLength(1)
  expect([manager.isDiagramEmpty(), manager.isDiagramDirty()]).toEqual([true, false])
})

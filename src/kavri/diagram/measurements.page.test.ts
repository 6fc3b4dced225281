import '../shape/allShapes'
import { beforeEach, expect, test } from 'vitest'
import { kavri } from '../kavri'
import { agentOf, registerShape } from '../shape/agents'
import { _ShapeBase } from '../shape/ShapeBase'
import { agentName, kvrMeta, role, Topic } from '../tenum'
import { publish } from '../topic'
import { createSvgElement } from '../utility/UtilitySvg'
import { openTestDrawing, select, storedText } from './drawing.testing'
import { shapeMakers } from './shapeMakers'

/** As little of a station line as its layer needs. */
class StationLine extends _ShapeBase {
  setAlignToGrid(isAligned: boolean): void {
    if (isAligned) publish(Topic.clearAlignToGridState)
    if (isAligned) publish(Topic.alignGridToShape, { x: this.getMetadata<number>('x')!, y: -40 })
    this.setMetadata(kvrMeta.xyMeasurementAlignToGrid, isAligned)
  }
}

class Network extends _ShapeBase {
  showMeasurementPtShading() {}
  updateDropTarget() {}
  hideDirectionShadeShape() {}
  getMeasurements = () => ({ referencePts: [] })
}

beforeEach(() => {
  registerShape(agentName.stationLine, StationLine)
  registerShape(agentName.triangulationNetwork, Network)
  shapeMakers.createTriangulationNetwork = () =>
    createSvgElement('g', role.triangulationNetwork.baseShape, agentName.triangulationNetwork)
  openTestDrawing()
  publish(Topic.enableGrid, true)
  kavri.diagramManager.setActiveLayer('measurement')
})

const partOfGrid = (name: string) => kavri.diagramManager.svgroot.querySelector(`[kvr-role="${name}"]`)!

/** Where the upper ruler counts from; its labels stand 4 pixels beside their marks. */
function zeroOfRuler(): number {
  const labels = Array.from(partOfGrid('horizontalHatchLabels').children)
  return Number(labels.find((label) => label.textContent === '0 ft')?.getAttribute('x')) - 4
}

test('the grid follows a measurement, and after an undo the one before', () => {
  const align = (x: number) => {
    const [line] = select(createSvgElement('g', null, agentName.stationLine))
    agentOf(line).setMetadata('x', x)
    const aligned: { id?: string } = {}
    publish(Topic.getIdOfCurrentlyAlignedToGrid, aligned)
    const request = { attributeName: 'AlignToGrid', value: true, previouslySelectedId: aligned.id }
    kavri.transactor.alignGridToShape(request)
    return zeroOfRuler()
  }
  expect([align(30), align(200)]).toEqual([30, 200])
  kavri.transactor.transactionUndo()
  expect(zeroOfRuler()).toBe(30)
  publish(Topic.cmdEraseAndStartOver)
  kavri.transactor.transactionUndo()
  expect(zeroOfRuler()).toBe(30)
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

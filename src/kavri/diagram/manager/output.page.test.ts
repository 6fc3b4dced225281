import '../../shape/allShapes'
import { expect, test } from 'vitest'
import { kavri } from '../../kavri'
import { agentOf } from '../../shape/agents'
import { Picture } from '../../shape/basic/image'
import { createImage } from '../../shape/basic/image/create'
import { change } from '../../shape/measurement/samples.testing'
import { createMeasuringTapeShape } from '../../shape/measurement/tape/create'
import { createViewShape } from '../../shape/measurement/view/create'
import type { ShapeAgent } from '../../shape/types'
import { GeomRect } from '../../utility/GeomRect'
import { openTestDrawing, select } from '../drawing.testing'
import { testShapes } from '../shapes.testing'

const PIXEL = 'data:image/gif;base64,R0lGODlhAQABAAAAACwAAAAAAQABAAA='

/** Of a photo of 2000 by 1000 inches, the 400 by 200 in its middle are left. */
function addCroppedPhoto(): void {
  select(createImage(PIXEL, 2000, 1000))
  const [photo] = kavri.diagramManager.findImageShapes().map((shape) => agentOf(shape, Picture))
  const cropMaskRect = new GeomRect({ x: 800, y: -600, width: 400, height: 200 })
  photo.setPosition(Object.assign(photo.getPosition(), { cropMaskRect }))
}

const onlySelected = (): ShapeAgent => kavri.diagramManager.getSelectedAgents()[0]!

test.each<[string, () => void, size: [number, number]]>([
  ['a cropped photo', () => {}, [400, 200]],
  ['one that was turned', () => onlySelected().rotate(90), [200, 400]],
  [
    'one in a group that was turned',
    () => {
      select(testShapes.rect(900, -500))
      kavri.diagramManager.shapesSelectAll()
      kavri.transactor.selectedShapesGroup()
      onlySelected().rotate(90)
    },
    [200, 400],
  ],
])('%s counts as far as it is seen, also beside a measuring tape', (_what, act, [width, height]) => {
  openTestDrawing()
  addCroppedPhoto()
  act()
  const size = () => {
    const box = kavri.diagramManager.getDrawnBBox({}, 1)!
    return [box.Width(), box.Height()].map(Math.round)
  }
  expect(size()).toEqual([width, height])
  const { x, y } = onlySelected().getBoundingBoxCenter()
  select(createMeasuringTapeShape({ x, y }, { x: x + 50, y }))
  expect(size()).toEqual([width, height])
})

test('a photo that only a view shows leaves no blank area in the whole diagram', () => {
  openTestDrawing()
  kavri.transactor.shapeAddOrdered(createViewShape({ x: 0, y: 0 }, { x: 100, y: 100 }))
  addCroppedPhoto()
  change(onlySelected(), 'Visibility', [1])
  select(testShapes.rect(0, 0))
  expect(kavri.diagramManager.getDrawnBBox({}, 1)!.Width()).toBe(100)
})

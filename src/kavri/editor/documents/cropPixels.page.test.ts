import { expect, test } from 'vitest'
import { openTestDrawing, select, storedText } from '../../diagram/drawing.testing'
import { testShapes } from '../../diagram/shapes.testing'
import { kavri } from '../../kavri'
import { agentOf } from '../../shape/agents'
import { Picture } from '../../shape/basic/image'
import { createImage } from '../../shape/basic/image/create'
import { GeomRect } from '../../utility/GeomRect'
import { parseSvg } from '../../utility/parseSvg'
import { readFrame } from '../print/frame'
import { load, paint, toPicture } from '../print/picture'
import { cropPixels } from './cropPixels'

/** A red photo of 40 by 20 pixels, in it a green place of 20 by 10. */
function photo(): string {
  const canvas = Object.assign(document.createElement('canvas'), { width: 40, height: 20 })
  const context = canvas.getContext('2d')!
  context.fillStyle = 'red'
  context.fillRect(0, 0, 40, 20)
  context.fillStyle = 'lime'
  context.fillRect(10, 5, 20, 10)
  return canvas.toDataURL()
}

const look = async (text: string) => {
  const frame = readFrame(parseSvg(text)!)
  return String(paint(await load(toPicture(text, frame)), frame, frame, 1).data)
}

test('what was cropped away can’t be seen in any program, and isn’t printed', async () => {
  openTestDrawing()
  select(createImage(photo(), 40, 20))
  const [picture] = kavri.diagramManager.findImageShapes().map((shape) => agentOf(shape, Picture))
  const cropMaskRect = new GeomRect({ x: 10, y: -15, width: 20, height: 10 })
  picture.setPosition(Object.assign(picture.getPosition(), { cropMaskRect }))
  select(testShapes.rect(60, 1))
  kavri.diagramManager.shapesSelectAll()
  kavri.transactor.selectedShapesGroup()
  kavri.diagramManager.getSelectedAgents()[0].rotate(90)

  const text = storedText({ zoomTo: { left: 0, top: 100, width: 200, height: 200 } })
  const seen = await look(text)
  expect(seen).toContain('0,255,0,255')
  // Only browsers cut inner drawings to their size.
  const elsewhere = text.replaceAll('<svg width', '<svg overflow="visible" width')
  expect(elsewhere).not.toBe(text)
  expect((await look(elsewhere)) === seen).toBe(true)

  const printed = await cropPixels(text)
  const { naturalWidth, naturalHeight } = await load({ address: /data:[^"]+/.exec(printed)![0] })
  expect([naturalWidth, naturalHeight]).toEqual([20, 10])
  expect((await look(printed)) === seen).toBe(true)
})

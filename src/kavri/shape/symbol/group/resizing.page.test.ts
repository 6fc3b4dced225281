import { beforeEach, expect, test } from 'vitest'
import { boxes, drag, openTestEditor } from '../../../editor/editor.testing'
import { kavri } from '../../../kavri'
import { kvrMeta, resizeHandleType } from '../../../tenum'
import { placeSymbol, singlePart } from '../samples.testing'

beforeEach(async () => {
  await openTestEditor()
})

function groupAll(): void {
  kavri.diagramManager.shapesSelectAll()
  kavri.transactor.selectedShapesGroup()
}

/** Of two symbols; the first one may be a scale bar, whose length is what it says. */
function addGroup(isMeasure: boolean): void {
  const [first] = [-100, 100].map((x) => placeSymbol(singlePart({ width: 100, height: 100 }), x, 0))
  if (isMeasure) first.setMetadata(kvrMeta.resizeHandleType, resizeHandleType.none)
  groupAll()
}

/** With the pointer, from where a group has its handle. */
async function pullCorner(): Promise<void> {
  const { left, bottom, right, top } = kavri.diagramManager.getSelectedAgents()[0].getBoundingBox()!
  const { x, y } = kavri.diagramManager.userPtToDevicePt({ x: right, y: bottom })
  expect([left, top]).toEqual([-150, 50])
  await drag([
    [x, y],
    [x + 5, y + 5],
    [x + 60, y + 40],
  ])
}

test.each([
  ['is resized by its corner', false, false],
  ['keeps its size with something in it that has to', true, false],
  ['keeps its size with such a group in it', true, true],
])('a group %s', async (_, isMeasure, isNested) => {
  addGroup(isMeasure)
  if (isNested) {
    placeSymbol(singlePart({ width: 50, height: 50 }))
    groupAll()
  }
  await pullCorner()
  const [[, , width, height]] = boxes()
  if (isMeasure) expect([width, height]).toEqual([300, 100])
  else expect([width > 310, height > 110]).toEqual([true, true])
  expect(kavri.diagramManager.getSelectedAgents()[0].canControlResizing()).toBe(!isMeasure)
})

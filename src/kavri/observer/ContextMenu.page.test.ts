import { beforeEach, expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { Clipboard } from '../Clipboard'
import type { EditorMain } from '../EditorMain'
import { EditorState } from '../EditorState'
import { click, drag, openTestEditor } from '../editor/editor.testing'
import { kavri } from '../kavri'

let editor: EditorMain

/** Two rectangles; nothing is selected. */
beforeEach(async () => {
  editor = await openTestEditor()
  for (const x of [200, 500]) {
    EditorState.executeCommand('draw_rect')
    await drag([
      [x, 200],
      [x + 100, 280],
    ])
  }
  await click([400, 500])
})

const entries = () =>
  Array.from(document.querySelectorAll('#kavriContextMenu > [role=menuitem]'), (item) =>
    item.textContent.trim().replace(/\s*\(.*/s, ''),
  )
const openAt = (x: number, y: number) => click([x, y], { button: 'right' })

test('a shape that is pressed becomes the selected one and shows its own menu', async () => {
  await click([250, 240])
  await openAt(550, 240)
  expect(kavri.diagramManager.idsSelectedShapes).toEqual(['kvr-s-2'])
  expect(entries()).toContain('Bring to Front')
})

test('beside the shapes there is a menu only for what is selected or can be pasted', async () => {
  await openAt(400, 500)
  expect([entries(), editor.getActiveObserverName()]).toEqual([[], 'ready'])
  Clipboard.clipboardContentChanged(true)
  await openAt(400, 500)
  expect(entries()).toEqual(['Group', 'Align', 'Cut', 'Copy', 'Paste'])
})

test('several shapes keep their selection, and align by their menu', async () => {
  EditorState.executeCommand('selectAll')
  await openAt(550, 240)
  expect(kavri.diagramManager.idsSelectedShapes).toHaveLength(2)
  expect(entries()).toEqual(['Group', 'Align', 'Cut', 'Copy', 'Paste'])
})

test('an entry with a check mark changes its setting once', async () => {
  const shape = () => kavri.diagramManager.getSelectedAgents()[0]
  await click([250, 240])
  shape().setMetadata('resizeHandleType', 'all')
  await openAt(250, 240)
  await page.getByRole('menuitemcheckbox', { name: 'Show Sizing Handles' }).click()
  expect(shape().getShowResizeHandles()).toBe(false)
})

test('with a modifier key there is no menu, and the next press selects again', async () => {
  await click([250, 240], { button: 'right', keys: ['alt'] })
  expect([entries(), editor.getActiveObserverName()]).toEqual([[], 'ready'])
  await click([250, 240])
  expect(kavri.diagramManager.idsSelectedShapes).toEqual(['kvr-s-1'])
})

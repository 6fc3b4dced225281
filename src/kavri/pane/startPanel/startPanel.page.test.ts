import { expect, test, vi } from 'vitest'
import { startEditor } from '../../editor/testHost'
import { Topic } from '../../tenum'
import { publish } from '../../topic'

const panel = () => document.getElementById('kavri-autodraw-container')!
const text = () => panel().textContent.replace(/\s+/g, ' ').trim()

test('an empty diagram offers ways to begin, until something is drawn', async () => {
  const editor = startEditor()
  const chosen = vi.fn()
  editor.on('selectTemplate', chosen)
  await vi.waitFor(() => expect(editor.get('showEmptyDiagramInfo')).toBe(true))
  expect(text()).toBe('Start a New Diagram Start with a template or drag shapes to the drawing area')
  panel().querySelector<HTMLElement>('#kavri-template-start a')!.click()
  expect(chosen).toHaveBeenCalledOnce()
  editor.executeCommand('draw_rect')
  expect(editor.get('showEmptyDiagramInfo')).toBe(false)
  publish(Topic.drawCancel)
  expect(editor.get('showEmptyDiagramInfo')).toBe(true)
})

test.each([
  [{ templateMode: true }, 'Start a New Diagram Drag shapes to the drawing area'],
  [{ readOnlyMode: true }, 'Start a New Diagram'],
])('with %j it offers less', async (config, expected) => {
  const editor = startEditor(config)
  await vi.waitFor(() => expect(editor.get('showEmptyDiagramInfo')).toBe(true))
  expect(text()).toBe(expected)
})

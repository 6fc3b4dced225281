import { expect, test, vi } from 'vitest'
import { EditorState } from '../../EditorState'
import { startEditor } from '../../editor/host.testing'

const panel = () => document.getElementById('kavri-autodraw-container')!
const text = () => panel().textContent.replace(/\s+/g, ' ').trim()

async function startEmpty(config?: object) {
  const editor = startEditor(config)
  await vi.waitFor(() => expect(editor.get('showEmptyDiagramInfo')).toBe(true))
  return editor
}

test('an empty diagram offers a street to begin with, until the tool is taken; put away, it offers it again', async () => {
  const editor = await startEmpty()
  expect(text()).toBe('Start a New Diagram Start with a street or choose a tool on the Draw tab')
  const begun = vi.fn()
  editor.on('commandBegin', begun)
  const street = panel().querySelector<HTMLElement>('#kavri-street-start a')!
  street.focus()
  street.click()
  expect(begun).toHaveBeenCalledWith('draw_streetStraight', [])
  expect([editor.get('showEmptyDiagramInfo'), document.activeElement?.id]).toEqual([
    false,
    'kavri-editor-main',
  ])
  editor.executeCommand('abortCurrentDraw')
  expect([editor.get('showEmptyDiagramInfo'), EditorState.activeObserverName]).toEqual([true, 'ready'])
})

test('templates are offered once a host has some', async () => {
  const editor = await startEmpty()
  const chosen = vi.fn()
  editor.on('selectTemplate', chosen)
  panel().querySelector<HTMLElement>('#kavri-template-start a')!.click()
  expect(chosen).toHaveBeenCalledOnce()
})

test.each([
  [{ templateMode: true, showToolbar: false }, 'Start a New Diagram Start with a street'],
  [{ readOnlyMode: true }, 'Start a New Diagram'],
])('with %j it offers less', async (config, expected) => {
  const editor = await startEmpty(config)
  editor.on('selectTemplate', () => {})
  expect(text()).toBe(expected)
})

import '../../test/settings'
import { afterEach, beforeAll, beforeEach, expect, test, vi } from 'vitest'
import { FakeMaker } from '../../test/fakeWindow'
import { config } from '../utility/config'
import { setLogLevel } from '../utility/log'
import { answerDialog } from './dialog'
import * as editorWindow from './editorWindow'
import { establishSession } from './window'

const exit = vi.hoisted(() => vi.fn())
vi.mock('../utility/exit', () => ({ exit }))

const page = { dirty: true, text: '<svg>1</svg>' }
let maker: FakeMaker
let save: () => unknown

beforeAll(() => {
  setLogLevel('error')
  vi.spyOn(console, 'log').mockImplementation(() => {})
  config.initialize()
})

beforeEach(() => {
  exit.mockClear()
  Object.assign(page, { dirty: true, text: '<svg>1</svg>' })
  save = () => {}
  maker = new FakeMaker(undefined, {
    'get-changed-diagram': () => (page.dirty ? page.text : undefined),
    'save-diagram': () => save(),
  })
  establishSession(maker)
})

afterEach(async () => {
  for (const window of maker.opened) await window.destroy()
})

const settle = () => new Promise((resolve) => setTimeout(resolve, 5))

async function answer(button: number): Promise<void> {
  answerDialog(await maker.find('messageBox'), button)
  await settle()
}

test('a clean editor closes at once, and the last one ends the program', async () => {
  const [first, second] = [await editorWindow.create(true), await editorWindow.create(true)]
  page.dirty = false
  await first.close()
  await settle()
  expect([first.isDestroyed(), exit.mock.calls]).toEqual([true, []])
  await second.close()
  await settle()
  expect(exit).toHaveBeenCalledExactlyOnceWith(0)
})

test.each([
  ["Don't Save", 1, true],
  ['Cancel', 2, false],
])('unsaved changes: "%s"', async (_, button, closes) => {
  const window = await editorWindow.create(true)
  await window.close()
  await answer(button)
  expect(window.isDestroyed()).toBe(closes)
})

test('closing the question keeps the editor', async () => {
  const window = await editorWindow.create(true)
  await window.close()
  await (await maker.find('messageBox')).destroy()
  await settle()
  expect([window.isDestroyed(), maker.opened[0]!.enabled]).toEqual([false, true])
})

test.each([true, false])('"Save" closes only when the file is written: %s', async (written) => {
  const window = await editorWindow.create(true)
  save = () => editorWindow.saveDiagram(window, async () => written)
  await window.close()
  await answer(0)
  expect(window.isDestroyed()).toBe(written)
})

test('a diagram that is in the last file closes without a question, until it changes again', async () => {
  const window = await editorWindow.create(true)
  await editorWindow.saveDiagram(window, async () => {
    page.text = 'changed while the dialog was open'
    return true
  })
  await window.close()
  await answer(2)
  expect(window.isDestroyed()).toBe(false)

  await editorWindow.saveDiagram(window, async () => true)
  await window.close()
  await settle()
  expect(window.isDestroyed()).toBe(true)
})

test('a page that fails to tell its state is asked about', async () => {
  const window = await editorWindow.create(true)
  maker.opened[0]!.answers['get-changed-diagram'] = () => Promise.reject(new Error('stuck'))
  await window.close()
  await maker.find('messageBox')
  expect(window.isDestroyed()).toBe(false)
})

test('a second wish to close goes to the open question', async () => {
  const window = await editorWindow.create(true)
  await window.close()
  const box = await maker.find('messageBox')
  await window.close()
  await settle()
  expect([maker.opened.length, box.focused]).toEqual([2, 1])
})

/*
 * Tests SystemClipboard against a main process that is replaced by the object remote: each test
 * sets what the clipboard holds and how often it changed, then reads what the editor was told. A
 * single clipboard serves all tests, so what it last told the editor carries over from one to the
 * next. The timers are fake, which lets the tests step through the polling by its interval of 500
 * ms.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { ClipboardState } from '../utility/remoteFunctions'
import { SystemClipboard } from './systemClipboard'

/**
 * Hoisted because the mock factories below are moved above the imports and need this object by
 * then.
 */
const remote = vi.hoisted(() => ({
  state: {} as ClipboardState | Promise<ClipboardState>,
  maxSizes: [] as number[],
  changes: undefined as number | undefined,
  isBroken: false,
  looks: 0,
}))

// The mocked error() returns undefined, so a picture that fails to load counts as none and
// getContent goes on to the shapes.
vi.mock('./log', () => ({ log: { error: vi.fn() } }))
vi.mock('./remote', () => ({
  // Stands in for each remote function by its name and reads remote only when called, so tests can
  // change the answers after the module has created its functions.
  asyncFunction: (name: string, signal?: AbortSignal) => async (value: number) => {
    if (name === 'countClipboardChanges') return remote.changes
    if (name === 'getClipboardState') {
      remote.looks++
      // A test may put a promise here to hold the answer back; the signal is checked only after
      // it, as for a look given up on the way.
      const state = await remote.state
      signal?.throwIfAborted()
      return state
    }
    if (name === 'getClipboardImage') remote.maxSizes.push(value)
    if (name === 'getClipboardImage' && remote.isBroken) throw new Error('The source image cannot be decoded')
    return { type: name === 'getClipboardImage' ? 'image' : 'shapes', value: '' }
  },
}))

/**
 * The engine's version is 13, so shapes of version 12 can't be pasted.
 */
const clipboard = new SystemClipboard(() => 13)
const page = { document: { visibilityState: 'visible' } } as {
  document: { visibilityState: string }
} & Window

beforeEach(() => {
  vi.useFakeTimers()
  page.document.visibilityState = 'visible'
})
// The watch has to end while the fake clock that runs its timer is still installed.
afterEach(() => {
  clipboard.onEditorFocus()
  vi.useRealTimers()
})

test.each([
  [{ hasImage: true, shapesVersion: 13 }, 'image', true],
  [{ hasImage: false, shapesVersion: 13 }, 'shapes', true],
  [{ hasImage: false, shapesVersion: 12 }, undefined, false],
  [{ hasImage: false }, undefined, false],
])('with %o on the clipboard', async (state, type, canPaste) => {
  remote.state = state
  expect((await clipboard.getContent(undefined))?.type).toBe(type)
  expect(await clipboard.canPaste()).toBe(canPaste)
})

test('of a picture that cannot be read, the shapes beside it are left, or the editor learns of it', async () => {
  remote.isBroken = true
  const types = []
  for (const shapesVersion of [13, 12]) {
    remote.state = { hasImage: true, shapesVersion }
    types.push(await clipboard.getContent(0))
  }
  remote.isBroken = false
  // Version 13 fits, so the shapes replace the failed picture; version 12 doesn't, so an image
  // entry is all that is left.
  expect(types).toMatchObject([{ type: 'shapes' }, { type: 'image', value: '' }])
})

test('pictures are asked for in the size that the editor takes', async () => {
  remote.state = { hasImage: true }
  remote.maxSizes = []
  for (const size of [1000, 0, undefined, 'x']) await clipboard.getContent(size)
  // Both undefined and 'x' become NaN as numbers, and NaN falls back to 0.
  expect(remote.maxSizes).toEqual([1000, 0, 0, 0])
})

test('in the background every change is told once, until the page is hidden', async () => {
  const told: boolean[] = []
  const wait = () => vi.advanceTimersByTimeAsync(500)
  remote.state = { hasImage: false }
  // The first look only notes the state, here false, and tells nothing.
  await clipboard.onEditorBlur(page, (canPaste) => told.push(canPaste))
  await wait()
  remote.state = { hasImage: true }
  await wait()
  await wait()
  expect(told).toEqual([true])
  // The watch has noted true as told, so nothing is new; the empty editor would throw if it were
  // called.
  expect(await clipboard.tellChange({} as never), 'the editor knows').toBe(false)

  page.document.visibilityState = 'hidden'
  await wait()
  // The interval ends itself at the first tick that finds the page hidden.
  expect(vi.getTimerCount()).toBe(0)
})

test('the content is read again only after a change', async () => {
  const told: boolean[] = []
  Object.assign(remote, { state: { hasImage: false }, changes: 1 })
  await clipboard.onEditorBlur(page, (canPaste) => told.push(canPaste))
  remote.state = { hasImage: true }
  // Two ticks pass, but the count is still 1, so the new picture goes unnoticed until the count
  // becomes 2.
  await vi.advanceTimersByTimeAsync(1000)
  expect(told).toEqual([])
  remote.changes = 2
  await vi.advanceTimersByTimeAsync(500)
  expect(told).toEqual([true])
})

test('a program that does not answer is asked once, however long the window is in the background', async () => {
  Object.assign(remote, { state: new Promise(() => {}), changes: undefined, looks: 0 })
  // Not awaited, because its first look never finishes.
  clipboard.onEditorBlur(page, () => {})
  await vi.advanceTimersByTimeAsync(60_000)
  // 60,000 ms make 120 ticks, and each returns early while the first look is pending.
  expect(remote.looks).toBe(1)
})

test('the focus ends the watch', async () => {
  remote.state = { hasImage: false }
  await clipboard.onEditorBlur(page, () => {})
  clipboard.onEditorFocus()
  expect(vi.getTimerCount()).toBe(0)
})

test('a look at a program that does not answer tells nothing any more once something else is copied', async () => {
  const told: boolean[] = []
  const editor = { clipboardContentChanged: (canPaste: boolean) => told.push(canPaste) } as never
  let answer = (_: ClipboardState) => {}
  remote.state = new Promise((resolve) => (answer = resolve))
  // The call runs synchronously up to its wait for the state, so it holds the pending promise
  // before the next line replaces it.
  const old = clipboard.tell(editor)
  remote.state = { hasImage: true }
  await clipboard.tell(editor)
  // The late answer meets an aborted signal; the look then yields undefined instead of failing,
  // and old resolves without telling anything.
  answer({ hasImage: false })
  await old
  expect(told).toEqual([true])
})

test('of several looks only the last one tells, and who is about to paste hears only of a change', async () => {
  const told: boolean[] = []
  const editor = { clipboardContentChanged: (canPaste: boolean) => told.push(canPaste) } as never
  remote.state = { hasImage: false }
  // The second call aborts the look of the first, so the editor hears one word instead of two.
  // That word comes whatever was told before, because tell() makes it due.
  await Promise.all([clipboard.tell(editor), clipboard.tell(editor)])
  expect(told).toEqual([false])
  const news = [await clipboard.tellChange(editor)]
  remote.state = { hasImage: true }
  for (let i = 0; i < 2; i++) news.push(await clipboard.tellChange(editor))
  // Who copies and pastes at once still hears of the copy.
  clipboard.tell(editor)
  // This look replaces the one that tell() has just begun, but the word is still due, so the
  // editor hears true a third time; it isn't news, hence false.
  news.push(await clipboard.tellChange(editor))
  expect([news, told]).toEqual([
    [false, true, false, false],
    [false, true, true],
  ])
})

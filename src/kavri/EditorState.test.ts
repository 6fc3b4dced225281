/*
 * Drives the shared `EditorState` through its public calls and through published topics, then
 * compares what was heard. Host events and topic messages go into the one list `heard`, in order
 * of arrival, so a comparison checks order as well as content. Each test starts with an
 * initialized editor and an empty list. The enable states are the exception: they live outside the
 * editor and carry over from one test to the next, so a test that depends on a state sets it first
 * or relies on no earlier test having changed it.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { EditorState } from './EditorState'
import { Topic } from './tenum'
import { publish, releaseAll, subscribe } from './topic'

const heard: unknown[][] = []
/**
 * Gives back the result of `on`, which the test of a wrong event name needs.
 */
const hear = (name: string) => EditorState.on(name, (...values) => heard.push([name, ...values]))
const enable = (ids: string | string[], state = true) => publish(Topic.editorActionEnable, ids, state)

beforeEach(() => {
  EditorState.initialize()
  heard.length = 0
  // The number is put first, unlike in the message itself, so entries for errors begin with their
  // number as those for events begin with their name.
  subscribe(Topic.exceptionOccurred, (error, number) => heard.push([number, (error as Error).message]))
})

afterEach(() => {
  EditorState.reset()
  releaseAll()
})

test('a command ends what has begun, then reaches its owner, then the host', () => {
  for (const channel of [Topic.terminateDraw, Topic.cmdRotate])
    subscribe(channel, (...values) => heard.push([channel, ...values]))
  hear('commandBegin')
  hear('commandEnd')
  enable('rotateLeft45')
  EditorState.executeCommand('rotateLeft45', 'more')
  expect(heard).toEqual([
    [Topic.terminateDraw, true],
    [Topic.cmdRotate, 45, 'more'],
    ['commandBegin', 'rotateLeft45', ['more']],
    ['commandEnd', 'rotateLeft45', ['more']],
  ])
})

test('a long-running command ends when it is reported, and its tool is put away', () => {
  const leavesTool: unknown[] = []
  subscribe(Topic.terminateDraw, (leaves) => void leavesTool.push(leaves))
  hear('commandEnd')
  EditorState.executeCommand('draw_line')
  expect(heard).toEqual([])
  EditorState.executeCommand('abortCommand', 'draw_line')
  // The first entry has no list of values because it comes from the channel that reports the end
  // of `draw_line`; the second is fired by the command `abortCommand` itself, with its arguments.
  expect(heard).toEqual([
    ['commandEnd', 'draw_line'],
    ['commandEnd', 'abortCommand', ['draw_line']],
  ])
  // Both are false for different reasons: `draw_line` is long-running, and `abortCommand` discards
  // the drawing.
  expect(leavesTool).toEqual([false, false])
})

test('a disabled command is silent; a wrong or failing one answers with its error', () => {
  const answers: unknown[] = []
  const run = (id: string) =>
    EditorState.executeCommandEx(
      id,
      () => answers.push('ok'),
      (error) => answers.push(error),
    )
  enable('undo', false)
  run('undo')
  expect(answers).toEqual([])
  run('nothing')
  run('throwTestException')
  expect(answers).toMatchObject([
    { kavriErrNbr: 1310, message: 'Invalid editor command: nothing.' },
    { kavriErrNbr: 1360, message: 'Error in command throwTestException.: Test exception' },
  ])
})

test('enable states are told one by one, and outlive the editor', () => {
  hear('commandEnable')
  enable(['cut', 'undo'])
  // The list is worked through in order, so `copy` is already set when `nothing` throws, and
  // `paste` is not reached.
  expect(() => enable(['copy', 'nothing', 'paste'])).toThrow(/unknown command: nothing/)
  expect(heard).toEqual(['cut', 'undo', 'copy'].map((id) => ['commandEnable', id, true]))
  EditorState.reset()
  EditorState.initialize()
  heard.length = 0
  hear('commandEnable')
  EditorState.initializeCommandEnabledState()
  expect(heard).toContainEqual(['commandEnable', 'cut', true])
  expect(heard).toContainEqual(['commandEnable', 'paste', false])
})

test('messages reach the host in their own form; a wrong handler is reported', () => {
  hear('selectionChanged')
  hear('mapUpdateBegin')
  // The host gets the number of shapes, here 2, instead of the shapes.
  publish(Topic.selectionChanged, ['a', 'b'] as never)
  publish(Topic.beginMapUpdate)
  expect(heard.splice(0)).toEqual([['selectionChanged', 2], ['mapUpdateBegin']])
  expect(hear('commandEnabled')).toBeUndefined()
  expect(heard).toEqual([[1300, 'Invalid event handler registration for commandEnabled.']])
})

test('favorites come back from the browser; damaged ones are reported and change nothing', async () => {
  const stored: Record<string, string> = {}
  vi.stubGlobal('localStorage', {
    getItem: (key: string) => stored[key] ?? null,
    setItem: (key: string, value: string) => (stored[key] = value),
  })
  const pane = { preferences: { size: 3 } as Record<string, unknown> }
  await EditorState.favoritesInitialize(pane)
  expect(pane.preferences).toEqual({ size: 3 })
  publish(Topic.favoritesChange, ['car'])
  await EditorState.favoritesInitialize(pane)
  expect(pane.preferences).toEqual({ size: 3, favorites: ['car'] })
  // Text that is not JSON makes the read fail, so the favorites loaded before must still be in the
  // pane afterwards.
  stored.SarvelleSymbolPreferences = '[oops'
  await EditorState.favoritesInitialize(pane)
  expect(pane.preferences.favorites).toEqual(['car'])
  expect(heard.at(-1)?.[0]).toBe(1320)
  vi.unstubAllGlobals()
})

/*
 * Checks how handlers of the host run in two kinds of event: `MultiCastEvent` runs several in the
 * order of their registration, `SingletonEvent` has one current handler and a default. Handlers
 * leave their names in `calls`, failures arrive in `reports` through a subscription, and both are
 * emptied before each test.
 */
import { beforeEach, expect, test } from 'vitest'
import { Topic } from '../tenum'
import { releaseAll, subscribe } from '../topic'
import { MultiCastEvent } from './MulticastEvent'
import { SingletonEvent } from './SingletonEvent'

const reports: unknown[][] = []
const calls: string[] = []
const note = (name: string) => () => void calls.push(name)
const broken = new Error('host')
const fail = () => {
  throw broken
}

beforeEach(() => {
  releaseAll()
  reports.length = calls.length = 0
  subscribe(Topic.exceptionOccurred, (...report) => reports.push(report))
})

test('a failing handler is reported, and the others still run', () => {
  const event = new MultiCastEvent<[string]>()
  event.registerHandler((text: string) => calls.push(text))
  event.registerHandler(fail)
  event.registerHandler(note('third'))
  event.fire('first')
  expect(calls).toEqual(['first', 'third'])
  expect(reports).toEqual([[broken, 1320, 'Exception in event handler.']])
})

test('handlers come and go while the event fires, and after its end', () => {
  const event = new MultiCastEvent()
  // Changes the list in the middle of a firing: `last` is gone before its turn, and 'new' has to
  // wait for the next firing.
  const once = event.registerHandler(() => {
    calls.push('once')
    once.remove()
    last.remove()
    event.registerHandler(note('new'))
  })
  const stays = note('stays')
  event.registerHandler(stays)
  // Registered twice, it still runs once per firing.
  event.registerHandler(stays)
  const last = event.registerHandler(note('last'))
  event.fire()
  expect(calls).toEqual(['once', 'stays'])
  event.fire()
  expect(calls).toEqual(['once', 'stays', 'stays', 'new'])
  event.destroy()
  // Removing a handler after the event's end must do no harm.
  last.remove()
  event.fire()
  expect(calls).toHaveLength(4)
})

test('the default returns when the current handler goes, not when an older one does', () => {
  const event = new SingletonEvent(() => 'default')
  const first = event.registerHandler(() => 'first')
  const second = event.registerHandler(() => 'second')
  // The handle is out of date by now, so the second handler must stay.
  first.remove()
  expect(event.fire()).toBe('second')
  second.remove()
  expect(event.fire()).toBe('default')
  event.destroy()
  second.remove()
  expect(event.fire()).toBeUndefined()
})

// With `doDefault: true` the default's result replaces the handler's. A handler that throws gives
// undefined, and the default's result isn't used.
test.each([
  ['the default as well', () => ({ doDefault: true }), 'default'],
  ['itself only', () => ({ doDefault: false }), { doDefault: false }],
  ['nothing, when it fails', fail, undefined],
])('a handler runs %s', (_, handler, expected) => {
  const event = new SingletonEvent<[], unknown>(() => 'default')
  event.registerHandler(handler)
  expect(event.fire()).toEqual(expected)
})

test('the default doesn’t run twice, and its failure leaves the first result', () => {
  // No handler is registered, so this result comes from the default itself and mustn't call it
  // again.
  const own = new SingletonEvent(() => {
    calls.push('default')
    return { doDefault: true }
  })
  own.fire()
  expect(calls).toEqual(['default'])
  const failing = new SingletonEvent(fail)
  failing.registerHandler(() => ({ doDefault: true, kept: 1 }))
  expect(failing.fire()).toEqual({ doDefault: true, kept: 1 })
})

/*
 * Pins down how publications are delivered: in order, in the same call, and with changes to the
 * subscribers taken into account while one runs. The channels are shared by the whole module, so
 * each test starts by releasing them.
 */
import { beforeEach, expect, test } from 'vitest'
import { Topic } from './tenum'
import { publish, releaseAll, Subscriptions, subscribe } from './topic'

const calls: string[] = []
const note = (name: string) => () => void calls.push(name)

beforeEach(() => {
  releaseAll()
  // Empties the array in place, because the handlers made by `note` hold on to this one.
  calls.length = 0
})

test('a publisher reads the answer that a subscriber filled in', () => {
  subscribe(Topic.getIdOfCurrentlyAlignedToGrid, (answer) => {
    answer.id = 'kvr-s-7'
  })
  const answer: { id?: string } = {}
  publish(Topic.getIdOfCurrentlyAlignedToGrid, answer)
  expect(answer.id).toBe('kvr-s-7')
})

test('an exception reaches the publisher and stops the delivery', () => {
  subscribe(Topic.resize, note('first'))
  subscribe(Topic.resize, () => {
    throw new Error('refused')
  })
  subscribe(Topic.resize, note('last'))
  expect(() => publish(Topic.resize)).toThrow('refused')
  expect(calls).toEqual(['first'])
})

test('while a publication runs, new subscribers are not reached and removed ones not called', () => {
  subscribe(Topic.resize, () => {
    calls.push('first')
    // `second` is declared further down, which works because this handler runs only at `publish`.
    // The publication walks a copy of the subscribers but skips those no longer subscribed.
    second.remove()
    subscribe(Topic.resize, note('new'))
  })
  const second = subscribe(Topic.resize, note('second'))
  publish(Topic.resize)
  expect(calls).toEqual(['first'])
})

test('releaseAll ends every subscription, also for a publication that runs', () => {
  subscribe(Topic.resize, releaseAll)
  subscribe(Topic.resize, note('later'))
  publish(Topic.resize)
  publish(Topic.resize)
  expect(calls).toEqual([])
  // Released channels stay usable: a later subscription is delivered as usual.
  subscribe(Topic.resize, note('after'))
  publish(Topic.resize)
  expect(calls).toEqual(['after'])
})

test('a bag ends its own subscriptions only, and can be used again', () => {
  const bag = new Subscriptions()
  bag.subscribe(Topic.resize, note('bag'))
  subscribe(Topic.resize, note('other'))
  bag.remove()
  publish(Topic.resize)
  bag.subscribe(Topic.resize, note('again'))
  publish(Topic.resize)
  expect(calls).toEqual(['other', 'other', 'again'])
})

import { beforeEach, expect, test } from 'vitest'
import { Topic } from './tenum'
import { publish, releaseAll, Subscriptions, subscribe } from './topic'

const calls: string[] = []
const note = (name: string) => () => void calls.push(name)

beforeEach(() => {
  releaseAll()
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
  subscribe('channel', note('first'))
  subscribe('channel', () => {
    throw new Error('refused')
  })
  subscribe('channel', note('last'))
  expect(() => publish('channel')).toThrow('refused')
  expect(calls).toEqual(['first'])
})

test('while a publication runs, new subscribers are not reached and removed ones not called', () => {
  subscribe('channel', () => {
    calls.push('first')
    second.remove()
    subscribe('channel', note('new'))
  })
  const second = subscribe('channel', note('second'))
  publish('channel')
  expect(calls).toEqual(['first'])
})

test('releaseAll ends every subscription, also for a publication that runs', () => {
  subscribe('channel', releaseAll)
  subscribe('channel', note('later'))
  publish('channel')
  publish('channel')
  expect(calls).toEqual([])
  subscribe('channel', note('after'))
  publish('channel')
  expect(calls).toEqual(['after'])
})

test('a bag ends its own subscriptions only, and can be used again', () => {
  const bag = new Subscriptions()
  bag.subscribe('channel', note('bag'))
  subscribe('channel', note('other'))
  bag.remove()
  publish('channel')
  bag.subscribe('channel', note('again'))
  publish('channel')
  expect(calls).toEqual(['other', 'other', 'again'])
})

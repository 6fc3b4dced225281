/*
 * Checks which results a memoized function keeps, how often it computes, and what callers and
 * receivers see. The functions under test record their calls or can be made to fail, so a
 * recomputation shows.
 */
import { expect, test } from 'vitest'
import { memoize } from './UtilityMemoize'

test('a full memory keeps what was used, the earliest first', () => {
  const computed: number[] = []
  const square = memoize((n: number) => {
    computed.push(n)
    return n * n
  }, 2)
  const recomputed = (...numbers: number[]) => {
    computed.length = 0
    for (const n of numbers) expect(square(n)).toBe(n * n)
    return [...computed]
  }
  // With a size of 2 the memory holds four results, and the second 4 is a hit.
  expect(recomputed(1, 2, 3, 4, 4)).toEqual([1, 2, 3, 4])
  // Storing 5 finds the memory full: 1 and 2 stay as the earliest used, 3 and 4 go.
  expect(recomputed(5, 1, 2)).toEqual([5])
  expect(recomputed(3)).toEqual([3])
  // Nine calls, with hits for the second 4 and the later 1 and 2.
  expect(square.__getCacheHitRate()).toBe(3 / 9)
})

test('long signatures of big memories are shortened, and callers get copies', () => {
  const read = memoize(
    (text: string) => [text.length],
    201,
    undefined,
    (list) => [...list],
  )
  const long = 'x'.repeat(2000)
  // The push changes the caller's copy, not the stored list.
  read(long).push(1)
  expect(read(long)).toEqual([2000])
  expect(read(`${long}y`)).toEqual([2001])
  expect(read.__getCacheHitRate()).toBe(1 / 3)
})

test('a failure isn’t remembered, and the receiver is that of the call', () => {
  let fails = true
  const scale = {
    factor: 2,
    apply: memoize(function (this: { factor: number }, n: number) {
      if (fails) throw new Error('later')
      return n * this.factor
    }),
  }
  expect(() => scale.apply(3)).toThrow('later')
  fails = false
  expect(scale.apply(3)).toBe(6)
  expect(() => memoize(scale.apply, 0)).toThrow('cacheSize is not a positive integer.')
})

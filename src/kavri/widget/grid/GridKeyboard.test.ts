import { expect, test } from 'vitest'
import { cellAfterKey } from './GridKeyboard'

const extent = { rows: 14, columns: 4 }

test.each([
  ['Tab', {}, [0, 0], [0, 1]],
  ['Tab', {}, [0, 3], [1, 0]],
  ['Tab', {}, [13, 3], [13, 3]],
  ['Tab', { shiftKey: true }, [1, 0], [0, 3]],
  ['Tab', { shiftKey: true }, [0, 0], [0, 0]],
  ['Enter', {}, [2, 3], [3, 0]],
  ['ArrowDown', {}, [2, 2], [3, 2]],
  ['ArrowUp', {}, [0, 2], [0, 2]],
  ['PageDown', {}, [1, 1], [11, 1]],
  ['PageDown', {}, [5, 1], [13, 1]],
  ['PageUp', {}, [12, 1], [2, 1]],
  ['Home', {}, [5, 2], [0, 2]],
  ['End', {}, [5, 2], [13, 2]],
  ['ArrowLeft', {}, [5, 2], undefined],
  ['ArrowRight', {}, [5, 2], undefined],
  [' ', {}, [5, 2], undefined],
  ['ArrowDown', { altKey: true }, [5, 2], undefined],
])('"%s" %o in a text editor at %j', (key, held, [row, column], to) => {
  expect(cellAfterKey({ key, ...held }, { row, column }, extent, 'text')).toEqual(
    to && { row: to[0], column: to[1] },
  )
})

test('a list keeps Up and Down, but not Tab; Space does nothing without an editor', () => {
  const from = { row: 1, column: 1 }
  expect(cellAfterKey({ key: 'ArrowDown' }, from, extent, 'select')).toBeUndefined()
  expect(cellAfterKey({ key: 'Tab' }, from, extent, 'select')).toEqual({ row: 1, column: 2 })
  expect(cellAfterKey({ key: ' ' }, from, extent)).toEqual(from)
})

test('from right to left, Tab reads on and Enter goes back', () => {
  const after = (key: string, shiftKey = false) =>
    cellAfterKey({ key, shiftKey }, { row: 1, column: 1 }, { ...extent, rightToLeft: true })?.column
  expect([after('Tab'), after('Tab', true), after('Enter')]).toEqual([2, 0, 0])
})

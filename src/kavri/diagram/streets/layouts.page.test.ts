import { expect, test } from 'vitest'
import { kavri } from '../../kavri'
import { openTestDrawing, storedText } from '../drawing.testing'
import { describeStreets, drawStreets, joinAll, moveStreet, picture } from './layouts.testing'
import text from './layouts.txt?raw'
import { paintedFaults } from './painted.testing'

const layouts = text
  .split('\n\n')
  .filter((block) => !block.startsWith('#'))
  .map((block) => {
    const [name, ...lines] = block.trim().split(/\n\s*/)
    const isStreet = (line: string) => line.startsWith('M')
    return { name, streets: lines.filter(isStreet), expected: lines.filter((line) => !isStreet(line)) }
  })

test.each(layouts)('$name', ({ name, streets, expected }) => {
  openTestDrawing()
  const drawn = drawStreets(...streets)
  expect(describeStreets(drawn)).toEqual(expected)
  // Nothing joins a street with itself: there its borders go on.
  if (!name.includes('crosses itself')) expect(paintedFaults()).toEqual([])
  const [first, stored] = [picture(), storedText()]
  joinAll()
  expect(storedText(), 'joined again').toBe(stored)

  const id = drawn.at(-1)!.getId()
  moveStreet(id, 6000, 9000)
  const away = picture()
  joinAll()
  expect(picture(), 'moved away and joined again').toEqual(away)
  moveStreet(id, -6000, -9000)
  // A bridge goes with the crossing that it spans.
  if (!streets.join().includes('over')) expect(picture(), 'moved back').toEqual(first)

  const [last, storedLast] = [picture(), storedText()]
  for (let i = 0; i < 2; i++) kavri.transactor.transactionUndo()
  expect([picture(), storedText()], 'undone').toEqual([first, stored])
  for (let i = 0; i < 2; i++) kavri.transactor.transactionRedo()
  expect([picture(), storedText()], 'redone').toEqual([last, storedLast])
})

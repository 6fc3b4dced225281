import { expect, test } from 'vitest'
import { cutIntoPages } from './pageGrid'

test.each([
  ['fits on one page', 60, 100, 0, ['0+60 at 20']],
  ['a header takes room', 60, 100, 20, ['0+60 at 10']],
  ['is centred on two pages', 160, 100, 0, ['0+80 at 20', '80+80 at 0']],
  ['only the first page has the header', 160, 100, 20, ['0+70 at 10', '70+90 at 0']],
  ['two pages, exactly', 200, 100, 0, ['0+100 at 0', '100+100 at 0']],
  ['a hair more gets no third page', 200.4, 100, 0, ['0+100 at 0', '100+100.4 at 0']],
  ['nothing', 0, 100, 0, ['0+0 at 50']],
])('pages: %s', (_, length, pageLength, taken, expected) => {
  const slices = cutIntoPages(length, pageLength, taken)
  expect(slices.map((one) => `${one.start}+${Number(one.length.toFixed(9))} at ${one.offset}`)).toEqual(
    expected,
  )
})

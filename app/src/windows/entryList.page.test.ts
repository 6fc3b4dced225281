/*
 * Drives a real EntryList with mouse and keyboard in a browser. Before each test a fresh list is
 * built whose handlers only write what they were told into one array, so the expectations compare
 * strings such as "select a.svg". The handlers never mark or refill the list; a test that needs
 * this does it itself.
 */
import { beforeEach, expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { EntryList } from './entryList'

let heard: string[]
let entries: EntryList
/**
 * Empties the record, so each expectation sees only what came since the last one.
 */
const take = () => heard.splice(0)
const cases = (count: number) => Array.from({ length: count }, (_, index) => `Case ${index + 1}.svg`)

beforeEach(() => {
  heard = []
  const list = document.createElement('ul')
  list.style.cssText = 'height: 200px; overflow: auto'
  document.body.replaceChildren(document.createElement('button'), list)
  entries = new EntryList(list, {
    openFolder: (name) => heard.push(`open ${name}`),
    selectFile: (name, byKeys) => heard.push(`${byKeys ? 'on' : 'select'} ${name}`),
    chooseFile: (name) => heard.push(`choose ${name}`),
    goUp: () => heard.push('up'),
  })
})

test('a click selects a file, a double click chooses it; a folder opens once', async () => {
  entries.show(['Smith'], ['a.svg', 'b.svg'], '')
  await page.getByText('a.svg').click()
  // Only a marked file is chosen by the second click.
  entries.mark('a.svg')
  expect(take()).toEqual(['select a.svg'])
  await page.getByText('a.svg').dblClick()
  expect(take()).toEqual(['select a.svg', 'choose a.svg'])
  await page.getByText('Smith').dblClick()
  expect(take()).toEqual(['open Smith'])
})

test('the second half of a double click on a folder chooses nothing that lies in there', async () => {
  entries.show(['Smith'], [], '')
  const item = page.getByText('Smith')
  // Runs after the list's own click listener, so the second click, counted as 2, meets an unmarked
  // file.
  item.element().addEventListener('click', () => entries.show([], ['a.svg'], ''))
  await item.dblClick()
  expect(take()).toEqual(['open Smith'])
})

// With "cc" the first letter leads to Case 1, the repeated one on to Case 2; "none" matches
// nothing and stays on Smith.
test.each([
  ['{ArrowDown}{ArrowDown}{Enter}', 'choose Case 2.svg'],
  ['{End}{Enter}', 'choose Case 900.svg'],
  ['{End}{Home}{Enter}', 'open Smith'],
  ['{PageDown}{PageUp}{Enter}', 'open Smith'],
  ['case 12{Enter}', 'choose Case 12.svg'],
  ['cc{Enter}', 'choose Case 2.svg'],
  ['none{Enter}', 'open Smith'],
  ['{Backspace}', 'up'],
])('among many files the keys %s lead to "%s"', async (keys, expected) => {
  entries.show(['Smith'], cases(900), '')
  document.querySelector('button')!.focus()
  await userEvent.keyboard(`{Tab}${keys}`)
  expect(take().at(-1)).toBe(expected)
  const [box, item] = [document.querySelector('ul')!, document.activeElement!].map((one) =>
    one.getBoundingClientRect(),
  )
  expect(item!.top >= box!.top - 1 && item!.bottom <= box!.bottom + 1).toBe(true)
})

test('who goes from folder to folder by keys stays in the list', async () => {
  entries.show(['Smith'], [], '')
  entries.focus()
  await userEvent.keyboard('{Enter}')
  expect(entries.show([], ['a.svg', 'b.svg'], 'b.svg')).toBe(true)
  expect(document.activeElement?.textContent).toBe('b.svg')
  // A mouse click ends going by keys, so the next refill leaves the focus alone.
  await page.getByText('a.svg').click()
  expect(entries.show([], ['a.svg'], '')).toBe(false)
})

test('a part of the name finds a file among many', async () => {
  entries.show(['Smith'], [...cases(900), 'Jones.SVG'], '')
  entries.filter('ones')
  entries.focus()
  // Just one entry is left, so the arrow stays on it.
  await userEvent.keyboard('{ArrowDown}{Enter}')
  expect(take().at(-1)).toBe('choose Jones.SVG')
})

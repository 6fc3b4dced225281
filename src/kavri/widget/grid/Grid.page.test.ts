import { afterEach, expect, test } from 'vitest'
import { userEvent } from 'vitest/browser'
import { move, press, release } from '../../editor/editor.testing'
import '../../theme/kavri.css'
import { Grid, type GridOptions } from '.'

interface Item {
  id: number
  name: string
  show: boolean
  children?: Item[]
}

let grid: Grid<Item>
const changes: unknown[] = []

function open(rows: Item[], options: Partial<GridOptions<Item>> = {}): void {
  changes.length = 0
  grid = new Grid<Item>({
    columns: [
      { field: 'id' },
      { field: 'name', editor: { kind: 'text', maxLength: 5, selectOnEntry: true } },
      { field: 'show', editor: { kind: 'check' }, editable: (row) => !row.children },
    ],
    onChange(row, field, value) {
      changes.push([row.id, field, value])
      Object.assign(row, { [field]: value })
    },
    ...options,
  }).placeAt(document.body)
  grid.domNode.style.cssText += ';width:300px;max-height:200px'
  grid.rows = rows
}

const items = (count: number) =>
  Array.from({ length: count }, (_, index) => ({ id: index + 1, name: `n${index + 1}`, show: false }))
const shownIds = () =>
  Array.from(grid.domNode.querySelectorAll('.kvr-grid-row .field-id'), (it) => it.textContent)
const focusedText = () => (document.activeElement as HTMLInputElement).value

afterEach(() => grid.destroy())

test('a text is reported when it is finished, and new rows leave the typing alone', async () => {
  open(items(3))
  grid.focusCell(2, 'name')
  await userEvent.keyboard('abc')
  grid.rows = items(4)
  await userEvent.keyboard('defg')
  expect(changes).toEqual([])
  await userEvent.keyboard('{Tab} {Tab}{Tab}')
  expect(changes).toEqual([
    [2, 'name', 'abcde'],
    [2, 'show', true],
  ])
})

test('Enter goes on to the next text of the column; after the last, what is typed takes its place', async () => {
  open(items(2))
  grid.focusCell(1, 'name')
  await userEvent.keyboard('abc{Enter}de{Enter}fg{Enter}{End}h{Tab}')
  expect(changes.map((change) => String(change))).toEqual([
    '1,name,abc',
    '2,name,de',
    '2,name,fg',
    '2,name,fgh',
  ])
})

test('the first click into a cell that has the focus keeps its text selected, the next places the caret', async () => {
  open(items(2), { cellNavigation: true })
  grid.focusCell(1, 'name')
  const field = document.activeElement!
  for (const text of ['15', '2']) {
    await userEvent.click(field)
    await userEvent.keyboard(text)
  }
  await userEvent.keyboard('{Tab}')
  expect(changes).toEqual([[1, 'name', '152']])
})

test('of many rows few are in the page; keys reach all, and the focus outlasts scrolling', async () => {
  open(items(3000), { cellNavigation: true })
  grid.focusCell(1, 'name')
  await userEvent.keyboard('{End}{PageUp}')
  expect(focusedText()).toBe('n2990')
  expect(shownIds().length).toBeLessThan(30)
  const cell = grid.cellNode(2990, 'name')!.getBoundingClientRect()
  expect(document.elementFromPoint(cell.x + 9, cell.y + 9)).toBe(document.activeElement)
  grid.domNode.scrollTop = 27 * 100
  await expect.poll(shownIds).toContain('101')
  expect(focusedText()).toBe('n2990')
})

test('the focus of a row that goes passes to the one in its place', () => {
  open(items(3), { cellNavigation: true })
  grid.focusCell(2, 'name')
  grid.rows = items(3).toSpliced(1, 1)
  expect(focusedText()).toBe('n3')
})

test('a tree opens at its expanders, and a click beside a check box ticks it', async () => {
  open([{ id: 9, name: 'list', show: false, children: items(2) }], { childrenOf: (row) => row.children })
  expect(shownIds()).toEqual(['9'])
  await userEvent.click(grid.domNode.querySelector('button')!)
  expect(shownIds()).toEqual(['9', '1', '2'])
  for (const id of [9, 2]) await userEvent.click(grid.cellNode(id, 'show')!, { position: { x: 3, y: 9 } })
  expect(changes).toEqual([[2, 'show', true]])
})

test.each(['mouse', 'pen'] as const)('a %s drags the edge between two columns', async (movesAs) => {
  open(items(1), { showHeader: true, resizable: true })
  const widths = () =>
    Array.from(grid.domNode.querySelectorAll('.kvr-grid-resizer'), ({ parentElement }) =>
      Math.round(parentElement!.getBoundingClientRect().width),
    )
  const [first, second] = widths()
  const { left, top, width, height } = grid.domNode
    .querySelector('.kvr-grid-resizer')!
    .getBoundingClientRect()
  const [x, y] = [left + width / 2, top + height / 2]
  await press([x, y])
  await move([x + 10, y], { movesAs })
  await move([x + 20, y + 50], { movesAs })
  const dragged = widths()
  await release([x + 20, y + 50])
  await move([x + 40, y], { movesAs })
  expect([dragged, widths()]).toEqual(Array(2).fill([first! + 20, second! - 20]))
})

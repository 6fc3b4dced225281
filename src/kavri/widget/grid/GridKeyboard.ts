/** A cell by its places among the rows and columns, from 0. */
export interface CellPlace {
  row: number
  column: number
}

export interface GridKey {
  key: string
  shiftKey?: boolean
  altKey?: boolean
  metaKey?: boolean
}

export interface GridExtent {
  rows: number
  columns: number
  rightToLeft?: boolean
}

const PAGE_SKIP = 10

const ROW_STEPS: Readonly<Record<string, number>> = {
  ArrowUp: -1,
  ArrowDown: 1,
  PageUp: -PAGE_SKIP,
  PageDown: PAGE_SKIP,
  Home: Number.NEGATIVE_INFINITY,
  End: Number.POSITIVE_INFINITY,
}

const within = (value: number, count: number) => Math.max(0, Math.min(value, count - 1))

/**
 * The cell to which a key moves the focus: the same one at the edges of the grid, and none when the key
 * is left to the cell's editor. Left and Right always are.
 */
export function cellAfterKey(
  { key, shiftKey, altKey, metaKey }: GridKey,
  from: CellPlace,
  { rows, columns, rightToLeft }: GridExtent,
  editor?: 'text' | 'select' | 'check',
): CellPlace | undefined {
  if (altKey || metaKey) return undefined
  if (editor === 'select' && (key === 'ArrowUp' || key === 'ArrowDown')) return undefined
  if (key === ' ') return editor ? undefined : from
  if (Object.hasOwn(ROW_STEPS, key))
    return { row: within(from.row + ROW_STEPS[key], rows), column: from.column }
  if (key !== 'Tab' && key !== 'Enter') return undefined
  // Tab follows the order of reading, Enter goes to the right on the screen.
  const isBackward = key === 'Tab' ? shiftKey : rightToLeft
  const index = within(from.row * columns + from.column + (isBackward ? -1 : 1), rows * columns)
  return { row: Math.floor(index / columns), column: index % columns }
}

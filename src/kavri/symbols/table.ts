/** Inches between the texts of two rows. */
const LEADING = 3
/** From the middle of a row down to its baseline, in text sizes. */
const BASELINE = 0.33

export interface TableContent {
  rows: number
  /** Lengths of the longest name and of the longest value. */
  names: number
  values: number
  size: number
  lineWidth: number
  isRightToLeft: boolean
}

/** Inches from the centre of the table, y up. */
export interface TableLayout {
  width: number
  height: number
  nameColumn: { left: number; width: number }
  divider: number
  /** Where the texts of each column begin. */
  nameStart: number
  valueStart: number
  baselines: number[]
  /** Between the rows, from the top. */
  rules: number[]
}

/** The two columns of a vehicle's data: names, and values. */
export function layOutTable({
  rows,
  names,
  values,
  size,
  lineWidth,
  isRightToLeft,
}: TableContent): TableLayout {
  const width = names + values + size + 2 * lineWidth
  const rowHeight = size + LEADING
  const height = rows * rowHeight
  const nameWidth = names + size / 2 + lineWidth
  const fromStart = (distance: number) => (isRightToLeft ? width / 2 - distance : distance - width / 2)
  const tops = Array.from({ length: rows }, (_, row) => height / 2 - row * rowHeight)
  return {
    width,
    height,
    nameColumn: { left: Math.min(fromStart(0), fromStart(nameWidth)), width: nameWidth },
    divider: fromStart(nameWidth),
    nameStart: fromStart(lineWidth + size / 4),
    valueStart: fromStart(nameWidth + size / 4),
    baselines: tops.map((top) => top - rowHeight / 2 - BASELINE * size),
    rules: tops.slice(1),
  }
}

/** Inches: a table begins no taller than two lines of the diagram's text, and stays readable. */
export function initialTableTextSize(usual: number, rows: number): number {
  return Math.min(36, Math.max(10, Math.min(usual, (2 * usual) / rows)))
}

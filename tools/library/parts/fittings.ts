/** What buildings and machines have in common, about the origin. */
import {
  around,
  blob,
  circle,
  DARK,
  type Drawing,
  merged,
  rect,
  STEEL,
  type Style,
  scaled,
  segment,
  spread,
  times,
} from '../figures'

/** Behind a guard. */
export const fan = (radius: number, blades = 4): Drawing =>
  scaled(
    [
      circle(0, 0, 10, DARK),
      around(blades, blob('0,0 6.6,-2.6 9,1.4 3.6,3', STEEL)),
      merged([8, 5.4].map((r) => circle(0, 0, r, { fill: 'transparent', line: 'detail' }))),
      circle(0, 0, 1.8, STEEL),
    ],
    radius / 10,
  )

/** The joints of bricks, blocks or shingles, each row shifted by half a piece. */
export function bond(width: number, height: number, rows: number, piece: number) {
  const step = height / rows
  const [left, bottom] = [-width / 2, -height / 2]
  return merged(
    times(rows - 1, (i) => segment(left, bottom + (i + 1) * step, -left, bottom + (i + 1) * step)),
    times(rows, (i) =>
      times(Math.ceil(width / piece + (i % 2) / 2) - 1, (k) => {
        const x = left + (k + 1 - (i % 2) / 2) * piece
        return segment(x, bottom + i * step, x, bottom + (i + 1) * step)
      }),
    ),
  )
}

/** Between its rails, along the x axis. */
export const ladder = (length: number, width: number, rungs: number, style: Style = STEEL) => [
  spread(length / rungs / 2 - length / 2, length / 2 - length / rungs / 2, rungs, (x) =>
    rect(x, 0, width / 8, width, 0, style),
  ),
  [-width / 2, width / 2].map((y) => rect(0, y, length, width / 8, 0, style)),
]

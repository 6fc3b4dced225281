/**
 * What means the same has one colour in every newer drawing. A tint of its own is for what is known by it.
 * Signs and placards have the colours of `parts/plates.ts`, fires those of `parts/flames.ts`.
 */
export const PALETTE = {
  /** Warns, stops, or is painted so. */
  red: '#C62828',
  /** Blood, wine, and deep shades of red. */
  darkRed: '#9E1B1B',
  /** Bricks, containers and what is red with rust. */
  brick: '#C4573A',
  /** Seats, awnings and courts. */
  clothRed: '#C0504D',
  orange: '#FF7A1A',
  amber: '#FF9D1A',
  /** Grain, beer and canvas. */
  ochre: '#E0AE35',
  brass: '#D4A938',
  /** Warns, marks evidence, or is painted so. */
  yellow: '#FFD600',
  /** Lamps that are on, and what must differ from green in grey, too. */
  litRed: '#FF4A3D',
  litYellow: '#FFC400',
}

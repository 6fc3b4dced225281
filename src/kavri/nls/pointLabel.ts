/**
 * Label of the reference point with this index, counted from 0: each letter of the alphabet, then two
 * letters ("AA", "AB"), as the columns of a spreadsheet. The alphabet's keys are "1", "2" and so on.
 */
export function pointLabel(index: number, alphabet: Readonly<Record<number, string>>): string {
  const size = Object.keys(alphabet).length
  const last = alphabet[(index % size) + 1] ?? ''
  return index < size ? last : pointLabel(Math.floor(index / size) - 1, alphabet) + last
}

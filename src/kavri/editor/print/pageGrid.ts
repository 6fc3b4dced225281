/** A piece of the diagram along one direction, in diagram inches. */
export interface Slice {
  start: number
  length: number
  /** How far from the page's edge it begins. */
  offset: number
}

/**
 * Cuts a length into pages and centres it on them. `taken` is what the first page has less than others.
 * A remainder below half a hundredth of a page doesn't get a page of its own.
 */
export function cutIntoPages(length: number, pageLength: number, taken = 0): Slice[] {
  const pages = Math.max(1, Math.ceil(Math.round(((length + taken) / pageLength) * 100) / 100))
  const margin = Math.max(0, (pages * pageLength - taken - length) / 2)
  const slices: Slice[] = []
  let start = 0
  for (let page = 1; page <= pages; page++) {
    const room = page === 1 ? pageLength - taken - margin : pageLength
    const rest = length - start
    const slice = {
      start,
      length: page === pages ? rest : Math.min(room, rest),
      offset: page === 1 ? margin : 0,
    }
    slices.push(slice)
    start += slice.length
  }
  return slices
}

/** The frames of the emergency services' map symbols. */
import { circle, rect } from '../../figures'

export const INK = { line: 1 }
export const disc = circle(0, 0, 24)
export const square = rect(0, 0, 48, 48)

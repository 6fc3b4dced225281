/** Signs are drawn face on in their standard size, and placed at twice that so that they can be read. */
import { fileOf, type Listing } from '../../catalog'
import { BLACK, type Drawing, type Style, scaled } from '../../figures'
import { letters } from '../../parts/letters'
import { diamond, PLAIN, triangle, YELLOW } from '../../parts/plates'
import { exhibit, symbol } from '../../symbols'
import { fitted } from './marks'

const LINE = 0.9

export const sign = (name: string, paint: string, face: Drawing, more: Listing = {}) =>
  symbol(name, scaled(face, 2), { paint, line: LINE, ...more, file: `Sign_${fileOf(name, more)}` })

/** Its number or name is typed into a room so large, whose middle is `y` above the origin. */
export function blankSign(name: string, paint: string, face: Drawing, width: number, height: number, y = 0) {
  const text = { left: -width, right: width, bottom: 2 * y - height, top: 2 * y + height }
  return exhibit(name, scaled(face, 2), { paint, line: LINE, text, file: `Sign_${fileOf(name, {})}` })
}

export const metric = (name: string, paint: string, face: Drawing, more: Listing = {}) =>
  sign(name, paint, face, { ...more, file: `Metric_${fileOf(name, more)}` })

/** `side` is that of the plate; the mark is drawn for one of 30 in. */
export const warn = (name: string, mark: Drawing, side = 30, paint = YELLOW, more: Listing = {}) =>
  sign(name, paint, scaled([diamond, mark], side / 30), more)

/** Lines of text, each as wide as a diamond of 30 in has room for it. */
export const onDiamond = (height: number, ...lines: string[]) =>
  lines.map((line, i) => {
    const y = ((lines.length - 1) / 2 - i) * height * 1.4
    return letters(line, 0, y, height, BLACK, 2 * (18.4 - Math.abs(y) - height / 2))
  })

export const danger = (name: string, mark: Drawing, more: Listing = {}) =>
  metric(name, PLAIN, [triangle(90), mark], more)
/** On the lower edge of a triangle's white, as large as that room lets it be. */
export const standing = (mark: Drawing, width = 14, height = 9.6) =>
  fitted(mark, width, height, 0, height / 2 - 6)

export const discText = (text: string, height = 8.4, y = 0, style: Style = BLACK) =>
  letters(text, 0, y, height, style, 14.6)

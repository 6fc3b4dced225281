import { readFileSync } from 'node:fs'
import { createRequire } from 'node:module'
import opentype from 'opentype.js'
import svgpath from 'svgpath'
import { BLACK, boxOf, type Drawing, type Figure, type Style } from '../figures'
import { withoutOverlaps } from './joined'

const require = createRequire(import.meta.url)
const read = (file: string) => readFileSync(require.resolve(file))
const parse = (file: Uint8Array) => opentype.parse(new Uint8Array(file).buffer)

const overpass = parse(read('@fontsource/overpass/files/overpass-latin-700-normal.woff'))
const CAPITALS = overpass.charToGlyph('H').getBoundingBox().y2

interface Glyph {
  path: opentype.Path
  advanceWidth?: number
}
interface VariableFont extends opentype.Font {
  variation: { getTransform(glyph: opentype.Glyph, axes: Record<string, number>): Glyph }
}

const NOTO = '@fontsource-variable/noto-sans'
const ARABIC = `${NOTO}-arabic/files/noto-sans-arabic-arabic-wght-normal.woff2`
/** The fonts of other scripts hold every weight, and are compressed in a way that opentype.js can't read. */
const arabic = parse(await require('wawoff2').decompress(read(ARABIC)))
/** Needs no waiting once the first is read. */
const decompress: (file: Uint8Array) => Uint8Array = require('wawoff2/build/decompress_binding.js').decompress

/** The Chinese font comes in many files, each with the ranges of its characters: "U+4e00-4e05,U+4e09". */
const ranges = Object.entries<string>(JSON.parse(read(`${NOTO}-tc/unicode.json`).toString()))

function chineseFor(character: string): opentype.Font {
  const code = character.codePointAt(0)!
  const [key] = ranges.find(([, list]) =>
    list.split(',').some((range) => {
      const [first, last = first] = range
        .slice(2)
        .split('-')
        .map((digits) => Number.parseInt(digits, 16))
      return first <= code && code <= last
    }),
  )!
  return parse(decompress(read(`${NOTO}-tc/files/noto-sans-tc-${key.replace(/\W/g, '')}-wght-normal.woff2`)))
}

const bold = (font: opentype.Font, character: string) =>
  (font as VariableFont).variation.getTransform(font.charToGlyph(character), { wght: 700 })

const isLatin = (text: string) => !/[\p{Script=Arabic}\p{Script=Han}]/u.test(text)

function glyphOf(character: string): Glyph {
  if (/\p{Script=Arabic}/u.test(character)) return bold(arabic, character)
  if (/\p{Script=Han}/u.test(character)) return bold(chineseFor(character), character)
  return overpass.charToGlyph(character)
}

/** Each Arabic letter's forms: alone, at the end, and if it joins the next one at the start and between. */
const forms = new Map<string, string[]>()
for (let code = 0xfe80; code <= 0xfef4; code++) {
  const form = String.fromCharCode(code)
  const letter = form.normalize('NFKC')
  forms.set(letter, [...(forms.get(letter) ?? []), form])
}

/** Arabic letters joined, from left to right as they are drawn; other text as it is. */
function laidOut(text: string): string[] {
  const letters = [...text]
  if (!forms.has(letters[0])) return letters
  const joinsNext = (i: number) => forms.get(letters[i])?.length === 4 && forms.has(letters[i + 1])
  return letters
    .map((letter, i) => forms.get(letter)?.[Number(joinsNext(i - 1)) + 2 * Number(joinsNext(i))] ?? letter)
    .reverse()
}

function outlineOf(text: string): string {
  let x = 0
  const outlines = laidOut(text).map((character) => {
    const glyph = glyphOf(character)
    const commands = glyph.path.commands.map((command) => {
      if (command.type === 'Z') return 'Z'
      const control = command.type === 'Q' ? `${command.x1 + x},${command.y1} ` : ''
      return `${command.type}${control}${command.x + x},${command.y}`
    })
    x += glyph.advanceWidth ?? 0
    return commands
      .join('')
      .replace(/Z?M/g, 'ZM')
      .replace(/^Z(.*?)Z?$/, '$1Z')
  })
  return isLatin(text) ? outlines.join('') : withoutOverlaps(outlines.join(''))
}

/**
 * A line of text as one shape about the point, so that it needs no font where it is shown. Its height is
 * that of capitals, or of the whole word in Arabic and Chinese.
 * Letters too wide for the room are condensed, as on real signs.
 */
export function letters(
  text: string,
  x: number,
  y: number,
  height: number,
  style: Style = BLACK,
  room = 1e6,
): Figure {
  const d = outlineOf(text)
  const { left, right, ...box } = boxOf({ d, style })
  const { bottom, top } = isLatin(text) ? { bottom: 0, top: CAPITALS } : box
  const scale = height / (top - bottom)
  const placed = svgpath(d)
    .translate(-(left + right) / 2, -(bottom + top) / 2)
    .scale(Math.min(scale, room / (right - left)), scale)
    .translate(x, y)
  return { d: placed.toString(), style }
}

/** Lines of text about the origin, `step` from one to the next. */
export const lettering = (
  height: number,
  step: number,
  room: number,
  style: Style,
  ...lines: string[]
): Drawing =>
  lines.map((line, i) => letters(line, 0, ((lines.length - 1) / 2 - i) * step, height, style, room))

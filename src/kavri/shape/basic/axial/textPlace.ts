import { textMargin, textPosition } from '../../../tenum'
import type { GeomAlign } from '../../../utility/GeomAlign'
import { GeomAlignRect } from '../../../utility/GeomAlignRect'
import { GeomRect } from '../../../utility/GeomRect'
import { isStrictlyBetween, normalizeAngleDeg, round } from '../../../utility/UtilityMath'

export interface TextOnLine {
  position: number
  size: number
  /** Of the longest line of the text. */
  length: number
  pathLength: number
  /** What the text stays clear of on both sides of the path. */
  pathWidth: number
  /** Widths of the arrowheads; 0 at an end without one. */
  startTerminator: number
  stopTerminator: number
}

const STARTS: number[] = [textPosition.topLeft, textPosition.bottomLeft]
const MIDDLES: number[] = [textPosition.topMiddle, textPosition.bottomMiddle]
const RIGHT_SIDE: number[] = [textPosition.bottomLeft, textPosition.bottomMiddle, textPosition.bottomRight]
/** From the tip of an arrowhead to its widest part, in its widths. */
const DEPTH = 1.5

/** Places a text beside the path, to read along it and never upside down. More lines grow away from it. */
export function placeText(
  text: TextOnLine,
  alignAt: (distance: number, normal: number) => GeomAlign | undefined,
): GeomAlignRect | undefined {
  const { position, size, length } = text
  const isRight = RIGHT_SIDE.includes(position)
  const along = getDistance(text)
  const beside = getPathWidth(text, along) / 2 + size / 2 + textMargin.y * size
  const align = alignAt(along, isRight ? -beside : beside)
  if (!align) return undefined
  const direction = round(normalizeAngleDeg(align.rotateDeg), 4)
  const turnsOver = isStrictlyBetween(direction, 90, 270)
  return new GeomAlignRect({
    rAlign: new GeomRect({ x: 0, y: 0, width: length, height: size }).CenterAt(align.ptAlign),
    rotateDeg: turnsOver ? direction - 180 : direction,
    alignVert: turnsOver === isRight ? 'bottom' : 'top',
  })
}

/** From the start of the path to the middle of the text. */
function getDistance({ position, pathLength, length, size }: TextOnLine): number {
  const fromEnd = length / 2 + textMargin.x * size
  if (MIDDLES.includes(position)) return pathLength / 2
  return STARTS.includes(position) ? fromEnd : pathLength - fromEnd
}

/** Beside an arrowhead, the path is as wide as that. */
function getPathWidth(text: TextOnLine, along: number): number {
  const { length, pathLength, pathWidth, startTerminator, stopTerminator } = text
  const meetsStart = along - length / 2 < DEPTH * startTerminator
  const meetsStop = along + length / 2 > pathLength - DEPTH * stopTerminator
  return Math.max(pathWidth, meetsStart ? startTerminator : 0, meetsStop ? stopTerminator : 0)
}

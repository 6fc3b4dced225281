import { type ChangeAspectType, Color, changeAspectType, clusterTextPosition } from '../tenum'
import { isNonEmptyString } from '../utility/Utility/values'
import { colorOutside } from './insideText'

/** For each symbol, the one that shows its next aspect. */
export type SymbolRings = Readonly<Record<string, unknown>>

/** Any direction but "next" goes back. */
export function nextInRing(
  rings: SymbolRings,
  source: unknown,
  direction: ChangeAspectType = changeAspectType.next,
): string | undefined {
  if (!isNonEmptyString(source)) return undefined
  if (direction !== changeAspectType.next) return Object.keys(rings).find((name) => rings[name] === source)
  const next = rings[source]
  return isNonEmptyString(next) ? next : undefined
}

export interface LabelPlace {
  position: number | undefined
  color: string | undefined
  /** The colour that it had inside a symbol, while it stands outside. */
  insideColor: string | undefined
}

const INSIDE = clusterTextPosition.centerPosition

/**
 * Where a label goes in another aspect, given the positions that the two offer. One that had to leave the
 * symbol goes back in as soon as it can; after a half turn it stays on the same side of the screen.
 */
export function carryLabel(
  label: LabelPlace,
  offered: { before: readonly number[]; after: readonly number[] },
  isHalfTurn = false,
): LabelPlace {
  const wasInside = label.position === INSIDE
  const waiting = offered.before.includes(INSIDE) ? undefined : label.insideColor
  const insideColor = (wasInside ? label.color?.toUpperCase() : waiting) || undefined
  const outside = wasInside ? offered.after[0] : label.position
  const turned = isHalfTurn && outside !== undefined && outside < INSIDE ? (outside + 2) % 4 : outside
  const wanted = (wasInside || insideColor) && offered.after.includes(INSIDE) ? INSIDE : turned
  const position = offered.after.find((one) => one === wanted) ?? offered.after[0]
  if (position === INSIDE) return { position, color: insideColor ?? label.color, insideColor: undefined }
  return { position, color: wasInside ? colorOutside(label.color) : label.color, insideColor }
}

export interface Paint {
  fill: string | undefined
  /** The paint of a vehicle while its underside is shown. */
  fillPainted: string | undefined
}

/** A vehicle keeps its paint in every aspect but the underside. `ownFill` is that of the new drawing. */
export function carryPaint(paint: Paint, subClass: unknown, ownFill: string | undefined): Paint {
  const painted = paint.fillPainted || paint.fill
  if (subClass === 'bottom') return { fill: ownFill || Color.white, fillPainted: painted }
  return { fill: painted || ownFill, fillPainted: undefined }
}

const END_VIEWS: unknown[] = ['front', 'rear']

/** How much larger than it was drawn a vehicle is shown, along its drawing and across it. */
export interface ViewScale {
  along: number
  across: number
}

export interface CarriedScale {
  scale: ViewScale
  /** While an end is seen, the scale with which the vehicle was last seen from above or from a side. */
  lengthwise: ViewScale | undefined
}

/**
 * Seen from an end, a vehicle is as wide as it was from above, and its length waits until it shows again.
 * Whoever then resizes the whole end resizes the length with it.
 */
export function carryScale(
  { scale, lengthwise }: CarriedScale,
  [before, after]: readonly [unknown, unknown],
): CarriedScale {
  const [wasEnd, isEnd] = [before, after].map((subClass) => END_VIEWS.includes(subClass))
  if (wasEnd === isEnd) return { scale, lengthwise }
  if (isEnd) return { scale: { along: scale.across, across: scale.across }, lengthwise: scale }
  if (!lengthwise) return { scale, lengthwise }
  const isUniform = Math.abs(scale.along / scale.across - 1) < 1e-6
  const along = lengthwise.along * (isUniform ? scale.across / lengthwise.across : 1)
  const showsWidth = after === 'top' || after === 'bottom'
  return { scale: { along, across: showsWidth ? scale.along : scale.across }, lengthwise: undefined }
}

/** How a part of a symbol is turned and stretched, by its key. */
export interface PartTurn {
  key: number
  rotation: number
  scale: number
}

/** The scale with which a vehicle stays as long as it was. Seen from an end, its length doesn't show. */
export function lengthKeepingScale(subClasses: readonly unknown[], before: number, after: number): number {
  const factor = before / after
  const differs = factor > 0 && Number.isFinite(factor) && Math.abs(factor - 1) > 0.01
  return differs && !subClasses.some((subClass) => END_VIEWS.includes(subClass)) ? factor : 1
}

export interface Renaming {
  name: string
  /** Its earlier names. */
  hist?: readonly string[]
}

/** One step only, by the first entry that fits. */
export function currentName(map: readonly Renaming[], source: string): string {
  return map.find(({ hist }) => hist?.includes(source))?.name || source
}

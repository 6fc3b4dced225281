import { currentName, nextInRing } from '../../symbols/aspects'
import { type ChangeAspectType, kvrMeta, symbolClass } from '../../tenum'
import { isNonEmptyString } from '../../utility/Utility'
import { kavri } from '../engine'
import type { ShapeAgent } from '../types'

// What a symbol knows of the file in the library that it was made from.

/** A vehicle, or another party to the incident. */
export function isUnit(symbol: ShapeAgent): boolean {
  return symbol.getMetadata(kvrMeta.symbolClass) === symbolClass.unit
}

/** Groups of the user's own shapes aren't. */
export function isFromLibrary(symbol: ShapeAgent): boolean {
  return isUnit(symbol) || isNonEmptyString(symbol.getMetadata(kvrMeta.source))
}

const SCALE_BAR = 'Scale_Bar_'

/** In old diagrams and favorites, too, it must be as long as it says. */
export function isScaleBar(symbol: ShapeAgent): boolean {
  return String(symbol.getMetadata(kvrMeta.source)).startsWith(SCALE_BAR)
}
export const SCALE_BAR_DATA = `metadata[s${kvrMeta.source}^="${SCALE_BAR}"]`

export function findAspect(symbol: ShapeAgent, direction?: ChangeAspectType): string | undefined {
  return nextInRing(kavri.diagramManager.symbolRings, symbol.getMetadata(kvrMeta.source), direction)
}

/** For old symbols, whose files may have other names by now. */
export function renameSource(symbol: ShapeAgent): void {
  const source = symbol.getMetadata(kvrMeta.source)
  if (!isNonEmptyString(source)) return
  symbol.setMetadata(kvrMeta.source, currentName(kavri.diagramManager.symbolRenameMap, source))
}

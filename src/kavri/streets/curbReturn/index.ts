/** The rounded corners where the borders of two streets cross, as functions over plain records. */
export {
  getBreakLineAlternateStreet,
  getBreakLineType1,
  getBreakLineType3,
  getBreakLineType4,
} from './breakLines'
export { computeDragConstraints } from './constraints'
export { isBeyondApex } from './corner'
export { computeRenderPath } from './curve'
export { getFillPathData } from './fill'
export { createCurbReturn, resetCurbReturn, resetSetbacks } from './fit'
export { isBorderOffsetInSetback, negotiateOverlap, overlaps } from './overlap'
export { applyOverpass } from './overpass'

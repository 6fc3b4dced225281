/*
 * Gives the drawing its colors and style names as plain strings, grouped by use: a palette to
 * choose from, two keywords, the engine's own marks, and CSS classes. The groups pass through
 * `frozen`, so a write to them throws in module code and a lookup of an unknown name gives
 * undefined. A palette that is listed by its entries keeps the order written here.
 */
import { frozen } from './frozen'

/** The palette, in the order of its swatches. */
export const Color = frozen({
  white: '#FFFFFF',
  black: '#000000',
  whiteSmoke: '#F5F5F5',
  lightGray: '#DCDCDC',
  silver: '#C0C0C0',
  gray: '#808080',
  slateGray: '#708090',
  red: '#FF0000',
  darkRed: '#8B0000',
  fireBrick: '#B22222',
  salmon: '#FA8072',
  blue: '#0000FF',
  dodgerBlue: '#1E90FF',
  lightSteelBlue: '#B0C4DE',
  lightBlue: '#ADD8E6',
  midnightBlue: '#191970',
  brown: '#A52A2A',
  saddleBrown: '#8B4513',
  tan: '#D2B48C',
  wheat: '#F5DEB3',
  green: '#008000',
  darkGreen: '#006400',
  oliveDrab: '#6B8E23',
  darkSeaGreen: '#8FBC8F',
  yellow: '#FFFF00',
  lemonChiffon: '#FFFACD',
  khaki: '#F0E68C',
  gold: '#FFD700',
  orange: '#FFA500',
  coral: '#FF7F50',
  purple: '#800080',
  darkSlateBlue: '#483D8B',
  pink: '#FFC0CB',
  paleVioletRed: '#DB7093',
})

export const TransparentColor = 'transparent'
/**
 * Valid as an SVG paint, not as a CSS color. An element filled with `none` has no painted inside
 * for the pointer to hit, while a `transparent` fill still counts as painted.
 */
export const NoColor = 'none'

/**
 * The endings of the `streetFill_` names are the values of `surfaceType`, so the two have to
 * change together.
 */
export const customColor = frozen({
  connectionPoint: '#FF6565',
  defaultHandleFill: '#00ff00',
  dimensionLine: '#4275b7',
  defaultHandleStroke: '#232323',
  dimensionText: '#4275b7',
  curveHandleFill: '#00ff00',
  snapGuide: '#FF6565',
  curveHandleStroke: '#232323',
  wallAligned: '#008000',
  dragEffectHandle: '#00ff00',
  wallNotAligned: '#FF6565',
  doubleBarHandle: '#00ff00',
  wallOpeningStroke: '#808080',
  dropTarget: '#aaebaa',
  stripeHighlight: '#aaebaa',
  defaultSelectionMarks: '#aaebaa',
  streetFill_paved: '#FFFFFF',
  streetStripeSelectionMarks: '#aaebaa',
  streetFill_gravel: '#DCDCDC',
  streetDirectionArrow: '#4275b7',
  streetFill_dirt: '#FFF2D8',
  grass: '#4DBD33',
  watermarkText: '#333333',
})

/** Style classes, and the title of the style sheet of the drawing. */
export const CSS = frozen({
  styleSheetTitle: 'kvr-svg-styles',
  selectionLineClass: 'kvr-selection-line',
  lassoLineClass: 'kvr-lasso-line',
  viewLineClass: 'kvr-view-line',
  stripeDropTargetClass: 'kvr-stripe-drop-target',
  stripeSelectionClass: 'kvr-stripe-selection',
  dropTargetClass: 'kavriDndTarget',
})

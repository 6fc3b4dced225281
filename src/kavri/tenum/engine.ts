/*
 * Names the codes and words by which parts of the engine tell each other what is going on: results
 * of drawing, handles, transactions, stacking order, transforms. Most groups have a type beside
 * them that is the union of their values, so a new member widens its type without a second edit.
 * The numbers of different groups overlap and are plain numbers at run time, so a code means
 * something only together with its group. `shapeOrder` and `streetIntersectionLocation` are also
 * compared with released.txt by the test of this folder.
 */
import { frozen, type ValueOf } from './frozen'

/** What a shape being drawn answers to a pointer event. */
export const DrawStatus = frozen({
  CONTINUE: 0,
  COMPLETE: 1,
  CANCEL: 2,
})

/**
 * The literal union 0 | 1 | 2. CONTINUE is 0 and therefore falsy, so compare with the member
 * instead of testing for truth.
 */
export type DrawResult = ValueOf<typeof DrawStatus>

/** What a drag of a handle does; also selects its glyph. */
export const HandleBehavior = frozen({
  endPointDrag: 0,
  arcCurve: 1,
  resizeProportional: 2,
  resizeNonProportional: 3,
  rotate: 4,
  offset: 5,
  shapeDrag: 6,
  firstAndLastPointDrag: 7,
  patternBreak: 12,
  borderWidthPos: 13,
  borderWidthNeg: 14,
  segmentStretchStart: 15,
  segmentStretchStop: 16,
  offsetArcPathStart: 17,
  offsetArcPathStop: 18,
  offsetArcPathTransition: 19,
  offsetArcTransitionRadius: 20,
  streetName: 21,
  cropProportional: 22,
  cropNonProportional: 23,
  transitionStripeEndpoint: 24,
  stripeSetback: 25,
})

/**
 * Not interchangeable with `HandleIndex`, although names recur: `offsetArcPathStart` is 17 as a
 * behavior and 7 as an index. The compiler accepts that 7 here, because it is also the code of
 * `firstAndLastPointDrag`.
 */
export type HandleBehaviorCode = ValueOf<typeof HandleBehavior>

/** Indexes of handles that keep theirs however many others a shape shows. */
export const HandleIndex = frozen({
  offsetArcPathStart: 7,
  offsetArcPathStop: 8,
  offsetArcPathTransition: 9,
  patternBreak: 12,
  streetName: 101,
})

/**
 * The codes run from 0 to 39 without a gap. Unlike a TypeScript enum, the group has no way back
 * from a number to its name.
 */
export const TransactionType = frozen({
  notDefined: 0,
  shapeAdd: 1,
  shapeDelete: 2,
  shapeDrag: 3,
  shapeHandleDrag: 4,
  shapeCloneDrag: 5,
  shapeOffset: 6,
  shapeRotate: 7,
  shapeScale: 8,
  shapeArrange: 9,
  shapeStyle: 10,
  streetMod: 11,
  textSize: 12,
  shapeChange: 13,
  shapeSetTextContent: 14,
  shapeSetTextPosition: 15,
  parkingStallSetStyle: 16,
  templateSelect: 17,
  layerChange: 18,
  shapeDrawStart: 19,
  shapeDrawComplete: 20,
  shapesGroup: 21,
  shapeUngroup: 22,
  eraseAndStartOver: 23,
  shapeFlip: 24,
  shapeRingNext: 25,
  alignGridToShape: 26,
  shapeFeatureChange: 27,
  shapeUpgrade: 28,
  shapePaste: 29,
  setMap: 30,
  removeMap: 31,
  setMapLocation: 32,
  setMapOpacity: 33,
  setMapConfiguration: 34,
  viewActivate: 35,
  loadDiagram: 36,
  shapeDrawResume: 37,
  moveStructures: 38,
  shapeTransform: 39,
})

export type TransactionKind = ValueOf<typeof TransactionType>

/** Order groups within a layer: a higher group is drawn above a lower one. */
export const shapeOrder = frozen({
  lasso: 1,
  defaultOrder: 0,
  structure: -5,
  street: {
    paved: -10,
    gravel: -20,
    dirt: -30,
  },
  bottomMost: -40,
})

/** Added to the order group of a street's surface type. */
export const streetShapeOrderOffset = frozen({
  surface: -1,
  dropTarget: 1,
  curbReturn: 2,
})

export const shapeArrangeActivity = frozen({
  addShape: 'addShape',
  sendToBack: 'sendToBack',
  bringToFront: 'bringToFront',
})

/**
 * Both dirty states are truthy, so a test for truth covers them together, while a comparison with
 * `dirty` misses `dirtyAPI`.
 */
export const diagramDirtyState = frozen({
  clean: 0,
  dirty: 1,
  dirtyAPI: 2,
})

export type DiagramDirtyState = ValueOf<typeof diagramDirtyState>

/**
 * Two members are named differently from their words: `drawNew` holds 'new', so looking up 'new'
 * in the group finds nothing.
 */
export const drawAction = frozen({
  preDraw: 'preDraw',
  drawNew: 'new',
  drawResume: 'resume',
})
/**
 * The first value that travels on `Topic.activateDraw`.
 */
export type DrawAction = ValueOf<typeof drawAction>

export const transformType = frozen({
  align: 'align',
  dragHandle: 'dragHandle',
  dragShape: 'dragShape',
  offset: 'offset',
  rotate: 'rotate',
  rotateAbsolute: 'rotateAbsolute',
})

export type TransformType = ValueOf<typeof transformType>

export const flipType = frozen({
  vertical: 'vertical',
  horizontal: 'horizontal',
})

export type FlipType = ValueOf<typeof flipType>

export const changeAspectType = frozen({
  next: 'next',
  prev: 'prev',
})

export type ChangeAspectType = ValueOf<typeof changeAspectType>

export const exportTarget = frozen({
  clipboard: 'clipboard',
  file: 'file',
})

export type ExportTarget = ValueOf<typeof exportTarget>

/**
 * Browsers also report 'pen' as a pointer type, which is no member here, so their value can't be
 * taken over unchecked.
 */
export const pointerDevice = frozen({
  touch: 'touch',
  mouse: 'mouse',
  auto: 'auto',
})

export type PointerDevice = ValueOf<typeof pointerDevice>

export const shapeDimensionName = frozen({
  width: 'width',
  height: 'height',
  length: 'length',
  radius: 'radius',
  cornerRadius: 'cornerRadius',
  chord: 'chord',
  ordinate: 'ordinate',
  rotation: 'rotation',
  setbacks: 'setbacks',
})

export const attachmentType = frozen({
  image: 'image',
  document: 'document',
  video: 'video',
})

export type AttachmentType = ValueOf<typeof attachmentType>

/**
 * Counts from 1, so each member is truthy and 0 or undefined can be told from all of them.
 */
export const streetBreakLineType = frozen({
  opposingCurbReturnsTwoThroughStreets: 1,
  opposingCurbReturnsMidStreet: 2,
  unmatchedCurbReturnToOppositeSide: 3,
  opposingCurbReturnsDifferentStreets: 4,
})

export type StreetBreakLineType = ValueOf<typeof streetBreakLineType>

/**
 * A new number for an existing member fails the comparison with released.txt.
 */
export const streetIntersectionLocation = frozen({
  streetStart: 1,
  streetStop: 2,
  streetMid: 3,
  streetBothEnds: 4,
})

export type StreetIntersectionLocation = ValueOf<typeof streetIntersectionLocation>

/**
 * These are keys in the user's browser: after a rename, what was kept under the old key is no
 * longer found.
 */
export const localStorageKeys = frozen({
  errors: 'ruverrors',
})

/** Media types of pictures that can be placed in a diagram. */
export const imageFileTypeRegEx = /image\/(jpeg|gif|png|tiff)$/

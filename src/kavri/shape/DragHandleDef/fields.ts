import type { HandleBehaviorCode } from '../../tenum'
import type { GeomAlignRect } from '../../utility/GeomAlignRect'
import type { GeomPoint } from '../../utility/GeomPoint'

/** A point by which a shape is changed: where it is, what a drag of it does, how it looks. */
export interface DragHandleFields {
  /** The top-level shape that the handle belongs to. */
  idShape?: string
  idHandle?: string
  index?: number
  behavior?: HandleBehaviorCode
  /** Where handles overlap, those with the lower number stay. */
  priority?: number
  /** In diagram inches. */
  ptUser?: GeomPoint
  rotationDeg?: number
  /** An outline shown with the handle: path data in inches, and the transform to device pixels. */
  dragEffectPathData?: string
  dragEffectTransform?: string
  /** The path that the dragged point stays on. */
  dragConstraintPathData?: string
  /** The outline by which the whole shape is dragged. */
  largeHandleAlign?: GeomAlignRect
  componentKey?: string
  /** Key of the street stripe that the handle belongs to, and which of its two lines. */
  dragStripe?: number
  stripePart?: string
  /** Tells handles of one stripe apart: its turn bay, section or intersection area. */
  dragIndex?: number
  /** Point texts: the handle's place, and the end of the stripe's undisplaced line. */
  ptHandle?: string
  ptAxisRef?: string
  /** Rounds the distance of a constrained point from the reference, a point text. */
  roundingFunction?: (distance: number) => number
  ptRoundingRef?: string
  /** Index of the handle's record in the owner's `handles` metadata. */
  handleDefIndex?: number
}

/** A record in the `handles` metadata of a shape whose handles run along a path. */
export interface HandleRecord {
  /** Point texts. */
  ptRef: string
  ptHandle: string
  /** Degrees. */
  handleRotation: number | null
  transform: string
}

import type { GeomPoint } from '../../utility/GeomPoint'
import type { WithText } from '../mixins/_MixinText'
import type { MenuItem, ShapeAgent } from '../types'

/** Operations of closed paths. */
export type SegmentEdit = 'smoothPath' | 'deleteSegment' | 'mergeSegment' | 'splitSegment'

/** A path that can't be edited so lacks the operation. False means that it stayed as it was. */
export type SegmentEdits = Partial<Record<SegmentEdit, (...args: number[]) => unknown>>

/** What the core of a cluster may be able to do, depending on its kind. */
export type ClusterCore = ShapeAgent &
  Partial<WithText> &
  SegmentEdits & {
    getPreserveAspectRatio?(): boolean
    setPreserveAspectRatio?(keep: boolean): void
    alignToMap?(): void
    getLocation?(): object | undefined
    getXScale?(): number
    getYScale?(): number
    cloneChildShapes?(): SVGElement[]
    addCustomSegmentMenus?(items: MenuItem[], pt: GeomPoint): void
  }

import type { GeomPoint } from '../../../utility/GeomPoint'
import type { Matrix } from '../../../utility/Matrix'
import type { WithText } from '../../mixins/_MixinText'
import type { MenuItem, ShapeAgent } from '../../types'

/** What the core of a cluster may be able to do, depending on its kind. */
export type ClusterCore = ShapeAgent &
  Partial<WithText> & {
    getPreserveAspectRatio?(): boolean
    setPreserveAspectRatio?(keep: boolean): void
    alignToMap?(): void
    getLocation?(): object | undefined
    getXScale?(): number
    getYScale?(): number
    cloneChildShapes?(outer?: Matrix): SVGElement[]
    addCustomSegmentMenus?(items: MenuItem[], pt: GeomPoint): void
  }

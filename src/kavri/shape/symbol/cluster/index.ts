import { nls } from '../../../nls'
import {
  agentName,
  kvrMeta,
  type SymbolAlignInfo,
  strokePattern,
  symbolAlignInfo,
  Topic,
  textHorizontalAlign,
  textVerticalAlign,
} from '../../../tenum'
import { publish } from '../../../topic'
import type { GeomPoint } from '../../../utility/GeomPoint'
import type { AffineMatrix } from '../../../utility/Matrix'
import { normalizeAngleDeg } from '../../../utility/UtilityMath'
import { registerShape } from '../../agents'
import type { MenuItem } from '../../types'
import { NumberedCluster } from './numbered'
import { showOutlineOnly } from './outlineOnly'
import { upgradeFirstVersion } from './upgrade'

/** What must be added to an alignment so that this side of the symbol faces it. */
const FACING: Record<SymbolAlignInfo, number> = {
  [symbolAlignInfo.top]: 0,
  [symbolAlignInfo.bottom]: 180,
  [symbolAlignInfo.left]: 270,
  [symbolAlignInfo.right]: 90,
}

/** Turns one piece of geometry into a shape with text, style and behaviour. */
export class Cluster extends NumberedCluster {
  override version = 3
  override propertyUI = 'ClusterPropertyUI'

  override initStart(): boolean {
    return this.initCoreMixin()
  }
  override initNew(): boolean {
    this.setMetadata(kvrMeta.strokePattern, strokePattern.solid)
    this.setMetadata(kvrMeta.autoNumber, false)
    this.setMetadata(kvrMeta.textHorizontalAlign, textHorizontalAlign.center)
    this.setMetadata(kvrMeta.textVerticalAlign, textVerticalAlign.middle)
    return true
  }
  override upgrade(storedVersion: number): boolean {
    if (storedVersion === 1) upgradeFirstVersion(this.core)
    return true
  }
  override initComplete(): boolean {
    this.initializeTextPosition(this.getTextPosition())
    this.inner.initComplete?.()
    return true
  }
  override onShapeAdd(): boolean {
    this.refreshNonCoreElements()
    return true
  }

  override isGroupable(): boolean {
    return true
  }
  override isDropTarget(kind: string, subKind: string): boolean {
    return kind === 'addText' && subKind === 'unit'
  }

  override isAlignable(): boolean {
    return !!this.getSymbolAlign()
  }
  override setAlignmentRotation(angleDeg: number): boolean {
    const side = this.getMetadata<SymbolAlignInfo>(kvrMeta.symbolAlignInfo)
    const extra = side && Object.hasOwn(FACING, side) ? FACING[side] : 0
    return super.setAlignmentRotation(normalizeAngleDeg(angleDeg + extra))
  }

  showOutlineOnly(): void {
    showOutlineOnly(this.node)
  }

  override getCustomMenuItems(pt: GeomPoint): MenuItem[] {
    const items: MenuItem[] = []
    const inPath = pt.clone()
    inPath.rotateDeg(-this.getRotation(), { x: 0, y: 0 })
    this.inner.addCustomSegmentMenus?.(items, inPath)
    if (this.inner.getAgentName() === agentName.image) return items
    const run = () => publish(Topic.cmdShapeShowOutline)
    return [...items, { id: 'showOutline', label: nls.core.showOutline, run }]
  }

  override cloneAsTopLevelShape(matrix: AffineMatrix): SVGElement | undefined {
    return this.cloneAroundCore(matrix)
  }

  /** The parts of the core, and a label beside it, as shapes of their own. */
  unGroup(): SVGElement[] {
    const parts = this.inner.cloneChildShapes?.() ?? []
    for (const part of parts) this.applyStyleTo(part)
    const text = this.getTextAgent()
    const label = text?.node.parentNode === this.node && this.hasTextContent() && text.cloneAsTextWrap()
    return label ? [...parts, label] : parts
  }
}

registerShape(agentName.cluster, Cluster)

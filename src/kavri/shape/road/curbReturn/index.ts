import { kavri } from '../../../kavri'
import type { CurbReturn } from '../../../streets/engine/net'
import { agentName, role } from '../../../tenum'
import { UserSettings } from '../../../utility/UserSettings'
import { createSvgElement } from '../../../utility/UtilitySvg'
import { agentOf, registerShape } from '../../agents'
import type { ActionButtonDefs, MenuItem } from '../../types'
import type { BorderStyle } from './base'
import { EditedCurbReturn } from './editing'
import { appendDebugAids, createApexMarker, createMarks } from './marks'
import { createCurveParts } from './parts'

export type { BorderStyle } from './base'

/** The rounded curb line between the borders of two streets. It comes and goes with their crossing. */
export class CurbReturnShape extends EditedCurbReturn {
  override initExisting(): boolean {
    this.refreshApexMarker()
    return true
  }
  override beforeStore(): void {
    this.deleteComponent(role.apex)
  }
  override isReadyToStore(): boolean {
    return !this.getComponent(role.apex)
  }

  override setCurbReturn(curbReturn: CurbReturn, borders: readonly BorderStyle[]): void {
    super.setCurbReturn(curbReturn, borders)
    this.refreshApexMarker()
  }

  /** The apex is marked for users who ask for it, unless the selection marks show it. */
  refreshApexMarker(isSelected = kavri.diagramManager.isShapeSelected(this.getId())): void {
    this.deleteComponent(role.apex)
    const apex = this.getPointApex()
    if (apex && !isSelected && UserSettings.getSetting('showCurbReturnApex'))
      this.node.append(createApexMarker(apex))
  }
  override notifySelected(): void {
    this.refreshApexMarker(true)
  }
  override notifyUnselected(): void {
    this.refreshApexMarker(false)
  }

  override getSelectionMarksShape(): SVGElement | undefined {
    const [apex, start, stop] = [this.getPointApex(), this.getPointStart(), this.getPointStop()]
    if (this.isHidden() || !apex || !start || !stop) return undefined
    const marks = createMarks(this.getCurve(), apex, start, stop)
    const corner = kavri.config.intersectionDebug && this.getCorner()
    if (corner) appendDebugAids(marks, corner)
    return marks
  }
  override getActionButtonDefs(): ActionButtonDefs | undefined {
    const [start, stop] = [this.getPointStart(), this.getPointStop()]
    if (!start || !stop) return undefined
    if (stop.x < start.x) return stop.y < start.y ? { tr: start, bl: stop } : { br: start, tl: stop }
    return stop.y < start.y ? { tl: start, br: stop } : { tr: stop, bl: start }
  }

  override supportsFullShapeEditorOps(): boolean {
    return false
  }
  override canArrange(): boolean {
    return false
  }
  override onShapeWillArrange(): void {}
  override canFlip(): boolean {
    return false
  }
  override canDelete(): boolean {
    return false
  }
  override canCutCopy(): boolean {
    return false
  }
  override canBeInsideStructure(): boolean {
    return false
  }
  override buildContextMenu(): MenuItem[] {
    return []
  }
}

registerShape(agentName.curbReturn, CurbReturnShape)

/** A new corner, not yet in the document. */
export function createCurbReturnShape(curbReturn: CurbReturn, borders: readonly BorderStyle[]): SVGElement {
  const shape = createSvgElement('g', null, agentName.curbReturn)
  shape.append(...createCurveParts())
  agentOf<CurbReturnShape>(shape).setCurbReturn(curbReturn, borders)
  return shape
}

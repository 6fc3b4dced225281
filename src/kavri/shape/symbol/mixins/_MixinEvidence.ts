/*
 * Ties evidence items to a symbol: their ids sit in its metadata, and a text child shows the label
 * that goes with them. Both are written in one place, the setter of the list, which refreshing and
 * removing also go through. Adding a shape, undo and redo refresh every holder inside the node,
 * members of a group included, once the host has set its evidence. Storing without external links
 * empties the same holders. The label's first position and its placement rectangle both start from
 * the highest corner of the body.
 */
import { type Association, type EvidenceRecord, knownEvidence, readEntries } from '../../../symbols/evidence'
import { Color, kvrMeta, role, svgAttr } from '../../../tenum'
import { GeomAlignRect } from '../../../utility/GeomAlignRect'
import type { GeomPoint } from '../../../utility/GeomPoint'
import { GeomRect } from '../../../utility/GeomRect'
import { round } from '../../../utility/UtilityMath'
import { createTextShape } from '../../basic/text/create'
import { writeAttributes } from '../../elements'
import { kavri } from '../../engine'
import { mixin } from '../../mixin'
import type { WithCore } from '../../mixins/_MixinCore'
import type { WithLifeCycle } from '../../mixins/_MixinLifeCycle'
import type { WithTextBase } from '../../mixins/_MixinTextBase'
import type { WithViewVisibility } from '../../mixins/_MixinViewVisibility'
import { asEvidenceHolder, type EvidenceHolder, playing } from '../../roles'
import type { _ShapeBase, StoreArguments } from '../../ShapeBase'
import { registerShapeTextRole } from '../../textRoles'
import { getViewFontSize } from '../../viewFontSize'

declare module '../../../kavri' {
  interface Kavri {
    /** Absent until the host sets it: so long, symbols keep what they were loaded with. */
    availableEvidence?: EvidenceRecord[]
  }
}

/** Inches, where no view says how large texts are. */
const LABEL_SIZE = 12
/** Room around the label, in text sizes. */
const MARGIN = 0.3

/** Items of the host's evidence are tied to the symbol; a label at its highest corner shows their codes. */
export interface WithEvidence extends EvidenceHolder {
  /** Keeps those that the host knows. */
  setEvidenceItemAssocArray(entries: readonly Association[] | undefined): void
  getEvidenceTextContent(): string
  getEvidenceTextSize(): number | undefined
  setEvidenceTextSize(size: number): void
  getEvidenceTextPlacementRect(height: number, width: number): GeomAlignRect
  /** Of all that the symbol covers. */
  getBodyCorners(): GeomPoint[]
}

// The method is named by a string here, so renaming it means changing this line as well.
registerShapeTextRole(role.evidenceText, 'getEvidenceTextPlacementRect')

type Needs = _ShapeBase & WithCore & WithLifeCycle & WithTextBase & WithViewVisibility

export const _MixinEvidence = mixin<WithEvidence, Needs>([], (Base) => {
  abstract class Evidence extends Base implements WithEvidence {
    getEvidenceItemAssocArray(): Association[] {
      return readEntries(this.getMetadata(kvrMeta.evidenceItemAssocArray)).map(({ id }) => ({ id }))
    }
    setEvidenceItemAssocArray(entries: readonly Association[] | undefined) {
      const { kept, label } = knownEvidence(readEntries(entries), kavri.availableEvidence ?? [])
      // With nothing kept, the entry becomes undefined instead of an empty list, which
      // refreshEvidence would take for evidence since an empty array is truthy.
      this.setMetadata(kvrMeta.evidenceItemAssocArray, kept.length ? kept : undefined)
      if (label) this.setRoleTextContent(label, role.evidenceText, () => this.createEvidenceTextChild())
      else this.deleteTextChild(role.evidenceText)
    }
    removeEvidenceItemAssocArray() {
      this.setEvidenceItemAssocArray([])
    }
    refreshEvidence() {
      // The setter falls back to an empty list when the host has set none. Without this check,
      // evidence that came with the diagram would be matched against nothing.
      if (!kavri.availableEvidence || !this.getMetadata(kvrMeta.evidenceItemAssocArray)) return false
      const before = this.getEvidenceTextContent()
      this.setEvidenceItemAssocArray(this.getEvidenceItemAssocArray())
      return this.getEvidenceTextContent() !== before
    }

    /**
     * followHost always returns true, so the result is that of super, and a shape that super turns
     * down is not refreshed.
     */
    override onShapeAdd() {
      return super.onShapeAdd() && this.followHost()
    }
    override onChangeUndo() {
      return super.onChangeUndo() && this.followHost()
    }
    override onChangeRedo() {
      return super.onChangeRedo() && this.followHost()
    }
    private followHost() {
      if (kavri.availableEvidence) for (const holder of this.findHolders()) holder.refreshEvidence()
      return true
    }
    /** Those that have any: the symbol itself, and the members of a group. */
    private findHolders() {
      const lists = this.node.querySelectorAll(`metadata > ${kvrMeta.evidenceItemAssocArray}`)
      // The selector matches the list itself: its parent is the metadata, and the parent of that
      // is the node of the symbol that owns it.
      const owners = Array.from(lists, (list) => list.parentElement!.parentElement!)
      return playing(asEvidenceHolder, owners)
    }

    override beforeStore(...output: StoreArguments) {
      super.beforeStore(...output)
      const [, , options] = output
      if (options?.excludeExternalLinks)
        for (const holder of this.findHolders()) holder.removeEvidenceItemAssocArray()
    }
    /**
     * Evidence anywhere in the node, also in a member of a group, makes the answer false.
     */
    override isReadyToStore() {
      return super.isReadyToStore() && !this.node.querySelector(kvrMeta.evidenceItemAssocArray)
    }

    // ── The label.

    getEvidenceTextContent() {
      return this.getTextContent(role.evidenceText)
    }
    getEvidenceTextSize() {
      return this.getTextSize(role.evidenceText)
    }
    setEvidenceTextSize(size: number) {
      this.setTextSize(size, role.evidenceText)
    }
    hideEvidenceText() {
      this.getComponent(role.evidenceText)?.setAttribute(svgAttr.display, 'none')
    }
    showEvidenceText() {
      this.getComponent(role.evidenceText)?.removeAttribute(svgAttr.display)
    }
    override refreshNonCoreElements() {
      super.refreshNonCoreElements()
      this.getTextAgent(role.evidenceText)?.refresh()
    }

    private createEvidenceTextChild() {
      const label = createTextShape(this.getHighestCorner(), role.evidenceText)
      writeAttributes(label, {
        [svgAttr.fontSize]: getViewFontSize() ?? LABEL_SIZE,
        [svgAttr.stroke]: Color.black,
        [svgAttr.strokeWidth]: 0.1,
        [svgAttr.strokeOpacity]: null,
      })
      // Without a drop target the null makes insertBefore append the label at the end. It has to
      // be in the node before the next line, which looks its agent up by role and would otherwise
      // skip the background.
      this.node.insertBefore(label, this.getComponent(role.dropTarget) ?? null)
      this.getTextAgent(role.evidenceText)?.setBackgroundColor(Color.white)
      return label
    }
    getEvidenceTextPlacementRect(height: number, width: number) {
      const { x, y } = this.getHighestCorner()
      // The margin comes from the height in both directions: a text 40 wide and 12 high gets 3.6
      // more each way, so 43.6 by 15.6.
      const rAlign = new GeomRect({ x, y, width: width + MARGIN * height, height: height + MARGIN * height })
      return new GeomAlignRect({ rAlign, alignHorz: 'left', alignVert: 'center' })
    }
    getBodyCorners() {
      // The box is taken before the transform and its corners are transformed afterwards, so a
      // turned symbol gives its own slanted corners and not those of an upright box around it.
      const rect = new GeomRect(this.coreAgent.getUntransformedBoundingBox())
      return rect.getTransformedVertices(this.coreAgent.getTransformMatrix())
    }
    /** The left one of two that are as high. */
    private getHighestCorner() {
      // The y axis points up, so the greatest y comes first. Rounding the difference lets corners
      // that differ only by calculation noise count as equally high, and then the smaller x wins.
      // Of (0, 10) and (-5, 10) it is (-5, 10).
      return this.getBodyCorners().sort((a, b) => round(b.y - a.y, 4) || a.x - b.x)[0]
    }
  }
  return Evidence
})

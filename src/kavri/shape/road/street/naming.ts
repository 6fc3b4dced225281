/*
 * Places the name of a street beside its axis and keeps it there when the street changes. The
 * place is a pair of numbers in the metadata: a fraction of the axis length, and a distance from
 * the axis along its normal. Creating, moving and aligning the name store that pair, and the
 * text's rectangle is worked out from it afterwards. So a new place has to be stored before the
 * text is refreshed.
 */
import { kavri } from '../../../kavri'
import type { NamePlace } from '../../../streets/namePlace'
import { kvrMeta, role, Topic, textMargin } from '../../../tenum'
import { publish } from '../../../topic'
import { GeomAlignRect } from '../../../utility/GeomAlignRect'
import { GeomPoint, type PointLike } from '../../../utility/GeomPoint'
import { GeomRect } from '../../../utility/GeomRect'
import { ParentChildTarget } from '../../../utility/ParentChildTarget'
import { createTextShape } from '../../basic/text/create'
import { changeShape } from '../../changeShape'
import { compose } from '../../mixin'
import { _MixinText } from '../../mixins/_MixinText'
import type { ShapeCommand } from '../../types'
import { StreetSection } from './section'

/**
 * Used when no fraction is stored: on an axis 1000 long the name sits 300 from the start.
 */
const ALONG = 0.3

/** The name of a street: a text that keeps its place beside the axis. */
export abstract class StreetNaming extends compose(StreetSection, _MixinText) {
  override initComplete(): boolean {
    // Serves a text that exists by now; one made later gets its drop target in createTextChild.
    this._createTextDropTarget()
    return true
  }

  /** Labels and symbols that are dropped on the name go to the street. */
  _createTextDropTarget(text = this.getTextChild()): void {
    if (!text) return
    const target = new ParentChildTarget(text, { accept: ['labelstreet', 'symbol'] })
    target.onDrop = (source, nodes, copy) => publish(Topic.onDropCommand, source, nodes, copy)
    target.onDraggingOver = () => publish(Topic.activateDragDrop)
    target.onDraggingOut = () => publish(Topic.activateReady)
  }

  /** `normal` is for streets that don't say how far their name is from the axis. */
  private namePlace(normal: number): NamePlace {
    // The two numbers fall back separately, and the test is for their type, so a stored 0 is kept.
    const [pct, norm] = [kvrMeta.txtPosnAxisPct, kvrMeta.txtPosnAxisNorm].map((key) => this.getMetadata(key))
    return {
      along: typeof pct === 'number' ? pct : ALONG,
      normal: typeof norm === 'number' ? norm : normal,
    }
  }
  protected storeNamePlace({ along, normal }: NamePlace): void {
    this.beginMetaDataTransaction()
    this.setMetadata(kvrMeta.txtPosnAxisPct, along)
    this.setMetadata(kvrMeta.txtPosnAxisNorm, normal)
    this.endMetaDataTransaction()
  }
  private namePoint({ along, normal }: NamePlace): GeomPoint | undefined {
    const axis = this.getAxisPath()
    // Undefined where the axis gives no alignment at that length; callers then use the street's
    // centre or the placement of the base class.
    return axis.getAlignmentAtLength(along * axis.getLength(), normal)?.ptAlign
  }
  protected override alignStreetName(): void {
    if (!this.getTextChild()) return
    // Storing the fallback fixes it: from here on the name keeps this distance, even if the
    // default lane width changes.
    this.storeNamePlace(this.namePlace(this.getLaneWidthDefault() / 2))
    this.refreshTextPlacement()
  }

  override createTextChild(): SVGElement {
    const place = this.namePlace(this.getStreetWidth() / 4)
    this.storeNamePlace(place)
    const text = createTextShape(this.namePoint(place) ?? this.getCenter(), role.text)
    this._createTextDropTarget(text)
    this.node.append(text)
    return text
  }
  /** The name goes to the point, where a label was dropped. */
  override updateText(name: string, point?: PointLike): ShapeCommand[] {
    const commands = super.updateText(name)
    // Offsets are needed only if the text really changes and a point was given; otherwise the name
    // stays where it is.
    const offsets = commands.length > 0 && point && this.getAxisPath().getOffsetsToPoint(point)
    // The name has a handle of its own size.
    if (kavri.diagramManager.isShapeSelected(this.getId())) this.dragHandlesRefresh()
    if (!offsets) return commands
    const place = { along: offsets.fromStartPercent, normal: offsets.normal }
    // Storing the place moves nothing by itself. The alignment that follows reaches
    // alignStreetName, which reads the place back and refreshes the text.
    const move = changeShape<StreetNaming>(this, (street) => {
      street.storeNamePlace(place)
      street.alignComponentsToStreetAxis()
    })
    return [...commands, ...move]
  }
  override getTextPlacementRect(height: number, width: number): GeomAlignRect | undefined {
    const point = this.namePoint(this.namePlace(this.getStreetWidth() / 4))
    if (!point) return super.getTextPlacementRect(height, width)
    // Half the height with its margin. For a text 60 by 20 at (100, 50) and a margin factor of 0.1
    // this is 11, and the corners are (70, 61) and (130, 39). The rectangle isn't turned with the
    // axis.
    const half = (height + height * textMargin.y) / 2
    const corner = (side: number) => new GeomPoint(point.x + (side * width) / 2, point.y - side * half)
    const rAlign = new GeomRect(corner(-1), corner(1))
    return new GeomAlignRect({ rAlign, rotateDeg: 0, alignHorz: 'center', alignVert: 'center' })
  }
}

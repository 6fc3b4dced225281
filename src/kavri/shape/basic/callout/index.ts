import { kavri } from '../../../kavri'
import type { _PosnBase, PosnCallout } from '../../../position'
import { agentName, DrawStatus, HandleBehavior, Topic } from '../../../tenum'
import { publish } from '../../../topic'
import { GeomAlignRect } from '../../../utility/GeomAlignRect'
import type { GeomPoint } from '../../../utility/GeomPoint'
import { GeomRect } from '../../../utility/GeomRect'
import { createSvgElement } from '../../../utility/UtilitySvg'
import { agentOf, registerShape } from '../../agents'
import type { DragHandleDef } from '../../DragHandleDef'
import { rotationHandlePoint } from '../../mixins/rotationHandle'
import { movedBy } from '../../movedBy'
import type { ActionButtonDefs, DragOptions, DrawEvent, DrawResult } from '../../types'
import { NumberedCallout } from './numbered'

/** Indices of handles; that of the rotation handle is -1. */
const TIP = 1
const BOX = 2
/** Index of the side of the box that the floating button stands beside. */
const RIGHT = 2

/** A label that points to what it says something about. */
export class Callout extends NumberedCallout {
  override propertyUI = 'CalloutPropertyUI'

  override mustSelectAfterDraw(): boolean {
    return true
  }
  override hasViewVisibility(): boolean {
    return true
  }
  override supportsMeasurementPointSnap(): boolean {
    return true
  }

  override drawOnMouseMove(_ptStart: GeomPoint, event: DrawEvent): DrawResult {
    this.drawTo(event.kavriUserPt)
    return DrawStatus.CONTINUE
  }
  override drawOnMouseUp(_ptStart: GeomPoint, event: DrawEvent): DrawResult {
    this.drawTo(event.kavriUserPt)
    return DrawStatus.COMPLETE
  }
  private drawTo(point: GeomPoint): void {
    const before = this.getPointStop()
    const stop = point.clone()
    stop.SnapPoint(this.getPointStart())
    this.setPointStop(stop)
    this.refreshNonCoreElements()
    if (this.isInsideCanvasLimits()) return
    this.leader.setPointStop(before)
    this.refreshNonCoreElements()
  }
  /** What it says is asked for at once. */
  override drawComplete(): void {
    super.drawComplete()
    if (this.getAutoNumber()) {
      this.becomeNumber()
      this.selectionMarksRefresh()
      this.dragHandlesRefresh()
    }
    kavri.diagramManager.shapeSelectById(this.getId())
    publish(Topic.cmdEditProperties)
  }

  /** The whole box is a handle. */
  override getDragHandleDefs(): DragHandleDef[] {
    const tip = this.createHandleDef(TIP, {
      index: TIP,
      behavior: HandleBehavior.endPointDrag,
      ptUser: this.getPointStart(),
    })
    const box = this.createHandleDef(BOX, {
      index: BOX,
      behavior: HandleBehavior.shapeDrag,
      ptUser: this.getPointStop(),
      largeHandleAlign: this.placeBox(),
    })
    const rotation = this.box?.getDragHandleDefsRect(false, true).slice(-1) ?? []
    return [tip, box, ...rotation]
  }
  private placeBox(): GeomAlignRect {
    const rAlign = new GeomRect(this.box?.getBox()).CenterAt(this.getPointStop())
    return new GeomAlignRect({ rAlign, rotateDeg: this.getRotation() })
  }

  override dragHandle(
    start: _PosnBase | undefined,
    handle: DragHandleDef,
    dx: number,
    dy: number,
    options: DragOptions,
  ): void {
    const { core, rectangle } = (start as PosnCallout | undefined) ?? this.getPosition()
    if (handle.index === TIP) {
      this.leader.dragHandle(core, handle, dx, dy, options)
    } else if (handle.index === BOX) {
      this.leader.setPosition(core)
      const { ptStart, ptStop } = core
      const stop = movedBy(ptStop, dx, dy)
      if (!options.suppressHandleSnap) stop.SnapPoint(ptStart)
      this.setPointStop(stop)
    } else {
      this.box?.dragHandleRotation(rectangle, dx, dy, options)
    }
    this.refreshNonCoreElements()
  }

  override getActionButtonDefs(): ActionButtonDefs {
    const tip = this.getPointStart()
    const [topLeft, bottomLeft, bottomRight, topRight] = this.placeBox().getPolygonVertices()
    const middles = [
      topLeft.MidPoint(bottomLeft),
      bottomLeft.MidPoint(bottomRight),
      bottomRight.MidPoint(topRight),
      topRight.MidPoint(topLeft),
    ]
    return { bl: tip, br: tip.clone(), tr: rotationHandlePoint(middles, RIGHT) }
  }
  override getSelectionMarksShape(): SVGElement {
    const marks = createSvgElement('g')
    for (const part of [this.leader, this.box]) {
      const mark = part?.getSelectionMarksShape()
      if (!mark) continue
      mark.removeAttribute('class')
      agentOf(mark).removeStrokeAttributes()
      marks.append(mark)
    }
    return marks
  }
}

registerShape(agentName.callout, Callout)

import { kavri } from '../kavri'
import { agentOf } from '../shape/agents'
import { type DrawTool, shapeFactory } from '../shape/ShapeFactory'
import { drawAction, Topic } from '../tenum'
import { publish } from '../topic'
import { GeomPoint } from '../utility/GeomPoint'
import { _ObserverBase, setCursor, type UserEvent } from './_ObserverBase'

interface ArmedTool {
  tool: Readonly<DrawTool>
  /** A shape of the tool that never comes into the drawing and answers for all of them. */
  template: SVGElement
}

/** A tool is chosen and waits for the press that starts the drawing. */
export class PreDraw extends _ObserverBase {
  protected override readonly closePropertiesUIWhenActivated = true
  shapeKey: string | null = null
  private armed: ArmedTool | null = null

  startup(shapeKey: string, options?: unknown): void {
    this.shapeKey = shapeKey
    const tool = shapeFactory[shapeKey]
    const template = tool?.createShape?.(new GeomPoint(0, 0), undefined, options)
    this.armed = tool && template ? { tool, template } : null
    if (!this.armed) return
    setCursor('crosshair')
    if (this.snaps()) kavri.diagramManager.touchBegin()
  }

  private snaps(): boolean {
    return this.armed !== null && agentOf(this.armed.template).supportsMeasurementPointSnap()
  }

  /** Shows where an existing shape can be continued, or the measured point on which drawing would start. */
  override onMouseMove({ kavriUserPt }: UserEvent): void {
    if (!this.armed) return
    const { diagramManager } = kavri
    const agent = agentOf(this.armed.template)
    const point = kavriUserPt.clone()
    diagramManager.selectionMarksDeleteAll()
    const marks: SVGElement[] = []
    if (agent.supportsDrawResume() && agent.preDrawQueryResumeAtPoint(point, marks)) {
      for (const mark of marks) diagramManager.shapeSelectionMarksAdd(mark)
    } else if (this.snaps()) diagramManager.snapToNearbyMeasurementPoint(point)
  }

  override onMouseDown(event: UserEvent): void {
    if (!this.armed) return
    const shapeKey = this.shapeKey!
    const resumed = this.findResumed(event.kavriUserPt)
    const shape = resumed ?? this.createShape(this.armed, event.kavriUserPt)
    this.reset()
    if (!shape) return
    const action = resumed ? drawAction.drawResume : drawAction.drawNew
    publish(Topic.activateDraw, action, shapeKey, shape, event)
  }

  private findResumed(point: GeomPoint): SVGElement | undefined {
    const { diagramManager } = kavri
    diagramManager.constrainPtToCanvasLimits(point)
    const agent = agentOf(this.armed!.template)
    const resumed = agent.supportsDrawResume() ? agent.preDrawShapeResumeAtPoint(point, []) : undefined
    if (resumed) diagramManager.selectionMarksDeleteAll()
    return resumed
  }

  private createShape({ tool, template }: ArmedTool, point: GeomPoint): SVGElement | undefined {
    if (this.snaps()) kavri.diagramManager.snapToNearbyMeasurementPoint(point)
    return tool.createShape?.(point, undefined, template)
  }

  /** The drawing that has started keeps the cursor, and snaps on. */
  override deactivate(): void {
    if (!this.shapeKey) return
    setCursor()
    if (this.snaps()) kavri.diagramManager.touchEnd()
    if (this.armed && agentOf(this.armed.template).supportsDrawResume()) {
      kavri.diagramManager.selectionMarksDeleteAll()
      kavri.diagramManager.refreshSelectedShapes()
    }
    publish(Topic.drawEnd, `draw_${this.shapeKey}`)
    this.reset()
  }

  private reset(): void {
    this.shapeKey = null
    this.armed = null
  }
}

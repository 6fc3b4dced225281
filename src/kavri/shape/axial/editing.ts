import { kavri } from '../../kavri'
import { role, svgAttr, TransparentColor } from '../../tenum'
import { GeomLine } from '../../utility/GeomLine'
import type { AffineMatrix } from '../../utility/Matrix'
import { setShapeStrokeSelectionLine } from '../../utility/UtilitySvg'
import { agentOf } from '../agents'
import type { Cluster } from '../cluster'
import { createClosedPolyArcShapeWithAxis } from '../create/closedPolyArc'
import type { ShapeCommand } from '../types'
import { DecoratedLine } from './decorated'
import { createProfile } from './profiles'

type LineEdit = 'setProfile' | SegmentEdit
type SegmentEdit = 'smoothPath' | 'deleteSegment' | 'mergeSegment' | 'splitSegment'

/** Changes of the path as a whole. Those on the menu answer the command that undoes them. */
export abstract class EditedLine extends DecoratedLine {
  onProfileSet(profile: string): ShapeCommand[] {
    return this.runEdit('setProfile', profile)
  }
  smoothPath(): ShapeCommand[] {
    return this.runEdit('smoothPath')
  }
  deleteSegment(index: number): ShapeCommand[] {
    return this.runEdit('deleteSegment', index)
  }
  mergeSegment(index: number): ShapeCommand[] {
    return this.runEdit('mergeSegment', index)
  }
  /** A core that can't be split becomes a path of two segments. */
  splitSegment(index: number): ShapeCommand[] {
    return this.core.localName === 'line'
      ? this.onProfileSet('doublearc')
      : this.runEdit('splitSegment', index)
  }

  private runEdit(edit: LineEdit, ...args: unknown[]): ShapeCommand[] {
    const command = new kavri.command.ShapeChange({
      idShape: this.getId(),
      action: 'editPath',
      args: [edit, ...args],
    })
    if (!command.execute()) {
      command.undo()
      return []
    }
    this.selectionMarksRefresh()
    this.dragHandlesRefresh()
    return [command]
  }
  /** Run by the command, and again by its redo. */
  editPath(edit: LineEdit, ...args: never[]): void {
    if (edit === 'setProfile') this.setProfile(args[0])
    else (this.path as Partial<Record<SegmentEdit, (...args: never[]) => void>>)[edit]?.(...args)
    this.refreshNonCoreElements()
  }
  /** The line keeps its ends, its look and its text. */
  setProfile(profile: string): void {
    const core = createProfile(profile, this.path, this.getLineWidth())
    if (!core) return
    setShapeStrokeSelectionLine(core)
    core.setAttribute(svgAttr.fill, 'none')
    this.core.replaceWith(core)
    this.core = core
  }

  /** Replaces the line by a closed shape with the same id; the commands that undo it join the list. */
  closePath(commands: ShapeCommand[]): void {
    const shape = this.createClosedShape()
    if (!shape) return
    const { diagramManager, command } = kavri
    const layerName = this.getParentLayerName()
    this.deletionCommandsPrepare(commands)
    for (const { svgShape } of commands) if (svgShape?.isConnected) diagramManager.shapeDelete(svgShape)
    shape.id = this.getId()
    diagramManager.shapeAddOrdered(shape)
    diagramManager.shapeSelectById(shape.id)
    commands.push(new command.ShapeAdd({ idShape: shape.id, layerName }))
  }
  private createClosedShape(): SVGElement | undefined {
    const loop = this.path.getGeomPolyArc()
    const [start, stop] = [loop.getPointStart(), loop.getPointStop()]
    if (!start || !stop) return undefined
    if (start.isNotEqual(stop)) loop.pushSegment(new GeomLine(stop, start))
    const shape = createClosedPolyArcShapeWithAxis(loop)
    const agent = agentOf<Cluster>(shape)
    agent.setFillColor(TransparentColor)
    agent.setStrokeColor(this.getStrokeColor())
    agent.setLineWidth(this.getLineWidth())
    agent.setStrokePattern(this.getStrokePattern())
    agent.setTextContent(this.getTextContent())
    this.copyTextStyle(agent)
    return shape
  }
  private copyTextStyle(shape: Cluster): void {
    const text = this.getTextAgent()
    const target = shape.getTextAgent()
    if (!text || !target) return
    target.setTextColor(text.getTextColor())
    target.setTextBold(text.getTextBold())
    target.setTextItalic(text.getTextItalic())
    const size = Number.parseFloat(text.node.getAttribute(svgAttr.fontSize) ?? '')
    if (size) target.setTextSize(size)
  }

  /** A copy whose core is placed by the matrix as well. */
  override cloneAsTopLevelShape(matrix: AffineMatrix): SVGElement | undefined {
    const core = this.path.cloneTransformed(matrix)
    if (!core) return undefined
    const copy = this.clone()
    copy.querySelector(`:scope > [kvr-role="${role.core}"]`)!.replaceWith(core)
    if (!copy.hasAttribute(svgAttr.strokeWidth))
      copy.setAttribute(svgAttr.strokeWidth, String(this.getLineWidth()))
    agentOf(copy).transformStrokeWidth(matrix)
    return copy
  }
}

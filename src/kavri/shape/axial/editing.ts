/*
 * Changes the path of an open line as a whole: its profile, its segments, or its replacement by a
 * closed shape. Profile and segment edits run through one helper that works inside changeShape,
 * refreshes what surrounds the core and returns the commands. Closing swaps the line for a new
 * shape instead and adds to a list that the caller owns.
 */
import { kavri } from '../../kavri'
import { role, svgAttr, TransparentColor } from '../../tenum'
import { GeomLine } from '../../utility/GeomLine'
import type { AffineMatrix } from '../../utility/Matrix'
import { setShapeStrokeSelectionLine } from '../../utility/UtilitySvg'
import { agentOf } from '../agents'
import { changeShape } from '../changeShape'
import type { Cluster } from '../cluster'
import type { SegmentEdit, SegmentEdits } from '../cluster/core'
import { createClosedPolyArcShapeWithAxis } from '../create/closedPolyArc'
import type { ShapeCommand } from '../types'
import { DecoratedLine } from './decorated'
import { createProfile } from './profiles'

/** Changes of the path as a whole. Those on the menu answer the command that undoes them. */
export abstract class EditedLine extends DecoratedLine {
  onProfileSet(profile: string): ShapeCommand[] {
    return this.editPath((line) => line.setProfile(profile))
  }
  smoothPath(): ShapeCommand[] {
    return this.editSegments('smoothPath')
  }
  deleteSegment(index: number): ShapeCommand[] {
    return this.editSegments('deleteSegment', index)
  }
  mergeSegment(index: number): ShapeCommand[] {
    return this.editSegments('mergeSegment', index)
  }
  /** A core that can't be split becomes a path of two segments. */
  splitSegment(index: number): ShapeCommand[] {
    return this.core.localName === 'line'
      ? this.onProfileSet('doublearc')
      : this.editSegments('splitSegment', index)
  }

  /**
   * A path that lacks the edit is left as it is, since the optional call then does nothing.
   */
  private editSegments(edit: SegmentEdit, ...args: number[]): ShapeCommand[] {
    return this.editPath((line) => (line.path as SegmentEdits)[edit]?.(...args))
  }
  private editPath(edit: (line: EditedLine) => void): ShapeCommand[] {
    const commands = changeShape<EditedLine>(this, (line) => {
      edit(line)
      line.refreshNonCoreElements()
    })
    // An empty list means nothing to undo, so the marks and handles are left alone.
    if (commands.length) {
      this.selectionMarksRefresh()
      this.dragHandlesRefresh()
    }
    return commands
  }
  /** The line keeps its ends, its look and its text. */
  setProfile(profile: string): void {
    const core = createProfile(profile, this.path, this.getLineWidth())
    if (!core) return
    setShapeStrokeSelectionLine(core)
    core.setAttribute(svgAttr.fill, 'none')
    // The field has to follow the swap, or later reads, such as the one in splitSegment, would
    // look at an element no longer in the shape.
    this.core.replaceWith(core)
    this.core = core
  }

  /** Replaces the line by a closed shape with the same id; the commands that undo it join the list. */
  closePath(commands: ShapeCommand[]): void {
    // Built first, so a path without ends leaves both the drawing and the list untouched.
    const shape = this.createClosedShape()
    if (!shape) return
    const { diagramManager, command } = kavri
    // Read while the line still lies in its layer, because the deletion below takes it out.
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
    // Ends at (0,0) and (4,3) get a line from (4,3) back to (0,0); a path that already returns to
    // its start needs none.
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
    // A missing font size parses to NaN and is skipped like 0, so the target keeps its own size.
    const size = Number.parseFloat(text.node.getAttribute(svgAttr.fontSize) ?? '')
    if (size) target.setTextSize(size)
  }

  /** A copy whose core is placed by the matrix as well. */
  override cloneAsTopLevelShape(matrix: AffineMatrix): SVGElement | undefined {
    const core = this.path.cloneTransformed(matrix)
    if (!core) return undefined
    const copy = this.clone()
    copy.querySelector(`:scope > [kvr-role="${role.core}"]`)!.replaceWith(core)
    // transformStrokeWidth reads only the element's own attribute, so an inherited width has to be
    // written down first. A width of 2 stretched by 4 in x and 1 in y becomes 2 * sqrt(4 * 1) = 4.
    if (!copy.hasAttribute(svgAttr.strokeWidth))
      copy.setAttribute(svgAttr.strokeWidth, String(this.getLineWidth()))
    agentOf(copy).transformStrokeWidth(matrix)
    return copy
  }
}

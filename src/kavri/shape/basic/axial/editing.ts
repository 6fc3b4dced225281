/*
 * Swaps the path of a line for another one, or the whole line for a closed shape. A new profile
 * keeps the element of the line and replaces only its core, while closing deletes the line and
 * adds a shape under the same id. Both hand back what undo needs: the first through editCore, the
 * second in the list it is given.
 */
import { kavri } from '../../../kavri'
import { svgAttr, TransparentColor } from '../../../tenum'
import { GeomLine } from '../../../utility/GeomLine'
import type { AffineMatrix } from '../../../utility/Matrix'
import { setShapeStrokeSelectionLine } from '../../../utility/UtilitySvg'
import { agentOf } from '../../agents'
import type { Cluster } from '../../symbol/cluster'
import type { ShapeCommand } from '../../types'
import { createClosedPolyArcShapeWithAxis } from '../closedPolyArc/create'
import { DecoratedLine } from './decorated'
import { createProfile } from './profiles'

/** Changes of the path as a whole. Those on the menu answer the command that undoes them. */
export abstract class EditedLine extends DecoratedLine {
  onProfileSet(profile: string): ShapeCommand[] {
    return this.editCore((line) => line.setProfile(profile))
  }
  /** A core that can't be split becomes a path of two segments. */
  override splitSegment(segment: number): ShapeCommand[] {
    // A plain line has one segment, so its number doesn't matter: a line of 12 becomes 0 to 6 and
    // 6 to 12.
    return this.core.localName === 'line' ? this.onProfileSet('doublearc') : super.splitSegment(segment)
  }

  /** The line keeps its ends, its look and its text. */
  setProfile(profile: string): void {
    // Made from the old path while that is still the core. When nothing comes back, the line stays
    // untouched.
    const core = createProfile(profile, this.path, this.getLineWidth())
    if (!core) return
    setShapeStrokeSelectionLine(core)
    core.setAttribute(svgAttr.fill, 'none')
    this.core.replaceWith(core)
    // The field has to follow the element, or the agent would go on working with the detached
    // core.
    this.core = core
  }

  /** Replaces the line by a closed shape with the same id; the commands that undo it join the list. */
  closePath(commands: ShapeCommand[]): void {
    const shape = this.createClosedShape()
    if (!shape) return
    const { diagramManager, command } = kavri
    // Read while the line is still in its layer; after the deletion there is none to ask.
    const layerName = this.getParentLayerName()
    this.deletionCommandsPrepare(commands)
    for (const { svgShape } of commands) if (svgShape?.isConnected) diagramManager.shapeDelete(svgShape)
    // The id is handed over only once the old line is gone, so that no two shapes share it.
    shape.id = this.getId()
    diagramManager.shapeAddOrdered(shape)
    diagramManager.shapeSelectById(shape.id)
    commands.push(new command.ShapeAdd({ idShape: shape.id, layerName }))
  }
  private createClosedShape(): SVGElement | undefined {
    const loop = this.path.getGeomPolyArc()
    const [start, stop] = [loop.getPointStart(), loop.getPointStop()]
    if (!start || !stop) return undefined
    // Ends that already meet need no closing segment.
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
    // The target may have no text to style, which is why the content is set before this is called.
    if (!text || !target) return
    target.setTextColor(text.getTextColor())
    target.setTextBold(text.getTextBold())
    target.setTextItalic(text.getTextItalic())
    const size = Number.parseFloat(text.node.getAttribute(svgAttr.fontSize) ?? '')
    // A missing size parses to NaN and leaves the size of the new shape alone.
    if (size) target.setTextSize(size)
  }

  override cloneAsTopLevelShape(matrix: AffineMatrix): SVGElement | undefined {
    return this.cloneAroundCore(matrix)
  }
}

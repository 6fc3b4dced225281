import { customColor } from '../../../tenum'
import type { GeomLine } from '../../../utility/GeomLine'
import type { GeomPoint } from '../../../utility/GeomPoint'
import { getHandleTouchRadius } from '../../../utility/Utility'
import {
  droppedColor,
  droppedDepth,
  droppedOpening,
  droppedWallAxis,
  readDropOptions,
} from '../../../walls/drops'
import type { UsedGuide } from '../../../walls/guides'
import { moved } from '../../../walls/lines'
import { type Opening, pieceOf, spanOf } from '../../../walls/openings'
import type { Wall } from '../../../walls/Plan'
import { kavri } from '../../engine'
import { ADD_OPENING, ADD_WALL } from './component'
import type { StructureCore } from './core'
import { createPath, guideLines } from './guides'
import { combineMarks, screenDimensionLines } from './marks'
import { guideClipBox, pixels, wallSnapProximity } from './screen'

/** What a drop adds. */
export type Addition = { wall: Wall; guides: UsedGuide[] } | { opening: Opening; color?: string }

/** In the frame of the core. An opening comes above the finger, which would hide it. */
function dropPoint(core: StructureCore, command: string, point: GeomPoint): GeomPoint {
  const isRaised = kavri.config.touchMode && command === ADD_OPENING
  return core.getNormalizedPoint(moved(point, { cx: 0, cy: isRaised ? pixels(getHandleTouchRadius()) : 0 }))
}

/** Where an opening is in the way there is none. */
function wallAt(core: StructureCore, point: GeomPoint): Wall | undefined {
  return core.plan.wall(core.getComponentAt(point)?.getKey())
}

export function takesDrop(core: StructureCore, command: string, point: GeomPoint): boolean {
  return (
    command === ADD_WALL ||
    (command === ADD_OPENING && wallAt(core, dropPoint(core, command, point)) !== undefined)
  )
}

/** Nothing when the item can't be read or finds no room. */
export function additionOf(
  core: StructureCore,
  command: string,
  argument: unknown,
  at: GeomPoint,
): Addition | undefined {
  const options = readDropOptions(argument)
  if (!options) return undefined
  const point = dropPoint(core, command, at)
  const color = droppedColor(options)
  if (command === ADD_WALL) {
    const place = droppedWallAxis(core.plan, point, options, core.getRotation(), wallSnapProximity())
    if (!place) return undefined
    const look = {
      depth: droppedDepth(options) ?? core.getNewWallWidth(),
      color: color ?? core.getNewWallColor(),
    }
    return { wall: { key: core.getNextKey(), axis: place.axis, ...look }, guides: place.guides }
  }
  const wall = command === ADD_OPENING ? wallAt(core, point) : undefined
  const opening = wall && droppedOpening(core.plan, wall, point, options, core.getNextKey())
  return opening && { opening, color }
}

/** Its place, and the dimension lines as they would be with it. */
export function previewOf(core: StructureCore, addition: Addition): SVGElement | undefined {
  if ('wall' in addition) {
    const { wall, guides } = addition
    const plan = core.plan.withWall(wall)
    const local = [highlight(wall.axis, wall.depth), ...guideLines(guides, guideClipBox(plan))]
    return combineMarks(core, local, screenDimensionLines(core, { plan, focusKey: wall.key }))
  }
  const { opening } = addition
  const wall = core.plan.wallOf(opening)
  const plan = core.plan.withOpening(opening)
  const dimensions = screenDimensionLines(core, { plan, focusKey: wall.key, focusOnly: true })
  return combineMarks(core, [highlight(pieceOf(wall, spanOf(opening, wall)), wall.depth)], dimensions)
}

function highlight(line: GeomLine, depth: number): SVGElement {
  return createPath(line.getSvgPathData(), {
    stroke: customColor.dropTarget,
    'stroke-width': depth,
    'stroke-linecap': 'butt',
  })
}

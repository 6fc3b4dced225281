/*
 * Reads and rescales the hidden template from which the visible parts are laid. Changes go through
 * the wrappers one by one: multiply adapts the distances in their metadata, and scaleContent the
 * figures inside. All of it happens in place and touches neither the extents of the symbol nor its
 * visible parts, so the caller must update those afterwards.
 */
import { bend, type Repetition } from '../../../symbols/linear'
import { agentName, kvrAttr, role, svgAttr } from '../../../tenum'
import { Matrix } from '../../../utility/Matrix'
import { readPath, writePath } from '../../../utility/pathData'
import { childAgents } from '../../agents'
import { hasMixin } from '../../mixin'
import { _MixinTransformMatrix } from '../../mixins/_MixinTransformMatrix'
import type { ShapeAgent } from '../../types'

// The template of a linear symbol: wrappers that say how a part of its drawing follows the axis.

export const SOURCE = 'symbolSource'

export const wrapperRole = {
  shadow: 'shadowWrapper',
  figures: 'multiFigWrapper',
  shapes: 'multiShapeWrapper',
} as const

type Distance = 'normalOffset' | 'repeatOffset' | 'distFromStart'

/**
 * Children with other roles are passed over, and a missing template gives an empty list, so
 * callers needn't check for one.
 */
export function wrappersIn(source: Element | undefined): ShapeAgent[] {
  const roles: unknown[] = Object.values(wrapperRole)
  return source ? childAgents(source).filter((wrapper) => roles.includes(wrapper.getRole())) : []
}

/** 0 for what isn't a number. */
export function readInches(agent: ShapeAgent, key: string): number {
  const value = Number(agent.getMetadata(key))
  return Number.isFinite(value) ? value : 0
}

export function repetitionOf(wrapper: ShapeAgent): Repetition {
  return {
    normalOffset: readInches(wrapper, 'normalOffset'),
    repeatOffset: readInches(wrapper, 'repeatOffset'),
    distFromStart: readInches(wrapper, 'distFromStart'),
    repeatRule: wrapper.getMetadata('repeatRule'),
  }
}

/**
 * Such a path is laid along the curve of the axis point by point; other figures keep their shape.
 */
export const isBent = (figure: Element): boolean =>
  figure.localName === 'path' && figure.getAttribute(kvrAttr.agent) === agentName.polyArc

/** What was left of the axis comes to its right. */
export function mirrorTemplate(source: Element | undefined): void {
  for (const wrapper of wrappersIn(source)) {
    // Distance and content turn over together: posts from 2 to 6 on the left come to lie from 2 to
    // 6 on the right, with their own tops pointing away as before.
    multiply(wrapper, 'normalOffset', -1)
    scaleContent(wrapper, 1, -1)
  }
}

/** Whole shapes keep their distance from the axis. */
export function widenTemplate(source: Element | undefined, factor: number): void {
  for (const wrapper of wrappersIn(source)) {
    if (wrapper.getRole() !== wrapperRole.shapes) multiply(wrapper, 'normalOffset', factor)
    scaleContent(wrapper, 1, factor)
  }
}

/**
 * Applies to every kind of wrapper. Doubling a spacing of 10 along with the axis keeps the number
 * of copies.
 */
export function lengthenTemplate(source: Element | undefined, factor: number): void {
  for (const wrapper of wrappersIn(source)) {
    multiply(wrapper, 'distFromStart', factor)
    multiply(wrapper, 'repeatOffset', factor)
    scaleContent(wrapper, factor, 1)
  }
}

export function thickenLines(source: Element | undefined, factor: number): void {
  for (const wrapper of wrappersIn(source)) {
    // The stroke widths inside whole shapes are left as they are.
    if (wrapper.getRole() === wrapperRole.shapes) continue
    for (const line of childAgents(wrapper.node)) {
      const width = Number.parseFloat(line.node.getAttribute(svgAttr.strokeWidth) ?? '')
      // A missing, unreadable or zero width is skipped, so no attribute is added.
      if (width) line.setShapeAttr(svgAttr.strokeWidth, width * factor)
    }
  }
}

function multiply(wrapper: ShapeAgent, key: Distance, factor: number): void {
  const value = readInches(wrapper, key)
  // A distance of 0 or a missing one stays as it is, which keeps needless entries out of the
  // metadata.
  if (value) wrapper.setMetadata(key, value * factor)
}

/** Copies are placed by their centre, so it doesn't matter where in the template the scaling takes them. */
function scaleContent(wrapper: ShapeAgent, along: number, across: number): void {
  // A shadow takes its form from the axis; only its offset and stroke count, so there is nothing
  // to scale.
  if (wrapper.getRole() === wrapperRole.shadow) return
  const matrix = Matrix.scaling(along, across)
  for (const content of childAgents(wrapper.node)) {
    const isWhole = wrapper.getRole() === wrapperRole.shapes
    if (!isWhole) scaleFigure(content, matrix)
    else {
      // A shape knows its core, and must be made anew with it.
      scaleFigure(content.getComponentAgent(role.core) ?? content, matrix)
      content.node.replaceWith(content.cloneShape())
    }
  }
}

/**
 * Bent paths get new path data, as their points must be scaled themselves. Others are transformed
 * by their matrix if they have one, or else replaced by a transformed clone; if that can't be
 * made, the figure stays.
 */
function scaleFigure(figure: ShapeAgent, matrix: Matrix): void {
  const { node } = figure
  if (isBent(node)) {
    const path = readPath(node.getAttribute(svgAttr.d) ?? '')
    node.setAttribute(svgAttr.d, writePath(bend(path, (point) => matrix.apply(point))))
  } else if (hasMixin(figure, _MixinTransformMatrix)) figure.transform(matrix)
  else node.replaceWith(figure.cloneTransformed(matrix) ?? node)
}

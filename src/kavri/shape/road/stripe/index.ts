import { type _PosnBase, recordOf } from '../../../position/_PosnBase'
import { type DrawnSections, GeomStripe, type HiddenStretch } from '../../../streets/GeomStripe'
import type { StripeLine, StripeRecord } from '../../../streets/records'
import { agentName, kvrAttr, kvrMeta, role, strokePattern, svgAttr } from '../../../tenum'
import { readPolyArc } from '../../../utility/GeomPath'
import type { GeomPolyArc } from '../../../utility/GeomPolyArc'
import {
  createSvgElement,
  removeShapeStrokeAttributes,
  setShapeStrokeNone,
} from '../../../utility/UtilitySvg'
import { agentOf, childAgents, registerShape } from '../../agents'
import { kavri } from '../../engine'
import { _ShapeBase } from '../../ShapeBase'

/** The places of the stripe's parts, by number and element name. */
export class PosnStripe extends recordOf<Record<string, _PosnBase | undefined>>() {}

/** The stretches that intersections hide, of the stripe and of the line that its turn bay leaves. */
export interface HiddenParts {
  hidden?: readonly HiddenStretch[]
  axisHidden?: readonly HiddenStretch[]
}

/** Draws one stripe record of a street or a transition, which has it and says along which lines. */
export class Stripe extends _ShapeBase {
  override propertyUI = 'StripePropertyUI'

  /** `axis` is the undisplaced line of a stripe with a turn bay. */
  alignToAxis(
    primary: GeomPolyArc,
    axis: GeomPolyArc | undefined,
    record: StripeRecord,
    strokeWidth = this.strokeWidth,
    { hidden, axisHidden }: HiddenParts = {},
  ): void {
    const [core, second] = this.node.querySelectorAll<SVGElement>(':scope > path')
    if (record.primary.patterns.length) render(core, primary, record.primary, strokeWidth, hidden)
    if (axis && record.axis?.patterns.length) {
      const path = second ?? this.node.appendChild(createPath())
      render(path, axis, record.axis, strokeWidth, axisHidden)
    } else second?.remove()
  }

  /** Whether it shows the line of the record with just these stretches left out. */
  isDrawnAs(line: GeomPolyArc, { primary }: StripeRecord, hidden: readonly HiddenStretch[]): boolean {
    const data = new GeomStripe(line, 0, primary.patterns, hidden, this.strokeWidth).computeRenderPath()
    const core = this.getComponent(role.visibleCore)
    return (
      core?.getAttribute(svgAttr.d) === (data || primary.profile) &&
      core.hasAttribute(svgAttr.strokeOpacity) === !data
    )
  }
  private get strokeWidth(): number {
    return Number.parseFloat(this.getEffectiveAttribute(svgAttr.strokeWidth) ?? '')
  }

  override getPosition(): PosnStripe {
    return new PosnStripe(Object.fromEntries(this.parts().map(([name, part]) => [name, part.getPosition()])))
  }
  override setPosition(record: _PosnBase): void {
    const positions = record as PosnStripe
    for (const [name, part] of this.parts()) if (positions[name]) part.setPosition(positions[name])
  }
  private parts() {
    return childAgents(this.node).map((part, i) => [`${i}${part.node.tagName}`, part] as const)
  }
}

/** An element that draws the record along the line. */
export function createStripe(line: GeomPolyArc, record: StripeRecord, strokeWidth: number): SVGGElement {
  const group = createSvgElement('g', null, agentName.stripe)
  const core = createPath()
  core.setAttribute(kvrAttr.role, role.visibleCore)
  core.setAttribute(svgAttr.d, line.getSvgPathData())
  group.append(core)
  const agent = agentOf(group, Stripe)
  agent.beginMetaDataTransaction()
  if (typeof record.key === 'number') agent.setMetadata(kvrMeta.key, record.key)
  agent.setMetadata(kvrMeta.version, 2)
  agent.setMetadata(kvrMeta.strokePattern, strokePattern.solid)
  agent.endMetaDataTransaction()
  agent.alignToAxis(line, undefined, record, strokeWidth)
  return group
}

function createPath(): SVGPathElement {
  const path = createSvgElement('path')
  path.setAttribute(svgAttr.fill, 'none')
  return path
}

/** A line of which nothing is visible stays there to be picked. */
function render(
  path: SVGElement,
  line: GeomPolyArc,
  { patterns, profile }: StripeLine,
  width: number,
  hidden: readonly HiddenStretch[] = [],
): void {
  const data = new GeomStripe(line, 0, patterns, hidden, width).computeRenderPath(drawnAlong(line, profile))
  path.setAttribute(svgAttr.d, data || profile)
  if (data) removeShapeStrokeAttributes(path)
  else setShapeStrokeNone(path)
}

const drawn = new WeakMap<GeomPolyArc, DrawnSections>()

/** Only of a shared path, for that never changes. */
function drawnAlong(line: GeomPolyArc, profile: string): DrawnSections | undefined {
  if (line !== readPolyArc(profile)) return undefined
  if (!drawn.has(line)) drawn.set(line, new Map())
  return drawn.get(line)
}

registerShape(agentName.stripe, Stripe)

declare module '../../../kavri' {
  interface Kavri {
    GeomStripe: typeof GeomStripe
  }
}
kavri.GeomStripe = GeomStripe

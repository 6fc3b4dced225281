import { type StripePattern, stripePattern } from '../../tenum'
import type { GeomPolyArc } from '../../utility/GeomPolyArc'
import { isSame } from '../engine/isSame'
import { sectionStop } from '../patternSections'
import type { StripeSection } from '../records'
import { type HiddenStretch, hideStretches } from './hiddenStretches'
import { circles, dashed, irregular, type LineRenderer, type Stretch, solid } from './lines'
import { movedBreak } from './movedBreak'
import { SideLine } from './SideLine'
import { type TurnBaySpec, turnBaySections } from './turnBaySections'

export type { HiddenStretch, TurnBaySpec }

/** One renderer draws on the stripe's own line, two on the lines beside it, the left one first; none draws nothing. */
const patternHandlers: Readonly<Record<StripePattern, readonly LineRenderer[]>> = {
  [stripePattern.singleSolid]: [solid],
  [stripePattern.singleDash]: [dashed],
  [stripePattern.doubleSolid]: [solid, solid],
  [stripePattern.doubleDash]: [dashed, dashed],
  [stripePattern.solidDash]: [solid, dashed],
  [stripePattern.dashSolid]: [dashed, solid],
  [stripePattern.circles]: [circles],
  [stripePattern.irregular]: [irregular],
  [stripePattern.invisible]: [],
}

/** By the distance at which each begins. */
export type DrawnSections = Map<number, Omit<Stretch, 'line' | 'length'> & { text: string }>

const joined = (texts: readonly string[]) => texts.filter(Boolean).join(' ')

/** Draws a stripe along a path: made for one drawing, or for one step of a drag. */
export class GeomStripe {
  readonly axis: GeomPolyArc
  readonly arrPatterns: StripeSection[]
  private sides?: readonly SideLine[]

  /** `normalOffset` moves the path to its left. Hidden stretches are in ascending order and apart. */
  constructor(
    axis: GeomPolyArc,
    normalOffset: number,
    sections: readonly StripeSection[],
    hidden: readonly HiddenStretch[] | null | undefined,
    readonly strokeWidth: number,
    readonly turnbaySpec?: TurnBaySpec,
  ) {
    this.axis = normalOffset ? axis.clone() : axis
    this.axis.offsetNormal(normalOffset)
    this.arrPatterns = turnbaySpec
      ? turnBaySections(sections, this.axis, turnbaySpec)
      : hideStretches(sections, hidden ?? [], this.axis.getLength())
  }

  get declaredClass() {
    return 'kavri.GeomStripe' as const
  }

  /**
   * Path data of all that is painted; empty when nothing is. A long street is drawn after each edit of one
   * that crosses it: `drawn` has what was last drawn along the very same line, and is brought up to date.
   */
  computeRenderPath(drawn: DrawnSections = new Map()): string {
    const { axis, arrPatterns, strokeWidth } = this
    const length = axis.getLength()
    if (!length) return ''
    const now = arrPatterns.flatMap((section, i) => {
      const [from, to] = [section.startPct * length, sectionStop(arrPatterns, i) * length]
      if (!patternHandlers[section.pattern]?.length || to <= from) return []
      const last = drawn.get(from)
      if (last?.to === to && last.strokeWidth === strokeWidth && isSame(last.section, section)) return last
      const stretch = { line: axis, length, from, to, strokeWidth, section }
      return { from, to, strokeWidth, section, text: this.render(stretch) }
    })
    drawn.clear()
    for (const one of now) drawn.set(one.from, one)
    return joined(now.map(({ text }) => text))
  }

  private render(stretch: Stretch): string {
    const [first, second] = patternHandlers[stretch.section.pattern]
    if (!second) return first(stretch)
    const [left, right] = this.sideLines()
    return joined([first({ ...stretch, side: left }), second({ ...stretch, side: right })])
  }

  private sideLines(): readonly SideLine[] {
    const distance = 0.75 * this.strokeWidth
    this.sides ??= [new SideLine(this.axis, distance), new SideLine(this.axis, -distance)]
    return this.sides
  }

  /** Moves the start of a section to a fraction of the line; `final` on the last step of a drag. */
  applyPatternBreakUpdate(index: number, fraction: number, final: boolean): void {
    const sections = movedBreak(this.arrPatterns, index, fraction, final)
    this.arrPatterns.splice(0, this.arrPatterns.length, ...sections)
  }

  hasVisiblePattern(): boolean {
    return this.arrPatterns.some(({ pattern }) => pattern !== stripePattern.invisible)
  }
}

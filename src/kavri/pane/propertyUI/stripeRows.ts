import type { ShapeGetter } from '../../widget/_MixinShapeValueSelector'
import { ask } from '../../widget/adapters'
import { item } from './cells'
import { agentsOf } from './groups'

/** The rows that the pages of stripes and of their sections share. */
export const pattern = { stripePatternSelector: item('StripePatternSelector', { label: 'pattern' }) }
export const dashes = {
  stripeDashLengthSelector: item('StripeDashLengthSelector', { label: 'dashLength', colon: true }),
  stripeGapLengthSelector: item('StripeGapLengthSelector', { label: 'gapLength', colon: true, gap: 'wide' }),
}

/** A pattern without dashes has no lengths to set. */
export function disableMissingLengths(
  parts: Record<keyof typeof dashes, { disabled: boolean }>,
  getters: readonly ShapeGetter[],
): void {
  const lacks = (length: string) => agentsOf(getters).every((agent) => ask(agent, `get${length}`) === 0)
  parts.stripeDashLengthSelector.disabled = lacks('StripeDashLength')
  parts.stripeGapLengthSelector.disabled = lacks('StripeGapLength')
}

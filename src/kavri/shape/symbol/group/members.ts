import { agentName, kvrAttr } from '../../../tenum'
import { agentOf } from '../../agents'
import type { AlongPath } from '../../basic/axial/alongPath'
import type { TextAgent } from '../../mixins/_MixinTextBase'

const named = (name: string) => `g[${kvrAttr.agent}="${name}"]`
const LINES = [agentName.axial, agentName.symbolLinear].map(named)
const LINES_IN_GROUPS = LINES.map((line) => `${named(agentName.cluster)} ${line}`).join()

/** Lengths, marks and texts in a group follow how it lies, at any depth of groups. */
export function refreshMembers(group: Element): void {
  refreshLines(group.querySelectorAll(LINES.join()))
  for (const text of group.querySelectorAll(named(agentName.text))) agentOf<TextAgent>(text).refresh()
}

/** The same for the lengths in all groups of a layer. */
export function refreshMeasuredMembers(layer: Element): void {
  refreshLines(layer.querySelectorAll(LINES_IN_GROUPS))
}

function refreshLines(lines: Iterable<Element>): void {
  for (const line of lines) agentOf<AlongPath>(line).followGroup()
}

/*
 * Changes a stored street step by step, according to the version it was saved with. Each check
 * covers the versions below its number, so an older street passes through more of the steps. All
 * of them run inside one change of the components, whose records are edited in place, while the
 * oldest streets also get new keys and a rebuilt axis element.
 */
import type { Editable, StreetComponent } from '../../../streets/records'
import { addBayCurves, addSetbacks } from '../../../streets/upgrade'
import { kvrMeta, svgAttr } from '../../../tenum'
import { UserSettings } from '../../../utility/UserSettings'
import type { _MixinMetadata } from '../../_MixinMetadata'
import { agentOf, childAgents } from '../../agents'
import { OffsetArc } from '../../basic/offsetArc'
import { createOffsetArc } from '../../basic/offsetArc/create'
import type { Street } from '.'
import { dressAxis } from './dressAxis'

/** Brings a street of an old document up to date. */
export function upgradeStreet(street: Street, storedVersion: number): void {
  street.changeComponents((components) => {
    if (storedVersion < 6)
      addSetbacks(components, UserSettings.getSettingInStdU('interiorStripeSetback') ?? 0)
    // Version 5 lacks just the setbacks; version 4, for instance, goes on to the line cap and the
    // bay curves.
    if (storedVersion >= 5) return
    street.setShapeAttr(svgAttr.strokeLineCap, 'butt')
    if (storedVersion < 3) {
      adoptOldKeys(street, components)
      if (street.hasOffsetProfile()) rebuildOffsetAxis(street)
    }
    addBayCurves(components)
  })
}

function adoptOldKeys(street: Street, components: readonly Editable<StreetComponent>[]): void {
  for (const component of components as (Editable<StreetComponent> & { legacyId?: number })[]) {
    // A record with key 1 and old key 7 ends with key 7; one without a numeric old key keeps the
    // key it has.
    if (typeof component.legacyId === 'number') component.key = component.legacyId
    delete component.legacyId
  }
  // The street and its child elements hold keys in their own metadata, which must change along
  // with the records to keep matching them.
  for (const agent of [street, ...childAgents(street.node)]) adoptOldKey(agent)
  street.removeMetadata(kvrMeta.handles)
}

function adoptOldKey(agent: _MixinMetadata): void {
  const key = agent.getMetadata(kvrMeta.legacyId)
  if (typeof key !== 'number') return
  agent.setMetadata(kvrMeta.key, key)
  agent.removeMetadata(kvrMeta.legacyId)
}

/** The street itself had the parameters of its offset. */
function rebuildOffsetAxis(street: Street): void {
  const { axisAgent: line } = agentOf(street.axis, OffsetArc)
  const [start, stop] = [line.getPointStart(), line.getPointStop()]
  // Without both end points there is nothing to build from, and the old axis stays.
  if (!start || !stop) return
  const axis = createOffsetArc(start, stop)
  const agent = agentOf(axis, OffsetArc)
  // A missing or unreadable parameter counts as 0.
  const read = (key: string) => Number(street.getMetadata(key)) || 0
  agent.setStopOffset(read(kvrMeta.axisStopOffset))
  agent.setTransitionLengthFactor(read(kvrMeta.axisTransitionFactor))
  agent.setTransitionPercentFromStart(read(kvrMeta.axisTransitionPct))
  // The path is computed once all three parameters are set.
  agent.updatePath()
  // The old element is swapped out first, while the street still refers to it; only then does the
  // street take over the new one.
  street.axis.replaceWith(dressAxis(axis))
  street.axis = axis
}

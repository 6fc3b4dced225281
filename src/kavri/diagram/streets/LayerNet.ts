import { agentOf } from '../../shape/agents'
import type { StreetShape } from '../../shape/road/common'
import { CurbReturnShape } from '../../shape/road/curbReturn'
import { asCrosswalk, asStreetOrTransition } from '../../shape/road/roles'
import type { StreetSurface } from '../../shape/road/streetSurface'
import { META } from '../../shape/road/streetTransition/names'
import { playing } from '../../shape/roles'
import { groupedBy } from '../../streets/engine/grouped'
import { type CurbReturn, type NetStreet, type StreetNet, streetKeysOf } from '../../streets/engine/net'
import { agentName, kvrAttr, type SurfaceType, surfaceType } from '../../tenum'
import { readCrosswalk, readSettings, readStreet } from './readNet'

interface StreetEntry {
  agent: StreetShape
  key: number
  isTransition: boolean
  /** Keys of the streets that a transition names. */
  ends: readonly unknown[]
  /** Read when it is first asked for. */
  street?: NetStreet
}

interface CornerEntry {
  agent: CurbReturnShape
  record: CurbReturn
}

interface Roads {
  /** Streets, then transitions, each in the order of the document. */
  list: StreetEntry[]
  /** Of several with one key the first. */
  byKey: Map<number, StreetEntry>
}

interface Corners {
  byKey: Map<number, CornerEntry>
  /** In the order of their keys, which is that in which they came. */
  bySurface: Map<SurfaceType, CurbReturn[]>
  lastKey: number
}

const STREETS: readonly unknown[] = [agentName.street, agentName.streetTransition]
const OTHERS: readonly unknown[] = [agentName.streetSurface, agentName.streetDropTarget, agentName.crosswalk]

/**
 * The streets of a layer and the corners between them, kept from one edit to the next. The elements stay
 * the truth: what is written to a shape, by whomever, has it read anew when the net is next asked.
 */
export class LayerNet {
  private readonly watcher = new MutationObserver((changes) => {
    this.note(changes)
    // Shapes that have left are not held on to.
    if (changes.some(({ target }) => target === this.layer)) this.renew()
  })
  private readonly stale: Set<Element>
  private readonly streetEntries = new Map<Element, StreetEntry>()
  private readonly cornerEntries = new Map<Element, CornerEntry>()
  private readonly others = new Set<SVGElement>()
  private readonly unseenCorners = new Set<CurbReturnShape>()
  /** What streets and transitions know of each other is out of date around these keys. */
  private readonly staleKeys = new Set<unknown>()
  private readonly staleEnds = new Set<unknown>()
  private knownRoads?: Roads
  private knownCorners?: Corners

  constructor(readonly layer: SVGElement) {
    this.stale = new Set(layer.children)
    this.watcher.observe(layer, { subtree: true, childList: true, attributes: true })
  }
  dispose(): void {
    this.watcher.disconnect()
  }

  /** Streets, then transitions, each in the order of the document. */
  getStreets(): StreetShape[] {
    return this.roads.list.map(({ agent }) => agent)
  }
  getStreet(key: number): StreetShape | undefined {
    return this.roads.byKey.get(key)?.agent
  }
  getTransitionsAt(key: number): StreetShape[] {
    return this.roads.list.filter(({ ends }) => ends.includes(key)).map(({ agent }) => agent)
  }

  /** In no order. */
  getCorners(): CurbReturnShape[] {
    this.renew()
    return Array.from(this.cornerEntries.values(), ({ agent }) => agent)
  }
  getCorner(key: number): CurbReturnShape | undefined {
    return this.corners.byKey.get(key)?.agent
  }
  /** Those that a drag has taken out of sight. */
  getUnseenCorners(): CurbReturnShape[] {
    this.renew()
    return [...this.unseenCorners]
  }

  /** Surfaces, their covers or crosswalks, in no order. */
  find(name: string): SVGElement[] {
    this.renew()
    return [...this.others].filter((shape) => shape.getAttribute(kvrAttr.agent) === name)
  }
  getSurfaces(): StreetSurface[] {
    return this.find(agentName.streetSurface).map((shape) => agentOf(shape))
  }

  /** Whether each street, transition and corner has a key that no other has. */
  hasOwnKeys(): boolean {
    const { roads, corners } = this
    return (
      roads.byKey.size === roads.list.length &&
      corners.byKey.size === this.cornerEntries.size &&
      ![roads, corners].some(({ byKey }) => byKey.has(0)) &&
      !roads.list.some(({ key }) => corners.byKey.has(key))
    )
  }

  /** The net of each kind of surface, as the engine reads it; where the streets lay before, it doesn't say. */
  readNets(): StreetNet[] {
    const { roads, corners, staleKeys, staleEnds } = this
    const all = roads.list.map((entry) => {
      const isStale = staleEnds.has(entry.key) || entry.ends.some((key) => staleKeys.has(key))
      if (isStale || !entry.street) entry.street = readStreet(entry.agent)
      return entry.street
    })
    staleKeys.clear()
    staleEnds.clear()
    const settings = readSettings()
    const unseen = all.flatMap(({ covered }) => covered?.corners ?? [])
    const nextKey = [...all, ...unseen].reduce((last, { key }) => Math.max(last, key), corners.lastKey) + 1
    // Both streets of a crossing remember its corners.
    const remembered = new Map(unseen.map((corner) => [`${corner.key} ${streetKeysOf(corner)}`, corner]))
    const covered = [...remembered.values()].filter(
      ({ key }) => !roads.byKey.has(key) && !corners.byKey.has(key),
    )
    const crosswalks = playing(asCrosswalk, this.find(agentName.crosswalk))
      .filter((crosswalk) => !crosswalk.getSnapToStreet())
      .map(readCrosswalk)
    return Object.values(surfaceType).map((surface) => {
      const streets = all.filter((street) => street.surface === surface)
      return {
        surface,
        streets,
        byKey: new Map(streets.map((street) => [street.key, street])),
        curbReturns: corners.bySurface.get(surface) ?? [],
        covered: covered.filter((corner) => corner.surface === surface),
        crosswalks,
        lastOutlines: new Map(),
        nextKey,
        settings,
      }
    })
  }

  private get roads(): Roads {
    this.renew()
    this.knownRoads ??= this.listRoads()
    return this.knownRoads
  }
  /** They lie below the corners, which are many more. */
  private listRoads(): Roads {
    const found: StreetEntry[] = []
    let shape = this.layer.firstElementChild
    for (; shape && found.length < this.streetEntries.size; shape = shape.nextElementSibling) {
      const entry = this.streetEntries.get(shape)
      if (entry) found.push(entry)
    }
    const list = found.sort((a, b) => Number(a.isTransition) - Number(b.isTransition))
    return { list, byKey: new Map(list.toReversed().map((entry) => [entry.key, entry])) }
  }

  private get corners(): Corners {
    this.renew()
    this.knownCorners ??= this.listCorners()
    return this.knownCorners
  }
  private listCorners(): Corners {
    const byKey = new Map<number, CornerEntry>()
    const records: CurbReturn[] = []
    for (const entry of this.cornerEntries.values()) {
      byKey.set(entry.record.key, entry)
      records.push(entry.record)
    }
    records.sort((a, b) => a.key - b.key)
    const bySurface = groupedBy(records, ({ surface }) => surface)
    return { byKey, bySurface, lastKey: records.at(-1)?.key ?? 0 }
  }

  private note(changes: readonly MutationRecord[]): void {
    for (const change of changes) {
      const { target } = change
      if (target === this.layer) {
        // The page makes these lists only when they are asked for.
        const { addedNodes, removedNodes } = change
        // It may have come back at another place.
        if (Array.from(addedNodes).some((node) => this.streetEntries.has(node as Element)))
          this.knownRoads = undefined
        for (const node of [...addedNodes, ...removedNodes]) if (node instanceof Element) this.stale.add(node)
        continue
      }
      let shape = target as Element | null
      while (shape && shape.parentNode !== this.layer) shape = shape.parentElement
      if (shape) this.stale.add(shape)
    }
  }

  /** An agent that is made meanwhile may ask the net again. */
  private renew(): void {
    this.note(this.watcher.takeRecords())
    for (const shape of this.stale) {
      this.stale.delete(shape)
      const name = shape.parentNode === this.layer && shape.getAttribute(kvrAttr.agent)
      this.renewStreet(shape, STREETS.includes(name) ? asStreetOrTransition(shape) : undefined)
      this.renewCorner(shape, name === agentName.curbReturn ? agentOf(shape) : undefined)
      if (OTHERS.includes(name)) this.others.add(shape as SVGElement)
      else this.others.delete(shape as SVGElement)
    }
  }

  private renewStreet(shape: Element, agent: StreetShape | undefined): void {
    const before = this.streetEntries.get(shape)
    const now = agent && entryOf(agent)
    for (const entry of [before, now]) {
      if (!entry) continue
      this.staleKeys.add(entry.key)
      for (const key of entry.ends) this.staleEnds.add(key)
    }
    if (before && before.agent === now?.agent && before.key === now.key) {
      Object.assign(before, now, { street: undefined })
      return
    }
    if (before || now) this.knownRoads = undefined
    if (now) this.streetEntries.set(shape, now)
    else this.streetEntries.delete(shape)
  }

  private renewCorner(shape: Element, agent: object | undefined): void {
    const before = this.cornerEntries.get(shape)
    const now = agent instanceof CurbReturnShape ? { agent, record: agent.getCurbReturn() } : undefined
    if (before) this.unseenCorners.delete(before.agent)
    if (now?.agent.isHidden()) this.unseenCorners.add(now.agent)
    if (now?.record === before?.record) return
    this.knownCorners = undefined
    if (now) this.cornerEntries.set(shape, now)
    else this.cornerEntries.delete(shape)
  }
}

function entryOf(agent: StreetShape): StreetEntry {
  const isTransition = agent.getAgentName() === agentName.streetTransition
  const ends = isTransition ? [META.streetStart, META.streetStop].map((end) => agent.getMetadata(end)) : []
  return { agent, key: agent.getKey(), isTransition, ends }
}

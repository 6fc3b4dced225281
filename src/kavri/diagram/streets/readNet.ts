import { agentOf } from '../../shape/agents'
import type { StreetCommon } from '../../shape/road/common'
import type { BorderStyle, CurbReturnShape } from '../../shape/road/curbReturn'
import type { StreetSurface } from '../../shape/road/streetSurface'
import { groupedBy } from '../../streets/engine/grouped'
import type {
  Connection,
  NetStreet,
  NetStripe,
  NextStripe,
  StreetNet,
  StreetSettings,
} from '../../streets/engine/net'
import { isTransition } from '../../streets/joints'
import type { IntersectionAreaRecord, RegionRecord, StripeRecord } from '../../streets/records'
import type { ConnectedStripe, StreetLike, StreetTransitionLike } from '../../streets/StreetLike'
import { agentName, kvrAttr, kvrMeta, role, surfaceType, svgAttr } from '../../tenum'
import { readPolyArc } from '../../utility/GeomPath'
import { GeomPolyArc } from '../../utility/GeomPolyArc'
import { cachedByText } from '../../utility/pathData'
import { UserSettings } from '../../utility/UserSettings'

export type StreetAgent = StreetCommon & StreetLike

/** What joining reads and writes in a layer, each list in the order of the document. */
export interface LayerShapes {
  layer: SVGElement
  /** Streets, then transitions. */
  streets: StreetAgent[]
  curbReturns: CurbReturnShape[]
  surfaces: StreetSurface[]
}

export function shapesOf(layer: SVGElement): LayerShapes {
  const byName = groupedBy(layer.children, (shape) => shape.getAttribute(kvrAttr.agent))
  const find = <Agent extends object>(...names: string[]) =>
    names.flatMap((name) => byName.get(name) ?? []).map((shape) => agentOf<Agent>(shape))
  return {
    layer,
    streets: find(agentName.street, agentName.streetTransition),
    curbReturns: find(agentName.curbReturn),
    surfaces: find(agentName.streetSurface),
  }
}

/** Reads the streets of a layer and the corners between them, one net for each kind of surface. */
export function readStreetNets(shapes: LayerShapes): StreetNet[] {
  const agents = shapes.streets
  const joints = jointsOf(agents.filter((agent) => isTransition(agent)))
  const streets = agents.map((agent) => readStreet(agent, joints.get(agent.getKey()) ?? []))
  const curbReturns = shapes.curbReturns.map((agent) => agent.getCurbReturn())
  const settings = readSettings()
  const nextKey = [...streets, ...curbReturns].reduce((last, { key }) => Math.max(last, key), 0) + 1
  return Object.values(surfaceType).map((surface) => {
    const ofSurface = streets.filter((street) => street.surface === surface)
    return {
      surface,
      streets: ofSurface,
      byKey: new Map(ofSurface.map((street) => [street.key, street])),
      curbReturns: curbReturns.filter((one) => one.surface === surface),
      lastOutlines: readOutlines(shapes.surfaces.find((one) => one.getSurfaceType() === surface)),
      nextKey,
      settings,
    }
  })
}

/** What each street is joined to, by its key. */
function jointsOf(transitions: readonly StreetTransitionLike[]): Map<number, Connection[]> {
  const joints = new Map<number, Connection[]>()
  const add = (from: number, connection: Connection) =>
    joints.set(from, [...(joints.get(from) ?? []), connection])
  for (const transition of transitions) {
    for (const street of transition.getConnectedStreets()) {
      const isBackwards = transition.streetIsBackwards(street)
      add(transition.getKey(), { key: street.getKey(), isBackwards })
      add(street.getKey(), { key: transition.getKey(), isBackwards })
    }
  }
  return joints
}

function readStreet(agent: StreetAgent, connected: Connection[]): NetStreet {
  const isClosed = agent.hasClosedShapeProfile()
  const records = agent.getStripes()
  const regions = records.slice(0, -1).map(({ key }) => agent.getAdjacentRegions(key).next)
  const areas = agent.getIntersectionAreas()
  return {
    kind: isTransition(agent) ? 'transition' : 'street',
    key: agent.getKey(),
    surface: agent.getSurfaceType(),
    axis: agent.getAxisPath(),
    isClosed,
    stripes: records.map((record) => readStripe(agent, record, isClosed, connected.length > 0)),
    regions,
    width: agent.getStreetWidth(),
    laneWidthDefault: agent.getLaneWidthDefault(),
    areas,
    nextComponentKey: nextComponentKey(agent, [
      ...records,
      ...regions.filter((region) => region !== null),
      ...areas,
    ]),
    connected,
    hints: readHints(agent),
  }
}

function nextComponentKey(
  agent: StreetAgent,
  components: readonly (StripeRecord | RegionRecord | IntersectionAreaRecord)[],
): number {
  const keys = components.map(({ key }) => key || 0)
  return Number(agent.getMetadata(kvrMeta.nextKey)) || Math.max(0, ...keys) + 1
}

function readHints(agent: StreetAgent): NetStreet['hints'] {
  const hints = agent.getHints()
  if (!hints) return undefined
  const { bridge, tunnel, bridgeSections = [], tunnelSections = [] } = hints
  return { bridgeSections: bridge ? bridgeSections : [], tunnelSections: tunnel ? tunnelSections : [] }
}

/** The path of a loop, shared like those of `readPolyArc`. */
const readLoop: (text: string) => GeomPolyArc = cachedByText(
  (text) => new GeomPolyArc(readPolyArc(text).arrSegments, true),
)

function readStripe(
  agent: StreetAgent,
  record: StripeRecord,
  isClosed: boolean,
  isJoined: boolean,
): NetStripe {
  const { key, primary, axis } = record
  const path = isClosed ? readLoop(primary.profile) : readPolyArc(primary.profile)
  let style: BorderStyle | undefined
  return {
    key,
    record,
    path,
    length: path.getLength(),
    box: path.getBoundingBox() ?? { left: 0, right: 0, top: 0, bottom: 0 },
    ...(axis && { axis: readPolyArc(axis.profile) }),
    ...(isJoined && {
      beforeStart: nextStripe(agent.getConnectedStripeAtStart(key)),
      afterStop: nextStripe(agent.getConnectedStripeAtEnd(key)),
    }),
    get strokeWidth() {
      style ??= readStyle(agent.getComponentByKey(key))
      return style.strokeWidth
    },
    get stroke() {
      style ??= readStyle(agent.getComponentByKey(key))
      return style.stroke
    },
  }
}

function readStyle(stripe: SVGElement | null): BorderStyle {
  const read = (name: string) => (stripe && agentOf(stripe).getEffectiveAttribute(name)) ?? ''
  return { stroke: read(svgAttr.stroke), strokeWidth: Number.parseFloat(read(svgAttr.strokeWidth)) || 0 }
}

function nextStripe(stripe?: ConnectedStripe): NextStripe | undefined {
  return stripe && { streetKey: stripe.streetKey, stripeKey: stripe.key, backwards: stripe.backwards }
}

/** The pavement still shows where the streets lay when they were joined last. */
function readOutlines(surface?: StreetSurface): Map<number, string> {
  const fills = surface?.node.querySelectorAll(`[${kvrAttr.role}="${role.fill.street}"]`) ?? []
  return new Map(
    Array.from(fills, (fill) => [
      Number(fill.getAttribute(kvrAttr.linkId)),
      fill.getAttribute(svgAttr.d) ?? '',
    ]),
  )
}

function readSettings(): StreetSettings {
  const inches = (name: Parameters<typeof UserSettings.getSettingInStdU>[0]) =>
    UserSettings.getSettingInStdU(name) ?? 0
  return {
    curbReturnSetback: {
      paved: inches('curbReturnSetback_paved'),
      gravel: inches('curbReturnSetback_gravel'),
      dirt: inches('curbReturnSetback_dirt'),
    },
    interiorStripeSetback: inches('interiorStripeSetback'),
    interiorStripeSegmentMin: inches('interiorStripeSegmentMin'),
  }
}

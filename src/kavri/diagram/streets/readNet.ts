import { agentOf } from '../../shape/agents'
import type { CurbReturnShape } from '../../shape/curbReturn'
import { findStreetLikes } from '../../shape/streetSurface/refresh'
import type { ShapeAgent } from '../../shape/types'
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
import { agentName, kvrAttr, kvrMeta, role, type SurfaceType, surfaceType, svgAttr } from '../../tenum'
import { readPolyArc } from '../../utility/GeomPath'
import { GeomPolyArc } from '../../utility/GeomPolyArc'
import { cachedByText } from '../../utility/pathData'
import { UserSettings } from '../../utility/UserSettings'
import { childrenWith } from '../../utility/UtilitySvg'

export type StreetAgent = ShapeAgent & StreetLike

/** Reads the streets of a layer and the corners between them, one net for each kind of surface. */
export function readStreetNets(layer: SVGElement): StreetNet[] {
  const agents: StreetAgent[] = findStreetLikes(layer)
  const joints = jointsOf(agents.filter((agent) => isTransition(agent)))
  const streets = agents.map((agent) => readStreet(agent, joints.get(agent.getKey()) ?? []))
  const curbReturns = findCurbReturns(layer).map((agent) => agent.getCurbReturn())
  const lastOutlines = readOutlines(layer)
  const settings = readSettings()
  const nextKey = Math.max(0, ...[...streets, ...curbReturns].map(({ key }) => key)) + 1
  return Object.values(surfaceType).map((surface) => {
    const ofSurface = streets.filter((street) => street.surface === surface)
    return {
      surface,
      streets: ofSurface,
      byKey: new Map(ofSurface.map((street) => [street.key, street])),
      curbReturns: curbReturns.filter((one) => one.surface === surface),
      lastOutlines: lastOutlines.get(surface) ?? new Map(),
      nextKey,
      settings,
    }
  })
}

export function findCurbReturns(layer: SVGElement): CurbReturnShape[] {
  const shapes = childrenWith(layer, kvrAttr.agent, agentName.curbReturn)
  return shapes.map((shape) => agentOf<CurbReturnShape>(shape))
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
    id: agent.getId(),
    key: agent.getKey(),
    surface: agent.getSurfaceType(),
    axis: agent.getAxisPath(),
    isClosed,
    stripes: records.map((record) => readStripe(agent, record, isClosed, connected.length > 0)),
    regions,
    width: agent.getStreetWidth(),
    laneWidthDefault: Number(agent.getMetadata(kvrMeta.laneWidth)) || 120,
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
  const style = (name: string) =>
    (agent.getComponentByKey(key) && agentOf(agent.getComponentByKey(key)!).getEffectiveAttribute(name)) ?? ''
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
      return Number.parseFloat(style(svgAttr.strokeWidth)) || 0
    },
    get stroke() {
      return style(svgAttr.stroke)
    },
  }
}

function nextStripe(stripe?: ConnectedStripe): NextStripe | undefined {
  return stripe && { streetKey: stripe.streetKey, stripeKey: stripe.key, backwards: stripe.backwards }
}

/** The pavement still shows where the streets lay when they were joined last. */
function readOutlines(layer: SVGElement): Map<SurfaceType, Map<number, string>> {
  const outlines = new Map<SurfaceType, Map<number, string>>()
  for (const surface of childrenWith(layer, kvrAttr.agent, agentName.streetSurface)) {
    const fills = childrenWith(surface, kvrAttr.role, role.fill.street)
    const ofSurface = new Map(
      fills.map((fill) => [Number(fill.getAttribute(kvrAttr.linkId)), fill.getAttribute(svgAttr.d) ?? '']),
    )
    const type = agentOf(surface).getMetadata<SurfaceType>(kvrMeta.surfaceType) ?? surfaceType.paved
    outlines.set(type, ofSurface)
  }
  return outlines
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

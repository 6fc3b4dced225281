import { kavri } from '../../kavri'
import { agentOf } from '../../shape/agents'
import { createPolyLine } from '../../shape/basic/polyArc/create'
import { readCovered } from '../../shape/road/common/covered'
import type { Street } from '../../shape/road/street'
import { createStreetShapeWithAxis } from '../../shape/road/street/create'
import { areasMatch } from '../../streets/areas'
import type { IntersectionAreaRecord, StripeSetback } from '../../streets/records'
import { agentName, HandleBehavior, surfaceType, TransactionType } from '../../tenum'
import { readPolyArc } from '../../utility/GeomPath'
import { GeomPoint } from '../../utility/GeomPoint'
import type { GeomPolyArc } from '../../utility/GeomPolyArc'
import { UserSettings } from '../../utility/UserSettings'
import type { Chance } from '../randomEdits.testing'
import { findCorners } from './layouts.testing'

interface Crossing {
  /** Inches along the street. */
  from: number
  to: number
  area: IntersectionAreaRecord
  /** Where a street lies on itself, there may be an edge beside its middle only. */
  isAcross: boolean
}

interface Lines {
  course: string
  crossings: Crossing[]
  /** What comes back when the streets have gone that lie over crossings. */
  kept: string[]
}

/** How far before and behind their crossings the lane lines of all streets end, by the ids of these. */
export type StopLines = ReadonlyMap<string, Lines>

function crossingOn(axis: GeomPolyArc, area: IntersectionAreaRecord): Crossing {
  const at = (edge: string) => axis.getOffsetsToPoint(readPolyArc(edge).getMidPoint())!.fromStart
  const { edgeStart, edgeStop } = area
  const edges = [edgeStart, edgeStop].flatMap((edge) => edge || [])
  const isAcross = edges.every((edge) => readPolyArc(edge).getIntersection(axis).length > 0)
  return {
    from: edgeStart ? at(edgeStart) : 0,
    to: edgeStop ? at(edgeStop) : axis.getLength(),
    area,
    isAcross,
  }
}

export function readStopLines(): StopLines {
  const streets = kavri.diagramManager.findShapesByAgentName(agentName.street)
  return new Map(
    streets.map((shape) => {
      const street = agentOf<Street>(shape)
      const axis = street.getAxisPath()
      const crossings = street.getIntersectionAreas().map((area) => crossingOn(axis, area))
      const lines = street.getStripes().map(({ key, primary }) => `${key} ${primary.profile}`)
      const kept = readCovered(street)?.areas.flatMap((area) => [
        chosen(distances(area.stripeSetbacksStart)),
        chosen(distances(area.stripeSetbacksStop)),
      ])
      return [shape.id, { course: lines.join(), crossings, kept: kept ?? [] }]
    }),
  )
}

const overlap = (a: Crossing, b: Crossing) => a.from < b.to && b.from < a.to
/** Where a street crosses itself, only their corners tell that two crossings have become one. */
const meet = (a: Crossing, b: Crossing) => overlap(a, b) || areasMatch(a.area, b.area)

/** What the user changed last; the other streets only follow. */
function lastEdited(): Set<string> {
  const commands = kavri.transactor.transactionHistory.getNewestApplied()?.commands ?? []
  return new Set(commands.flatMap((command) => ('idShape' in command ? String(command.idShape) : [])))
}

/**
 * For tests: whose lines an edit of other streets has moved nearer to a crossing, or further from it. One that
 * it joined with another crossing, or cut in two, is left out.
 */
export function movedStopLines(before: StopLines): string[] {
  const edited = lastEdited()
  return [...readStopLines()].flatMap(([id, { course, crossings }]) => {
    const last = before.get(id)
    if (edited.has(id) || last?.course !== course) return []
    return crossings.flatMap((now) => {
      const [was, ...others] = last.crossings.filter((one) => meet(one, now))
      if (!was || others.length || !overlap(was, now) || !was.isAcross) return []
      // Where a street that crosses twice was turned, the corners may have gone to the other crossing.
      const isLeft = crossings.some((one) => one !== now && meet(one, was))
      if (isLeft) return []
      const [a, b] = [was.area, now.area]
      const pairs = [
        a.edgeStart && b.edgeStart ? [a.stripeSetbacksStart, b.stripeSetbacksStart] : [],
        a.edgeStop && b.edgeStop ? [a.stripeSetbacksStop, b.stripeSetbacksStop] : [],
      ].map((sides) => sides.map(distances))
      return pairs.flatMap(([old, current]) =>
        old === current || (isUsual(old) && last.kept.includes(chosen(current)))
          ? []
          : `${id}: lines ended ${old} in from the crossing, and now ${current}`,
      )
    })
  })
}

const isUsual = (list: string) =>
  list.split(',').every((inches) => Number(inches) === UserSettings.getSettingInStdU('interiorStripeSetback'))

/** The line beside a new lane ends where the others do. */
const chosen = (list: string) => String([...new Set(list.split(','))].sort())

const distances = (ends: readonly StripeSetback[] = []) => ends.map(({ offset }) => Math.round(offset)).join()

/** For tests: drags the end of a lane line beside some crossing of the street. */
export function pullStopLine(street: Street, chance: Chance): void {
  const area = chance.of(street.getIntersectionAreas())
  if (!area) return
  street.pick({ idSelectedComponent: area.key })
  const handle = chance.of(
    street.getDragHandleDefs().filter(({ behavior }) => behavior === HandleBehavior.stripeSetback),
  )
  if (!handle) return
  const id = street.getId()
  const [copy, state, position] = [street.cloneShape(), street.getState(), street.getPosition()]
  street.dragHandle(position, handle, chance.around(0, 200), chance.around(0, 200), { bFinal: true })
  kavri.transactor.shapesTransform(
    new Map([[id, copy]]),
    new Map([[id, state]]),
    TransactionType.shapeHandleDrag,
  )
}

/** For tests: a street through a corner of others, or from there: often all of them meet. */
export function layAcross(chance: Chance): void {
  const corner = chance.of(findCorners())?.getPointApex() ?? new GeomPoint(0, 0)
  const [x, y, heading] = [
    chance.around(corner.x, 150),
    chance.around(corner.y, 150),
    chance.upTo(2 * Math.PI),
  ]
  const ends = [chance.of([0, -900]), 900].map(
    (along) => new GeomPoint(x + along * Math.cos(heading), y + along * Math.sin(heading)),
  )
  kavri.transactor.shapeAddOrdered(createStreetShapeWithAxis(createPolyLine(ends)!, surfaceType.paved))
}

/*
 * Checks that streets stay sound while they are edited, in a test drawing with the real
 * transactor. One test deletes lanes and turns a lane's direction on fixed streets, to see which
 * traffic turns round. The other draws edits from a seeded Chance and compares traffic, stop
 * lines, records and cross-sections after each one. It then undoes and redoes the whole run and
 * loads the stored text, which must come out the same. The edits expect their street to be
 * selected, so the loop selects it first.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { openTestDrawing, storedText } from '../../../diagram/drawing.testing'
import { Chance } from '../../../diagram/randomEdits.testing'
import { readTraffic, turnedTraffic } from '../../../diagram/steady.testing'
import { staleRecord } from '../../../diagram/streets/keptNet.testing'
import {
  layAcross,
  movedStopLines,
  pullStopLine,
  readStopLines,
} from '../../../diagram/streets/stopLines.testing'
import { kavri } from '../../../kavri'
import {
  crossSectionOf,
  isDivider,
  isShoulder,
  isStripe,
  lanesOf,
  regionsOf,
} from '../../../streets/components'
import type { StripeLine } from '../../../streets/records'
import { DividerType, stripePattern, surfaceType, Topic, TransactionType } from '../../../tenum'
import { subscribe } from '../../../topic'
import { readPolyArc } from '../../../utility/GeomPath'
import { GeomPoint } from '../../../utility/GeomPoint'
import type { AttributeName } from '../../attributes'
import '../../allShapes'
import { agentOf } from '../../agents'
import { createSegment } from '../../basic/line/create'
import { createPolyLine } from '../../basic/polyArc/create'
import type { Street } from '.'
import { createStreetShapeWithAxis } from './create'

/** VITE_STREET_SEEDS=300 makes a long run of it, VITE_STREET_FROM starts at a seed. */
const SEEDS = Number(import.meta.env.VITE_STREET_SEEDS ?? 4)
const FROM = Number(import.meta.env.VITE_STREET_FROM ?? 1)
/**
 * Edits per seed, counted by the log, so one that finds nothing to do counts too.
 */
const EDITS = 40

const PATTERNS = Object.values(stripePattern)
const PROFILES = ['arc', 'doublearc', 'triplearc', 'offsetarc', 'closedpathcircle']
/**
 * Drop commands with the tools that can be dropped for them. A tool that is listed twice has two
 * places to be drawn from.
 */
const TOOLS = {
  laneadd: ['travel', 'bike', 'shoulder', 'shoulders'],
  divideradd: ['2way', 'painted', 'grass', 'wide'],
  regiondelete: [''],
  patternset: ['split', 'split', ...PATTERNS],
}
/**
 * Values for 'change a part', drawn without regard to what is selected, so a stripe's attribute
 * can meet a lane. DirectionOfTravel must stay out: the random test expects that no edit turns
 * traffic round.
 */
const ATTRIBUTES: Readonly<Record<string, readonly unknown[]>> = {
  LaneCount: [1, 3, 8],
  DividerType: Object.values(DividerType),
  SelectedRegionWidth: [12, 200],
  StripePattern: PATTERNS,
  StripeGapLength: [12, 200],
  FillColor: ['#FF0000'],
}

// The random test fakes Date, which must not leak into the next test.
afterEach(() => void vi.useRealTimers())

/**
 * Looked up anew at each call, because edits add, split and delete streets.
 */
const streets = () => kavri.diagramManager.findShapesByAgentName('street').map((one) => agentOf<Street>(one))

function onStripe(street: Street, chance: Chance, stripe = chance.of(street.getStripes())): GeomPoint {
  // A stripe without an axis line offers its primary line twice, so the choice can't come out
  // empty.
  const line = readPolyArc(chance.of([stripe.primary, stripe.axis ?? stripe.primary]).profile)
  return line.getPointAtLength(chance.upTo(line.getLength()))
}

/**
 * Halfway between two points on stripes, which often falls inside a region. On a bent street it
 * can also fall beside the pavement, so edits have to cope with a miss.
 */
function anywhereOn(street: Street, chance: Chance): GeomPoint {
  return onStripe(street, chance).MidPoint(onStripe(street, chance))
}

function dragHandle(street: Street, chance: Chance): void {
  // Taken before the handle moves, since shapesTransform gets them below as the street's earlier
  // form.
  const [copy, state] = [street.cloneShape(), street.getState()]
  const position = street.getPosition()
  const handle = chance.of(street.getDragHandleDefs())
  // One step in mid-drag and then the final one. Both are given the position read before the drag,
  // not the result of the first step.
  for (const bFinal of [false, true])
    street.dragHandle(position, handle, chance.around(0, 300), chance.around(0, 300), { bFinal })
  const id = street.getId()
  kavri.transactor.shapesTransform(
    new Map([[id, copy]]),
    new Map([[id, state]]),
    TransactionType.shapeHandleDrag,
  )
}

/** Each is made on a street that is selected. */
const edits: Readonly<Record<string, (street: Street, chance: Chance) => void>> = {
  'drag a handle': dragHandle,
  'drag another': dragHandle,
  'drag one more': dragHandle,
  'pull a stop line': pullStopLine,
  'pull another': pullStopLine,
  'pull a third': pullStopLine,
  'lay one across': (_, chance) => void (streets().length < 5 && layAcross(chance)),
  'lay another across': (_, chance) => void (streets().length < 5 && layAcross(chance)),
  // Does nothing below three streets, so that two are left afterwards.
  delete(street) {
    if (streets().length < 3) return
    // Clears the selected part first: with a lane picked, selectedShapesDelete takes the lane and
    // leaves the street, as the test of turning cars relies on.
    street.pick({})
    kavri.transactor.selectedShapesDelete()
  },
  ...Object.fromEntries(
    Object.entries(TOOLS).map(([command, tools]) => [
      command,
      (street: Street, chance: Chance) =>
        kavri.transactor.onDropCommand(street.node, command, chance.of(tools), onStripe(street, chance)),
    ]),
  ),
  erase(street, chance) {
    const stripe = chance.of(street.getStripes())
    const part = stripe.axis ? chance.of(['primary', 'axis'] as const) : 'primary'
    // Both points lie on the same stripe, but in no fixed order, so the stretch may be given
    // backwards.
    const [from, to] = [onStripe(street, chance, stripe), onStripe(street, chance, stripe)]
    kavri.transactor.stripePaintPartial(street.node, stripe.key, part, 'invisible', from, to)
  },
  'change a part'(street, chance) {
    // A mouse-up at the point selects the part there, and the attribute then goes to that part.
    street.notifyMouseUp({ kavriUserPt: chance.of([onStripe, anywhereOn])(street, chance) })
    const [attributeName, values] = chance.of(Object.entries(ATTRIBUTES) as [AttributeName, unknown[]][])
    kavri.transactor.changeAttributeSelectedShapes({ attributeName, value: chance.of(values) as never })
  },
  'delete a part'(street, chance) {
    street.notifyMouseUp({ kavriUserPt: anywhereOn(street, chance) })
    kavri.transactor.selectedShapesDelete()
  },
  name: (street, chance) =>
    kavri.transactor.onLabelDropOnStreet(street.node, 'Elm', anywhereOn(street, chance)),
  split: (street, chance) => kavri.transactor.selectedStreetSplit(anywhereOn(street, chance)),
  profile: (_, chance) => kavri.transactor.selectedShapeSetProfile(chance.of(PROFILES)),
  smooth: () => kavri.transactor.selectedShapeSmoothPath(),
  shrink: () => kavri.transactor.selectedStreetsInflate(-100),
  turn: (_, chance) => kavri.transactor.selectedShapesRotate(chance.upTo(360)),
}

function addStreet(chance: Chance): void {
  const point = () => new GeomPoint(chance.around(0, 2500), chance.around(0, 2500))
  // Corners between the two ends: 0, 1 or 3 of them make an axis of 2, 3 or 5 points.
  const corners = chance.of([0, 1, 3])
  // Streets of old documents have a line element for an axis.
  const axis =
    chance.upTo(4) < 1
      ? createSegment(point(), point())
      : createPolyLine(Array.from({ length: corners + 2 }, point))!
  kavri.transactor.shapeAddOrdered(createStreetShapeWithAxis(axis, surfaceType.paved))
}

/** What is wrong with the cross-section, in words. */
function faultsOf(street: Street): string[] {
  const section = crossSectionOf(street.getComponents())
  const regions = regionsOf(section)
  const lines = street.getStripes().flatMap(({ primary, axis }) => (axis ? [primary, axis] : [primary]))
  // The first section starts at 0 and no start lies after the next one, with 1 as the limit for
  // the last. Starts of 0, 0.4, 0.4 pass; 0, 0.6, 0.3 fail at 0.6. A line without sections fails
  // as well.
  const isInOrder = ({ patterns }: StripeLine) =>
    patterns[0]?.startPct === 0 &&
    patterns.every(({ startPct }, i) => startPct <= (patterns[i + 1]?.startPct ?? 1))
  // Stripes hold the even places and both ends: a street with two regions has five records,
  // stripe, region, stripe, region, stripe.
  const rules = {
    'stripes and regions take turns':
      section.length % 2 === 1 && section.every((record, i) => isStripe(record) === (i % 2 === 0)),
    'it has a lane': street.getLaneCount() > 0,
    'it has one divider at most': regions.filter(isDivider).length < 2,
    'shoulders lie outside': !regions.slice(1, -1).some(isShoulder),
    'keys differ': new Set(section.map(({ key }) => key)).size === section.length,
    'sections are in order': lines.every(isInOrder),
    'lines have a length': lines.every(({ profile }) => readPolyArc(profile).getLength() > 0),
    'numbers are numbers': !/NaN|Infinity|undefined/.test(street.node.outerHTML),
  }
  // Gives the names of the rules that don't hold, so an empty list means a sound street and a
  // failing test prints readable words.
  return Object.entries(rules).flatMap(([rule, holds]) => (holds ? [] : rule))
}

test('cars turn round with their lane, not where a lane beside theirs goes, even if the street lies on itself', () => {
  openTestDrawing()
  const { diagramManager, transactor } = kavri
  const pick = (street: Street, lane: number) => {
    diagramManager.shapesUnselectAll()
    diagramManager.shapeSelectById(street.getId())
    street.pick({ idSelectedComponent: lanesOf(street.getComponents())[lane].key })
  }
  const lay = (...points: readonly [x: number, y: number][]) => {
    const axis = createPolyLine(points.map(([x, y]) => new GeomPoint(x, y)))!
    transactor.shapeAddOrdered(createStreetShapeWithAxis(axis, surfaceType.paved))
  }
  lay([-1000, 5000], [1000, 5000])
  // The second leg runs back close beside the first, so the lanes lie on top of each other and the
  // nearest lane to a car may be the wrong one.
  lay([1193, -15], [623, -131], [1168, -51])
  for (const street of streets()) {
    // Traffic is read before the lane goes, as turnedTraffic compares with that earlier state.
    const before = readTraffic()
    pick(street, 1)
    transactor.selectedShapesDelete()
    // One list checks both: a single lane is left, and nothing after it reports traffic that
    // turned.
    expect([street.getLaneCount(), ...turnedTraffic(before)]).toEqual([1])
  }
  const [straight] = streets()
  const before = readTraffic()
  // The deletion above left one lane, so it has index 0.
  pick(straight, 0)
  const { travelDir } = lanesOf(straight.getComponents())[0]
  const value = travelDir === 'normal' ? 'notNormal' : 'normal'
  transactor.changeAttributeSelectedShapes({ attributeName: 'DirectionOfTravel', value })
  // The counter-check: a real change of direction has to be reported, otherwise the empty results
  // above would prove nothing.
  expect(turnedTraffic(before)).toEqual([expect.stringContaining(`${straight.getId()}, lane`)])
})

test.each(Array.from({ length: SEEDS }, (_, index) => FROM + index))(
  'streets stay sound through any edits, which can be undone, redone, stored and loaded: seed %i',
  (seed) => {
    // Changes that follow each other quickly would become one step.
    vi.useFakeTimers({ toFake: ['Date'] })
    openTestDrawing()
    const { diagramManager, transactor } = kavri
    // Without limits no step drops out of the history, and undoing can get back to the first text.
    Object.assign(transactor.transactionHistory, { nMaxSize: Infinity, maxTotalWeight: Infinity })
    const faults: unknown[] = []
    // Exceptions published on this topic don't reach the test by themselves; collected here, they
    // fail the check after the edit.
    subscribe(Topic.exceptionOccurred, (error) => void faults.push(error))
    const chance = new Chance(seed)
    addStreet(chance)
    const first = storedText()
    // The first street's own steps stay: undoing stops at this count, where the text must equal
    // the one just stored.
    const steps = transactor.transactionHistory.transactions.length
    const log: string[] = []
    while (log.length < EDITS) {
      // Streets added here make history steps of their own, which are undone and redone with the
      // edits.
      if (streets().length < 2) addStreet(chance)
      const [street, name] = [chance.of(streets()), chance.of(Object.keys(edits))]
      log.push(name)
      vi.setSystemTime(Date.now() + 2000)
      diagramManager.shapesUnselectAll()
      diagramManager.shapeSelectById(street.getId())
      // Both are read after the selection and right before the edit, so a difference can only come
      // from the edit.
      const [stopLines, traffic] = [readStopLines(), readTraffic()]
      edits[name](street, chance)
      // The log is the message of each check, so a failure shows the edits that led to it, the
      // last one being the culprit.
      expect(turnedTraffic(traffic), log.join(', ')).toEqual([])
      expect(movedStopLines(stopLines), log.join(', ')).toEqual([])
      expect(staleRecord(), log.join(', ')).toBeUndefined()
      expect([...faults, ...streets().flatMap(faultsOf)], log.join(', ')).toEqual([])
    }
    const last = storedText()
    for (let i = transactor.transactionHistory.transactions.length; i > steps; i--)
      transactor.transactionUndo()
    expect(storedText()).toBe(first)
    while (transactor.getEnableRedo()) transactor.transactionRedo()
    expect(storedText()).toBe(last)
    // Loading the text and storing it again must give the same text, so nothing is lost or added
    // on the way.
    diagramManager.diagramLoad(last)
    expect(storedText()).toBe(last)
  },
)

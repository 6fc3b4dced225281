/*
 * Plays random but repeatable edits on a test drawing and checks that undo, redo and a reload
 * bring back exactly what was stored. A seed makes a list of steps; each step runs one edit and at
 * times undoes and redoes a few, while a Walk remembers the stored text for each position in the
 * history. The first fault throws, play turns it into a Failure with the log so far, and explain
 * gets that together with the steps and play itself. The last test does without a Walk and
 * compares only the two ends of a stretch of history.
 */
import { afterEach, beforeAll, expect, test, vi } from 'vitest'
import { kavri } from '../kavri'
import { id, kvrAttr, Topic } from '../tenum'
import { subscribe } from '../topic'
import { parseSvg } from '../utility/parseSvg'
import { newlyStoredText, openTestDrawing, steps, storedText } from './drawing.testing'
import { fetchLibrary } from './libraryDrops.testing'
import { Chance, randomEdits, someEdit } from './randomEdits.testing'
import { explain, type Failure, makeSteps, type Step } from './randomSteps.testing'
import {
  lookAround,
  movedGround,
  readFileGround,
  readGround,
  readTraffic,
  turnedTraffic,
} from './steady.testing'
import { staleRecord } from './streets/keptNet.testing'
import { movedStopLines, readStopLines } from './streets/stopLines.testing'

/** VITE_EDIT_SEEDS=500 VITE_EDITS=200 makes a long run of it, VITE_EDIT_FROM starts at a seed. */
const FROM = Number(import.meta.env.VITE_EDIT_FROM ?? 1)
const SEEDS = Number(import.meta.env.VITE_EDIT_SEEDS ?? 10)
const EDITS = Number(import.meta.env.VITE_EDITS ?? 40)

/** Edits that may be about where pictures lie, or about how traffic runs. */
const PLACING = /^(move|turn|drag|align|nudge|go far|flip|size|locate|use|set it again|start over)/
/**
 * Both patterns match the beginning of an edit's name, so renaming an edit can switch its checks
 * on or off.
 */
const DIRECTING = /^(change a part|use|set it again|start over|close)/

beforeAll(fetchLibrary)
afterEach(() => void vi.useRealTimers())

/** Names the innermost element that differs, in the topmost part that does. */
function firstDifference(expected: Element, found: Element): string | undefined {
  if (expected.isEqualNode(found)) return undefined
  const children = expected.childElementCount === found.childElementCount ? [...expected.children] : []
  // Later siblings are drawn over earlier ones in SVG, so the last child that differs is the
  // topmost.
  const index = children.findLastIndex((child, at) => !child.isEqualNode(found.children[at]))
  const name = expected.getAttribute(kvrAttr.agent) ?? expected.tagName
  if (index >= 0) return `${name} > ${firstDifference(children[index], found.children[index])}`
  const [wanted, got] = [expected.outerHTML, found.outerHTML]
  const at = wanted.split('').findIndex((letter, place) => letter !== got[place])
  const around = (text: string) => text.slice(Math.max(0, at - 150), at + 150)
  return `${name}\nexpected …${around(wanted)}…\nfound …${around(got)}…`
}

/** Walks through the history, and checks at each step that the drawing is what it was there before. */
class Walk {
  private readonly history = kavri.transactor.transactionHistory
  /** The stored text, and the edit that made it, by how many steps are applied. */
  private readonly steps = [{ name: '', text: storedText() }]
  readonly log: string[] = []

  constructor() {
    // The positions in steps count from the first edit. If the history dropped old transactions at
    // a limit, each remembered text would belong to the wrong position.
    Object.assign(this.history, { nMaxSize: Infinity, maxTotalWeight: Infinity })
  }

  /**
   * With 5 transactions and nLastExecuted at 2, 3 are applied; a negative nLastExecuted counts as
   * 0, so all 5 are.
   */
  private get applied(): number {
    return this.history.transactions.length - Math.max(0, this.history.nLastExecuted)
  }

  edit(name: string, chance: Chance): void {
    const { revision } = kavri.diagramManager
    const { applied } = this
    this.log.push(name)
    // Stop lines, ground and traffic have to be read before the edit runs, as the checks after it
    // compare the drawing with these readings.
    const stopLines = readStopLines()
    const [ground, traffic] = [readGround(), readTraffic()]
    randomEdits[name](chance)
    if (!PLACING.test(name)) this.expectNone(movedGround(ground))
    if (!DIRECTING.test(name)) this.expectNone(turnedTraffic(traffic))
    const moved = movedStopLines(stopLines)
    if (moved.length) this.fail(moved.join('\n'))
    if (this.applied > applied + 1) this.fail('what a user does once can only be undone in several steps')
    // The count alone would miss a change that joined the step before it. An edit that recorded
    // nothing must leave the stored text as it was.
    const isRecorded = kavri.diagramManager.revision !== revision || this.applied !== applied
    // PLACING exempts this edit from the check above, so the ground is looked at here as the file
    // has it.
    if (isRecorded && name === 'align a picture to the map') this.expectNone(movedGround(readFileGround()))
    if (isRecorded) this.steps[this.applied] = { name, text: storedText() }
    else this.expectText(storedText())
    this.expectSound()
  }

  undo(count: number): void {
    for (let done = 0; done < count && kavri.transactor.getEnableUndo(); done++) {
      // Written before the undo, while applied still points at the step that is about to go; redo
      // names the one after it.
      this.log.push(`undo of ${this.steps[this.applied].name}`)
      kavri.transactor.transactionUndo()
      this.expectText(storedText())
      this.expectSound()
    }
  }

  redo(count: number): void {
    for (let done = 0; done < count && kavri.transactor.getEnableRedo(); done++) {
      this.log.push(`redo of ${this.steps[this.applied + 1].name}`)
      kavri.transactor.transactionRedo()
      this.expectText(storedText())
      this.expectSound()
    }
  }

  reload(): void {
    const text = storedText()
    this.log.push('load of what is stored')
    kavri.diagramManager.diagramLoad(text)
    this.expectText(storedText(), text)
  }

  /**
   * Equal texts are the quick way out. Otherwise the parsed trees decide, since isEqualNode
   * doesn't mind the order of attributes.
   */
  private expectText(found: string, expected = this.steps[this.applied].text): void {
    if (expected === found) return
    // An edit that is refused may leave the attributes of an element in another order.
    const difference = firstDifference(parseSvg(expected)!, parseSvg(found)!)
    if (difference) this.fail(difference)
  }

  private expectNone(faults: readonly string[]): void {
    if (faults.length) this.fail(faults.join('\n'))
  }

  private expectSound(): void {
    this.expectNone(lookAround())
    // Takes only shapes that lie directly in a layer, not those inside groups.
    const shapes = kavri.diagramManager.viewport.querySelectorAll(`:scope > g > [id^="${id.shapeRoot}"]`)
    const ids = Array.from(shapes, (shape) => shape.id)
    if (new Set(ids).size < ids.length) this.fail('two shapes have one id')
    if (storedText() !== newlyStoredText()) this.fail('a store writes a shape as it was earlier')
    const stale = staleRecord()
    if (stale) this.fail(stale)
  }

  fail(fault: string): never {
    throw new Error(fault)
  }
}

/** Edits that meet at pictures of the ground and at streets with traffic; often named ones are frequent. */
const MEETING = [
  ...['lay an aerial picture', 'align a picture to the map', 'align a picture to the map'],
  ...['align the map to a picture', 'crop a picture', 'crop a picture', 'crop a picture', 'flip', 'nudge'],
  ...['lay a street', 'drop a street tool', 'drop a street tool', 'drop a street tool', 'drop a street tool'],
  ...['change a part', 'change a part', 'delete a part', 'delete a lane', 'turn together', 'write', 'copy'],
  ...['capture a view', 'hide the map in a view', 'activate a view', 'group', 'ungroup', 'zoom and pan'],
]
/**
 * A fixed seed gives each run the same start, so the edits in MEETING find a picture and a street
 * to work on.
 */
const BEGIN = ['locate', 'lay an aerial picture', 'lay a street'].map((name) => ({ name, seed: 1 }))

function take({ name, seed }: Step, walk: Walk): void {
  // Each step has its own seed, so its draws don't depend on the steps before it. How far to go
  // back and forth is drawn before the edit, which may draw any number of times. With back 3 and
  // forth 1, two edits stay undone and the next edit starts from there.
  const chance = new Chance(seed)
  const back = chance.upTo(10) < 1 ? chance.of([1, 1, 2, 3, 10]) : 0
  const forth = chance.of([0, 1, back, back])
  vi.setSystemTime(Date.now() + chance.upTo(1000))
  walk.edit(name, chance)
  walk.undo(back)
  if (back) walk.redo(forth)
}

function play(steps: readonly Step[]): Failure | undefined {
  // Changes that follow each other quickly become one step.
  vi.useFakeTimers({ toFake: ['Date'] })
  // Must come before the Walk, which stores the drawing as its position 0 as soon as it is made.
  openTestDrawing()
  const walk = new Walk()
  // Errors that the program reports on this topic, instead of throwing them, count as faults too.
  subscribe(Topic.exceptionOccurred, (error) => walk.fail(String((error as Error).stack)))
  try {
    for (const step of steps) take(step, walk)
    // Infinity goes on until the history has no more to undo. Each position is checked once more
    // on the way down and up, and the reload then starts from the drawing with all steps applied.
    walk.undo(Infinity)
    if (kavri.diagramManager.isDiagramDirty()) walk.fail('all is undone, yet the diagram is not as stored')
    walk.redo(Infinity)
    walk.reload()
    return undefined
  } catch (error) {
    return { faults: [String((error as Error).stack)], log: walk.log }
  }
}

async function expectSteady(steps: readonly Step[]): Promise<void> {
  const failure = play(steps)
  if (failure) await explain(steps, failure, play)
}

const seeds = Array.from({ length: SEEDS }, (_, index) => FROM + index)

test.each(seeds)('any edits can be undone and redone: seed %i', (seed) =>
  expectSteady(makeSteps(seed, EDITS, someEdit)),
)

test.each(seeds)('pictures stay where they lie, and traffic runs on: seed %i', (seed) =>
  expectSteady([...BEGIN, ...makeSteps(seed, EDITS, (chance) => chance.of(MEETING))]),
)

test('after any 25 steps undo brings the first one back', () => {
  vi.useFakeTimers({ toFake: ['Date'] })
  for (let seed = FROM; seed < FROM + SEEDS; seed++) {
    openTestDrawing()
    const chance = new Chance(seed)
    const edit = () => {
      vi.setSystemTime(Date.now() + chance.upTo(3000))
      randomEdits[someEdit(chance)](chance)
    }
    // An edit may record nothing, so this repeats until there is a first step to return to.
    while (!steps()) edit()
    const first = storedText()
    // With the history emptied, steps counts from 0 again, and undoing everything ends at the
    // first step's text instead of the empty start.
    kavri.transactor.transactionHistory.transactionsDeleteAll()
    while (steps() < 25) edit()
    while (kavri.transactor.getEnableUndo()) kavri.transactor.transactionUndo()
    // Compares to a boolean so that a failure names the seed and doesn't print two whole drawings.
    expect(storedText() === first, `seed ${seed}`).toBe(true)
  }
})

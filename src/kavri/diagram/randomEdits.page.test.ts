import { afterEach, beforeAll, expect, test, vi } from 'vitest'
import { kavri } from '../kavri'
import { id, kvrAttr, Topic } from '../tenum'
import { subscribe } from '../topic'
import { parseSvg } from '../utility/parseSvg'
import { newlyStoredText, openTestDrawing, steps, storedText } from './drawing.testing'
import { fetchLibrary } from './libraryDrops.testing'
import { Chance, randomEdits, someEdit } from './randomEdits.testing'
import { staleRecord } from './streets/keptNet.testing'
import { movedStopLines, readStopLines } from './streets/stopLines.testing'

/** VITE_EDIT_SEEDS=500 VITE_EDITS=200 makes a long run of it, VITE_EDIT_FROM starts at a seed. */
const FROM = Number(import.meta.env.VITE_EDIT_FROM ?? 1)
const SEEDS = Number(import.meta.env.VITE_EDIT_SEEDS ?? 10)
const EDITS = Number(import.meta.env.VITE_EDITS ?? 40)

beforeAll(fetchLibrary)
afterEach(() => void vi.useRealTimers())

/** Names the innermost element that differs, in the topmost part that does. */
function firstDifference(expected: Element, found: Element): string | undefined {
  if (expected.isEqualNode(found)) return undefined
  const children = expected.childElementCount === found.childElementCount ? [...expected.children] : []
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
  private readonly log: string[] = []

  constructor() {
    Object.assign(this.history, { nMaxSize: Infinity, maxTotalWeight: Infinity })
  }

  private get applied(): number {
    return this.history.transactions.length - Math.max(0, this.history.nLastExecuted)
  }

  edit(name: string, chance: Chance): void {
    const { revision } = kavri.diagramManager
    const { applied } = this
    this.log.push(name)
    const stopLines = readStopLines()
    randomEdits[name](chance)
    const moved = movedStopLines(stopLines)
    if (moved.length) this.fail(moved.join('\n'))
    if (this.applied > applied + 1) this.fail('what a user does once can only be undone in several steps')
    const isRecorded = kavri.diagramManager.revision !== revision || this.applied !== applied
    if (isRecorded) this.steps[this.applied] = { name, text: storedText() }
    else this.expectText(storedText())
    this.expectSound()
  }

  undo(count: number): void {
    for (let done = 0; done < count && kavri.transactor.getEnableUndo(); done++) {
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

  private expectText(found: string, expected = this.steps[this.applied].text): void {
    if (expected === found) return
    // An edit that is refused may leave the attributes of an element in another order.
    const difference = firstDifference(parseSvg(expected)!, parseSvg(found)!)
    if (difference) this.fail(difference)
  }

  private expectSound(): void {
    const shapes = kavri.diagramManager.viewport.querySelectorAll(`:scope > g > [id^="${id.shapeRoot}"]`)
    const ids = Array.from(shapes, (shape) => shape.id)
    if (new Set(ids).size < ids.length) this.fail('two shapes have one id')
    if (storedText() !== newlyStoredText()) this.fail('a store writes a shape as it was earlier')
    const stale = staleRecord()
    if (stale) this.fail(stale)
  }

  fail(fault: string): never {
    throw new Error(`${fault}\nafter ${this.log.toReversed().join(' < ')}`)
  }
}

function play(seed: number, edits: number): void {
  // Changes that follow each other quickly become one step.
  vi.useFakeTimers({ toFake: ['Date'] })
  openTestDrawing()
  const walk = new Walk()
  subscribe(Topic.exceptionOccurred, (error) => walk.fail(String((error as Error).stack)))
  const chance = new Chance(seed)
  for (let count = 0; count < edits; count++) {
    vi.setSystemTime(Date.now() + chance.upTo(1000))
    walk.edit(someEdit(chance), chance)
    if (chance.upTo(10) >= 1) continue
    const back = chance.of([1, 1, 2, 3, 10])
    walk.undo(back)
    walk.redo(chance.of([0, 1, back, back]))
  }
  walk.undo(Infinity)
  if (kavri.diagramManager.isDiagramDirty()) walk.fail('all is undone, yet the diagram is not as stored')
  walk.redo(Infinity)
  walk.reload()
}

test.each(Array.from({ length: SEEDS }, (_, index) => FROM + index))(
  'any edits can be undone and redone: seed %i',
  { timeout: 600_000 },
  (seed) => play(seed, EDITS),
)

test('after any 25 steps undo brings the first one back', { timeout: 600_000 }, () => {
  vi.useFakeTimers({ toFake: ['Date'] })
  for (let seed = FROM; seed < FROM + SEEDS; seed++) {
    openTestDrawing()
    const chance = new Chance(seed)
    const edit = () => {
      vi.setSystemTime(Date.now() + chance.upTo(3000))
      randomEdits[someEdit(chance)](chance)
    }
    while (!steps()) edit()
    const first = storedText()
    kavri.transactor.transactionHistory.transactionsDeleteAll()
    while (steps() < 25) edit()
    while (kavri.transactor.getEnableUndo()) kavri.transactor.transactionUndo()
    expect(storedText() === first, `seed ${seed}`).toBe(true)
  }
})

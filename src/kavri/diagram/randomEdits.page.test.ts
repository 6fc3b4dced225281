import { test } from 'vitest'
import { kavri } from '../kavri'
import { Topic } from '../tenum'
import { subscribe } from '../topic'
import { Chance, randomEdits } from './randomEdits'
import { openTestDrawing, storedText } from './testDrawing'

/** VITE_EDIT_SEEDS=500 VITE_EDITS=200 makes a long run of it. */
const SEEDS = Number(import.meta.env.VITE_EDIT_SEEDS ?? 10)
const EDITS = Number(import.meta.env.VITE_EDITS ?? 40)

function firstDifference(expected: string, found: string): string | undefined {
  if (expected === found) return undefined
  const at = Array.from(expected).findIndex((letter, index) => letter !== found[index])
  const around = (text: string) => text.slice(Math.max(0, at - 200), at + 100)
  return `expected …${around(expected)}…\nfound …${around(found)}…`
}

/** What the drawing looked like after each undo step, by how many are applied. */
function play(seed: number): void {
  openTestDrawing()
  subscribe(Topic.exceptionOccurred, (error) => {
    throw error
  })
  const { transactor } = kavri
  const history = transactor.transactionHistory
  Object.assign(history, { nMaxSize: Number.POSITIVE_INFINITY, maxTotalWeight: Number.POSITIVE_INFINITY })
  const applied = () => history.transactions.length - Math.max(0, history.nLastExecuted)
  const texts = [storedText()]
  const log: string[] = []
  /** What made the step, by how many are applied after it. */
  const names: string[] = []
  const check = (step: string) => {
    const ofStep = { undo: names[applied() + 1], redo: names[applied()] }[step]
    log.push(ofStep ? `${step} of ${ofStep}` : step)
    const difference = firstDifference(texts[applied()], storedText())
    if (difference) throw new Error(`${difference}\nafter ${log.toReversed().join(' < ')}`)
  }

  const chance = new Chance(seed)
  for (let count = 0; count < EDITS; count++) {
    const name = chance.of([...Object.keys(randomEdits), 'undo', 'redo'])
    if (name === 'undo') transactor.transactionUndo()
    else if (name === 'redo') transactor.transactionRedo()
    else {
      randomEdits[name](chance)
      const text = storedText()
      if (texts[applied()] !== text) names[applied()] = name
      texts[applied()] = text
    }
    check(name)
  }
  while (transactor.getEnableUndo()) {
    transactor.transactionUndo()
    check('undo')
  }
  while (transactor.getEnableRedo()) {
    transactor.transactionRedo()
    check('redo')
  }
}

test.each(Array.from({ length: SEEDS }, (_, seed) => seed + 1))(
  'any edits can be undone and redone: seed %i',
  play,
)

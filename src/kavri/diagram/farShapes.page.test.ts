import '../shape/allShapes'
import { beforeEach, expect, test, vi } from 'vitest'
import { Transaction } from '../command/Transaction'
import { kavri } from '../kavri'
import { addStreetsWithCorner } from '../shape/road/curbReturn/sample.testing'
import { addLinear, guardrail } from '../shape/symbol/linear/samples.testing'
import { Topic } from '../tenum'
import { publish } from '../topic'
import { openTestDrawing, storedText } from './drawing.testing'

beforeEach(() => {
  openTestDrawing()
  vi.spyOn(console, 'error').mockImplementation(() => {})
})

/** Milliseconds that it takes to load the text and to move one of its streets; nothing when it is refused. */
function measure(text: string): number | undefined {
  const { diagramManager } = kavri
  const start = performance.now()
  if (!diagramManager.diagramLoad(text)) return undefined
  diagramManager.shapesSelect([document.querySelector('[kvr-agent="street"]')!.id])
  publish(Topic.cmdOffset, 0, 10)
  return performance.now() - start
}

const FAR = 100_000_000

test.each([
  ['a street', 'L900,', 'L%,'],
  ["a corner's setback", /(nsetback(?:Pref|Offset))="[^"]*"/g, '$1="%"'],
  ['a moved shape', /<g kvr-agent="curbReturn"/g, '$& transform="matrix(1 0 0 1 % 0)"'],
])(
  '%s that reaches far beyond the canvas is refused; up to the edge, nothing takes a second',
  async (_, part, changed) => {
    addStreetsWithCorner()
    kavri.diagramManager.recomputeLayer(new Transaction(), 'base')
    const text = storedText()
    const reaching = (inches: number) => text.replaceAll(part, changed.replace('%', String(inches)))
    expect(reaching(FAR)).not.toBe(text)
    expect(measure(reaching(FAR))).toBeUndefined()
    // On a busy machine once is enough.
    for (const inches of [190_000, 1_800_000])
      await expect.poll(() => measure(reaching(inches))).toBeLessThan(1000)
  },
)

test.each(['nextentPos', 'nextentNeg'])(
  'a guardrail that would be drawn far beyond the canvas, by its %s, is refused',
  (name) => {
    addLinear(guardrail())
    const text = storedText()
    const far = text.replace(new RegExp(`${name}="\\d+"`), `${name}="${FAR}"`)
    expect(far).not.toBe(text)
    expect(kavri.diagramManager.diagramLoad(far)).toBe(false)
    expect(storedText()).toBe(text)
  },
)

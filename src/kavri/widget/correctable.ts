import type { Transaction } from '../command/Transaction'
import { kavri } from '../kavri'
import type { length } from './kinds'

/**
 * For lengths that move other things along: what was typed on the way to the one that is meant mustn't count. Until
 * the field is left, each takes the place of the one before.
 */
export const correctable = (make: ReturnType<typeof length>) => () => {
  const selector = make()
  const write = selector.onUpdate
  let change: Transaction | undefined
  selector.onUpdate = (value) => {
    const { transactor } = kavri
    const newest = () => transactor.transactionHistory.getNewestApplied()
    const read = () => {
      const shape = transactor.getOnlySelected()
      return shape && selector.getShapeValue(shape)
    }
    const shown = read()
    const replaced = change === newest() ? change : undefined
    if (replaced) transactor.takeBack(replaced)
    const start = read()
    const refusal = start === value ? undefined : write(value)
    // What is refused leaves everything as it was.
    if (refusal && replaced) write(shown!)
    change = read() === start ? undefined : newest()
    return refusal
  }
  selector.listen(selector.control, 'blur', () => {
    change = undefined
  })
  return selector
}

import type { Transaction } from '../../command/Transaction'
import { kavri } from '../../kavri'
import { Limits } from '../../tenum'
import { oneFoot } from '../../utility/Measurement'
import { attribute } from '../adapters'
import { length } from '../kinds'

const spinner = length(
  {
    ...attribute('StationLength'),
    onUpdate: (value) =>
      kavri.transactor.changeAttributeSelectedShapes({
        attributeName: 'StationLength',
        value: Number(value),
        isMergeable: false,
      }),
  },
  {
    min: 0,
    max: Limits.maxStationLength * oneFoot,
    delta: 'major',
    className: 'kavriStationLineStationLengthSelector',
  },
)

/**
 * The increment of a station line. Stations keep their reading when it changes, so the lengths on the way
 * to the one that is meant mustn't count: until the field is left, each takes the place of the one before.
 */
export function createStationLengthSelector() {
  const selector = Object.assign(spinner(), { adjustTinyValues: false })
  const write = selector.onUpdate
  let change: Transaction | undefined
  selector.onUpdate = (value) => {
    const { transactor } = kavri
    const newest = () => transactor.transactionHistory.getNewestApplied()
    const read = () => {
      const line = transactor.getOnlySelected()
      return line && selector.getShapeValue(line)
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

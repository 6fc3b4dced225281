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
    if (change && change === newest()) transactor.takeBack(change)
    const shape = transactor.getOnlySelected()
    const isBack = shape && selector.getShapeValue(shape) === value
    const refusal = isBack ? undefined : write(value)
    change = refusal || isBack ? undefined : newest()
    return refusal
  }
  selector.listen(selector.control, 'blur', () => {
    change = undefined
  })
  return selector
}

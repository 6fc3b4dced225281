import { kavri } from '../../kavri'
import { Limits } from '../../tenum'
import { oneFoot } from '../../utility/Measurement'
import { attribute } from '../adapters'
import { correctable } from '../correctable'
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

/** The increment of a station line. Stations keep their reading when it changes. */
export const createStationLengthSelector = correctable(() =>
  Object.assign(spinner(), { adjustTinyValues: false }),
)

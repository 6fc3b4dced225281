import { surfaceType, Topic } from '../../../../tenum'
import { publish } from '../../../../topic'
import { kavri } from '../../../engine'

/** The guide that was drawn, and is selected, becomes a street in the same undo step. */
export function convertToStreet(): void {
  kavri.transactor.setForceMerge(true)
  try {
    publish(Topic.cmdConvertToStreet, surfaceType.paved)
  } finally {
    kavri.transactor.setForceMerge(false)
  }
}

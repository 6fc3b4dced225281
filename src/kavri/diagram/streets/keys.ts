import type { StreetsJoined } from '../../command/StreetsJoined'
import { takeOverCorners } from '../../shape/road/common/copies'
import { readCovered } from '../../shape/road/common/covered'
import { kvrMeta } from '../../tenum'
import type { LayerNet } from './LayerNet'

/**
 * Streets, transitions and curb returns of a layer count their keys together. One without a key gets the
 * next, and so does one that came from another layer with a key that is taken. Answers the new keys.
 */
export function ensureKeys(kept: LayerNet, joined: StreetsJoined): number[] {
  if (kept.hasOwnKeys()) return []
  const shapes = [...kept.getStreets(), ...kept.getCorners()]
  const keys = shapes.map((shape) => shape.getKey())
  const taken = new Set([0])
  const unseen = kept.getStreets().flatMap((street) => readCovered(street)?.corners ?? [])
  let last = [...keys, ...unseen.map(({ key }) => key)].reduce((a, b) => Math.max(a, b), 0)
  const renewed = shapes.flatMap((shape, i) => {
    const isFree = !taken.has(keys[i])
    taken.add(keys[i])
    if (isFree) return []
    joined.keep(shape.node)
    shape.setMetadata(kvrMeta.key, ++last)
    return last
  })
  takeOverCorners(kept.getStreets(), () => ++last)
  return renewed
}

import { nls } from '../nls'
import { Topic } from '../tenum'
import { publish } from '../topic'
import type { MenuItem } from './types'

/** Commands on a segment or a vertex of the selected shape, by index. */
const ENTRIES = {
  segmentDelete: (index: number) => publish(Topic.cmdSegmentDelete, index),
  segmentMerge: (index: number) => publish(Topic.cmdSegmentMerge, index),
  segmentSplit: (index: number) => publish(Topic.cmdSegmentSplit, index),
  smoothPath: () => publish(Topic.cmdSmoothPath),
  closePath: () => publish(Topic.cmdClosePath),
}

export function segmentMenuItem(id: keyof typeof ENTRIES, index = 0): MenuItem {
  return { id, label: nls.core[id], run: () => ENTRIES[id](index) }
}

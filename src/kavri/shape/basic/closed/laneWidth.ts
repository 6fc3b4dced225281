import { getSettingInStdU } from '../../../utility/UserSettings'

const DEFAULT = 120

/** Inches of a new street's lanes, by the user's settings. */
export function laneWidth(): number {
  return getSettingInStdU('laneWidth') || DEFAULT
}

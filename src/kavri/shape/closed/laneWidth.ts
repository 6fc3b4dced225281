import { services } from '../services'

const DEFAULT = 120

/** Inches of a new street's lanes, by the user's settings. */
export function laneWidth(): number {
  const { items, getSettingInStdU } = services.UserSettings
  return getSettingInStdU(items.laneWidth) || DEFAULT
}

import { kavri } from '../kavri'

interface UiConfig {
  beginZIndex?: number
  touchMode?: boolean
}

/** Read on every call: the configuration object is replaced when an editor is created. */
function uiConfig(): UiConfig {
  return (kavri as { config?: UiConfig }).config ?? {}
}

export const isTouchMode = (): boolean => uiConfig().touchMode === true

export const isRightToLeft = (): boolean => document.documentElement.dir === 'rtl'

const ABOVE_BASE = {
  dragAvatar: 0,
  autoDrawPanel: 1,
  actionButton: 90,
  dialog: 100,
  popup: 200,
  tooltip: 1000,
  colorPicker: 1000,
  overlay: 3000,
} as const

/**
 * The z-index of a floating element. The editor lives inside host pages that have layers of their
 * own, so every level rests on the configured base.
 */
export function zLevel(layer: keyof typeof ABOVE_BASE, nesting = 0): number {
  return (uiConfig().beginZIndex ?? 2000) + ABOVE_BASE[layer] + nesting
}

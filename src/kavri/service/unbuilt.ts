import type { CommandId } from './commands'

/**
 * Commands whose part of the editor isn't there yet: the toolbar shows them disabled. Whoever builds
 * that part takes its commands out.
 */
export const unbuiltCommands: ReadonlySet<string> = new Set<CommandId>([
  'draw_structure',
  'draw_structureMeasured',
  'draw_stairs',
  'draw_counterTop',
  'draw_measuringTape',
  'draw_view',
  'addView',
  'activateView',
  'setPrimaryView',
  'importKMLFile',
  'enableAutoDrawUI',
])

import { type CommandId, disabledReason, isCommandId } from './commands'
import { disabledReasons } from './disabledReasons'

/** Commands that nothing carries out yet: they fail and say so. Whoever builds their part takes them out. */
export const missingCommands: ReadonlySet<string> = new Set<CommandId>([
])

/**
 * What the toolbar shows disabled. Map files are read and checked, but nothing draws them; groups and
 * aspects need symbols.
 */
export const unbuiltCommands: ReadonlySet<string> = new Set([...missingCommands])

/** What keeps a disabled command from running; empty for an id that names none. */
export function whyDisabled(id: string): string {
  if (unbuiltCommands.has(id)) return disabledReasons.unbuilt
  return isCommandId(id) ? disabledReason(id) : ''
}

/** Tells of a part of the editor that isn't there yet. */
export function notAvailable(part: string): string {
  return `${part} is not available in this version.`
}

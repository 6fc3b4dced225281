/** The modifier keys of a pointer or keyboard event. */
export type ModifierKeys = Partial<Pick<MouseEvent, 'altKey' | 'ctrlKey' | 'metaKey' | 'shiftKey'>>

export const noModifierKey = exactly('')
export const ctrlKeyOnly = exactly('ctrl')
export const shiftKeyOnly = exactly('shift')
export const ctrlShiftKeyOnly = exactly('ctrl shift')
export const altShiftKeyOnly = exactly('alt shift')

/**
 * The test holds only when the pressed keys match the named ones: 'ctrl' refuses ctrl with shift.
 * A key missing from the event counts as not pressed, and a pressed meta key always refuses.
 */
function exactly(keys: string): (event: ModifierKeys) => boolean {
  return ({ ctrlKey = false, altKey = false, shiftKey = false, metaKey }) =>
    ctrlKey === keys.includes('ctrl') &&
    altKey === keys.includes('alt') &&
    shiftKey === keys.includes('shift') &&
    !metaKey
}

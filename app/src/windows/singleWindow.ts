import type { ShellWindow } from '../runtime/shellWindow'

/**
 * A window of which there is one at most.
 * @returns a function that opens it, or shows and focuses the one that is open
 */
export function singleWindow<A extends unknown[]>(
  open: (...values: A) => Promise<ShellWindow>,
): (...values: A) => Promise<void> {
  let current: Promise<ShellWindow> | undefined
  return async (...values) => {
    if (current) return (await current).focus()
    current = open(...values)
    try {
      const window = await current
      window.on('closed', () => {
        current = undefined
      })
    } catch (error) {
      current = undefined
      throw error
    }
  }
}

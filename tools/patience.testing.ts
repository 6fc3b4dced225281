import { inject, vi } from 'vitest'

// Whoever waits for a state without saying how long has this long.
const { waitFor, waitUntil } = vi
const withPatience = <Options extends object>(options: number | Options = {} as Options) =>
  typeof options === 'number' ? options : { timeout: inject('patience').state, ...options }
vi.waitFor = (look, options) => waitFor(look, withPatience(options))
vi.waitUntil = (look, options) => waitUntil(look, withPatience(options))

declare module 'vitest' {
  interface ProvidedContext {
    /** Milliseconds for a state to come, and for a whole test. */
    patience: { state: number; test: number }
  }
}

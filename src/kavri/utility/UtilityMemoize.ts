/*
 * Wraps a function so that repeated calls with the same signature are answered from a map. A call
 * builds its key, looks it up, and on a miss computes and stores the result; a store into a full
 * map first sweeps out old entries. The counters of hits and misses live as long as the wrapper.
 */
import { hashCode, isInteger } from './Utility/values'

interface Entry<Result> {
  value: Result
  /**
   * Set on storing and on each hit, cleared when a sweep keeps the entry.
   */
  used: boolean
}

const refuse = (fault: string) => {
  throw new Error(`Invalid argument passed to UtilityMemoize.memoize: ${fault}.`)
}

/**
 * Gives `f` a memory of at most twice `cacheSize` results, kept by the signature of the call. When it
 * is full, the results used since the last time stay, the earliest first.
 */
export function memoize<This, Args extends unknown[], Result>(
  f: (this: This, ...args: Args) => Result,
  cacheSize = 25,
  fSignature: (this: This, ...args: Args) => string = (...args) => JSON.stringify(args),
  fCachedResult: (this: This, result: Result) => Result = (result) => result,
) {
  if (typeof f !== 'function') refuse('f is not a function')
  if (!isInteger(cacheSize) || cacheSize <= 0) refuse('cacheSize is not a positive integer')
  if (typeof fSignature !== 'function') refuse('fSignature is not a function')
  if (typeof fCachedResult !== 'function') refuse('fCachedResult is not a function')

  const entries = new Map<string, Entry<Result>>()
  let stored = 0
  let hits = 0
  let misses = 0

  function sweep(): void {
    stored = 0
    for (const [key, entry] of entries) {
      // A map runs in order of insertion, and hits don't move entries. Once cacheSize are kept,
      // later ones go even if used.
      if (entry.used && stored < cacheSize) {
        entry.used = false
        stored++
      } else entries.delete(key)
    }
  }

  function remember(key: string, value: Result): Result {
    // Sweeping comes before the new entry is set, so that it can't be swept itself.
    if (stored === 2 * cacheSize) sweep()
    entries.set(key, { value, used: true })
    stored++
    return value
  }

  function memoized(this: This, ...args: Args): Result {
    const key = shorten(fSignature.apply(this, args), cacheSize)
    const entry = entries.get(key)
    // Tests the entry, not its value, so that a stored undefined or 0 is a hit.
    if (entry) {
      hits++
      entry.used = true
      return fCachedResult.call(this, entry.value)
    }
    misses++
    // If f throws, nothing is stored, but the miss has been counted.
    return fCachedResult.call(this, remember(key, f.apply(this, args)))
  }

  return Object.assign(memoized, { __getCacheHitRate: () => hits / (hits + misses) })
}

/** Many long signatures would fill the memory. */
function shorten(signature: string, cacheSize: number): string {
  if (cacheSize <= 200) return signature
  return signature.length > 1000 ? `h:${hashCode(signature)}` : `s:${signature}`
}

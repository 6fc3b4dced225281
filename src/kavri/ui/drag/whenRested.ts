const REST_MS = 450
const HEARING_MS = 50

/**
 * Runs once a finger has rested for half a second, unless the answer is called first. If the page stood still
 * meanwhile, it only hears then whether the finger has moved.
 */
export function whenRested(run: () => void): () => void {
  let timer = setTimeout(() => {
    timer = setTimeout(run, HEARING_MS)
  }, REST_MS)
  return () => clearTimeout(timer)
}

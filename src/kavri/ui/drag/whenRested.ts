const STEPS = 10
const STEP_MS = 50

/**
 * Runs once a finger has rested for half a second, unless the answer is called first. The time in which the page
 * stands still counts as one step: whether the finger has moved meanwhile isn't known yet.
 */
export function whenRested(run: () => void): () => void {
  let steps = 0
  let timer = setTimeout(step, STEP_MS)
  function step(): void {
    steps += 1
    if (steps === STEPS) run()
    else timer = setTimeout(step, STEP_MS)
  }
  return () => clearTimeout(timer)
}

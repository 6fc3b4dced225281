/*
 * Plays random steps in the editor, one test for each seed. The seed alone determines the list of
 * steps, and a failure goes to `explain` together with `play`, so that steps can be played again.
 */
import { test } from 'vitest'
import { explain, makeSteps } from '../../kavri/diagram/randomSteps.testing'
import { actions } from './actions'
import { play } from './play'

/** VITE_MONKEY_SEEDS=500 VITE_MONKEY_STEPS=100 makes a long run of it, VITE_MONKEY_FROM starts at a seed. */
const { VITE_MONKEY_SEEDS = 1, VITE_MONKEY_STEPS = 25, VITE_MONKEY_FROM = 1 } = import.meta.env
/**
 * Values from the environment are strings: without Number, "7" + 1 would be "71" and not 8.
 */
const seeds = Array.from(
  { length: Number(VITE_MONKEY_SEEDS) },
  (_, index) => Number(VITE_MONKEY_FROM) + index,
)

test.each(seeds)('whatever a user does, the editor stays whole: seed %i', async (seed) => {
  const steps = makeSteps(seed, Number(VITE_MONKEY_STEPS), (chance) => chance.of(Object.keys(actions)))
  const failure = await play(steps)
  if (failure) await explain(steps, failure, play)
})

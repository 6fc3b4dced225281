import { Chance } from './randomEdits.testing'

/** Each has its own source of chance, so that others can be left out. */
export interface Step {
  name: string
  seed: number
}

export interface Failure {
  faults: string[]
  log: string[]
}

/** For tests: the same steps for the same seed. */
export function makeSteps(seed: number, count: number, choose: (chance: Chance) => string): Step[] {
  const chance = new Chance(seed)
  return Array.from({ length: count }, () => ({
    name: choose(chance),
    seed: Math.floor(chance.upTo(2 ** 31)),
  }))
}

const PATIENCE_MS = Number(import.meta.env.VITE_MONKEY_PATIENCE ?? 60) * 1000

/** For tests: leaves out as many steps as it can, in some time, while the rest still fails in the same way. */
export async function shorten(
  steps: readonly Step[],
  failure: Failure,
  play: (steps: readonly Step[]) => Failure | undefined | Promise<Failure | undefined>,
): Promise<[Step[], Failure]> {
  const kind = (text = '') => text.replace(/\d+/g, '').slice(0, 60)
  const wanted = kind(failure.faults[0])
  const end = performance.now() + PATIENCE_MS
  let [best, found] = [steps.slice(0, failure.log.length + 1), failure]
  for (let size = Math.ceil(best.length / 2); size >= 1; size = size === 1 ? 0 : Math.ceil(size / 2)) {
    for (let at = 0; at < best.length && performance.now() < end; ) {
      const fewer = best.toSpliced(at, size)
      const again = await play(fewer)
      if (again && kind(again.faults[0]) === wanted) [best, found] = [fewer, again]
      else at += size
    }
  }
  return [best, found]
}

/** For tests: throws what has failed, with the fewest steps that lead to it. */
export async function explain(...given: Parameters<typeof shorten>): Promise<never> {
  const [fewest, { faults, log }] = await shorten(...given)
  throw new Error([faults.slice(0, 3).join('\n'), ...log, JSON.stringify(fewest)].join('\n'))
}

import { inject, vi } from 'vitest'
import { Chance } from '../../kavri/diagram/randomEdits.testing'
import { startEditor } from '../../kavri/editor/host.testing'
import { kavri } from '../../kavri/kavri'
import { actions } from './actions'
import { Past } from './Past'
import { findFaults, Reports } from './watch'

export interface Step {
  name: string
  seed: number
}

export interface Failure {
  faults: string[]
  log: string[]
}

/** The same steps for the same seed; each has its own source of chance, so that others can be left out. */
export function makeSteps(seed: number, count: number): Step[] {
  const chance = new Chance(seed)
  return Array.from({ length: count }, () => ({
    name: chance.of(Object.keys(actions)),
    seed: Math.floor(chance.upTo(2 ** 31)),
  }))
}

/** Plays the steps in a new editor, up to the first fault. */
export async function play(steps: readonly Step[]): Promise<Failure | undefined> {
  const editor = startEditor()
  // The first page that asks for the library waits until all of it is drawn.
  await vi.waitUntil(() => document.querySelector('.symbol-thumb-image'), inject('patience').test)
  const reports = new Reports()
  const past = new Past()
  const log: string[] = []
  try {
    await past.note()
    for (const { name, seed } of steps) {
      log.push(`${name}: ${await actions[name]!(new Chance(seed), editor)}`)
      // After the wheel a large drawing is a moving picture for a moment, its handles included.
      await vi.waitUntil(() => !kavri.diagramManager.svgroot.hasAttribute('viewBox'), 60_000)
      await past.note()
      const faults = [...reports.take(), ...findFaults()]
      if (faults.length) return { faults, log }
    }
    log.push('undo and redo of everything')
    if (import.meta.env.VITE_MONKEY_LOG) console.log(log.join('\n'))
    const faults = [...(await past.replay()), ...reports.take(), ...findFaults()]
    return faults.length ? { faults, log } : undefined
  } catch (error) {
    return { faults: [error instanceof Error ? String(error.stack) : String(error)], log }
  } finally {
    reports.close()
  }
}

const PATIENCE_MS = Number(import.meta.env.VITE_MONKEY_PATIENCE ?? 60) * 1000

/** Leaves out as many steps as it can, in some time, while the rest still fails in the same way. */
export async function shorten(steps: readonly Step[], failure: Failure): Promise<[Step[], Failure]> {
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

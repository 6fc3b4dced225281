import { inject, vi } from 'vitest'
import { Chance } from '../../kavri/diagram/randomEdits.testing'
import type { Failure, Step } from '../../kavri/diagram/randomSteps.testing'
import {
  lookAround,
  movedGround,
  readGround,
  readTraffic,
  turnedTraffic,
} from '../../kavri/diagram/steady.testing'
import { startEditor } from '../../kavri/editor/host.testing'
import { actions, settled } from './actions'
import { Past } from './Past'
import { findFaults, Reports } from './watch'

/** Neither about places nor about directions, unless something else comes between. */
const LEAVES_ALL =
  /^(draw|click|crop|look|turn|paste|export|drag from|place|change the layer)(?!.* with (undo|redo|Delete|paste|cut|a|another|select))/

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
      const [ground, traffic] = [readGround(), readTraffic()]
      log.push(`${name}: ${await actions[name]!(new Chance(seed), editor)}`)
      await settled()
      await past.note()
      const faults = [...reports.take(), ...findFaults(), ...lookAround()]
      if (LEAVES_ALL.test(log.at(-1)!)) faults.push(...movedGround(ground), ...turnedTraffic(traffic))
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

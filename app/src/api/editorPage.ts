import { Refusal } from '../rpc/errors'
import type { ShellWindow } from '../runtime/shellWindow'
import { constants } from '../utility/constants'
import type { PageOperations } from './editorOperations'
import { MOST_MEGABYTES, type Outcome, type OutcomePiece, PIECE, tooLarge } from './pageCalls'

type Name = keyof PageOperations
type Values<N extends Name> = Parameters<PageOperations[N]>
type Result<N extends Name> = Awaited<ReturnType<PageOperations[N]>>

/** The page of a host's editor window, as the main process calls it. Calls begin in the order given. */
export class EditorPage {
  private turn: Promise<unknown>
  private lastCall = 0
  /** What fails the calls that are open. */
  private readonly open = new Set<(error: Error) => void>()
  private ending?: Error

  constructor(private readonly window: Promise<ShellWindow>) {
    this.turn = window.catch(() => {})
  }

  /** Runs once all that was asked for earlier has begun; what comes later waits for it. */
  inTurn<T>(step: (window: ShellWindow) => T | Promise<T>): Promise<T> {
    const done = this.unlessEnded(this.turn.then(() => this.window).then(step))
    this.turn = done.catch(() => {})
    return done
  }

  call<N extends Name>(name: N, ...values: Values<N>): Promise<Result<N>> {
    return this.callWith(name, async () => values)
  }

  /** Keeps the call's place in the order while its values are fetched. */
  async callWith<N extends Name>(name: N, fetchValues: () => Promise<Values<N>>): Promise<Result<N>> {
    const id = ++this.lastCall
    const window = await this.inTurn(async (window) => {
      await begin(window, id, JSON.stringify([name, ...(await fetchValues())]))
      return window
    })
    const outcome = await this.unlessEnded(readOutcome(window, id))
    if ('error' in outcome) throw new Refusal(outcome.error)
    return outcome.result as Result<N>
  }

  /** Fails with the others when the page ends before it is settled. */
  unlessEnded<T>(work: Promise<T>): Promise<T> {
    return new Promise((resolve, reject) => {
      if (this.ending) reject(this.ending)
      this.open.add(reject)
      work.then(resolve, reject).finally(() => this.open.delete(reject))
    })
  }

  /** A page that has crashed answers nothing any more. */
  end(): void {
    this.ending = new Error('The editor has ended.')
    for (const fail of this.open) fail(this.ending)
  }
}

async function begin(window: ShellWindow, id: number, text: string): Promise<void> {
  if (text.length > MOST_MEGABYTES * constants.ONE_MB) throw tooLarge()
  for (let at = 0; at < text.length; at += PIECE) {
    await window.call('host-call', id, text.slice(at, at + PIECE), at + PIECE >= text.length)
  }
}

async function readOutcome(window: ShellWindow, id: number): Promise<Outcome> {
  let whole = ''
  for (;;) {
    const { text, isLast } = (await window.call('host-outcome', id, whole.length)) as OutcomePiece
    whole += text
    if (isLast) return JSON.parse(whole)
  }
}

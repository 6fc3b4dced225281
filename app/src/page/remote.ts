import { ask, askAndWait } from '../runtime/bridge'
import type { PageMessages } from '../utility/pageMessages'
import { ipcChannels, type RemoteFunctions } from '../utility/remoteFunctions'

type Proxy<N extends keyof RemoteFunctions> = (
  ...values: Parameters<RemoteFunctions[N]>
) => ReturnType<RemoteFunctions[N]>

type AsyncProxy<N extends keyof RemoteFunctions> = (
  ...values: Parameters<RemoteFunctions[N]>
) => Promise<ReturnType<RemoteFunctions[N]>>

/** A function of the main process; the page stands still until its result is there. */
export function syncFunction<N extends keyof RemoteFunctions>(name: N): Proxy<N> {
  return (...values) => {
    try {
      return askAndWait(`/${ipcChannels.sync}`, [name, ...values]) as ReturnType<RemoteFunctions[N]>
    } catch (error) {
      throw new Error(`Error executing remote function ${name}: ${(error as Error).message}`, {
        cause: error,
      })
    }
  }
}

/** A function of the main process that lets the page go on meanwhile. @param signal gives its calls up */
export function asyncFunction<N extends keyof RemoteFunctions>(name: N, signal?: AbortSignal): AsyncProxy<N> {
  return (...values) =>
    ask(`/${ipcChannels.async}`, [name, ...values], signal) as Promise<ReturnType<RemoteFunctions[N]>>
}

/** Sends the main process a message that nobody answers; resolves when it has arrived. */
export async function send<N extends keyof PageMessages>(name: N, ...data: PageMessages[N]): Promise<void> {
  await ask('/message', [name, ...data]).catch((error) => console.error(error))
}

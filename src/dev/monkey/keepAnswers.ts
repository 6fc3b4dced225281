import { vi } from 'vitest'

type Keep = <Answer>(answer: Promise<Answer>) => Promise<Answer>

/** All of it is there: whoever reads it doesn't wait. */
async function readWhole(answer: Promise<Response>): Promise<Response> {
  const response = await answer
  const text = await response.text()
  return Object.assign(response, { text: async () => text })
}

/**
 * Keeps the answers to what is asked for: drawings of the library, pictures, and what goes through `keep`. They
 * have come when this ends, and are heard at once when they are let go by what it returns.
 */
export async function keepAnswers(ask: (keep: Keep) => unknown): Promise<() => Promise<void>> {
  let letGo = () => {}
  const isLetGo = new Promise<void>((resolve) => {
    letGo = resolve
  })
  let [asked, kept] = [0, 0]
  const keep: Keep = async (coming) => {
    asked++
    const answer = await coming
    kept++
    await isLetGo
    return answer
  }
  const { fetch } = window
  const { decode } = HTMLImageElement.prototype
  const spies = [
    vi.spyOn(window, 'fetch').mockImplementation((address, options) => {
      const answer = fetch(address, options)
      return String(address).includes('/symbols/svg/') ? keep(readWhole(answer)) : answer
    }),
    vi.spyOn(HTMLImageElement.prototype, 'decode').mockImplementation(function (this: HTMLImageElement) {
      return keep(decode.call(this))
    }),
  ]
  try {
    await ask(keep)
    await vi.waitUntil(() => asked && asked === kept, 60_000)
  } finally {
    for (const spy of spies) spy.mockRestore()
  }
  return async () => {
    letGo()
    await new Promise((resolve) => setTimeout(resolve))
  }
}

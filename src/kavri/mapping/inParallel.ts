/** What tile servers ask of their clients. */
const AT_A_TIME = 6

/** The results in the order of the items. The first failure gives up what is under way, and starts no more. */
export async function inParallel<Item, Result>(
  items: readonly Item[],
  work: (item: Item, signal: AbortSignal) => Promise<Result>,
): Promise<Result[]> {
  const results: Result[] = []
  const failure = new AbortController()
  let next = 0
  const worker = async () => {
    while (next < items.length && !failure.signal.aborted) {
      const index = next++
      results[index] = await work(items[index], failure.signal)
    }
  }
  try {
    await Promise.all(Array.from({ length: AT_A_TIME }, worker))
    return results
  } finally {
    failure.abort()
  }
}

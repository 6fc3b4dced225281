/** Browsers deny storage to a frame from another origin: then it lasts as long as the page. */
const memory = new Map<string, string>()

function findStorage(): Storage | undefined {
  try {
    return globalThis.localStorage
  } catch {
    return undefined
  }
}

/** Texts that the browser keeps for the editor from one visit to the next. */
export const pageStorage = {
  get(key: string): string | null {
    const storage = findStorage()
    return storage ? storage.getItem(key) : (memory.get(key) ?? null)
  },

  set(key: string, text: string): void {
    const storage = findStorage()
    if (storage) storage.setItem(key, text)
    else memory.set(key, text)
  },
}

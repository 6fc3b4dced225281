/**
 * The drawing service reads the binary formats of older diagrams. It is a component of its own that this
 * program does not come with: it starts and ends, and refuses to convert.
 */
const library = {
  initializeLibrary(): void {},
  finalizeLibrary(): void {},
  convertLegacyDiagram(_diagram: unknown): Promise<string> {
    return Promise.reject(notInstalled())
  },
}

export const notInstalled = () =>
  new Error('Older diagram formats need the drawing service, which is not installed.')

let initialized = false

export const drawService = {
  ...library,
  /** @param onExit takes what has to run when the process ends */
  initialize(onExit: (finish: () => void) => void): void {
    if (initialized) throw new Error('The drawService module can only be initialized once.')
    initialized = true
    library.initializeLibrary()
    onExit(library.finalizeLibrary)
  },
}

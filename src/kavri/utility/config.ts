import { kavri } from '../kavri'

/** The engine's configuration, read anew at each use. Whoever owns a key declares it by merging. */
export interface KavriConfig {
  /** Larger handles and snap distances, for fingers. */
  touchMode?: boolean
  /** Milliseconds that a web request may take. */
  requestTimeout?: number
  /** Secret that shows web services who asks; see `sessionTokenFor`. */
  sessionToken?: string
  serviceUrl?: string
  templateServiceUrl?: string
}

declare module '../kavri' {
  interface Kavri {
    config: KavriConfig
    /** Address of the folder that holds the engine's `kavri/`; that of the page when absent. */
    baseUrl?: string
  }
}

kavri.config ??= {}

/**
 * The engine's global object, also reachable as `globalThis.kavri`.
 *
 * Lower folders reach higher ones through it at run time. It imports nothing: whoever defines a
 * member declares it there, next to the class, and sets it when the engine starts:
 *
 *     declare module '../kavri' {
 *       interface Kavri { diagramManager: DiagramManager }
 *     }
 */
export interface Kavri {
  /** Version of the engine, as in "1.2.3". */
  version: string
}

const scope = globalThis as typeof globalThis & { kavri?: Kavri }

export const kavri: Kavri = (scope.kavri ??= { version: '1.0.0' } as Kavri)

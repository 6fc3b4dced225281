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
// biome-ignore lint/suspicious/noEmptyInterface: every member is declared by its owner
export interface Kavri {}

const scope = globalThis as typeof globalThis & { kavri?: Kavri }

export const kavri: Kavri = (scope.kavri ??= {} as Kavri)

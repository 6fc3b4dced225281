/** Stands in for an operation until it is written. */
export function notBuilt(operation: string): never {
  throw new Error(`${operation} isn't built yet`)
}

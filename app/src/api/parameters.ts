export type Options = Record<string, unknown>

/** What is no record counts as an empty one. */
export function asOptions(value: unknown): Options {
  return typeof value === 'object' && value !== null && !Array.isArray(value) ? { ...value } : {}
}

/** A number in a path's place would name an open file of the program. */
export function requireText(value: unknown, name: string): string {
  if (typeof value === 'string' && value !== '') return value
  throw new Error(`The parameter ${name} must be a text.`)
}

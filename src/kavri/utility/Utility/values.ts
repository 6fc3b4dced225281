export function isValid<T>(value: T): value is NonNullable<T> {
  return value !== null && value !== undefined
}

export function isTypeofString(value: unknown): value is string {
  return typeof value === 'string'
}

export function isNonEmptyString(value: unknown): value is string {
  return typeof value === 'string' && value !== ''
}

export function isTypeofNumber(value: unknown): value is number {
  return typeof value === 'number' && !Number.isNaN(value)
}

/** A number, or a text that reads as one; a text of blanks reads as 0. */
export function isNumeric(value: unknown): value is number | string {
  return isTypeofNumber(value) || (isNonEmptyString(value) && !Number.isNaN(Number(value)))
}

export function isInteger(value: unknown): value is number | string {
  return isNumeric(value) && Number.isInteger(Number(value))
}

export function firstIfArrayOrValue<T>(value: T | readonly T[] | null | undefined): T | undefined {
  return Array.isArray(value) ? value[0] : ((value ?? undefined) as T | undefined)
}

export function parseToNumberArray(text: string): number[] {
  return Array.from(text.match(/[+-]?(\d+\.?\d*|\.\d+)(e[+-]?\d+)?/gi) ?? [], Number)
}

/** Reads a loosely typed flag: "yes" and 2 are true; "False", "0", blanks and nothing are false. */
export function parseBoolean(value: unknown): boolean {
  const number = Number(value)
  if (!Number.isNaN(number)) return number !== 0
  return isTypeofString(value) && value.toLowerCase() !== 'false'
}

export function areEqualArrays(a?: readonly unknown[] | null, b?: readonly unknown[] | null): boolean {
  if (!a || !b) return !a && !b
  return a.length === b.length && a.every((item, index) => item === b[index])
}

/** 53 bits, so that two long texts hardly ever share a cache entry or an element id. */
export function hashCode(text: string): number {
  let low = 0x811c9dc5
  let high = 0x9e3779b9
  for (let i = 0; i < text.length; i++) {
    const code = text.charCodeAt(i)
    low = Math.imul(low ^ code, 0x01000193)
    high = Math.imul(high ^ code, 0x85ebca6b)
  }
  return (mixBits(high) >>> 11) * 2 ** 32 + mixBits(low ^ high)
}

function mixBits(hash: number): number {
  let mixed = Math.imul(hash ^ (hash >>> 16), 0x85ebca6b)
  mixed = Math.imul(mixed ^ (mixed >>> 13), 0xc2b2ae35)
  return (mixed ^ (mixed >>> 16)) >>> 0
}

/**
 * Fills the placeholders of a text: `{name}`, `${name}` and `@name`. One without a value stays as it
 * is, and a value that looks like a placeholder isn't filled again.
 */
export function format(text: string, values: Readonly<Record<string, string | number | undefined>>): string {
  return text.replace(/\$?\{(\w+)\}|@(\w+)/g, (placeholder, inBraces?: string, afterAt?: string) => {
    const name = inBraces ?? afterAt ?? ''
    const value = Object.hasOwn(values, name) ? values[name] : undefined
    return value === undefined ? placeholder : String(value)
  })
}

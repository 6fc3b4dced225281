/** What was thrown, as text: of an error its stack, without the lines of the runtime itself. */
export function stackOf(thrown: unknown): string {
  if (!(thrown instanceof Error)) return String(thrown)
  return (thrown.stack ?? thrown.message).replace(/\n\s+at .*node:internal\/.*/g, '')
}

/** For fields that take numbers: the keypad's decimal key writes the decimal sign of the language there. */
export function writeDecimal(event: KeyboardEvent, decimal: string): void {
  const { code, key, ctrlKey, altKey, metaKey } = event
  // Without Num Lock the key deletes.
  const writes = key.length === 1 && !ctrlKey && !altKey && !metaKey
  if (code !== 'NumpadDecimal' || !writes || key === decimal) return
  event.preventDefault()
  // As if typed: it can be undone, and the field hears of it.
  document.execCommand('insertText', false, decimal)
}

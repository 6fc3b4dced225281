const NAMED_KEYS: Readonly<Record<number, string>> = {
  27: 'esc',
  32: 'space',
  37: 'left',
  38: 'up',
  39: 'right',
  40: 'down',
  46: 'del',
  61: '+',
  107: '+',
  109: '-',
  173: '-',
  187: '+',
  188: '<',
  189: '-',
  190: '>',
  219: '[',
  221: ']',
}

type Keys = Pick<KeyboardEvent, 'keyCode' | 'metaKey' | 'ctrlKey' | 'altKey' | 'shiftKey'>

/** Names a key with its modifiers, as "ctrl+shift+>"; nothing for keys that no command can have. */
export function keySignature({ keyCode, metaKey, ctrlKey, altKey, shiftKey }: Keys): string | undefined {
  const key = keyName(keyCode)
  const modifiers = [metaKey && 'meta+', ctrlKey && 'ctrl+', altKey && 'alt+', shiftKey && 'shift+']
  return key && modifiers.filter(Boolean).join('') + key
}

function keyName(code: number): string | undefined {
  const isLetterOrDigit = (code >= 65 && code <= 90) || (code >= 48 && code <= 57)
  if (isLetterOrDigit) return String.fromCharCode(code).toLowerCase()
  if (code >= 96 && code <= 105) return String(code - 96)
  return NAMED_KEYS[code]
}

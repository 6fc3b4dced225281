// biome-ignore lint/suspicious/noControlCharactersInRegex: these are the ones to find
const FORBIDDEN = /[\0-\x08\x0b\x0c\x0e-\x1f\ufffe\uffff]|\p{Surrogate}/gu
/** What word processors put between lines and between pages. */
const BREAKS = '\v\f'

/** Users can paste characters that XML can't hold: a text with one in it could never be read again. */
export function cleanText(text: string): string {
  return text.replace(FORBIDDEN, (found) => (BREAKS.includes(found) ? '\n' : ''))
}

const START =
  'A-Z_a-z\\xc0-\\xd6\\xd8-\\xf6\\xf8-\\u02ff\\u0370-\\u037d\\u037f-\\u1fff\\u2070-\\u218f\\u2c00-\\u2fef' +
  '\\u3001-\\ud7ff\\uf900-\\ufdcf\\ufdf0-\\ufffd'
const NAME = new RegExp(`^[${START}][\\u0300-\\u036f${START}\\d.\\xb7-]*$`)

/** Whether an element or attribute can have that name without a declared prefix. */
export function isXmlName(name: string): boolean {
  return NAME.test(name) && name !== 'xmlns'
}

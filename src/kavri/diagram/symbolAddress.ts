import { toUrl } from '../utility/Utility'

const SYMBOLS = 'kavri/resource/symbols/svg/'

/** Where the drawing of a symbol lies. Names come from outside: none may lead to another folder. */
export function symbolAddress(name: string): string {
  if (/[/\\]|^\.+$/.test(name)) throw new Error(`"${name}" is no name of a symbol.`)
  return toUrl(`${SYMBOLS}${encodeURIComponent(name)}.svg`)
}

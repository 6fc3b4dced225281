import { Namespace } from '../tenum'
import { isNonEmptyString } from './Utility/values'

/**
 * The root element of well-formed XML text, else null. Declared entities are refused: expanding them
 * can fill the memory.
 */
export function parseXml(text: unknown): Element | null {
  if (!isNonEmptyString(text) || text.includes('<!ENTITY')) return null
  const page = new DOMParser().parseFromString(text, 'text/xml')
  // For malformed text the platform returns what it read so far, with a note of its own in it.
  const notes = Array.from(page.getElementsByTagName('parsererror'))
  return notes.some((note) => note.namespaceURI !== Namespace.kavri) ? null : page.documentElement
}

export { parseXml as parse }

import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import type { TextTable } from './i18n'
import { appFolder } from './paths'

/** The table of the locale, else that of its language alone, else none: the English texts. */
export function readTextTable(locale: string): TextTable {
  if (!/^[\w-]+$/.test(locale)) return {}
  return readTable(locale) ?? readTable(locale.split('-')[0]!) ?? {}
}

function readTable(name: string): TextTable | undefined {
  try {
    return JSON.parse(readFileSync(join(appFolder, 'src/locales', `${name}.json`), 'utf8'))
  } catch {
    return undefined
  }
}

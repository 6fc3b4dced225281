/**
 * Names, folders, tips and keywords in five languages: a row for each English text, in the file of the top
 * folder that shows it first, or in `words.tsv`. After the name of a thing come the other words by which it
 * is looked for, joined by "|"; a keyword may become several. One and many needn't both be there. Words in
 * brackets, as behind "ridden", find nothing by themselves: whoever types one beside the others still finds the thing.
 * The folder "Labels" must be called as the editor's own texts call it, which adds the host's labels to it.
 */
import { readdirSync, readFileSync } from 'node:fs'
import type { Translate } from '../catalog'

const LOCALES = ['ar-eg', 'es-es', 'it-it', 'zh-tw']

/** The cells of each row: the English text, its other words, and what stands for both in the other languages. */
export const rows = readdirSync(new URL('.', import.meta.url))
  .filter((file) => file.endsWith('.tsv'))
  .flatMap((file) =>
    readFileSync(new URL(file, import.meta.url), 'utf8')
      .trimEnd()
      .split(/\r?\n/)
      .slice(1),
  )
  .map((line) => line.split('\t'))

export const translators: Record<string, Translate> = {}

function addTranslator(locale: string, column: (cells: string[]) => string) {
  const table = new Map(rows.map((cells) => [cells[0], column(cells)]))
  translators[locale] = (text) => table.get(text) ?? text
}

addTranslator('en-us', ([text, words]) => (words ? `${text}|${words}` : text))
for (const [i, locale] of LOCALES.entries()) addTranslator(locale, (cells) => cells[i + 2])

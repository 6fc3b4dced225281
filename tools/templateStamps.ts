/** What tells the files that `templates.mjs` has written from those that somebody has saved beside them. */
import { createHash } from 'node:crypto'
import { type BuiltInTemplate, builtInTemplates, symbolsIn } from '../src/dev/templates/builtIn'
import { documents } from './library'

function stampOf(template: BuiltInTemplate): string {
  const symbols = symbolsIn(template).map((name) => documents.get(name)?.())
  const content = JSON.stringify([template, symbols])
  return createHash('sha256').update(content).digest('hex').slice(0, 12)
}

const fileOf = ({ name }: BuiltInTemplate) => `${name.toLowerCase().replace(/\W+/g, '-')}.json`

/** By file name: what each file names as `drawnFrom`, and so shows which record and symbols it answers. */
export function readStamps(): Record<string, string> {
  const byFile = new Map<string, BuiltInTemplate>()
  for (const template of builtInTemplates) {
    const file = fileOf(template)
    const other = byFile.get(file)
    if (other) {
      const both = [other, template].map(({ groupName, name }) => `"${name}" in ${groupName}`).join(' and ')
      throw new Error(`${both} would have the same file, ${file}: give one another name.`)
    }
    byFile.set(file, template)
  }
  return Object.fromEntries([...byFile].map(([file, template]) => [file, stampOf(template)]))
}

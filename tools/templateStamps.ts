/** What tells the files that `templates.mjs` has written from those that somebody has saved beside them. */
import { createHash } from 'node:crypto'
import { type BuiltInTemplate, builtInTemplates } from '../src/dev/templates/builtIn'

const stampOf = (template: BuiltInTemplate) =>
  createHash('sha256').update(JSON.stringify(template)).digest('hex').slice(0, 12)

const fileOf = ({ name }: BuiltInTemplate) => `${name.toLowerCase().replace(/\W+/g, '-')}.json`

/** By file name: what each file names as `drawnFrom`, and so shows which record it answers. */
export const stamps: Record<string, string> = Object.fromEntries(
  builtInTemplates.map((template) => [fileOf(template), stampOf(template)]),
)

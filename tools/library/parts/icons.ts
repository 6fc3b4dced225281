/** Pictograms of the map icon sets Maki and Temaki, which are in the public domain. */
import { readFileSync } from 'node:fs'
import { createRequire } from 'node:module'
import svgpath from 'svgpath'
import { BLACK, boxOf, type Figure, type Style } from '../figures'
import { plain } from '../outline'

const require = createRequire(import.meta.url)
const readSet = (name: string): Record<string, { body: string }> =>
  JSON.parse(readFileSync(require.resolve(`@iconify-json/${name}/icons.json`), 'utf8')).icons

const sets = { maki: readSet('maki'), temaki: readSet('temaki') }

const outlineOf = (set: keyof typeof sets, name: string) =>
  plain([...sets[set][name].body.matchAll(/ d="(.*?)"/g)].map(([, d]) => d).join(''))

/** About the point, its longer side so long. See them at https://icon-sets.iconify.design/temaki. */
export function icon(
  source: `${keyof typeof sets}/${string}`,
  x: number,
  y: number,
  size: number,
  style: Style = BLACK,
): Figure {
  const [set, name] = source.split('/') as [keyof typeof sets, string]
  const d = outlineOf(set, name)
  const { left, bottom, right, top } = boxOf({ d, style })
  const scale = size / Math.max(right - left, top - bottom)
  const placed = svgpath(d)
    .translate(-(left + right) / 2, -(bottom + top) / 2)
    .scale(scale, -scale)
    .translate(x, y)
  return { d: placed.toString(), style }
}

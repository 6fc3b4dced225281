import { readdirSync, readFileSync } from 'node:fs'
import { expect, test } from 'vitest'
import { stamps } from './templateStamps'

test('each built-in template is drawn from its record: else run tools/templates.mjs', () => {
  const folder = new URL('../templates/LintrovaDraw/en-US/', import.meta.url)
  const written = readdirSync(folder).flatMap((file) => {
    const { drawnFrom } = JSON.parse(readFileSync(new URL(file, folder), 'utf8'))
    return drawnFrom ? [[file, drawnFrom]] : []
  })
  expect(Object.fromEntries(written)).toEqual(stamps)
})

import { writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { strToU8, zipSync } from 'fflate'
import { expect, test } from 'vitest'
import { home } from '../test/settings.testing'
import { loadCasebookFromString, loadDiagramFromFile } from './diagramFiles'

const zip = (files: Record<string, string>) =>
  Buffer.from(zipSync(Object.fromEntries(Object.entries(files).map(([name, text]) => [name, strToU8(text)]))))

const mobile = zip({
  'export.xml':
    '<c><diagramSvg>&lt;svg a="&#233;&#xe9;&amp;amp;"/></diagramSvg><diagramSvg><![CDATA[<svg>&lt;</svg>]]></diagramSvg></c>',
})
const workbook = zip({ 'manifest.json': '{"Diagrams":["x"]}', 'diagrams/x/diagram.svg': '<svg/>' })

function fileOf(content: Buffer | string): string {
  writeFileSync(join(home, 'any.name'), content)
  return join(home, 'any.name')
}

test.each([
  [
    mobile,
    [
      { id: 1, diagramSvg: '<svg a="éé&amp;"/>' },
      { id: 2, diagramSvg: '<svg>&lt;</svg>' },
    ],
  ],
  [workbook, [{ id: 'x', diagramSvg: '<svg/>' }]],
])('a casebook is known by its content: %#', async (archive, diagrams) => {
  expect(JSON.parse(loadCasebookFromString(archive.toString('base64')))).toEqual({ diagrams })
  expect(await loadDiagramFromFile(fileOf(archive))).toBe(diagrams[0].diagramSvg)
})

test.each([
  ['empty', ''],
  ['binary', Buffer.from([0xd0, 0xcf, 0x11, 0xe0])],
  ['another archive', zip({ 'a.txt': 'a' })],
  ['a casebook without its diagram', zip({ 'manifest.json': '{"Diagrams":["x"]}' })],
])('a file that is %s gives no diagram', async (_, content) => {
  await expect(loadDiagramFromFile(fileOf(content))).rejects.toThrow('not installed')
})

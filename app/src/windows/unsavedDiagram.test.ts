import { beforeEach, expect, test, vi } from 'vitest'
import type { Editor } from './editorApi'
import { offerUnsavedDiagram } from './unsavedDiagram'

const bridge = vi.hoisted(() => ({}) as Record<string, (...values: unknown[]) => Promise<unknown>>)

vi.mock('../runtime/bridge', () => ({
  on: (name: string, listener: unknown) => Object.assign(bridge, { [name]: listener }),
  onSaveEnd: (saveEnd: unknown) => Object.assign(bridge, { saveEnd }),
}))

const diagram = { text: '', isDirty: false }
const ask = (name: string, ...values: unknown[]) => bridge[name]!(...values)
const draw = (text: string) => Object.assign(diagram, { text, isDirty: true })

/** The file that the editor gave out last. */
let file: Blob

beforeEach(() => {
  Object.assign(diagram, { text: '', isDirty: false })
  const textOf = (options: unknown) =>
    diagram.text + (Object(options).includeFieldMeasurements ? ' with measurements' : '')
  const editor: Partial<Editor> = {
    isDiagramDirty: () => diagram.isDirty,
    store: (options, done) => done(textOf(options), {}),
    on: (name, handler) => Object.assign(bridge, { [name]: handler }),
    executeCommandEx(_command, _done, _failed, options) {
      file = new Blob([textOf(options)], { type: 'image/svg+xml' })
    },
  }
  offerUnsavedDiagram(editor as Editor)
})

test.each([
  ['written', true, 'street', false],
  ['not written', false, 'street', true],
  ['written, but older than the diagram', true, 'street and car', true],
])('a file that is %s', async (_, written, drawnMeanwhile, isUnsaved) => {
  draw('street')
  const saving = ask('save-diagram')
  draw(drawnMeanwhile)
  await ask('saveEnd', file, written)
  expect([await saving, await file.text()]).toEqual([written, 'street with measurements'])
  expect(await ask('has-unsaved-diagram')).toBe(isUnsaved)
})

test('a file that the user has opened is saved until it is changed', async () => {
  draw('street')
  ask('diagramFileLoaded')
  expect(await ask('has-unsaved-diagram')).toBe(false)
  draw('street and car')
  expect(await ask('has-unsaved-diagram')).toBe(true)
})

import { beforeEach, expect, test, vi } from 'vitest'
import type { Editor } from './editorApi'
import { offerUnsavedDiagram } from './unsavedDiagram'

const bridge = vi.hoisted(() => ({}) as Record<string, (...values: unknown[]) => Promise<unknown>>)

vi.mock('../runtime/bridge', () => ({
  on: (name: string, listener: unknown) => Object.assign(bridge, { [name]: listener }),
  onSaveEnd: (saveEnd: unknown) => Object.assign(bridge, { saveEnd }),
}))

const diagram = { text: '', revision: 0, isDirty: false, isBusy: false }
const ask = (name: string, ...values: unknown[]) => bridge[name]!(...values)
const draw = (text: string) => Object.assign(diagram, { text, revision: diagram.revision + 1, isDirty: true })

/** The file that the editor gave out last. */
let file: Blob

beforeEach(() => {
  Object.assign(diagram, { text: '', isDirty: false, isBusy: false })
  vi.stubGlobal('kavri', { diagramManager: diagram })
  const textOf = (options: unknown) =>
    diagram.text + (Object(options).includeFieldMeasurements ? ' with measurements' : '')
  const editor: Partial<Editor> = {
    isDiagramDirty: () => diagram.isDirty,
    store: (options, done) => done(options['skipIfBusy'] && diagram.isBusy ? undefined : textOf(options)),
    load: (text, done) => done(Object.assign(diagram, { text }).revision++),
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

test('each change is told once, as soon as the user has finished it', async () => {
  const news = () => ask('get-unsaved-news')
  draw('street').isBusy = true
  expect(await news()).toBeUndefined()
  diagram.isBusy = false
  expect([await news(), await news()]).toEqual(['street with measurements', undefined])
  ask('save-diagram')
  await ask('saveEnd', file, true)
  expect(await news()).toBe('')
})

test('a restored diagram is in no file', async () => {
  expect(await ask('has-unsaved-diagram')).toBe(false)
  await ask('restore-diagram', 'street')
  expect(await ask('has-unsaved-diagram')).toBe(true)
})

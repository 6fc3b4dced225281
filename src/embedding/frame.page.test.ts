import { expect, test, vi } from 'vitest'
import './FrameDiagramEditor'
import type { EditorProxy } from './EditorProxy'

declare const FrameDiagramEditor: {
  load(frame: HTMLIFrameElement, startupOptions: object | undefined, options: object): Promise<EditorProxy>
}

const DRAWING = `<svg xmlns="http://www.w3.org/2000/svg" diagramVersion="13" viewBox="0 0 9 9"><g>
  <g data-dojo-attach-point="viewport"><g kvr-agent="layer"><metadata slayer="base" nversion="2"/>
  <rect x="0" y="0" width="120" height="60" fill="red"/></g></g></g></svg>`

/** The same server under its other name is another origin. */
const editorOrigin = location.origin.replace('127.0.0.1', 'localhost')

test('a page uses an editor in a frame from another origin', async () => {
  vi.spyOn(console, 'log').mockReturnValue()
  document.body.innerHTML = '<iframe id="frame-1" style="width: 800px; height: 600px"></iframe>'
  const frame = document.querySelector('iframe')!
  const editor = await FrameDiagramEditor.load(
    frame,
    { showToolbar: false, userId: 'overridden' },
    {
      editorUrl: `${editorOrigin}/editor/any.html`,
      editorOrigin,
      hostOrigin: location.origin,
      userId: 'somebody',
      serviceUrl: `${editorOrigin}/service`,
    },
  )
  const ask = (run: (resolve: (value: unknown) => void, reject: (error: Error) => void) => void) =>
    new Promise(run)
  const events: unknown[] = []
  editor.on('commandEnable', (...event) => void events.push(event))

  expect(await ask((done) => editor.isDiagramModified(done))).toBe(false)
  await ask((done, fail) => editor.load(DRAWING, () => done(true), fail))
  expect(await ask((done, fail) => editor.store({}, done, fail))).toContain('fill="red"')
  const refusal = ask((done, fail) => editor.load('<svg/>', () => done(true), fail))
  await expect(refusal).rejects.toThrow('The diagram type is not recognized.')
  expect(await ask((done) => editor.get('showToolbar', done))).toBe(false)
  editor.eraseDiagram()
  expect(await ask((done, fail) => editor.store({}, done, fail))).not.toContain('fill="red"')
  expect(events).toContainEqual(['undo', false])
  expect(() => editor.set('readOnlyMode', undefined)).toThrow(
    'Vadazir Erivid host[frame-1]: value is required.',
  )
})

/*
 * Drives the editor in a real page and checks what reaches a host: commands begun by dropped
 * files, the about box, requests that only a host can answer, and the limit on template actions.
 * Most tests start an editor, listen through its events, act on the page and compare what was
 * recorded.
 */
import { expect, test, vi } from 'vitest'
import { createEditor, startEditor } from '../editor/host.testing'
import { kavri } from '../kavri'
import { Topic } from '../tenum'
import { publish, subscribe } from '../topic'

/**
 * Sends a synthetic drag event with real files in it. It must bubble to reach listeners on
 * ancestors, and be cancelable so that defaultPrevented on the returned event shows whether the
 * editor claimed it.
 */
function drop(target: Element, type: string, files: File[] = []): DragEvent {
  const dataTransfer = new DataTransfer()
  for (const file of files) dataTransfer.items.add(file)
  const event = new DragEvent(type, { bubbles: true, cancelable: true, dataTransfer })
  target.dispatchEvent(event)
  return event
}

// Dropping nothing begins no command, so the three drops leave two id and name pairs.
test('the drawing takes dropped files: pictures are imported, others opened', () => {
  const editor = startEditor()
  const commands: unknown[] = []
  editor.on('commandBegin', (id: string, [file]: File[]) => void commands.push(id, file?.name))
  const { svgroot } = kavri.diagramManager
  drop(svgroot, 'drop', [new File(['x'], 'plan.png', { type: 'image/png' })])
  drop(svgroot, 'drop', [new File(['x'], 'scene.svg', { type: 'image/svg+xml' })])
  drop(svgroot, 'drop')
  expect(commands).toEqual(['importImageFile', 'plan.png', 'loadDiagramFile', 'scene.svg'])
  // Outside the drawing the drop is still cancelled, which keeps the browser from opening the file
  // in place of the editor. The count stays at four, so no command began.
  const refused = drop(document.querySelector('#kavriHeader')!, 'drop', [new File(['x'], 'scene.svg')])
  expect([refused.defaultPrevented, commands.length]).toEqual([true, 4])
})

// The first file decides. If it is a picture, the other pictures go along in the same command and
// the rest is left out; if it is a drawing, it is opened alone.
test.each([
  [
    ['a.png', 'notes.csv', 'b.png', 'scene.svg'],
    ['importImageFile', 'a.png', 'b.png'],
    'notes.csv, scene.svg',
  ],
  [['scene.svg', 'other.svg'], ['loadDiagramFile', 'scene.svg'], 'other.svg'],
])('of %j dropped together, the user is told which are left out', (names, expected, leftOut) => {
  const editor = startEditor()
  const commands: unknown[] = []
  const warned = vi.fn()
  subscribe(Topic.showWarningMessage, warned)
  editor.on('commandBegin', (id: string, files: File[]) => {
    commands.push(id, ...files.map(({ name }) => name))
  })
  // Files other than PNG get an empty type, so they can be told apart only by name.
  const files = names.map((name) => new File(['x'], name, { type: name.endsWith('png') ? 'image/png' : '' }))
  drop(kavri.diagramManager.svgroot, 'drop', files)
  expect(commands).toEqual(expected)
  expect(warned.mock.calls).toEqual([[`Left out: ${leftOut}. Drop such files one at a time.`, '']])
})

// Covers files known by their ending, in either case, and pictures in formats that can't be used:
// one recognized by its name, one by its type. Those begin no command but open an explanation.
test.each([
  ['scene.kml', '', ['importKMLFile'], false],
  ['Scene.KMZ', '', ['importKMLFile'], false],
  ['IMG_1.HEIC', '', [], true],
  ['photo', 'image/webp', [], true],
])('a dropped %s of type "%s" is treated as by the toolbar', (name, type, expected, isExplained) => {
  const editor = startEditor()
  const commands: string[] = []
  editor.on('commandBegin', (id: string) => void commands.push(id))
  drop(kavri.diagramManager.svgroot, 'drop', [new File(['x'], name, { type })])
  const explanation = document.querySelector('#kvr-image-format-dialog')?.textContent ?? ''
  expect([commands, explanation.includes('not a supported image type')]).toEqual([expected, isExplained])
})

// The host's handler gets a function as its second argument, with which it can ask whether a file
// is a picture; the type alone decides here, as both files are named "a".
test('a host can take dropped files itself', () => {
  const editor = startEditor()
  const host = vi.fn()
  editor.on('dropOnCanvas', host)
  drop(kavri.diagramManager.svgroot, 'drop', [new File(['x'], 'a.pdf')])
  const isPicture = host.mock.calls[0]![1] as (file: File) => boolean
  const file = (type: string) => new File([], 'a', { type })
  expect([isPicture(file('image/tiff')), isPicture(file('application/pdf'))]).toEqual([true, false])
})

test.each([
  [{}, 'Client - 25.0.0.0 - Server - 25.0.9'],
  [{ desktopMode: true }, 'Version 25.0.9'],
])('with %j the about box names its version', async (config, version) => {
  startEditor(config)
  // Waits until the overlay has gone, so the box is asked for only once the start is over.
  await vi.waitFor(() => expect(document.getElementById('kavri-overlay')!.style.display).toBe('none'))
  publish(Topic.showAboutBox)
  expect(document.getElementById('kvr-about-container')!.textContent).toContain(version)
})

test('what only a host can show, it is asked for', () => {
  const editor = startEditor({ editorOptionsEnabled: true, templateManagementEnabled: true })
  for (const event of ['openOptions', 'manageTemplates', 'showErrorLog']) {
    const handler = vi.fn()
    editor.on(event, handler)
    editor.executeCommand(event)
    expect(handler.mock.calls).toEqual([[]])
  }
})

// The fourth action is reported through the "exception" event and not thrown at the caller, so the
// loop runs to its end.
test('the host adds at most three actions to the template browser', () => {
  const editor = createEditor()
  const reports: string[] = []
  editor.on('exception', (error: Error) => void reports.push(error.message))
  for (const label of ['a', 'b', 'c', 'd']) editor.defineTemplateAction(label, () => {})
  expect(reports).toEqual(['No more than three template actions are allowed.'])
})

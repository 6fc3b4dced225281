import { expect, test, vi } from 'vitest'
import type { DiagramEditorWeb } from '../kavri/DiagramEditorWeb'

type EditorPage = Window & {
  Draw?: unknown
  DiagramEditor?: unknown
  faults: string[]
  ready?: { editor: DiagramEditorWeb; element: HTMLElement }
}

const USER = 'data-diagram-editor-user-id="somebody"'
const SERVICE = 'data-diagram-editor-service="/service"'
const element = (attributes: string) => `<div is="diagram-editor" style="height: 400px" ${attributes}></div>`

/** A page that includes the loader script, in the encoding of pages that declare none. */
async function openPage(content: string, scriptAttributes = ''): Promise<EditorPage> {
  document.body.innerHTML = '<iframe style="width: 800px; height: 500px"></iframe>'
  const frame = document.querySelector('iframe')!
  const text = `<!doctype html>
    <script>faults = []; onerror = (message) => { faults.push(message); return true }</script>
    <script src="${location.origin}/editor/DiagramEditor.js" ${scriptAttributes}></script>${content}`
  frame.src = URL.createObjectURL(new Blob([text], { type: 'text/html; charset=windows-1252' }))
  await new Promise((resolve) => frame.addEventListener('load', resolve))
  return frame.contentWindow as EditorPage
}

test('the editor starts in its element and tells the page', async () => {
  const handler = 'ondata-diagram-editor-ready="ready = { editor: event.detail, element: this }"'
  const page = await openPage(element(`${USER} ${SERVICE} ${handler}`), 'data-diagram-editor-global="Draw"')
  await vi.waitFor(() => expect(page.ready).toBeDefined())
  const { editor, element: own } = page.ready!
  expect(own).toHaveProperty('editor', editor)
  expect([typeof page.Draw, editor.isDiagramEmpty()]).toEqual(['function', true])
  expect(page.faults).toEqual([])
})

test('in a tab that is opened later the editor starts once it is seen', async () => {
  const ready = 'ondata-diagram-editor-ready="ready = { editor: event.detail, element: this }"'
  const page = await openPage(`<div hidden>${element(`${USER} ${SERVICE} ${ready}`)}</div>`)
  await expect.poll(() => typeof page.DiagramEditor).toBe('function')
  expect(page.ready).toBeUndefined()
  page.document.querySelector<HTMLElement>('[hidden]')!.hidden = false
  await expect.poll(() => page.ready?.editor.isDiagramEmpty()).toBe(true)
  expect(page.faults).toEqual([])
})

test('the texts of the editor can be read', async () => {
  await openPage(element(`${USER} ${SERVICE}`), 'data-diagram-editor-locale="zh-tw"')
  const { body } = document.querySelector('iframe')!.contentDocument!
  await expect.poll(() => body.textContent).toContain('常用')
})

test('without an element the page gets the class', async () => {
  const page = await openPage('', 'data-diagram-editor-global="  "')
  expect([typeof page.DiagramEditor, page.faults]).toEqual(['function', []])
})

test.each([
  [element(USER), 'Attribute data-diagram-editor-service required.'],
  [element(SERVICE), 'Attribute data-diagram-editor-user-id required.'],
  [element(USER) + element(USER), 'Only one diagram editor can be include on a page.'],
])('a page with %s is told what is wrong', async (content, fault) => {
  const page = await openPage(content)
  await vi.waitFor(() => expect(page.faults.join()).toContain(fault))
})

import type { DiagramEditorWeb } from '../kavri/DiagramEditorWeb'
import { findOwnScript, LOAD_ERROR, loadEngine, readGlobalName } from './loadEngine'
import { whenSeen } from './whenSeen'

/**
 * The script that a page includes. It loads the engine and, where the page has an element for it
 * (`<div is="diagram-editor">`), starts the editor there.
 */
type EditorClass = new (options: undefined, element: HTMLElement) => DiagramEditorWeb

/** The element in which the editor lives. */
interface EditorElement extends HTMLElement {
  editor?: DiagramEditorWeb
}

const READY = 'data-diagram-editor-ready'

const script = findOwnScript()
const globalName = readGlobalName(script)
loadEngine(script.src, globalName, new URL(script.src).searchParams.get('t'))
window.addEventListener('load', () => {
  const [element, second] = document.querySelectorAll<EditorElement>('div[is="diagram-editor"]')
  if (second) throw new Error(`${LOAD_ERROR} Only one diagram editor can be include on a page.`)
  if (element) whenSeen(element, () => startEditor(element))
})

function startEditor(element: EditorElement): void {
  const Editor = Reflect.get(window, globalName) as EditorClass | undefined
  if (!Editor) return
  const editor = new Editor(undefined, element)
  element.editor = editor
  editor.startup({
    userId: readAttribute(element, 'data-diagram-editor-user-id'),
    serviceUrl: readAttribute(element, 'data-diagram-editor-service'),
  })
  element.addEventListener(READY, (event) => runHandler(element, event))
  element.dispatchEvent(new CustomEvent(READY, { detail: editor }))
}

function readAttribute(element: HTMLElement, name: string): string {
  const value = element.getAttribute(name)
  if (!value) throw new Error(`Attribute ${name} required.`)
  return value
}

/** The page may set its handler as a property of the element, or write it as an attribute. */
function runHandler(element: HTMLElement, event: Event): void {
  const name = `on${READY}`
  try {
    const handler: unknown = Reflect.get(element, name) ?? compileHandler(element.getAttribute(name))
    if (!handler) return
    if (typeof handler !== 'function') throw new Error(`The handler for event '${READY}' is not a function.`)
    handler.call(element, event)
  } catch (cause) {
    throw new Error(`Error handling event ${READY}. ${(cause as Error).message}.`, { cause })
  }
}

/** By the browser, as an inline handler like any other: the page's security policy decides on it. */
function compileHandler(text: string | null): unknown {
  if (text === null) return undefined
  const holder = document.createElement('div')
  holder.setAttribute('onclick', text)
  return holder.onclick
}

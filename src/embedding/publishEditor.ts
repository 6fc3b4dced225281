import { DiagramEditorWeb } from '../kavri/DiagramEditorWeb'
import { kavri } from '../kavri/kavri'

/** Makes the editor's class known to the page. `address` is that of any file beside the engine's folder. */
export function publishEditor(globalName: string, address: string): void {
  kavri.baseUrl = new URL('.', address).href
  // Vue's `ref` would put a proxy in front of the editor, which can't reach private members. This mark keeps it away.
  Object.defineProperty(DiagramEditorWeb.prototype, '__v_skip', { value: true })
  Reflect.set(window, globalName, DiagramEditorWeb)
}

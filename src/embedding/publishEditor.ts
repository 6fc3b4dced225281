import { DiagramEditorWeb } from '../kavri/DiagramEditorWeb'
import { kavri } from '../kavri/kavri'

/** Makes the editor's class known to the page. `address` is that of any file beside the engine's folder. */
export function publishEditor(globalName: string, address: string): void {
  kavri.baseUrl = new URL('.', address).href
  Reflect.set(window, globalName, DiagramEditorWeb)
}

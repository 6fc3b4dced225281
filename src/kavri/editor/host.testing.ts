import { DiagramEditorWeb } from '../DiagramEditorWeb'
import { kavri } from '../kavri'
import '../theme/kavri.css'

let editor: DiagramEditorWeb | undefined

/** For tests: an editor as a host page makes it, not started yet. The one before is gone. */
export function createEditor(): DiagramEditorWeb {
  editor?.destroy()
  kavri.baseUrl = new URL('/editor/', location.href).href
  document.body.innerHTML = '<div id="editor" style="position: fixed; inset: 0"></div>'
  editor = new DiagramEditorWeb(undefined, document.getElementById('editor')!)
  editor.on('getServiceInformation', async () => JSON.stringify({ productVersion: '25.0.9' }))
  return editor
}

/** On a busy machine, what serves the tests may take long to answer. */
export const hostConfig = { serviceUrl: '/service', userId: 'somebody', requestTimeout: 180_000 }

/** For tests: an editor that runs. */
export function startEditor(more: object = {}): DiagramEditorWeb {
  const started = createEditor()
  started.startup({ ...hostConfig, ...more })
  return started
}

import { log } from '../page/log'
import type { Editor } from '../windows/editorApi'

/** The endpoint through which a host program drives an editor; this program can't be driven by a host yet. */
export function initializeEditorShim(ipcResourceName: string, _editor: Editor): void {
  log.error(`Failed to initialize the editor endpoint ${ipcResourceName}.`)
}

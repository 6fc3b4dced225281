import { on, onSaveEnd } from '../runtime/bridge'
import type { Editor } from './editorApi'

/** As the toolbar saves: a file without the measurements would have lost them. It needs no network. */
const WHOLE_DIAGRAM = { includeFieldMeasurements: true, ignoreMapError: true }

/** Lets the main process ask whether this page's diagram is in no file yet, and save it. */
export function offerUnsavedDiagram(editor: Editor): void {
  /** What the last file that was written or opened holds. */
  let saved: Promise<string | undefined> | undefined
  let endSave: ((written: boolean) => void) | undefined

  const readText = () =>
    new Promise<string>((resolve, reject) => editor.store(WHOLE_DIAGRAM, resolve, reject, true))

  editor.on('diagramFileLoaded', () => {
    saved = readText().catch(() => undefined)
  })

  onSaveEnd(async (file, written) => {
    if (!file.type.startsWith('image/svg+xml')) return
    if (written) saved = file.text()
    endSave?.(written)
  })

  on('has-unsaved-diagram', async () => {
    return editor.isDiagramDirty() && (await saved) !== (await readText())
  })

  on(
    'save-diagram',
    () =>
      new Promise<boolean>((resolve, reject) => {
        endSave = resolve
        editor.executeCommandEx('saveDiagram', () => {}, reject, WHOLE_DIAGRAM)
      }),
  )
}
